#pragma once

#include "engine/object/SceneObject.h"

namespace engine {
class Text;
}

// Announces a quick draw, stays for `duration` seconds, then flies its icon into the target, leaves it there, calls
// back and goes. With an empty text it keeps that of its template.
class SharedQuickDrawPopup : public engine::Component {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;
    using Callback = std::function<void()>;

    static engine::Ref<SharedQuickDrawPopup> Make(const Object &iconTarget, const std::string &overrideText,
                                                  float duration, Callback callback, bool playGunshot);

    void make(const Object &iconTarget, const std::string &overrideText, float duration, Callback callback,
              bool playGunshot);

private:
    void flyIcon();
    void finish();

    Object _icon;
    Object _sign; // all but the icon
    engine::Ref<engine::Text> _popupText;
    Object _iconTarget;
    Callback _callback;
};
