#pragma once

#include <functional>
#include <queue>

// Steps that a subclass lines up, such as the cards' way onto the table. Each calls `doNext` when it is done.
class AnimationQueue {
public:
    virtual ~AnimationQueue() = default;

    void runAnimation(std::function<void()> callback);

protected:
    virtual void init() {}
    void doNext();

    std::queue<std::function<void()>> _animations;

private:
    std::function<void()> _callback;
};
