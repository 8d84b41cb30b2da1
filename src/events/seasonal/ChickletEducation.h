#pragma once

#include "engine/motion/Sequence.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
} // namespace engine

// One panel of an event's introduction: a picture, a sentence, and an arrow to the next. It is invisible until
// `setPanel` or `animateIn`.
class ChickletEducation : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource dataSource) override { return dataSource; }
    void setInfo(const std::string &info, const engine::Value &imagePath, bool isLast);
    void setPanel();
    engine::Sequence animateIn(std::function<void()> callback);

    const engine::Ref<engine::CanvasGroup> &sectionDisplay() const { return _sectionDisplay; }
    const engine::Ref<engine::CanvasGroup> &sectionNext() const { return _sectionNext; }

protected:
    void onCreation() override;

private:
    engine::Ref<engine::Text> _panelInformation;
    engine::Ref<engine::Image> _panelImage;
    engine::Ref<engine::CanvasGroup> _sectionDisplay;
    engine::Ref<engine::CanvasGroup> _sectionNext;
    bool _isLastPanel = false;
};
