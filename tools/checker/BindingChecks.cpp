#include "engine/object/SceneObject.h"
#include "engine/value/Enum.h"
#include "tools/checker/Checks.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/binding/TieInReceiver.h"

#include <algorithm>

using namespace engine;

namespace {

// With no dispatcher above it, its template may be a part of another that has one.
bool isLeftOut(const Ref<TieInReceiver> &receiver) {
    if (receiver->dispatcher || !receiver->ownDispatcher())
        return false;
    const auto outermost = receiver->object().outermostComponent<TieInDispatcher>();
    return std::ranges::none_of(outermost->object().componentsBelow<TieInDispatcher>(true),
                                [&](const auto &dispatcher) { return dispatcher->serves(receiver); });
}

} // namespace

void checkReceiver(const AuthoredComponent &authored) {
    const Ref<TieInReceiver> receiver = castComponent<TieInReceiver>(authored.component());
    if (!receiver)
        return;
    const std::string problem = isLeftOut(receiver) ? "is in no dispatcher's _receivers" : receiver->problem();
    if (!problem.empty())
        authored.complain("_applyTo", "this " + std::string(enumName(receiver->applyTo())) + " receiver " + problem);
}
