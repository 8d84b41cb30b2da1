/*
 * Fills one introduction panel with text and picture, then reveals it at once or by fades; both of
 * its groups start at alpha 0.
 */
#include "events/seasonal/ChickletEducation.h"

#include "core/creation/Content.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;

REGISTER(ChickletEducation, MonoChicklet) {
    field("_panelInformation", &ChickletEducation::_panelInformation).required();
    field("_panelImage", &ChickletEducation::_panelImage).required();
    field("_sectionDisplay", &ChickletEducation::_sectionDisplay).required();
    field("_sectionNext", &ChickletEducation::_sectionNext).required();
}

void ChickletEducation::onCreation() {
    _sectionDisplay->setAlpha(0);
    _sectionNext->setAlpha(0);
    MonoChicklet::onCreation();
}

void ChickletEducation::setInfo(const std::string &info, const Value &imagePath, bool isLast) {
    _panelInformation->setText(info);
    Helpers::SetContent(_panelImage, imagePath);
    _isLastPanel = isLast;
}

// Raises the arrow on the last panel as well, so the caller has to switch that one off, as
// ModalCupidEducation does.
void ChickletEducation::setPanel() {
    _sectionDisplay->setAlpha(1);
    _sectionNext->setAlpha(1);
}

// Needs `setInfo` first, which tells whether an arrow follows. The fades are appended, so the
// arrow comes after the panel has appeared.
Sequence ChickletEducation::animateIn(std::function<void()> callback) {
    Sequence fades = Sequence::make();
    fades.append(fade(_sectionDisplay, 1, 1));
    if (!_isLastPanel)
        fades.append(fade(_sectionNext, 1, 1));
    fades.onComplete(this, std::move(callback));
    return fades;
}
