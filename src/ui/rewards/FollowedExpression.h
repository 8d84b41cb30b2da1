#pragma once

#include "data/markup/MarrowenML.h"

// An expression whose progress a component follows. It is a member of that component, and disposes the expression when
// the component goes or follows another:
//
//     _mml.follow(_mmlString.render(), this, [this] { show(_mml->progress()); });
class FollowedExpression {
public:
    FollowedExpression() = default;
    FollowedExpression(const FollowedExpression &) = delete;
    ~FollowedExpression() { stop(); }

    // Reports changes from now on, at most once in `frequency` seconds. Null only ends what was followed before.
    void follow(MarrowenML::ML expression, engine::Owner owner, std::function<void()> changed, float frequency = 0);
    // No more reports come; the expression can still be read.
    void stop();

    explicit operator bool() const { return _expression != nullptr; }
    MarrowenML *operator->() const { return _expression.get(); }

private:
    MarrowenML::ML _expression;
    engine::Subscription _reports;
};
