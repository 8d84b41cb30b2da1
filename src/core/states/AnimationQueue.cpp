#include "core/states/AnimationQueue.h"

void AnimationQueue::runAnimation(std::function<void()> callback) {
    _callback = std::move(callback);
    init();
    doNext();
}

void AnimationQueue::doNext() {
    std::function<void()> next = _callback; // whoever waits for the end may let go of this queue
    if (!_animations.empty()) {
        next = std::move(_animations.front());
        _animations.pop();
    }
    if (next)
        next();
}
