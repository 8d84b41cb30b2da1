/*
 * Puts a bound value into the part of an object that its kind of receiver names. A table with one
 * row per kind holds the function that writes the value and, where a component is needed, words
 * for it and a test for its presence. Applying a value looks up the row and calls its function;
 * asking what is missing looks up the same row but runs only the test. Each function reads the
 * value in its own way, and those that refuse one throw, which reaches the caller unchanged.
 * Nothing is remembered here between calls.
 */
#include "ui/binding/TieInTargets.h"

#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeTable.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/LineGroup.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "engine/value/Unicode.h"
#include "server/downloads/RemoteImageLoader.h"
#include "shop/currencies/SharedCurrencyDisplay.h"
#include "ui/binding/ITieInReceiver.h"
#include "ui/binding/SharedItemSwapper.h"
#include "ui/lists/MonoTray.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/text/PolishingTextTween.h"
#include "ui/text/RichTextExtensions.h"
#include "ui/text/Teletype.h"

using namespace engine;

namespace {

// --- Values ---

[[noreturn]] void refuse(const Value &value, const char *wanted) {
    // The text is cut to 80 so that a long value doesn't swamp the message. This is a
    // convert::Failure and not a Mistake, which marks failures that bring their own words for the
    // log.
    throw convert::Failure("\"" + std::string(unicode::cut(convert::toText(value), 80)) + "\" is not " + wanted);
}

Colour colourOf(const Value &value) {
    if (!value.as<Colour>())
        refuse(value, "a colour");
    return *value.as<Colour>();
}

ValueMap mapOf(const Value &value) {
    if (!value.isMap())
        refuse(value, "a map");
    return value.map();
}

// Null unless the value is an expression already.
MarrowenML::ML heldExpression(const Value &value) {
    if (const auto *node = value.as<MarrowenML::Node>())
        return *node;
    // A value can hold an ML that is itself null. That comes back as null too, so callers treat it
    // like a value without an expression.
    return value.as<MarrowenML::ML>() ? *value.as<MarrowenML::ML>() : nullptr;
}

MarrowenML::ML expressionOf(const Value &value) {
    // An expression that is held already is used as it is; only other values take the way through
    // their text.
    const MarrowenML::ML held = heldExpression(value);
    return held ? held : MarrowenML::Make(convert::toText(value));
}

int entryOr(const ValueMap &map, std::string_view key, int otherwise) {
    // The presence of the key decides, so an entry of 0 counts and isn't replaced by the fallback.
    return map.has(key) ? Helpers::ToInt32(map[key]) : otherwise;
}

glm::vec3 vectorOf(const Value &value, const std::string &name) {
    const ValueMap map = mapOf(value);
    // An absent axis becomes 0 and doesn't keep what the object has now: a map with only
    // "position_x" = 40 moves the object to (40, 0, 0).
    return {entryOr(map, name + "_x", 0), entryOr(map, name + "_y", 0), entryOr(map, name + "_z", 0)};
}

// --- Texts ---

void showText(const Ref<Text> &text, const Value &value) {
    // The search leaves out the closing brace, so a placeholder with a format, such as "{0:N0}",
    // is found as well. The text keeps its key on this path, so the next fill finds the
    // placeholder again and not the words with the old value in them.
    if (!text->key().empty() && Translations::words(text->key()).find("{0") != std::string::npos)
        text->setKey(text->key(), {value});
    else
        RichTextExtensions::SetPlainText(text, value);
}

void showRichText(const Ref<Text> &text, const Value &value) {
    const MarrowenML::ML expression = heldExpression(value);
    if (!expression)
        return RichTextExtensions::SetTextProperties(text, value);
    // Tokens with the targets 1000 and 500 add up to 1500 and show as "x1,500". An expression
    // without tokens shows as "x0".
    double sum = 0;
    for (const MarrowenML::ML &token : expression->tokens())
        sum += Helpers::ToInt32(token->target());
    text->setText("x" + Helpers::Grouped(sum));
}

template <class T> void setColour(const Ref<T> &graphic, const Value &value) {
    graphic->setColour(colourOf(value));
}

void type(const Ref<Teletype> &teletype, const Value &value) {
    teletype->play(convert::toText(value));
}

void count(const Ref<PolishingTextTween> &label, const Value &value) {
    label->setValue(convert::toDouble(value));
}

// --- Pictures ---

void showContent(const Ref<Image> &image, const Value &value) {
    // Null when the value holds no sprite; the value itself is then handed on as a content.
    const auto sprite = value.object().as<Sprite>();
    // An empty content ends what an earlier fill of a reused cell still waits for.
    Helpers::SetContent(image, sprite ? Value("") : value);
    if (sprite)
        image->setSprite(sprite);
}

void download(const Ref<Image> &image, const Value &value) {
    RemoteImageLoader::LoadImage(image, std::string(value.text()));
}

void setFill(const Ref<Image> &image, const Value &value) {
    image->setFillAmount(Helpers::ConvertToSingle(value));
}

void setMaterial(const Ref<Image> &image, const Value &value) {
    image->setMaterial(value.object().as<Material>());
}

void setAlpha(const Ref<CanvasGroup> &group, const Value &value) {
    group->setAlpha(Helpers::ConvertToSingle(value));
}

// --- Controls ---

void addClick(const Ref<Button> &button, const Value &value) {
    if (value.kind() != Value::Kind::Callback)
        refuse(value, "a callback");
    // The value is captured by copy, because the reference is only good during this call while the
    // click can come much later.
    button->click.listen(nobody, [value] { value.callback()({}); });
}

void setInteractable(const Ref<Button> &button, const Value &value) {
    // Numbers and the words "true" and "false" pass, but the text "1" is no flag to toFlag and is
    // refused.
    const auto flag = TieInTargets::toFlag(value);
    if (!flag)
        refuse(value, "a flag");
    button->setInteractable(*flag);
}

void setToggle(const Ref<Toggle> &toggle, const Value &value) {
    // Stricter than setInteractable: the number 1 and the word "true" are refused here, since only
    // a real flag passes.
    if (value.kind() != Value::Kind::Bool)
        refuse(value, "a flag");
    toggle->setOn(value.flag());
}

// --- Contents ---

void fillTray(const Ref<MonoTray> &tray, const Value &value) {
    // The typed rows are tried before the plain list. A row set or table pointer that is held but
    // null counts as no match and falls through to the later tests.
    if (const auto *rows = value.as<std::vector<MarrowenRowSet::Row>>())
        tray->fillWith(*rows);
    else if (const auto *rowSet = value.as<std::shared_ptr<MarrowenRowSet>>(); rowSet && *rowSet)
        tray->fillWith((*rowSet)->toList());
    else if (const auto *typeRows = value.as<std::vector<TypeTable::Row>>())
        tray->fillWith(*typeRows, true);
    else if (const auto *table = value.as<std::shared_ptr<TypeTable>>(); table && *table)
        tray->fillWith(std::vector((*table)->begin(), (*table)->end()), true);
    else if (value.isList())
        tray->fillWith(value.list());
}

void replaceChildren(SceneObject &object, const Value &value) {
    // Counting down keeps the indexes still to come valid even if a destroyed child leaves the
    // list at once.
    for (std::size_t i = object.childCount(); i-- > 0;)
        if (const Ref<SceneObject> child = object.child(i))
            child->destroy();
    // An empty path only clears the object: the old children go and nothing takes their place.
    if (const std::string path = convert::toText(value); !path.empty())
        Helpers::create(path, {}, &object);
}

void swap(SceneObject &object, const Value &value) {
    std::vector<std::string> parameters;
    // A single value is treated as a list of one, so both forms reach the swapper as a vector of
    // texts.
    for (const Value &parameter : value.isList() ? value.list() : ValueList{value})
        parameters.push_back(convert::toText(parameter));
    if (const auto swapper = object.component<SharedItemSwapper>())
        swapper->run(std::move(parameters));
}

void showExpression(const Ref<MLDisplay> &display, const Value &value) {
    display->show(expressionOf(value), true);
}

void showCurrency(const Ref<SharedCurrencyDisplay> &display, const Value &value) {
    display->setMML(expressionOf(value));
}

void handOver(SceneObject &object, const Value &value) {
    const auto receiver = object.component<ITieInReceiver>();
    if (!receiver)
        throw TieInTargets::Mistake("TieInReceiver error: ITieInReciever not found.");
    receiver->process(value);
}

// --- The object and its place ---

void setShown(SceneObject &object, const Value &value) {
    // Flags, numbers and the two words are settled here, so the number 2 shows the object. The
    // text "2" isn't a flag and gets as far as the integer test below, which hides it.
    if (const auto flag = TieInTargets::toFlag(value))
        return object.setActive(*flag);
    // What is left and isn't text, such as a map or a list, shows the object just by being there.
    if (!value.isText())
        return object.setActive(!value.isNone());
    // Text that reads as an integer shows the object only for 1; other text shows it unless it is
    // empty. So "1" and "new" show it, "0" and "" hide it.
    const auto number = convert::parseInteger(value.text());
    object.setActive(number ? *number == 1 : !value.text().empty());
}

void setScale(SceneObject &object, const Value &value) {
    // Going through the text lets a number and a text that spells one work alike.
    const auto scale = convert::parseNumber(convert::toText(value));
    if (!scale)
        refuse(value, "a number");
    object.transform().setScale(float(*scale));
}

void setRotation(SceneObject &object, const Value &value) {
    object.transform().setLocalAngles(vectorOf(value, "rotation"));
}

void setPosition(SceneObject &object, const Value &value) {
    object.transform().setLocalPosition(vectorOf(value, "position"));
}

void setLayoutGroup(SceneObject &object, const Value &value) {
    const auto group = object.component<LayoutGroup>();
    // Both conditions are checked together so that one message can name both: a text given to an
    // object without a group reports the wrong format and the missing group.
    if (!group || !value.isMap())
        throw TieInTargets::Mistake(std::string("TieInReceiver LayoutGroup error: ") +
                                    (value.isMap() ? "" : "value wrong format ") +
                                    (group ? "" : "Layout Group missing."));
    const ValueMap map = value.map();
    // The spelling with the leading underscore wins when the map has both.
    const auto either = [&](const std::string &key, int otherwise) {
        return entryOr(map, map.has("_" + key) ? "_" + key : key, otherwise);
    };
    // A side's own entry beats "_padding", and that beats the present padding. With "_padding" =
    // 10 and "padding_left" = 4, the left side gets 4 and the others 10; with "padding_left"
    // alone, the other three stay as they are.
    const auto side = [&](const std::string &name, int now) {
        return either("padding_" + name, entryOr(map, "_padding", now));
    };
    const Padding now = group->padding();
    // Read before the padding is written, so that a failure in reading it leaves the group
    // untouched. The fallback 0 is never applied, because spacing is set only if the map has one
    // of the two keys.
    const int spacing = either("spacing", 0);
    group->setPadding(
        {side("left", now.left), side("right", now.right), side("top", now.top), side("bottom", now.bottom)});
    // Spacing belongs to line groups; for another kind of layout group the entry is ignored.
    if (const auto line = group.as<LineGroup>(); line && (map.has("spacing") || map.has("_spacing")))
        line->setSpacing(float(spacing));
}

void setLayoutElement(SceneObject &object, const Value &value) {
    static constexpr std::pair<std::string_view, void (LayoutElement::*)(float)> wishes[] = {
        {"width_flexible", &LayoutElement::setFlexibleWidth},
        {"height_flexible", &LayoutElement::setFlexibleHeight},
        {"width_preferred", &LayoutElement::setPreferredWidth},
        {"height_preferred", &LayoutElement::setPreferredHeight},
        {"height_min", &LayoutElement::setMinimumHeight},
        {"width_min", &LayoutElement::setMinimumWidth},
    };
    // Without the component there is nothing to do, and the value isn't even checked for being a
    // map.
    const auto element = object.component<LayoutElement>();
    if (!element)
        return;
    const ValueMap map = mapOf(value);
    // Only the wishes that the map names are written, so one fill can change the width and leave
    // the height alone.
    for (const auto &[key, set] : wishes)
        if (map.has(key))
            (*element.*set)(float(Helpers::ToInt32(map[key])));
}

// --- The table of all kinds ---

struct Target {
    void (*apply)(SceneObject &, const Value &);
    std::string_view component = {}; // that it needs
    // Null for kinds that work on any object; `missing` then has nothing to report.
    bool (*has)(const SceneObject &) = nullptr;
};

template <class T> bool has(const SceneObject &object) {
    return object.component<T>().exists();
}

// For a function that gets the component, and fails without it.
template <class T, void (*write)(const Ref<T> &, const Value &)> constexpr Target into(std::string_view name) {
    // The lambda captures nothing, which is what lets it turn into the plain function pointer that
    // `Target` holds. The component type and the writing function are built in as template
    // arguments.
    const auto apply = [](SceneObject &object, const Value &value) {
        const Ref<T> component = object.component<T>();
        // `apply` doesn't ask `missing` first, so the component has to be checked here before it
        // is used.
        if (!component)
            throw std::runtime_error("its object has no " + ClassInfo::of<T>().name());
        write(component, value);
    };
    return {apply, name, has<T>};
}

// In the order of `ApplyTo`.
constexpr Target targets[] = {
    into<Text, showText>("a Text"),
    into<Text, setColour<Text>>("a Text"),
    into<Image, showContent>("an Image"),
    into<Image, setFill>("an Image"),
    into<Image, setColour<Image>>("an Image"),
    into<Image, download>("an Image"),
    {setShown},
    into<Button, addClick>("a Button"),
    into<Button, setInteractable>("a Button"),
    into<CanvasGroup, setAlpha>("a CanvasGroup"),
    into<MonoTray, fillTray>("a MonoTray"),
    into<Teletype, type>("a Teletype"),
    into<Text, showRichText>("a Text"),
    {replaceChildren},
    into<Toggle, setToggle>("a Toggle"),
    into<PolishingTextTween, count>("a PolishingTextTween"),
    into<MLDisplay, showExpression>("an MLDisplay"),
    {swap, "a SharedItemSwapper", has<SharedItemSwapper>},
    into<Image, setMaterial>("an Image"),
    {setLayoutGroup, "a layout group", has<LayoutGroup>},
    into<SharedCurrencyDisplay, showCurrency>("a SharedCurrencyDisplay"),
    {setScale},
    {setRotation},
    {handOver, "an ITieInReceiver", has<ITieInReceiver>},
    {setPosition},
    {setLayoutElement, "a LayoutElement", has<LayoutElement>},
};
// Catches a kind without a row, but not two rows in the wrong order. A kind added after
// LayoutElement has to take its place in this line, or the count no longer agrees.
static_assert(std::size(targets) == std::size_t(TieInReceiver::ApplyTo::LayoutElement) + 1);

const Target &targetOf(TieInReceiver::ApplyTo kind) {
    // The cast makes a negative kind a huge number, so this one comparison covers both ends of the
    // range.
    if (std::size_t(kind) >= std::size(targets))
        throw std::out_of_range("there is no such kind of receiver");
    return targets[std::size_t(kind)];
}

} // namespace

void TieInTargets::apply(TieInReceiver::ApplyTo kind, SceneObject &object, const Value &value) {
    targetOf(kind).apply(object, value);
}

std::string_view TieInTargets::missing(TieInReceiver::ApplyTo kind, const SceneObject &object) {
    const Target &target = targetOf(kind);
    // Empty both when the component is there and when the kind needs none.
    return target.has && !target.has(object) ? target.component : "";
}

std::optional<bool> TieInTargets::toFlag(const Value &value) {
    if (value.kind() == Value::Kind::Bool)
        return value.flag();
    if (value.isNumber())
        return value.number() != 0;
    // Letter case is dropped first, so "TRUE" is true. A text such as "1" gives nothing, and the
    // caller decides what that means.
    const std::string word = unicode::lowerAscii(value.text());
    return word == "true" || word == "false" ? std::optional(word == "true") : std::nullopt;
}
