/*
 * Decodes a JSON text, writes its entries into the fields of an asset and traces complaints back
 * to a line of the text. The constructor keeps the text beside the decoded map, which placeOf
 * searches for the words of a path. setFieldsOf matches the map's keys with the asset's fields,
 * and allowKeys checks a map against a list of names; both report through complain.
 */
#include "engine/object/reading/JsonFile.h"

#include "engine/base/Log.h"
#include "engine/device/MappedFile.h"
#include "engine/object/Register.h"
#include "engine/value/Json.h"
#include "engine/value/ValueMap.h"

#include <algorithm>

namespace engine {

namespace {

// Finds assets as the running scene does, and keeps the first reason why a value doesn't fit.
struct AssetContext final : FieldContext {
    Ref<SceneObject> object(std::string_view) override { return nullptr; }
    Ref<Object> asset(const ClassInfo &kind, std::string_view path) override {
        const Ref<Object> found = sceneContext().asset(kind, path);
        if (!found)
            refuse("there is no " + kind.name() + " " + std::string(path));
        return found;
    }
    bool refuse(const std::string &why) override {
        if (reason.empty())
            reason = ": " + why;
        return false;
    }

    std::string reason;
};

} // namespace

JsonFile::JsonFile(std::string_view name, std::string_view text) : _name(name), _text(text) {
    std::string error;
    if (const Value content = json::decode(text, &error); content.isMap())
        _content = content;
    else
        log::error(_name + ": " + (error.empty() ? "this is no map" : error));
}

JsonFile JsonFile::read(const std::string &file) {
    // The constructor copies the text into _text, so placeOf can still search it after the mapping
    // has ended with this statement.
    return {file, MappedFile(file).content()};
}

std::size_t JsonFile::find(std::string_view word, std::size_t from, bool keysOnly) const {
    const std::string quoted = '"' + std::string(word) + '"';
    for (std::size_t at = from; (at = _text.find(quoted, at)) != std::string::npos; ++at) {
        // With keysOnly, a quoted word counts just where a colon follows, so the value in "type":
        // "walk" isn't taken for a key walk.
        const std::size_t next = _text.find_first_not_of(" \t\r\n", at + quoted.size());
        if (!keysOnly || (next != std::string::npos && _text[next] == ':'))
            return at;
    }
    return std::string::npos;
}

// Values don't know where they stood, so the path's words are searched for, one behind the other.
std::string JsonFile::placeOf(const Path &path) const {
    std::size_t position = 0;
    for (const std::string_view &word : path) {
        // Words before the last must be keys. One that isn't found leaves the position as it was,
        // so the line is that of the last word found, or 1 if there was none.
        const std::size_t found = find(word, position, &word != &path.back());
        if (found != std::string::npos)
            position = found + 1;
    }
    return _name + ":" + std::to_string(1 + std::count(_text.data(), _text.data() + position, '\n'));
}

void JsonFile::complain(const Path &path, const std::string &problem) const {
    log::error(placeOf(path) + ": " + problem);
}

void JsonFile::allowKeys(const Path &path, const Value &map, const std::vector<std::string_view> &known) const {
    for (const auto &[key, value] : map.map())
        if (std::ranges::count(known, std::string_view(key)) == 0) {
            Path place = path;
            place.emplace_back(key);
            complain(place, "unknown key \"" + std::string(key) + "\"");
        }
}

void JsonFile::setFieldsOf(Registered &asset) const {
    const ClassInfo &kind = ClassInfo::of(asset);
    for (const auto &[key, value] : _content.map()) {
        // A fresh context for each entry, or the reason for one field would turn up in the
        // complaint about a later one.
        AssetContext context;
        if (const Field *field = kind.field(key); !field)
            complain({key}, kind.name() + " has no field " + std::string(key));
        else if (!field->set(asset, value, context))
            complain({key}, kind.name() + "." + field->name + " takes " + field->form() + context.reason);
    }
    // Called once after the loop, even when some entries were refused.
    asset.fieldsWritten();
}

} // namespace engine
