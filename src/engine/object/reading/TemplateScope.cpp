/*
 * Fills the texts of one template file with parameter values, reports mistakes together with the
 * uses that led there, and finds the file's objects by path. Scopes form a chain through their
 * callers, up to the file being read. A filled text carries one author for each '#' in it, in the
 * same order, so that it stays known which file wrote a name even after parameters have handed it
 * down.
 */
#include "engine/object/reading/TemplateScope.h"

#include "engine/object/FieldType.h"

#include <algorithm>
#include <cctype>

namespace engine {

// "{0}" and the like belong to the texts of the game.
static bool opensParameter(std::string_view text) {
    // Spaces and underscores in front of the first letter are skipped, so {_name} and { name}
    // count as parameters too.
    const std::size_t first = text.find_first_not_of(" _", 1);
    return text.starts_with('{') && first != text.npos && std::isalpha(static_cast<unsigned char>(text[first]));
}

void TemplatePlace::complain(const std::string &problem) const {
    scope->complain(position, problem);
}

void FilledText::append(const FilledText &more) {
    text += more.text;
    authors.insert(authors.end(), more.authors.begin(), more.authors.end());
}

bool TemplateScope::isWithin(std::string_view file) const {
    return _file.name() == file || (_caller.scope && _caller.scope->isWithin(file));
}

void TemplateScope::complain(XmlFile::Position position, const std::string &problem) const {
    std::string callers;
    for (TemplatePlace caller = _caller; caller.scope; caller = caller.scope->_caller)
        callers += (callers.empty() ? "" : ", ") + caller.scope->_file.placeOf(caller.position);
    _problems.push_back(_file.placeOf(position) + ": " + problem +
                        (callers.empty() ? "" : " (used at " + callers + ")"));
}

// --- Parameters ---

void TemplateScope::declareParameter(const pugi::xml_attribute &declaration) {
    const std::string_view text = declaration.value();
    // Without a brace, find gives npos, on which substr would throw; min turns it into the end,
    // and an empty text opens nothing.
    if (opensParameter(text.substr(std::min(text.find('{'), text.size()))))
        complain(declaration.name(), "a default can't name another parameter");
    FilledText value = own(text);
    // A scope without a caller has nobody to set its parameters, so its defaults are marked as
    // still waiting for one.
    value.awaitsCaller = !_caller.scope;
    _parameters.emplace(declaration.name(), Parameter{std::move(value), declaration.name()});
}

bool TemplateScope::setParameter(std::string_view name, FilledText value) {
    const auto found = _parameters.find(name);
    if (found == _parameters.end())
        return false;
    // An empty value that is passed through doesn't wipe out a default: with a default of 40,
    // gap="{g}" and an empty g leave it at 40.
    if (!value.isLeftOut || found->second.value.text.empty())
        found->second.value = std::move(value);
    return true;
}

FilledText TemplateScope::own(std::string_view text) const {
    return {std::string(text), std::vector<const TemplateScope *>(std::size_t(std::ranges::count(text, '#')), this)};
}

FilledText TemplateScope::parameter(std::string_view name, XmlFile::Position position) {
    const auto found = _parameters.find(name);
    if (found == _parameters.end()) {
        complain(position, "{" + std::string(name) + "} is none of this template's <parameters>");
        return {};
    }
    found->second.isUsed = true;
    return found->second.value;
}

FilledText TemplateScope::fill(XmlFile::Position text) {
    FilledText filled;
    std::string_view rest = text;
    for (std::size_t open; (open = rest.find('{')) != std::string_view::npos;) {
        filled.append(own(rest.substr(0, open)));
        rest.remove_prefix(open);
        const std::size_t close = rest.find('}');
        if (opensParameter(rest.substr(1)) && close != std::string_view::npos && rest.substr(close).starts_with("}}")) {
            // Doubled braces give the plain text: in {{name}} close is 6, so {name} is kept and
            // all 8 characters are passed over.
            filled.append(own(rest.substr(1, close)));
            rest.remove_prefix(close + 2);
        } else if (opensParameter(rest) && close != std::string_view::npos) {
            const FilledText value = parameter(rest.substr(1, close - 1), text);
            filled.append(value);
            // True just when the text is nothing but this one parameter and that is empty.
            // "{a}{b}" doesn't count, even if both are empty.
            filled.isLeftOut = rest.data() == text && close + 1 == rest.size() && value.text.empty();
            filled.awaitsCaller = filled.isLeftOut && value.awaitsCaller;
            rest.remove_prefix(close + 1);
        } else {
            // Other braces, as in {0}, stay in the text, and the search goes on behind them.
            if (opensParameter(rest))
                complain(text, "the brace of " + std::string(rest) + " isn't closed");
            filled.text += '{';
            rest.remove_prefix(1);
        }
    }
    filled.append(own(rest));
    return filled;
}

void TemplateScope::complainOfUnusedParameters() const {
    for (const auto &[name, parameter] : _parameters)
        if (!parameter.isUsed)
            complain(parameter.declaration, "the parameter " + name + " is never used");
}

// --- Names ---

std::vector<Ref<SceneObject>> TemplateScope::objects(std::string_view path) const {
    const std::size_t slash = path.find('/');
    std::vector<Ref<SceneObject>> found;
    for (auto [entry, end] = _objects.equal_range(path.substr(0, slash)); entry != end; ++entry)
        found.push_back(entry->second);
    if (slash == std::string_view::npos)
        return found;
    // The first name is found anywhere in the scope, the later ones just among direct children.
    // found is emptied and refilled at each step, so where several objects share a name, all their
    // branches are followed.
    for (const std::string_view name : splitFieldText(path.substr(slash + 1), '/'))
        for (const Ref<SceneObject> &parent : std::exchange(found, {}))
            for (SceneObject *child : parent->rawChildren())
                if (child->name() == name)
                    found.push_back(child);
    return found;
}

} // namespace engine
