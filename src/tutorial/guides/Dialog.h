#pragma once

#include "engine/object/SceneObject.h"
#include "engine/object/Waiting.h"
#include "tutorial/playback/TutorialStep.h"

namespace engine {
class Template;
}

namespace Vostrand::Tutorial {

// Lets a character say some lines in a speech bubble, each until the player taps. A retained bubble stays for the next
// `Dialog` with the same key, or until the tutorial ends; one without lines only clears it.
class Dialog : public TutorialStep {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;
    enum class ClearingMode { Retain, RetainIntro, Clear, ClearIntroOutro };

    struct DialogText : engine::Registered {
        REGISTERED;

    public:
        // What comes between the player's tap and the next line.
        enum class EndingMode { None, Duration, WaitForTap };

        std::string words() const; // in the player's language

        std::string text; // unless it is localised and its key has a text
        std::string localizationKey;
        bool isLocalized = false;
        bool pendingUpdates = false;
        float endingDelay = 0.5f;
        EndingMode endingMode = EndingMode::Duration;
        bool hasBlocker = false; // then `blocker` is destroyed when the line ends
        Object blocker;
    };

    std::string getTypeName() const override { return "Dialog"; }
    void play(Callback callback, int step) override;
    void update() override;
    void cleanUp() override;
    void tutorialEnded() override { dismiss(); }
    void check(const Complain &complain) const override;
    bool missingLocalization() const;

private:
    void doNext();
    void afterText();
    void doneCurrent();
    void dismiss();

    engine::Ref<engine::Template> _dialogTemplate;
    ClearingMode _clearingMode = ClearingMode::Retain;
    std::string _speaker = "1";
    std::string _data; // a JSON object for the bubble
    std::string _key;
    std::vector<DialogText> _dialogs;

    std::size_t _currentIndex = 0;
    Object _playObject, _tapToContinue;
    engine::Delay _ending;
};

} // namespace Vostrand::Tutorial
