/*
 * Puts a translation into the Text beside it when created, and again at each change of language.
 * The key in typeKey is either set beforehand or found by findTypeMatch, which only looks it up
 * and leaves the label alone.
 */
#include "ui/text/LocalizationTemplate.h"

#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/object/TextAsset.h"
#include "engine/text/Text.h"
#include "engine/value/Json.h"
#include "ui/text/RichTextExtensions.h"

using namespace engine;

REGISTER(LocalizationTemplate, Component) {
    field("typeKey", &LocalizationTemplate::typeKey);
    field("typeId", &LocalizationTemplate::typeId);
    field("hash", &LocalizationTemplate::hash);
    field("exportability", &LocalizationTemplate::exportability);
    method("findTypeMatch", &LocalizationTemplate::findTypeMatch);
}

void LocalizationTemplate::created() {
    if (exportability == Exportability::Exclude || typeKey.empty())
        return;
    translate();
    listen(LocalizationLoader::OnLanguageChanged(), [this](int) { translate(); });
}

void LocalizationTemplate::translate() {
    const std::string translation = LocalizationLoader::GetLocalized(typeKey);
    if (const auto text = object().component<Text>(); text && !translation.empty())
        RichTextExtensions::SetTextProperties(text, translation);
}

bool LocalizationTemplate::findTypeMatch(const std::string &root) {
    const auto ids = Resources::load<TextAsset>("localization");
    // Root "shop", an object named "title" and hash "a1" give "shop.title-a1".
    const std::string key = root + "." + std::string(object().name()) + "-" + hash;
    const Value id = ids ? json::decode(ids->text)[key] : Value();
    if (id.isNone())
        return false;
    // Reached only on a match, so a failed search keeps the earlier key and id.
    typeKey = key;
    typeId = convert::toInt32(id);
    return true;
}
