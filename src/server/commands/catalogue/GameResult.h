#pragma once

#include "data/player/CollectionItem.h"

#include <string>
#include <vector>

// What a finished game reports: `Server::GameAfterWin({.points = 1200, .coinsFound = 40}, callback)`.
struct GameResult {
    int points = 0;
    int chest = 0;
    int cardsRemaining = 0;   // after a win only
    int quickDrawRewards = 0; // after a win only
    int lossReason = 0;       // after a loss only

    int coinsFound = 0;
    std::string streakReward = "[]";   // an expression as JSON
    std::string powerupRewards = "[]"; // an expression as JSON
    std::vector<CollectionItem> collectionPieces = {};

    int streakOne = 0;
    int stampedeMode = 0;
    int gemsSpent = 0;
    int coinsSpent = 0;
    int pocketCardsUsed = 0;
    int wildCardsUsed = 0;
    int undosUsed = 0;
    int otherPowerupsUsed = 0;
    int quickDrawsUsed = 0;

    std::string started = {}; // what the server calls the game; without it the report is of whatever game runs
};
