#pragma once

#include "engine/value/Value.h"

// Lookups and expressions name one another, so one wrong row of a table can lead round in a circle. Every step that
// follows such a name runs through here.
class CircleGuard {
public:
    // Runs the step. When steps nest too deeply, all of them end at once: the outermost logs its subject and says
    // false, and its caller goes on with a harmless result.
    template <class Step> static bool run(const engine::Value &subject, Step &&step) {
        const CircleGuard guard;
        try {
            step();
            return true;
        } catch (const TooDeep &) {
            guard.passOnOrReport(subject);
            return false;
        }
    }

private:
    struct TooDeep {};

    CircleGuard();
    ~CircleGuard();
    void passOnOrReport(const engine::Value &subject) const;
};
