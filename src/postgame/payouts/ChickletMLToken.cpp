/*
 * Shows one price or reward in a cell and flies it to its receiver. `setToken` finds the table row
 * behind the token, derives the picture, the name and the amount from it, and hands them to the
 * bound views through `TieInDispatcher`; flight, sound and taps later work from these stored
 * fields. A piece of a puzzle differs: its name comes from its collection, its picture from a
 * currency, and `SharedPuzzleExchange` can take over its flight. A row that isn't found leaves
 * texts empty but doesn't stop the cell.
 */
#include "postgame/payouts/ChickletMLToken.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/ui/Button.h"
#include "engine/value/Json.h"
#include "events/puzzles/Puzzle.h"
#include "events/puzzles/SharedPuzzleExchange.h"
#include "game/powerups/info/ModalPowerUpDescription.h"
#include "ui/animation/ABAnimation.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/Localization.h"

using namespace engine;

namespace {

constexpr int mostIcons = 10;
constexpr Localization::FixedText puzzlePieceName{"PUZZLE_PIECE_NAME"};

// Empty without the row or the column: the tables of items differ in what they tell.
std::string textOf(const std::shared_ptr<TypeRow> &item, std::string_view column) {
    return item && item->hasColumn(column) ? item->getString(column) : "";
}

// The column holds a path, or a list of paths of which one is played.
void playSoundOf(const std::shared_ptr<TypeRow> &item) {
    // A text that begins with a square bracket is read as a JSON list; an empty text or an empty
    // list plays nothing.
    const std::string audio = textOf(item, "atob_audio");
    std::vector<std::string> paths;
    if (audio.starts_with('['))
        for (const Value &path : json::decode(audio).list())
            paths.push_back(convert::toText(path));
    else if (!audio.empty())
        SoundPlayer::PlaySound(audio);
    if (!paths.empty())
        SoundPlayer::PlayRandomSound(paths);
}

bool isInLobby() {
    return Game::Context() && Game::Context()->name() == "contextMain";
}

} // namespace

REGISTER(ChickletMLToken, MonoChicklet) {
    // Not required: the code tests it before use, and without it the icons start from the cell
    // itself.
    field("_aToBFrom", &ChickletMLToken::_aToBFrom);
    method("doAtoB", &ChickletMLToken::doAtoB);
    method("tapMe", &ChickletMLToken::tapMe);
    method("playSound", &ChickletMLToken::playSound);
}

// --- Showing ---

void ChickletMLToken::setToken(const std::shared_ptr<MarrowenMLLeaf> &token) {
    if (!token)
        return;
    _token = token;
    // The order matters, since each step reads what earlier ones stored: the name needs the row,
    // and the dispatch needs the name and the sprite. A null token has left all of it as it was.
    setTokenDetermineData();
    setTokenDetermineOrientation();
    setTokenDetermineName();
    setTokenDispatch();
}

double ChickletMLToken::target() const {
    return _token ? _token->target() : 0;
}

std::string ChickletMLToken::entry(std::string_view key) const {
    if (const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(_token); cell && key == "rowKey")
        return cell->rowKey(); // which may be worked out
    return _token ? convert::toText(_token->data()[key]) : "";
}

void ChickletMLToken::setTokenDetermineData() {
    const bool addsRow = entry("type") == "row";
    const std::string key = addsRow ? convert::toText(_token->data()["data"]["type"]) : entry("rowKey");
    // What is kept for each event or piece has a key such as "12|3": the item 12.
    const std::size_t bar = key.find('|');
    _isPuzzlePiece = !addsRow && entry("rowSet") == "collection_pieces";
    const std::string tableName = _isPuzzlePiece ? "collections" : entry("rowSet");
    const auto table = TypeSelect::Select(tableName);
    // Without a bar, `find` gives `npos` and the whole key is used.
    _type = table ? table->row(key.substr(0, bar)) : nullptr;
    if (!_type)
        log::warning("a price or reward names the row \"" + key + "\" of " + tableName + ", which doesn't exist");

    const auto pictured = _isPuzzlePiece ? TypeSelect::Select("currencies", Currency::PuzzlePieces) : _type;
    _sprite = textOf(pictured, "sprite");
    if (_isPuzzlePiece) {
        const std::string rest = bar == std::string::npos ? "" : key.substr(bar + 1);
        _collectionType = reading::integer(key.substr(0, bar));
        // The key "12|3|x" leaves "3|x" and so gives the index 3; a negative index becomes 0.
        _index = std::max(0, reading::integer(rest.substr(0, rest.find('|'))));
        _coord = Puzzle::puzzleIndexToName(_index);
    }
}

void ChickletMLToken::setTokenDetermineOrientation() {
    if (textOf(_type, "icon_orientation") != "Card" || !_aToBFrom || !_aToBFrom->transform().isRect())
        return;
    Transform &icon = _aToBFrom->transform();
    // The icon spans the middle 80 percent of its parent: in one 200 wide, from 20 to 180. The
    // offsets are set to zero so that the anchors alone decide its size.
    icon.setAnchors(glm::vec2(0.1f), glm::vec2(0.9f));
    icon.setOffsets(glm::vec2(0), glm::vec2(0));
    icon.setAngle(45);
}

void ChickletMLToken::setTokenDetermineName() {
    _name = textOf(_type, "name");
    if (_isPuzzlePiece)
        _name = LocalizationLoader::GetLocalized(puzzlePieceName, {_name, _coord});
}

void ChickletMLToken::setTokenDispatch() {
    _amount = target();
    // A piece gets no plural, because the one in its row would belong to the collection.
    const std::string plural = _isPuzzlePiece ? "" : textOf(_type, "name_plural");
    TieInDataSource data = _type ? TieInDataSource(_type) : TieInDataSource();
    data.set("sprite", _sprite);
    data.set("glintMask", _sprite);
    data.set("amount", Helpers::Grouped(_amount));
    data.set("canAfford", _token->canAfford());
    data.set("name", _name);
    data.set("caption", _amount == 1 || plural.empty() ? _name : plural);
    if (const auto dispatcher = object().component<TieInDispatcher>())
        dispatcher->dispatch(data);
}

// --- Flying ---

void ChickletMLToken::aToB(Callback callback, float speed) {
    // What is called `speed` here is the duration in `atob`.
    atob(std::move(callback), nullptr, false, "", speed, false, mostIcons, false);
}

void ChickletMLToken::doAtoB() {
    // Here a piece goes to the exchange in any context, while `atob` sends it there only in the
    // lobby.
    if (_isPuzzlePiece)
        SharedPuzzleExchange::MakeAnimationOnly([] {}, _collectionType, _index);
    else
        aToB(nullptr, 1);
}

void ChickletMLToken::atob(Callback callback, Callback, bool, std::string_view, float duration, bool, int,
                           bool resetAtob) {
    if (!callback)
        callback = [] {};
    // A repeated request doesn't fly again but still calls back, so that a caller who waits for it
    // can go on.
    if (std::exchange(_atobed, true))
        return callback();
    if (_isPuzzlePiece && isInLobby())
        return SharedPuzzleExchange::MakeAnimationOnly(std::move(callback), _collectionType, _index);
    flyIcons(std::move(callback), duration);
    _atobed = !resetAtob;
}

// The icons outlive the cell.
void ChickletMLToken::flyIcons(Callback callback, float duration) {
    const std::string receiver = textOf(_type, "atob_receiver");
    // It captures copies and not `this`, since the cell may be gone when an icon lands. The flag
    // is shared because copies of this function have to agree on which landing was the first: only
    // that one makes the sound.
    const auto land = [receiver, item = _type, isFirst = std::make_shared<bool>(true)](const Object &icon) {
        if (icon)
            icon->destroy();
        if (const Object catcher = Scene::find(receiver))
            catcher->send("catchIcon");
        if (std::exchange(*isFirst, false))
            playSoundOf(item);
    };
    // An amount of 250 gives 10 icons, 3 gives 3, and a fraction below 1 gives none. Clamping
    // before the cast keeps a huge amount from overflowing the `int`.
    const int icons = int(std::clamp(_amount, 0.0, double(mostIcons)));
    // The caller's callback is tied to nobody, so that it doesn't depend on the cell; removing the
    // cell is tied to the cell.
    ABAnimation::Burst_Sprite(Sequence::make(), ABAnimation::Anim_BurstSuck, _sprite, _aToBFrom ? _aToBFrom : &object(),
                              receiver, icons, duration, 0.1f, 1, land)
        .onComplete(nobody, std::move(callback))
        .onComplete(this, [this] { object().destroy(); });
}

void ChickletMLToken::playSound() {
    if (_type && !_type->hasColumn("atob_audio"))
        log::warning("Couldn't find atob_audio in " + std::string(_type->tableName()) + "(" +
                     std::to_string(_type->id()) + ").");
    playSoundOf(_type);
}

// --- Taps ---

void ChickletMLToken::setCallback(Callback callback) {
    // In a cell without a button below it the callback is dropped.
    if (const auto button = object().componentBelow<Button>())
        button->click.listen(this, std::move(callback));
}

void ChickletMLToken::tapMe() {
    if (!_type || entry("type") != "cell")
        return;
    const std::string rowSet = entry("rowSet");
    // The range holds as long as the ids of the packs follow each other in `Currency`.
    if (rowSet == "currencies" && _type->id() >= Currency::CommonPacks && _type->id() <= Currency::EpicPacks)
        keepInFront(*ModalPowerUpDescription::Make(_name, _sprite));
    else if (rowSet == "currencies" || rowSet == "power_ups" || rowSet == "trophies")
        keepInFront(*ModalMessage::Make(_name + "\n\n" + textOf(_type, "description"), nullptr, true, {}, _sprite));
}

// A payout or a question lies in front of the layer on which dialogs open.
void ChickletMLToken::keepInFront(MonoModal &dialog) const {
    using enum CanvasManager::Layer;
    // Only a cell that itself lies in the top layer lifts its dialog; elsewhere the dialog stays
    // where it opened.
    if (object().isBelow(*CanvasManager::GetLayerQuiet(TopMost)))
        TransformExtensions::SetCanvasLayer(dialog.object(), TopMost);
}
