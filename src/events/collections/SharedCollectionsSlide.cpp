/*
 * Shows the collection's items with the counts from before the game, then flies each found piece
 * onto its cell and counts it up. `Make` fills the panel before it slides in, and the flights
 * start once the panel has arrived and no modal covers it. They use the cells of the caller's
 * tray, whose children must match the pieces one to one. When the last flight is over, the panel
 * leaves and the callback runs.
 */
#include "events/collections/SharedCollectionsSlide.h"

#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/collections/ChickletCollectionItem.h"
#include "events/schedule/EventSync.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"
#include "ui/sound/SoundPlayer.h"

#include <algorithm>

using namespace engine;
using Self = SharedCollectionsSlide;

REGISTER(SharedCollectionsSlide, Component) {
    field("_promoImage", &Self::_promoImage).required();
    field("_banner", &Self::_banner);
    field("_eventTitle", &Self::_eventTitle).required();
    field("_collectionPiecesGrid", &Self::_collectionPiecesGrid).required();
    field("_panel", &Self::_panel).required();
}

// Null when it has ended meanwhile.
static EventSync::EventRef runningEventOf(int collectionId) {
    EventSync::EventRef last;
    for (const auto &event : Game::Context<EventSync>()->findCurrentEvents(EventType::PlayerCollection))
        if (event->subType() == collectionId)
            last = event;
    return last;
}

Ref<Self> Self::Make(int eventSubType, std::vector<CollectionItem> pieces, const Ref<MonoTray> &itemsCollected,
                     std::function<void()> callback) {
    // The callback still runs, so that the caller's chain goes on, and it does so before `Make`
    // returns null.
    if (pieces.empty()) {
        callback();
        return nullptr;
    }
    const auto slide = Helpers::create<Self>("shared/sharedCollectionsSlide");
    TransformExtensions::SetCanvasLayer(slide->object(), CanvasManager::Layer::TopMost);
    slide->_collectionPieces = std::move(pieces);
    slide->_itemsCollected = itemsCollected;
    slide->_onComplete = std::move(callback);
    const auto event = runningEventOf(eventSubType);
    // If the event has ended, theme and event id are both 0, and the panel still opens.
    slide->showTheme(event ? event->theme() : 0);
    slide->showItems({.id = eventSubType, .eventId = event ? event->id() : 0});
    slide->slideIn();
    return slide;
}

void Self::showTheme(int theme) {
    const auto row = TypeSelect::Select("event_themes", theme);
    if (!row)
        return;
    // The banner is the one field that is not required, so it may be null.
    if (_banner)
        Helpers::SetContent(_banner, row->getString("banner"));
    Helpers::SetContent(_promoImage, row->getString("promo_image"));
    _eventTitle->setText(row->getString("event_title"));
}

void Self::showItems(const Collection &collection) {
    _collectionItemRows = collection.items();
    // The grid gets its cells in this order, and `afterSlideIn` uses a row's position as the index
    // of its cell. Changing one without the other would send pieces to the wrong cells.
    std::ranges::sort(_collectionItemRows, {}, &TypeRow::id);
    for (const auto &item : _collectionItemRows) {
        const int found = int(std::ranges::count(_collectionPieces, item->id(), &CollectionItem::collectionPieceID));
        // The player's count may already include the finds: 5 with 2 found starts at 3, and two
        // landings bring it back to 5. If it does not include them yet, the result is held at 0 or
        // above.
        const int before = std::max(0, collection.amountOf(item) - found);
        _collectionPiecesGrid->addDefaultChicklet(ChickletCollectionItem::DataOf(*item, before));
    }
}

void Self::slideIn() {
    SoundPlayer::PlaySound("Meta/sliding_panel");
    moveAnchoredX(_panel, -700, 1).onComplete(this, [this] {
        ModalStack::WhenUncovered(this, [this] { afterSlideIn(); });
    });
}

void Self::afterSlideIn() {
    const auto cells = _collectionPiecesGrid->object().componentsBelow<ChickletCollectionItem>();
    Sequence last = Sequence::make();
    // Without cells the loop is skipped, and the empty sequence leads straight to `slideOut`.
    for (std::size_t i = 0; i < _collectionPieces.size() && !cells.empty(); ++i) {
        const auto row = std::ranges::find(_collectionItemRows, _collectionPieces[i].collectionPieceID, &TypeRow::id);
        // A piece whose row is not in the list flies to the first cell.
        const auto index = row == _collectionItemRows.end() ? 0 : row - _collectionItemRows.begin();
        // Flights start at 0, 0.5, 1 seconds and so on, and are built alike, so the one assigned
        // last also ends last.
        last = fly(_itemsCollected->cellParent().child(i), cells[std::size_t(index)]).delay(0.5f * float(i));
    }
    last.onComplete(this, [this] { slideOut(); });
}

Sequence Self::fly(const Ref<SceneObject> &flyer, const Ref<ChickletCollectionItem> &target) {
    const auto land = [target] {
        target->updateAmount(1);
        SoundPlayer::PlaySound("Meta/sfxPlayerCollection");
    };
    // The flyer takes the size of the cell it heads for, before it is scaled down on the way.
    flyer->transform().setSize(target->object().transform().rect().size());
    const Sequence flight = Sequence::make().call(this, [] { SoundPlayer::PlaySound("Meta/woosh"); });
    // The count goes up only after the arc. Then the flyer shrinks away while the cell swells to
    // 1.3 and settles back to 1.
    return ABAnimation::Anim_ArcDown(flight, flyer, target->object().transform().worldPosition(), 0.4f)
        .join(scale(flyer, 0.8f, 0.4f))
        .join(spin(flyer, 360, 0.4f))
        .call(this, land)
        .append(scale(flyer, 0, 0.25f))
        .join(scale(target, 1.3f, 0.25f))
        .append(scale(target, 1, 0.25f));
}

void Self::slideOut() {
    moveAnchoredX(_panel, 100, 1).onComplete(this, [this] { object().destroy(); });
    // Runs as the panel begins to leave, so what follows overlaps its last second.
    _onComplete();
}
