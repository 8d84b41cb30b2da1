#pragma once

#include "engine/object/Component.h"
#include "ui/binding/IDispatchInterceptor.h"

// The page dev/binding: dispatches one wanted poster after another, and changes the language. It never touches a text
// or a picture itself.
class BindingPage : public engine::Component, public IDispatchInterceptor {
    REGISTERED;

public:
    void started() override;
    TieInDataSource process(TieInDataSource outlaw) override;

    void tapNext();
    void tapLanguage(int id);

private:
    std::size_t _next = 0;
};
