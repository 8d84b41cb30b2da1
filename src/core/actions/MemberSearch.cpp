/*
 * Finds a method or a field by part of its description: members of the class and its bases that
 * contain the text are gathered, and the closest of them is taken.
 */
#include "core/actions/MemberSearch.h"

#include "core/values/ClosestMatch.h"

using namespace engine;

namespace {

// Makes "Void tapPlay(System.String)" into "Void tapPlay(String)". After the erasure "String"
// stands at the found position, so the search can go on from there.
std::string withShortTexts(std::string description) {
    constexpr std::string_view space = "System.";
    for (std::size_t at = 0; (at = description.find("System.String", at)) != std::string::npos;)
        description.erase(at, space.size());
    return description;
}

template <class Member, class MembersOf>
const Member *findClosest(const ClassInfo &kind, const Helpers::MemberName &name, MembersOf membersOf) {
    std::vector<const Member *> members;
    std::vector<std::string> descriptions;
    // Goes from the class up to its bases, which puts own members ahead of inherited ones in both
    // lists.
    for (const ClassInfo *info = &kind; info; info = info->base())
        for (const auto &member : membersOf(*info)) {
            const std::string tested = name.shortTexts ? withShortTexts(member->description) : member->description;
            if (member->isStatic == name.isStatic && tested.find(name.text) != std::string::npos) {
                members.push_back(member.get());
                // The full description is what gets ranked, even if the shortened one matched.
                // Both lists must grow together, because an index into this one picks the member
                // from the other.
                descriptions.push_back(member->description);
            }
        }
    return members.empty() ? nullptr
                           : members[std::size_t(Helpers::FindClosestMatchStringIndex(name.text, descriptions))];
}

} // namespace

const Method *Helpers::FindMethod(const ClassInfo &kind, const MemberName &name) {
    return findClosest<Method>(kind, name, [](const ClassInfo &info) { return info.methods(); });
}

const Field *Helpers::FindField(const ClassInfo &kind, const MemberName &name) {
    return findClosest<Field>(kind, name, [](const ClassInfo &info) { return info.fields(); });
}
