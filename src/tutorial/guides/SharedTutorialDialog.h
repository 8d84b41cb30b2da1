#pragma once

#include "core/states/MonoStateMachine.h"
#include "tutorial/guides/ITutorialDialog.h"

class Teletype;
namespace engine {
class CanvasGroup;
}

// The speech bubble of a tutorial. It drops in and types its line; a tap shows the rest at once, and the next one says
// that it was read. From then on taps pass through it until it has another line.
class SharedTutorialDialog : public MonoStateMachine, public Vostrand::Tutorial::ITutorialDialog {
    REGISTERED;

public:
    static engine::Ref<SharedTutorialDialog> Make();
    engine::Ref<SharedTutorialDialog> make() { return this; }

    void play(std::string_view speaker, std::string_view text, std::function<void()> callback,
              const engine::ValueMap &dict = {}, Tutorial *parent = nullptr) override;
    void clear() override;
    void tapMe();
    bool waitsForTap() const; // the whole line shows

protected:
    void onCreation() override;

private:
    struct StateWaiting;
    struct StateEntering;
    struct StateText;
    struct StateAfterText;
    struct StateExiting;

    Object _hand1, _hand2, _container;
    engine::Ref<engine::CanvasGroup> _tapToContinue;
    engine::Ref<engine::CanvasGroup> _group; // of all of it
    engine::Ref<Teletype> _text;
    std::string _line;
    std::function<void()> _callback;
};
