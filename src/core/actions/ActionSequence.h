#pragma once

#include "core/actions/ActionItem.h"

// Runs authored steps one after another, each when the one before is done.
class ActionSequence : public engine::Component {
    REGISTERED;

public:
    void run(); // from the first
    void doNext();

    // An authored field of any object by its name. One that doesn't exist is left alone, and reads as none.
    static void SetField(engine::Registered &object, std::string_view fieldName, const engine::Value &value);
    template <class T>
    static engine::Ref<T> GetReference(const engine::Registered &object, std::string_view fieldName) {
        return fieldOf(object, fieldName).object().as<T>();
    }

    void started() override;

private:
    static engine::Value fieldOf(const engine::Registered &object, std::string_view fieldName);
    void runItem();

    bool _playOnStart = false;
    std::vector<engine::Ref<ActionItem>> sequence;
    std::size_t _index = 0;
};
