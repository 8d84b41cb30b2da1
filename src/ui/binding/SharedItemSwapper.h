#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/object/Template.h"

// A placeholder for a shared template, such as an avatar: once, it puts an instance in its own place or below itself.
// If the instance has a component named like it with a registered method "make", that gets the parameters.
//
//     <SharedItemSwapper _sharedTemplate="shared/SharedAvatar" _replacementStrategy="Child" _parameters="17"/>
class SharedItemSwapper : public engine::Component {
    REGISTERED;

public:
    enum class InvokationStrategy { Created, Started, Manual };
    enum class ReplacementStrategy { Replace, Child };
    using SwapperX = engine::BoundEvent<engine::Ref<engine::SceneObject>>;

    // Returns the instance; null without a template. The swapper is gone afterwards.
    engine::Ref<engine::SceneObject> run(std::vector<std::string> parameters);

    const engine::Ref<engine::Template> &sharedTemplate() const { return _sharedTemplate; }
    ReplacementStrategy replacementStrategy() const { return _replacementStrategy; }
    bool destroyImageOnChild() const { return _destroyImageOnChild; }
    bool callMake() const { return _callMake; }

    void created() override;
    void started() override;

    SwapperX _afterCreation;

private:
    engine::Ref<engine::SceneObject> swap();
    void make();

    InvokationStrategy _invokeOn = InvokationStrategy::Created;
    engine::Ref<engine::Template> _sharedTemplate;
    ReplacementStrategy _replacementStrategy = ReplacementStrategy::Replace;
    bool _destroyImageOnChild = true; // the placeholder's own picture
    bool _callMake = true;
    std::vector<std::string> _parameters;
    engine::Ref<engine::SceneObject> _instance;
};
