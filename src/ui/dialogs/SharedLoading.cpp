/*
 * Shows how far start-up and downloads have come until its owner disposes of it. Make builds the
 * screen and subscribes it to start-up and bundle events, which move the two bars, while update
 * times a slow server answer and draws letters ahead. Bundle downloads and the server answer share
 * the file bar. dispose ends the subscriptions before it waits for the main bar.
 */
#include "ui/dialogs/SharedLoading.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/start/BootStrap.h"
#include "engine/base/Time.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Font.h"
#include "engine/text/FontFace.h"
#include "engine/text/GlyphAtlas.h"
#include "server/bundles/AssetBundleLoader.h"
#include "server/requests/RequestMaker.h"
#include "ui/bars/ScreensByName.h"
#include "ui/canvas/CanvasManager.h"

#include <algorithm>

using namespace engine;

REGISTER(SharedLoading, Component) {
    field("_bar", &SharedLoading::_bar);
    field("_fileBar", &SharedLoading::_fileBar).required();
    field("_fileMask", &SharedLoading::_fileMask).required();
    field("_help", &SharedLoading::_help);
    method("tapHelp", &SharedLoading::tapHelp);
}

Ref<SharedLoading> SharedLoading::Make() {
    const auto layer = CanvasManager::GetLayer(CanvasManager::Layer::TopMost);
    const auto loading = Helpers::create("shared/SharedLoading", {}, layer)->component<SharedLoading>();
    loading->make();
    return loading;
}

// The main bar and the help button may be missing and are tested; the file bar and its mask are
// required fields and used untested.
void SharedLoading::make() {
    if (_bar)
        _bar->setFillAmount(0);
    _fileBar->setActive(false);
    if (_help)
        _help->setActive(hasDialog("ModalSupport"));
    const auto stay = [this](auto &event, auto handler) { _subscriptions.push_back(event.add(this, handler)); };
    stay(BootStrap::OnBegin(), [this] { setProgressRate(); });
    stay(BootStrap::OnLayerComplete(), [this] { progress(); });
    stay(AssetBundleLoader::OnBundleDownloadStarted(), [this](const std::string &) {
        _fileMask->setFillAmount(0);
        _fileBar->setActive(true);
    });
    stay(AssetBundleLoader::OnBundleDownloadProgress(), [this](float part) { _fileMask->setFillAmount(part); });
    stay(AssetBundleLoader::OnBundleDownloadCompleted(), [this](const std::string &) { _fileBar->setActive(false); });
}

void SharedLoading::update() {
    showLongAnswer();
    drawLetters();
}

// The first answer brings all game tables, which takes a minute on the slowest lines.
void SharedLoading::showLongAnswer() {
    constexpr float quick = 1; // seconds
    const float part = ServerRequest::RequestMaker::Progress();
    const bool wasShown = _answerTime > quick;
    // A progress of 0 sets the time back, so an answer that takes 0.8 seconds never opens the bar.
    _answerTime = part > 0 ? _answerTime + Time::frame() : 0;
    const bool isShown = _answerTime > quick;
    // Acts on a change alone: switching the bar off in each frame would hide one that a bundle
    // download has opened.
    if (isShown != wasShown)
        _fileBar->setActive(isShown);
    if (isShown)
        _fileMask->setFillAmount(part);
}

// Of nearly all texts, a few a frame: drawn together they would hold up the first screen.
void SharedLoading::drawLetters() {
    static constexpr std::string_view letters =
        "etaoinsrhldcumfpgwybvkxjqz0123456789,.!?'ETAOINSRHLDCUMFPGWYBVKXJQZ:/+-%";
    constexpr std::size_t perFrame = 3;
    if (!std::exchange(_isSeen, true))
        return;
    // Three letters in two fonts are six glyphs a frame, so the 72 letters take 24 frames; after
    // that the loop has nothing left to do.
    for (const std::size_t end = std::min(_lettersReady + perFrame, letters.size()); _lettersReady < end;
         ++_lettersReady)
        for (const char *font : {"display", "body"}) {
            const FontFace &face = Font::named(font)->face(true);
            GlyphAtlas::glyph(face, face.glyph(char32_t(letters[_lettersReady])));
        }
}

void SharedLoading::setProgressRate() {
    _steps = BootStrap::Singleton().layerCount();
}

// With 5 layers the bar goes to 0.2, 0.4 and 0.6, then to 1 at the fourth, and the fifth keeps it
// there.
void SharedLoading::progress() {
    ++_curProgress;
    if (!_bar)
        return;
    // Otherwise the fill still running and the new one would both set the bar.
    motion::kill(_bar);
    // Full one step early, so that the last one, which nobody waits for, can't be seen as missing.
    if (_curProgress == _steps - 1)
        fill(_bar, 1, 0.35f);
    else
        fill(_bar, std::min(1.0f, float(_curProgress) / float(_steps)), 0.25f);
}

void SharedLoading::dispose() {
    _subscriptions.clear();
    leaveWhenFull();
    // The bar never gets full if a dialog behind this screen has paused all movement.
    after(0.5f, this, [this] { object().destroy(); });
}

// Looks again every 0.05 seconds; without a bar the screen goes at once.
void SharedLoading::leaveWhenFull() {
    if (_bar && _bar->fillAmount() < 1)
        after(0.05f, this, [this] { leaveWhenFull(); });
    else
        object().destroy();
}

// Leaves the layer TopMost, where Make put it, a frame before the dialog is made. The callback
// captures nothing, so it doesn't need this screen to live on.
void SharedLoading::tapHelp() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::Modal);
    Game::WaitOneFrame([] {
        if (!makeDialog("ModalSupport"))
            log::error("Cannot invoke ModalSupport");
    });
}
