#pragma once

#include <memory>
#include <pugixml.hpp>
#include <string>
#include <vector>

namespace engine {

// An authored XML file that knows the line of each element and attribute. It also finds the mistakes that the parser
// lets pass: a second root, text outside the root, an attribute that is written twice.
class XmlFile {
public:
    // Where something stands: the name of an element or attribute, or a text, as the parser hands it out.
    using Position = const char *;
    struct Mistake {
        Position position;
        std::string problem;
    };

    XmlFile(std::string name, std::string text);
    static std::unique_ptr<XmlFile> read(const std::string &file);

    const std::string &name() const { return _name; }
    // Null when the text is no XML.
    pugi::xml_node root() const { return _root; }
    const std::vector<Mistake> &mistakes() const { return _mistakes; }

    // "file:line".
    std::string placeOf(Position position) const;
    // The mistake that a text is where only elements belong.
    static Mistake strayText(const pugi::xml_node &text);

private:
    void findRoot();
    void findRepeatedAttributes(const pugi::xml_node &element);

    std::string _name;
    std::string _text; // the document lies in it
    std::vector<std::size_t> _lineEnds;
    pugi::xml_document _document;
    pugi::xml_node _root;
    std::vector<Mistake> _mistakes;
};

inline bool isElement(const pugi::xml_node &node) {
    return node.type() == pugi::node_element;
}

} // namespace engine
