/*
 * Fills an event panel with the collected amount and two parallel trays, one of reward cells and
 * one of bar pieces, then scrolls to the milestone that matters now. `eventRuns` either shows the
 * event at once or waits for the player to join. `showEvent` then reads the event's type and the
 * collector's amount. The amount and the start of the run must be known before
 * `setMilestonePlacements`, which computes the cells and the scroll target from them.
 */
#include "progression/milestones/SharedSingleItemPanel.h"

#include "clubs/joining/ModalAllianceSearch.h"
#include "clubs/membership/Alliance.h"
#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/panels/ModalEvents.h"
#include "progression/milestones/RewardMilestones.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(SharedSingleItemPanel, EventPanel) {
    field("_fillBarTray", &SharedSingleItemPanel::_fillBarTray).required();
    field("_progresstray", &SharedSingleItemPanel::_progresstray).required();
    field("_currentScoreText", &SharedSingleItemPanel::_currentScoreText).required();
    field("_collectedScore", &SharedSingleItemPanel::_collectedScore).required();
    field("_progressBar", &SharedSingleItemPanel::_progressBar).required();
    field("_playButton", &SharedSingleItemPanel::_playButton).required();
    field("_trayCanvasGroup", &SharedSingleItemPanel::_trayCanvasGroup).required();
    method("tapButton", &SharedSingleItemPanel::tapButton);
}

namespace {

// Gives an empty path when the table or a row for the collection is missing.
std::string pictureOfItem(int collection) {
    const auto items = TypeSelect::Select("collection_items");
    const auto item = items ? items->where("collection_id", "=", collection)->first() : nullptr;
    return item ? item->getString("sprite") : "";
}

// In the row that the first token of the track's progress names.
int amountOf(const MarrowenObject &collector, int trackId, std::string_view column) {
    // Each step may come back null, for a missing track, a first token that isn't a leaf cell or
    // an absent row set, and the amount is then 0.
    const auto track = TypeSelect::Select("reward_milestones", trackId);
    const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(
        track ? Helpers::FirstToken(track->getMML("progress_ml")) : nullptr);
    const auto rows = cell ? collector.getRowSet(cell->rowSet()) : nullptr;
    return rows ? rows->getOrCreate({cell->rowKey()})->getInt(column) : 0;
}

} // namespace

// A panel that has seen its event begin waits until the player has joined it, but not for long: the join may be
// refused, and a player without a club never joins a club's event.
void SharedSingleItemPanel::eventRuns() {
    constexpr float longestWait = 3;
    // Kept in a field because the score text and the scroll target are chosen by it later.
    _eventJustStarted = _eventStartCallback != nullptr;
    if (!_eventJustStarted || _eve->hasJoin())
        return EventPanel::eventRuns();
    // The join and the time limit share this one wrapped call, so whichever comes second doesn't
    // show the panel again.
    const auto show = once([this] { showRunning(); });
    _joining = _eve->onJoined.add(this, show);
    _joinTimeLimit = after(longestWait, this, show);
    // Comes last, so that a join it brings about finds the listener already in place.
    _eventStartCallback();
}

// Ends both waits of `eventRuns`; otherwise a late join or the time limit could still show a panel
// that was closed.
void SharedSingleItemPanel::close() {
    EventPanel::close();
    _joining.end();
    _joinTimeLimit.cancel();
}

void SharedSingleItemPanel::showEvent() {
    if (const auto &type = _eve->type()) {
        _rewardMilestoneType = type->getInt("reward_milestones");
        _eventObject = type->getString("object");
    }
    eventEndAction([this] { _trayCanvasGroup->setInteractable(false); });
    _collectiblePath = pictureOfItem(_eve->subType());
    Helpers::SetContent(_collectedScore, _collectiblePath);

    // The player's and the club's amounts stand in different columns. Without a club the score and
    // the start of the run keep their initial 0, and the ladder is still built.
    if (_eventObject == "user")
        showCollected(Game::Me(), "amount");
    else if (const auto club = Game::Me()->alliance())
        showCollected(club, "c");
    else
        showWithoutClub();
    setMilestonePlacements();
    after(0.4f, this, [this] { scrollToCurrentMilestone(); });
}

void SharedSingleItemPanel::showCollected(const std::shared_ptr<MarrowenObject> &collector, std::string_view column) {
    _currentScore = amountOf(*collector, _rewardMilestoneType, column);
    // Just the text starts at 0 for a new event; `_currentScore` keeps the amount read, and the
    // bars are computed from that.
    _currentScoreText->setText(Helpers::Grouped(_eventJustStarted ? 0 : _currentScore));
    _eventStart = RewardMilestones::OwnRow(_rewardMilestoneType, collector)->getInt("start_time");
}

void SharedSingleItemPanel::showWithoutClub() {
    _currentScoreText->setText("0");
    _description->setText(clubAdvice());
    _textButton->setText(LocalizationLoader::GetLocalized("Source.JOIN_CLUB"));
    // The button stays as the way to a club. Otherwise the bar takes its place.
    if (Helpers::FeatureIsUnlocked(Feature::Clubs) && mayJoinClub())
        return;
    _progressBar->setActive(true);
    _playButton->setActive(false);
}

void SharedSingleItemPanel::setMilestonePlacements() {
    RewardMilestones::TypeRows rows = RewardMilestones::TargetRows(_rewardMilestoneType);
    // Highest target first, so place 0 is the top of the ladder and the next lower target is at
    // `place + 1`.
    std::ranges::stable_sort(rows, std::greater(), [](const auto &row) { return row->getInt("target"); });
    // Claims of an earlier run don't count.
    const auto own = RewardMilestones::OwnRow(_rewardMilestoneType);
    // With a start of 1000, a claim at 900 or at 1000 gives 0, and one at 1001 counts.
    const int lastClaim = _eventStart < own->getInt("last_claim_time") ? own->getInt("last_claim") : 0;

    for (std::size_t place = 0; place < rows.size(); ++place) {
        const bool isLowest = place + 1 == rows.size();
        const int target = rows[place]->getInt("target"), below = isLowest ? 0 : rows[place + 1]->getInt("target");
        // Each bar covers the stretch from the next lower target to its own. With targets 100, 50
        // and 20 and a score of 60, the goals are 50, 30 and 20 and the current values 10, 40 and
        // 60. The current value can thus exceed the goal, and it is negative for a stretch not yet
        // reached.
        const ValueMap stretch{{"goal", target - below},
                               {"current", _currentScore - below},
                               {"target", target},
                               {"claimed", lastClaim >= target}};
        TieInDataSource rung(stretch), bar(stretch);
        rung.set("collectible", _collectiblePath);
        rung.set("payout", rows[place]->getRaw("payout"));
        rung.set("milestoneType", _rewardMilestoneType);
        rung.set("event_id", _eve->id());
        // Both trays get one cell per pass, so equal indexes belong to the same milestone.
        _progresstray->addDefaultChicklet(rung);
        bar.set("last", isLowest);
        // A ladder with a single rung counts as last, not as first.
        bar.set("first", place == 0 && !isLowest);
        _fillBarTray->addDefaultChicklet(bar);
        // The last place that passes wins, which is the lowest unclaimed one: with targets 100, 50
        // and 20 and a last claim of 20 that is index 1. If all are claimed it is the top, and for
        // an event that has just started the bottom.
        if (place == 0 || lastClaim < target || _eventJustStarted)
            _chickletIndex = int(place);
    }
}

void SharedSingleItemPanel::onFocus() {
    if (hasStarted())
        scrollToCurrentMilestone();
}

void SharedSingleItemPanel::scrollToCurrentMilestone() {
    // The exchange stands last in the condition, so a call without a target or on an inactive
    // object doesn't use up the single scroll. `onFocus` can then make up for it.
    if (_chickletIndex >= 0 && object().isActive() && !std::exchange(_scrolling, true))
        _progresstray->scrollToChicklet(_chickletIndex, MonoTray::PlacementType::Center, nullptr, true, 1);
}

void SharedSingleItemPanel::tapButton() {
    // The club is looked up again at the tap, since it may have changed after the panel was
    // filled.
    if (_eventObject != "alliance" || Game::Me()->alliance())
        return tapPregame();
    if (!mayJoinClub()) {
        ModalMessage::Make(clubAdvice(), nullptr, true);
        return;
    }
    ModalStack::Show(ModalAllianceSearch::Make());
    ModalEvents::CloseOpen();
}
