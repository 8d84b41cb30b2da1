/*
 * Looks up styles by name in a table that is filled from the style files on first use. find and
 * all both go through styles, which reads the files once and logs their mistakes then. An entry
 * points into its XmlFile, which the book keeps alive beside it.
 */
#include "engine/object/reading/Styles.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/object/Resources.h"

#include <map>

namespace engine {

namespace {

struct Book {
    bool isRead = false;
    std::vector<std::unique_ptr<XmlFile>> files;
    std::map<std::string, Styles::Style, std::less<>> styles;
};
Static<Book> book;

void read(const XmlFile &file) {
    std::vector<XmlFile::Mistake> mistakes = file.mistakes();
    for (const pugi::xml_node &element : file.root().children()) {
        // emplace leaves an existing entry alone, so of two styles with one name the first stays
        // and the second is reported.
        const std::string name = element.attribute("name").value();
        if (!isElement(element))
            mistakes.push_back(XmlFile::strayText(element));
        else if (name.empty() || !book->styles.emplace(name, Styles::Style{&file, element}).second)
            mistakes.push_back({element.name(), "a style needs a name of its own"});
    }
    for (const XmlFile::Mistake &mistake : mistakes)
        log::error(file.placeOf(mistake.position) + ": " + mistake.problem);
}

const auto &styles() {
    // The flag is set before reading, so the files aren't read again even if some had mistakes.
    if (!std::exchange(book->isRead, true))
        for (const std::string &path : Resources::filesBelow("styles"))
            read(*book->files.emplace_back(XmlFile::read(Resources::file(path))));
    return book->styles;
}

} // namespace

const Styles::Style *Styles::find(std::string_view name) {
    const auto found = styles().find(name);
    return found == styles().end() ? nullptr : &found->second;
}

std::vector<Styles::Style> Styles::all() {
    std::vector<Style> list;
    for (const auto &[name, style] : styles())
        list.push_back(style);
    return list;
}

} // namespace engine
