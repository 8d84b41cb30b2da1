#include "game/views/SharedCard.h"

#include "clubs/event/ModalClub.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/layout/ContentFitter.h"
#include "engine/layout/LayoutElement.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "game/cards/NumSuit.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

REGISTER(SharedCard, MonoStateMachine) {
    field("_suitImage", &SharedCard::_suitImage).required();
    field("greyedOutImages", &SharedCard::greyedOutImages);
    field("_cardFront", &SharedCard::_cardFront).required();
    field("_overlay", &SharedCard::_overlay).required();
    field("cornerImage", &SharedCard::cornerImage).required();
    field("valueImage", &SharedCard::valueImage).required();
    field("valueSize", &SharedCard::valueSize).required();
    field("_shrinkSpeed", &SharedCard::_shrinkSpeed);
    field("_shrinkScale", &SharedCard::_shrinkScale);
    field("_backImage", &SharedCard::_backImage).required();
    state<StateFront>("StateFront");
    state<StateBack>("StateBack");
}

namespace {

Static<glm::vec2> _layoutValue; // the size of the large rank, once the settings have named one

// Rows of "power_up_cards". The face of a pocket card follows at its rank + 1.
constexpr int powerupBack = 1;
constexpr int wildFace = 2;

std::string spriteOf(const std::shared_ptr<TypeRow> &row) {
    return row ? row->getString("sprite") : std::string();
}

std::shared_ptr<TypeRow> rankRow(int rank, Suit suit) {
    const std::string_view type = suit == Suit::Diamonds || suit == Suit::Hearts ? "Red" : "Black";
    if (const auto table = TypeSelect::Select("card_values"))
        for (const auto &row : *table)
            if (row->getInt("value") == rank && row->getString("type") == type)
                return row;
    return nullptr;
}

} // namespace

Ref<SharedCard> SharedCard::Make(Suit suit, int value, bool faceUp) {
    const auto card = Helpers::create<SharedCard>("shared/SharedCard");
    card->make(suit, value, faceUp);
    return card;
}

void SharedCard::make(Suit suit, int value, bool faceUp) {
    setFlip(faceUp);
    updateCardValue(NumSuit(value, suit));
    sizeLargeRank();
    if (const auto me = Game::Me())
        listen(me->getRowSet("users")->onUpdate, [this](const auto &) { followCardBack(); });
}

// The player may choose another one in the middle of a game.
void SharedCard::followCardBack() {
    if (Game::Me()->getInt("card_back") != _shownBack)
        updateCardValue(NumSuit(_num, _suit));
}

void SharedCard::sizeLargeRank() {
    if (*_layoutValue == glm::vec2(0))
        *_layoutValue = Helpers::settingVector2(SettingId::SizeOfLargeRank);
    if (*_layoutValue == glm::vec2(0))
        return;
    valueSize->setPreferredWidth(_layoutValue->x);
    valueSize->setPreferredHeight(_layoutValue->y);
    const auto fitter = valueSize->object().add<ContentFitter>();
    fitter->setFitsWidth(true);
    fitter->setFitsHeight(true);
}

void SharedCard::setFlip(bool faceUp) {
    if (faceUp)
        toState<StateFront>();
    else
        toState<StateBack>();
}

void SharedCard::updateCardValue(const NumSuit &card) {
    if (card.cardNum() == -1)
        return;
    _num = card.cardNum();
    _suit = card.suit();
    _shownBack = Game::Me() ? Game::Me()->getInt("card_back") : 0;
    const bool isPowerup = _suit == Suit::Wild || _suit == Suit::Pocket;
    showRank(!isPowerup);

    TieInDataSource pictures;
    if (isPowerup) {
        pictures.set("cardFront",
                     spriteOf(TypeSelect::Select("power_up_cards", _suit == Suit::Wild ? wildFace : _num + 1)));
        pictures.set("cardBack", spriteOf(TypeSelect::Select("power_up_cards", powerupBack)));
    } else {
        pictures.set("cardFront", "sprites/cards/cardFronts/raw/card_front");
        pictures.set("cardBack", spriteOf(Game::Me() ? Game::Me()->cardBack() : nullptr));
    }
    object().component<TieInDispatcher>()->dispatch(pictures);
}

// With the suit's symbol.
void SharedCard::showRank(bool shown) {
    const auto rank = shown ? rankRow(_num, _suit) : nullptr;
    const auto show = [&](const Ref<Image> &image, std::string_view sprite, std::string_view ink) {
        image->setEnabled(rank != nullptr);
        if (!rank)
            return;
        Helpers::spriteFromBundleAtlas(image, rank->getString(sprite));
        image->setColour(Colour::parse(rank->getString(ink)).value_or(white).withAlpha(image->alpha()));
    };
    show(cornerImage, "sprite_small", "ink_small");
    show(valueImage, "sprite", "ink");
    const float scale = rank ? rank->getFloat("scale") : 0;
    valueImage->object().transform().setScale(scale > 0 ? scale : 1);
    const bool suitShown = shown && (!Helpers::settingBool(SettingId::NoSuitsOnCards, false) || ModalClub::IsOpen());
    _suitImage->object().setActive(suitShown);
    if (suitShown)
        Helpers::SetContent(_suitImage, spriteOf(TypeSelect::Select("club_stacks", int(_suit) + 1)));
}

void SharedCard::setOverlay(const Object &overlay) {
    overlay->setParent(_overlay, false);
}

// The ranks keep their ink.
void SharedCard::setGreyedOut(bool greyedOut) {
    const float alpha = greyedOut ? 0.5f : 1;
    for (const auto &image : greyedOutImages)
        image->setColour(white.withAlpha(alpha));
    cornerImage->setAlpha(alpha);
    valueImage->setAlpha(alpha);
}

void SharedCard::setScale(bool shrink) {
    scale(this, shrink ? _shrinkScale : 1, _shrinkSpeed);
}

void SharedCard::setContainer(const Object &container) {
    object().setParent(container, false);
    Transform &place = object().transform();
    place.setPivot({0.5f, 0.5f});
    place.setAnchors({0, 0}, {1, 1});
    place.setOffsets({0, 0}, {0, 0});
    place.setScale(1);
}

void SharedCard::setColor(const Colour &color) {
    tint(_cardFront, color, 0.5f);
}

std::string SharedCard::inWords() const {
    static constexpr std::array suits{"Diamonds", "Clubs", "Hearts", "Spades", "Wild", "Pocket"};
    return isIn<StateFront>() ? std::to_string(_num) + " of " + suits.at(std::size_t(_suit)) : "back";
}
