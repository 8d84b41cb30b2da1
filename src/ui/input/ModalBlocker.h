#pragma once

#include "engine/draw/Image.h"

namespace engine {
class Template;
}

class BlockerListeners;
class MonoModal;

// Puts a shade behind a dialog, which swallows the taps beside it, and sees the dialog in and out. It stands on the
// dialog's root, beside its `MonoModal`; the template "modal/window" brings one.
class ModalBlocker : public engine::Component {
    REGISTERED;

public:
    enum class Animation { None, PopIn };

    static bool IsAnyShadeUp();
    static engine::Event<> &OnShadeUp();

    const engine::Ref<engine::SceneObject> &blocker() const { return _blocker; }
    // Before the component is created.
    void setTemplate(const engine::Ref<engine::Template> &blockerTemplate) { _blockerTemplate = blockerTemplate; }
    void clearOut();       // the shade goes on blocking, unseen
    void letTapsThrough(); // for a dialog that takes its time to leave
    void ignoreTaps();     // for one that keeps them from what lies behind until it has left
    void tap();
    void modalClosed();

    void created() override;
    void enabled() override;
    void lateUpdate() override;
    void destroyed() override;

private:
    void makeBlocker();
    void popIn();
    void popOut();
    void stayBehindModal();

    engine::Ref<engine::Template> _blockerTemplate; // an image and a button that is switched off
    bool _fadeBlocker = true;
    Animation _objectAnimation = Animation::PopIn;
    bool _closeOnBlockerTap = false;
    bool _topLayer = false; // where the shade lies until the dialog has its place
    engine::Ref<engine::Image> _blockerImage;
    engine::Ref<MonoModal> _modal;
    engine::Ref<engine::SceneObject> _blocker;
    engine::Ref<BlockerListeners> _listeners;
    bool _entering = false;
};
