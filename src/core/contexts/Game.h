#pragma once

#include "engine/object/SceneObject.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class User;

// The root of the scene. Counts the scene's loads, runs the start-up on the first, holds the signed-in player, and owns
// the one screen context that is live.
class Game : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<Game> Singleton();
    // The live context; a screen's services are components on it.
    static engine::Ref<engine::SceneObject> Context();
    template <class T> static engine::Ref<T> Context() {
        const engine::Ref<engine::SceneObject> context = Context();
        return context ? context->component<T>() : nullptr;
    }

    static std::shared_ptr<User> Me(); // none before the sign-in
    static void setMe(std::shared_ptr<User> me);
    static std::shared_ptr<User> DeviceMe();
    static void setDeviceMe(std::shared_ptr<User> me);
    static std::shared_ptr<User> PreferredMe(); // the device's player when there is one

    // Work for later, whatever happens to the screen meanwhile. Other threads may call the first one too.
    static void WaitOneFrame(std::function<void()> callback);
    static void DelayedCallback(std::function<void()> callback, float delay);

    using Object = engine::Ref<engine::SceneObject>;
    static engine::Event<Object, Object> &OnContextChange(); // the old one, which is going, and the new
    static engine::Event<> &OnBeforeSceneReload();
    static engine::Event<> &onSessionExpired();
    static bool sessionExpired(); // as the chat server has told
    static void setSessionExpired();

    // Replaces the live context. Null when there is no context of that name: then none is live.
    Object toContext(std::string_view contextName);
    Object toContext(int contextIndex); // a negative one only clears
    void clearContext();
    // Begins the scene anew with that context; the follow-up runs once it is there.
    void reloadScene(std::string_view toContext, std::function<void()> andThen = nullptr);
    // Adds a context that the scene doesn't list, such as a page for developers, and makes it the first one.
    void beginWith(const std::string &path);
    // Opens the first context of this scene.
    void ready();

    void created() override;
    void started() override;
    void applicationPaused(bool paused) override;
    void applicationQuits() override;

private:
    Object open(const std::string &path);

    // The paths of the contexts' templates, each read when it is first opened. A context's name is the path's last
    // part.
    std::vector<std::string> _contexts;
    std::string _initialContext = "contextWelcome";
    Object _context;
};
