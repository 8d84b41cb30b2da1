/*
 * Holds the checks that calls by name share, both ending in convert::Failure, and compiles the
 * common templates.
 */
#include "engine/object/Register.h"

#include "engine/draw/Image.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"

namespace engine::registration {

// The index counts from 0, the message from 1.
void refuseArgument(std::size_t index) {
    throw convert::Failure("argument " + std::to_string(index + 1) + " is missing or of the wrong type");
}

Registered &receiver(Registered *object) {
    if (!object)
        throw convert::Failure("a method was called without its object");
    return *object;
}

// Keep this list equal to the extern declarations in Register.h, or the program may not link.
template class MemberField<bool>;
template class MemberField<int>;
template class MemberField<float>;
template class MemberField<std::string>;
template class MemberField<Ref<SceneObject>>;
template class MemberField<Ref<Text>>;
template class MemberField<Ref<Image>>;
template class MemberField<Ref<Button>>;
template class FunctionMethod<void (Registered::*)(), void>;

} // namespace engine::registration
