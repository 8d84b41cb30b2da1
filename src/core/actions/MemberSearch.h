#pragma once

#include "engine/object/ClassInfo.h"

// Members of a class by a name that only has to be about right, as tutorials have them.
namespace Helpers {

// Of the members whose description contains the name, such as "Void tapPlay(System.String)", the closest one; of
// equally close ones the first, own members before inherited ones. None when no description contains it.
struct MemberName {
    std::string_view text;
    bool isStatic = false;
    bool shortTexts = false; // "tapPlay(String)" is found too
};
const engine::Method *FindMethod(const engine::ClassInfo &kind, const MemberName &name);
const engine::Field *FindField(const engine::ClassInfo &kind, const MemberName &name);

} // namespace Helpers
