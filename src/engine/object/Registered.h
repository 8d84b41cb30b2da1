#pragma once

namespace engine {

class Field;
template <class, class> class Registration;

// The root of every class that can be found, made, filled and called by name. Such a class begins with the line
// REGISTERED, and its source holds one REGISTER block that lists its authored fields, its methods and its nested
// states:
//
//     REGISTER(SharedDeckArea, MonoStateMachine) {
//         field("_count", &SharedDeckArea::_count);
//         field("_counter", &SharedDeckArea::_counter).required();
//         method("tapFaceDown", &SharedDeckArea::tapFaceDown);
//         state<StateIdle>("StateIdle");
//     }
class Registered {
public:
    virtual ~Registered();

    // Somebody wrote authored fields by name: refresh what was derived from them.
    virtual void fieldsWritten() {}

protected:
    // An authored field, or a readable and writable property that acts like one.
    template <class Class, class T> static Field &field(const char *name, T Class::*member);
    template <class Class, class T, class Set>
    static Field &property(const char *name, T (Class::*get)() const, void (Class::*set)(Set));
    // The same for what belongs to the class itself: found among its fields, but not authored and not copied.
    template <class T, class Set> static void property(const char *name, T (*get)(), void (*set)(Set));
    // A method that buttons, tutorials and tables may call by name. Static ones too.
    template <class Class, class Result, class... Arguments>
    static void method(const char *name, Result (Class::*function)(Arguments...));
    template <class Class, class Result, class... Arguments>
    static void method(const char *name, Result (Class::*function)(Arguments...) const);
    template <class Result, class... Arguments> static void method(const char *name, Result (*function)(Arguments...));
    // A state class of this machine, by its short name.
    template <class State> static void state(const char *name);
    // A public constructor; callers name it by its place in the order of registration.
    template <class Class, class... Arguments> static void constructor();
};

} // namespace engine

#define REGISTERED                                                                                                     \
    template <class, class> friend class ::engine::Registration;                                                       \
    static void registerMembers()
