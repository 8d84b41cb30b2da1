#pragma once

#include "engine/object/Ref.h"

#include <map>
#include <memory>
#include <vector>

class DrawPile;
class PlayArea;
class PlayCard;
class PlayPile;
class PowerupManager;

// The frame of an automatic player, for trying strategies on a running game: what it may use, its pace, and the moves
// that it can make. It chooses none by itself. Keep it in a shared pointer; it stops when that goes.
//
//     bot->useWildCards(false).setPocket({2, 5}).play();
class PellwickBot : public std::enable_shared_from_this<PellwickBot> {
public:
    struct BotStats {
        int cardsPlayed = 0;
        int deckCardsPlayed = 0;
        int pocketCardsPlayed = 0;
        int wildCardsPlayed = 0;
    };

    PellwickBot(std::shared_ptr<PlayArea> playArea, std::shared_ptr<DrawPile> drawPile,
                engine::Ref<PowerupManager> powerUpManager);

    PellwickBot &useWildCards(bool use);
    PellwickBot &wildCardsCount(int count); // 0 to 999
    PellwickBot &usePocket(bool use);
    PellwickBot &setPocket(const std::vector<int> &cards); // exactly these ranks
    PellwickBot &useRevealAll(bool use);

    void play() { makeMove(); }
    void makeMove(); // comes again at the bot's pace

    void drawCard();
    void playCard(const std::shared_ptr<PlayCard> &card);
    void usePocketCard(int number);
    void useWildCard();
    bool canUsePocketCard(int number) const;

    // Where a strategy would begin, look ahead and end.
    void initialize() {}
    void findLongestStreak() {}
    void quit() {}

private:
    bool _useWildCards = true;
    int _wildCards = 3;
    bool _usePocket = true;
    std::map<int, bool> _pocketCards; // by rank
    bool _useRevealAll = false;
    float _playSpeed = 0.5f; // seconds between moves
    std::vector<std::shared_ptr<PlayCard>> _playCards;
    std::shared_ptr<PlayArea> _playArea;
    std::shared_ptr<DrawPile> _drawPile;
    engine::Ref<PowerupManager> _powerUpManager;
    std::shared_ptr<PlayPile> _playPile;
};
