#pragma once

#include "data/markup/MarrowenMLString.h"
#include "engine/motion/Tween.h"
#include "ui/binding/ITieInReceiver.h"
#include "ui/rewards/FollowedExpression.h"

namespace engine {
class Text;
}

// The number label of the whole game. It shows its first value at once and counts to each later one. The value comes
// from code, from a receiver, or from an expression that it follows:
//
//     <object name="score"><Text style="number"/><PolishingTextTween _prefix="+" _duration="0.5"/></object>
//     _score->setValue(1200);
class PolishingTextTween : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    enum class AnimationMode { Default, Never, Always };
    using Callback = std::function<void()>;

    // Gives back the latest count. The callback runs when the count's time is over, even if a newer value has taken the
    // label over meanwhile.
    engine::Tween setValue(double d, AnimationMode animationMode = AnimationMode::Default, Callback callback = nullptr);
    double value() const { return _value; }
    float offset() const { return _offset; } // added to what is shown
    void setOffset(float offset);
    float duration() const { return _duration; }
    void setDuration(float duration);
    void setText(std::string prefix, std::string suffix); // from the next refresh on
    void forceRawText(std::string_view text);

    // The expression to follow once the component starts.
    void setMLSource(std::string text) { _marrowenMLSourceString.setMl(std::move(text)); }
    void setMLSource(MarrowenML::ML mml) { _marrowenMLSource = std::move(mml); }
    // Follows it from now on, and disposes the one before.
    void setMml(MarrowenML::ML mml);
    bool mmlAutoUpdate() const { return _mmlListenForChanges; }
    void mmlAutoUpdateOn();
    void mmlAutoUpdateOff() { _mmlListenForChanges = false; }
    void updateMmlValue(Callback callback = nullptr);

    // A number; or tokens, which are handed to `setMLSource`.
    void process(const engine::Value &value) override;

    void enabled() override { refresh(); }
    void started() override;

private:
    void refresh();
    std::string formatted(double number) const;
    void showPanel(bool shown);

    engine::Ref<engine::Text> _text; // by default the text or input field of its own object
    bool _tweenFirst = false;
    float _duration = 0.25f;
    engine::Ease _ease = engine::Ease::Linear;
    int _decimalPlaces = 0;
    bool _thousandSeparator = true;
    bool _numberToHuman = false; // "12.3K"
    std::string _prefix;
    std::string _suffix;
    MarrowenMLString _marrowenMLSourceString;
    bool _mmlListenForChanges = true;
    bool _hidePanelIfZero = false; // fades the nearest canvas group

    double _value = 0;
    float _offset = 0;
    bool _firstSet = false;
    bool _hiddenPanel = false;
    unsigned _sets = 0; // only the count of the latest may write
    MarrowenML::ML _marrowenMLSource;
    FollowedExpression _mml;
    engine::Tween _tween;
    engine::Tween _panelFade;
};
