#pragma once

#include "engine/motion/Playback.h"
#include "tutorial/targets/TutorialTarget.h"

namespace engine {
class Template;
}

namespace Vostrand::Tutorial {

// Shows a drag: a hand glides through two or more points, again and again, until a member of a component on the
// context's root is true. It blocks nothing, and hides the `Blocker` meanwhile.
class Dragigator : public TutorialStep {
    REGISTERED;

public:
    struct DragigatorStep : TutorialTarget {
        REGISTERED;

    public:
        float duration = 1; // of the way to this point
    };

    std::string getTypeName() const override { return "Draginator"; }
    void play(Callback callback, int step) override;
    void cleanUp() override;
    void check(const Complain &complain) const override;
    void update() override;

private:
    bool setup();
    void positionArrow(const std::vector<glm::vec3> &way);
    engine::Ref<engine::SceneObject> getTarget(const DragigatorStep &point) const;
    MemberCall condition() const;
    bool waitForBoolChecker() const; // true too when the member can't be asked
    void endGesture();

    engine::Ref<engine::Template> _arrowTemplate;
    engine::Ref<engine::SceneObject> _arrow;
    std::vector<DragigatorStep> _steps;
    std::string _moduleName, _memberName;
    MemberType _memberType = MemberType::Variable;
    std::vector<std::string> _parameters;
    engine::Playback _animationTween;
};

} // namespace Vostrand::Tutorial
