/*
 * Shows a number in a label and counts from the old value to the new one. Values arrive through
 * setValue, either directly, from process, or from a followed expression by way of updateMmlValue.
 * Each step of a count stores _value and calls refresh, which builds the text and, if asked to,
 * fades the panel above in or out.
 */
#include "ui/text/PolishingTextTween.h"

#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/text/Text.h"
#include "ui/text/RichTextExtensions.h"

using namespace engine;

REGISTER(PolishingTextTween, Component) {
    field("_text", &PolishingTextTween::_text);
    field("_tweenFirst", &PolishingTextTween::_tweenFirst);
    field("_duration", &PolishingTextTween::_duration);
    field("_ease", &PolishingTextTween::_ease);
    field("_decimalPlaces", &PolishingTextTween::_decimalPlaces);
    field("_thousandSeparator", &PolishingTextTween::_thousandSeparator);
    field("_numberToHuman", &PolishingTextTween::_numberToHuman);
    field("_prefix", &PolishingTextTween::_prefix);
    field("_suffix", &PolishingTextTween::_suffix);
    field("_marrowenMLSourceString", &PolishingTextTween::_marrowenMLSourceString);
    field("_mmlListenForChanges", &PolishingTextTween::_mmlListenForChanges);
    field("_hidePanelIfZero", &PolishingTextTween::_hidePanelIfZero);
    method("mmlAutoUpdateOn", &PolishingTextTween::mmlAutoUpdateOn);
    method("mmlAutoUpdateOff", &PolishingTextTween::mmlAutoUpdateOff);
}

void PolishingTextTween::started() {
    if (const auto panel = _hidePanelIfZero ? object().componentAbove<CanvasGroup>() : nullptr) {
        // A fade begun by an earlier refresh would go on changing the alpha set here.
        _panelFade.kill();
        panel->setAlpha(0);
        _hiddenPanel = true;
        refresh(); // a value may have come before the start
    }
    if (_marrowenMLSource)
        setMml(_marrowenMLSource);
    else if (!_marrowenMLSourceString.ml().empty())
        setMml(_marrowenMLSourceString.render());
}

// --- The number ---

Tween PolishingTextTween::setValue(double d, AnimationMode animationMode, Callback callback) {
    if (!handle().exists()) {
        log::warning("Set value called on a destroyed Polishing Text Tween!");
        return {};
    }
    const bool isFirst = !std::exchange(_firstSet, true);
    // Each call takes a new number, and a count whose number is no longer the latest writes
    // nothing. After a third call the second count still runs to its end, so its callback comes,
    // but it can't pull the label back.
    const auto write = [this, set = ++_sets](double value) {
        if (set != _sets)
            return;
        _value = value;
        refresh();
    };
    // A value written directly starts no count, so what is returned is the earlier _tween.
    if (animationMode == AnimationMode::Never || (animationMode == AnimationMode::Default && isFirst && !_tweenFirst)) {
        write(d);
        if (callback)
            callback();
        return _tween;
    }
    // Reads what the label has reached, not the target of the count before.
    const auto read = [this] { return _value; };
    _tween = tween(this, read, write, d, _duration).ease(_ease);
    if (callback)
        _tween.onComplete(this, std::move(callback));
    return _tween;
}

void PolishingTextTween::setOffset(float offset) {
    _offset = offset;
    refresh();
}

void PolishingTextTween::setDuration(float duration) {
    _duration = duration;
    refresh();
}

void PolishingTextTween::process(const Value &value) {
    if (value.isMap() && value.map().has("_ml_source"))
        setMLSource(MarrowenML::Make(value["_ml_source"].list()));
    else if (value.isMap() || value.isList())
        setMLSource(Helpers::GetMML(value));
    else
        setValue(convert::toDouble(value));
}

// --- The expression ---

void PolishingTextTween::setMml(MarrowenML::ML mml) {
    // The parameter is a copy, so clearing the source that started passes in doesn't affect it.
    _marrowenMLSource = nullptr;
    _marrowenMLSourceString = {};
    _mml.follow(std::move(mml), this, [this] {
        // Asked at each change, so switching updates off and on needs no new following.
        // mmlAutoUpdateOn fetches the value at once to make up for changes passed over.
        if (_mmlListenForChanges)
            updateMmlValue();
    });
    updateMmlValue();
}

void PolishingTextTween::mmlAutoUpdateOn() {
    _mmlListenForChanges = true;
    updateMmlValue();
}

void PolishingTextTween::updateMmlValue(Callback callback) {
    if (_mml)
        setValue(_mml->progressHuman(), AnimationMode::Default, std::move(callback));
    else if (callback)
        callback();
}

// --- The label ---

void PolishingTextTween::setText(std::string prefix, std::string suffix) {
    _prefix = std::move(prefix);
    _suffix = std::move(suffix);
}

void PolishingTextTween::forceRawText(std::string_view text) {
    if (const auto label = _text ? _text : object().component<Text>())
        label->setText(text);
}

std::string PolishingTextTween::formatted(double number) const {
    // The short form rounds to a whole number first and ignores _decimalPlaces and
    // _thousandSeparator.
    if (_numberToHuman)
        return Helpers::NumberToHuman(convert::decimals(number, 0), Helpers::NumberToHumanFormat::Condensed);
    return convert::decimals(number, _decimalPlaces, _thousandSeparator);
}

void PolishingTextTween::refresh() {
    // Value 100, offset 5 and prefix "+" show "+105"; _value itself stays 100.
    const double number = _value + double(_offset);
    const std::string text = _prefix + formatted(number) + _suffix;
    if (const auto label = _text ? _text : object().component<Text>())
        RichTextExtensions::SetTextProperties(label, text);
    else if (const auto input = object().component<InputField>())
        input->setText(text);
    // Acts only when the panel's state must change: hidden with 5 gives true == true and shows it,
    // shown with 0 gives false == false and hides it. A number below 0 leaves it as it is.
    if (_hidePanelIfZero && number >= 0 && _hiddenPanel == (number > 0))
        showPanel(number > 0);
}

void PolishingTextTween::showPanel(bool shown) {
    _hiddenPanel = !shown;
    _panelFade.kill();
    if (const auto panel = object().componentAbove<CanvasGroup>())
        _panelFade = fade(panel, shown ? 1 : 0, 0.25f);
}
