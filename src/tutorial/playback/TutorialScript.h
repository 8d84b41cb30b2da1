#pragma once

#include "engine/object/Template.h"

#include <memory>

class Tutorial;

// A file of assets/tutorials/, as an asset. It is read like a template, and each run is a copy of it.
class TutorialScript : public engine::Object {
    REGISTERED;

public:
    explicit TutorialScript(engine::Template &steps) : _steps(&steps) {}

    std::string_view name() const { return _steps->prototype()->name(); }
    // A run that hasn't begun.
    engine::Ref<Tutorial> make() const;

private:
    std::unique_ptr<engine::Template> _steps;
};
