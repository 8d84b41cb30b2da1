/*
 * Parses an XML text in place and gathers its mistakes, each with a pointer into that text. The
 * constructor notes the line ends, parses, then looks for the root and for repeated attributes; a
 * parse error ends it early and leaves the root null. A position is turned into a line by its
 * offset.
 */
#include "engine/object/reading/XmlFile.h"

#include "engine/device/MappedFile.h"

#include <algorithm>
#include <cstring>

namespace engine {

XmlFile::XmlFile(std::string name, std::string text) : _name(std::move(name)), _text(std::move(text) + '\n') {
    // Comes before the parse, which writes into the text. The added '\n' gives the last line an
    // end too.
    for (std::size_t end = 0; (end = _text.find('\n', end)) != std::string::npos; ++end)
        _lineEnds.push_back(end);
    const pugi::xml_parse_result result = _document.load_buffer_inplace(
        _text.data(), _text.size(), pugi::parse_default | pugi::parse_fragment, pugi::encoding_utf8);
    if (!result) {
        _mistakes.push_back({_text.data() + result.offset, result.description()});
        return;
    }
    findRoot();
    findRepeatedAttributes(_root);
}

std::unique_ptr<XmlFile> XmlFile::read(const std::string &file) {
    return std::make_unique<XmlFile>(file, std::string(MappedFile(file).content()));
}

void XmlFile::findRoot() {
    for (const pugi::xml_node &node : _document.children())
        if (!isElement(node))
            _mistakes.push_back(strayText(node));
        else if (_root)
            _mistakes.push_back({node.name(), std::string("a second root <") + node.name() + ">"});
        else
            _root = node;
    if (!_root)
        _mistakes.emplace_back(_text.data(), "there is no root element");
}

void XmlFile::findRepeatedAttributes(const pugi::xml_node &element) {
    // The lookup by name finds the first attribute, so each later one is a mistake: three alike
    // give two.
    for (const pugi::xml_attribute &attribute : element.attributes())
        if (element.attribute(attribute.name()) != attribute)
            _mistakes.push_back({attribute.name(), std::string(attribute.name()) + " is written twice"});
    for (const pugi::xml_node &child : element.children())
        findRepeatedAttributes(child);
}

std::string XmlFile::placeOf(Position position) const {
    const auto end = std::ranges::lower_bound(_lineEnds, std::size_t(position - _text.data()));
    return _name + ":" + std::to_string(1 + end - _lineEnds.begin());
}

XmlFile::Mistake XmlFile::strayText(const pugi::xml_node &text) {
    const char *start = text.value() + std::strspn(text.value(), " \t\r\n");
    return {start, "stray text \"" + std::string(start, std::strcspn(start, "\r\n")) + "\""};
}

} // namespace engine
