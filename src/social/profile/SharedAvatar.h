#pragma once

#include "engine/object/Component.h"
#include "ui/binding/ITieInReceiver.h"

#include <optional>

class User;

namespace engine {
class Button;
class Image;
class Text;
} // namespace engine

// A player's picture, level and card back; a tap opens the player's card. On that card the player's own picture offers
// to take another from the phone's gallery, and the card back to choose another. In a template it stands as
//
//     <use template="shared/sharedAvatar" name="avatar"><TieInReceiver _applyTo="ITieInReceiver"/></use>
//
// or comes from a `SharedItemSwapper` with the player's id. For the cells of a list "ui/playerBadge" is lighter.
class SharedAvatar : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    static engine::Ref<SharedAvatar> Make(const std::string &userId);

    // Shows that player. One's own avatar follows its player's changes from then on.
    void make(const std::string &userId);
    void updateImage(const std::string &userId);
    void changeTo(const std::string &userId) { updateImage(userId); }
    void process(const engine::Value &userId) override;

    void tapMe();
    void tapCardBack();

    // Whether that object lies in a friendly draw or in the dialog before a game, where players aren't for tapping.
    static bool isOnlyShown(const engine::SceneObject &object);
    static bool canUpload(); // on this device

private:
    static void uploadImage(const engine::Ref<SharedAvatar> &avatar, const std::string &png);
    bool showsMe() const;
    void updateSelf();
    void setBusy(bool busy);
    void doAvatar();
    void gotImage(const std::optional<std::string> &path);

    engine::Ref<engine::Image> _avatar;
    engine::Ref<engine::Text> _level;
    engine::Ref<engine::Image> _cardImage;
    engine::Ref<engine::Button> _buttonMe;
    engine::Ref<engine::Button> _buttonCardBackMe;
    engine::Ref<engine::SceneObject> _waiting; // shown while a picture is picked or on its way
    std::shared_ptr<User> _who;
    engine::Subscription _ownChanges;
};
