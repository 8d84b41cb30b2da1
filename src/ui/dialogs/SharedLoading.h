#pragma once

#include "engine/draw/Image.h"

// What the player sees from the first moment of the process until the first context opens: a bar with a step for each
// layer of the start-up. It goes once its bar is full.
class SharedLoading : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedLoading> Make();

    // The start-up needs it no more.
    void dispose();
    void tapHelp();

    void update() override;

private:
    void make();
    void setProgressRate();
    void progress();
    void leaveWhenFull();
    void drawLetters();
    void showLongAnswer();

    engine::Ref<engine::Image> _bar;           // may be missing
    engine::Ref<engine::SceneObject> _fileBar; // shown while something is downloaded
    engine::Ref<engine::Image> _fileMask;
    engine::Ref<engine::SceneObject> _help;
    int _steps = 0;
    int _curProgress = 0;
    float _answerTime = 0; // for how long an answer has been coming
    std::size_t _lettersReady = 0;
    bool _isSeen = false; // from the second frame on
    std::vector<engine::Subscription> _subscriptions;
};
