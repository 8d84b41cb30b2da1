#pragma once

#include "engine/object/reading/XmlFile.h"

#include <string_view>

namespace engine {

// The named styles of `assets/styles`: fields that a component takes over with `style="title"`, before its own.
//
//     <styles>
//         <Text name="body" font="body" size="40" colour="ink"/>
//         <Text name="bodyLight" style="body" colour="cream"/>
//     </styles>
class Styles {
public:
    struct Style {
        const XmlFile *file;
        pugi::xml_node element;
    };

    // Null when there is no style of that name.
    static const Style *find(std::string_view name);
    static std::vector<Style> all();
};

} // namespace engine
