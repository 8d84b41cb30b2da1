/*
 * Runs a chain of animations in which each step starts the next: the panel grows, waits until no
 * modal covers it, hands its cells to the slide, and shrinks when the slide calls back. The pieces
 * are filtered once in `Make`, and both the cells and the slide use that same list.
 */
#include "events/collections/SharedCollectionRewards.h"

#include "core/creation/Creation.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/collections/SharedCollectionsSlide.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/Afterimage.h"
#include "ui/modals/ModalStack.h"
#include "ui/sound/SoundPlayer.h"

#include <algorithm>

using namespace engine;
using Self = SharedCollectionRewards;

REGISTER(SharedCollectionRewards, Component) {
    field("_burst", &Self::_burst).required();
    field("_itemsCollected", &Self::_itemsCollected).required();
    field("_background", &Self::_background).required();
    field("_eventTitle", &Self::_eventTitle).required();
    field("_shade", &Self::_shade).required();
}

Ref<Self> Self::Make(int eventSubType, const std::vector<CollectionItem> &pieces, std::function<void()> callback) {
    const auto panel = Helpers::create<Self>("shared/sharedCollectionRewards");
    TransformExtensions::SetCanvasLayer(panel->object(), CanvasManager::Layer::UI);
    // Of pieces from collections 4, 7 and 4, a subtype of 4 keeps the first and the third, in
    // their order.
    std::ranges::copy_if(pieces, std::back_inserter(panel->_collectionPieces),
                         [&](const CollectionItem &piece) { return piece.collectionID == eventSubType; });
    panel->_eventSubType = eventSubType;
    panel->_onComplete = std::move(callback);
    if (const auto collection = TypeSelect::Select("collections", eventSubType))
        panel->_eventTitle->setText(collection->getString("name"));
    // Last, because `step1` builds its cells from the pieces set above.
    panel->step1();
    return panel;
}

void Self::step1() {
    fade(_shade, 0.72f, 0.3f);
    // Turns without end, so nothing may wait for its completion.
    spin(_burst, 360, 8).ease(Ease::Linear).loops(-1);
    scale(_background, 1, 0.5f).onComplete(this, [this] { step2(); });
    // One cell per piece and in the same order: the slide later takes child i for piece i.
    for (const CollectionItem &piece : _collectionPieces)
        _itemsCollected->addDefaultChicklet(ValueMap{{"type", piece.collectionPieceID}});
}

void Self::step2() {
    ModalStack::WhenUncovered(this, [this] {
        SoundPlayer::PlaySound("Meta/friendlyDraw");
        slide();
    });
}

void Self::slide() {
    // With no pieces the slide calls back at once, so `finish` can already run inside this call.
    SharedCollectionsSlide::Make(_eventSubType, _collectionPieces, _itemsCollected, [panel = Ref(this)] {
        if (panel)
            panel->finish();
    });
    // The items fly in front of the slide, and the shade stays behind it.
    TransformExtensions::SetCanvasLayer(_shade->object(), CanvasManager::Layer::UI);
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost);
}

void Self::finish() {
    // The callback comes 1 second after the start: 0.5 of shrinking and 0.5 of waiting.
    Sequence::make().append(scale(_background, 0, 0.5f).ease(Ease::InBack)).wait(0.5f).onComplete(this, [this] {
        // The afterimage is made from the shade, so it has to come before the shade is destroyed.
        Afterimage::Make(_shade->object(), 0.4f); // what follows dims the table too
        _shade->object().destroy();
        _onComplete();
    });
}
