/*
 * Fills one leaderboard row and plays the moves that the board asks of it. When points fly in,
 * receive() shrinks the score to nothing, so animateScore() has to follow, or the number stays
 * hidden.
 */
#include "postgame/leaderboard/ChickletAnimatedLeaderboard.h"

#include "core/creation/PlayerPicture.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "server/downloads/RemoteImageLoader.h"
#include "ui/animation/ABAnimation.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;

REGISTER(ChickletAnimatedLeaderboard, MonoChicklet) {
    field("_rank", &ChickletAnimatedLeaderboard::_rank).required();
    field("_score", &ChickletAnimatedLeaderboard::_score).required();
    field("_face", &ChickletAnimatedLeaderboard::_face).required();
}

TieInDataSource ChickletAnimatedLeaderboard::process(TieInDataSource row) {
    // The rows that `Climb` makes for the player carry "userid"; those that come from the server
    // have "objectid".
    const std::string id = row.getString(row.hasColumn("userid") ? "userid" : "objectid");
    const auto who = MarrowenAuthorityServer::Singleton().get<User>(id);
    RemoteImageLoader::LoadImage(_face, Helpers::imageURL(who));
    return row;
}

Ref<SceneObject> ChickletAnimatedLeaderboard::scoreObj() const {
    return &_score->object();
}

Sequence ChickletAnimatedLeaderboard::receive(const Movable &points) {
    return ABAnimation::Anim_SimpleMove(Sequence::make(), points, scoreObj(), 1)
        .join(scale(_score, 0, 0.3f))
        .append(scale(points, 0, 0.4f));
}

void ChickletAnimatedLeaderboard::animateScore(double value) {
    // Grows back to full size while it counts, which undoes the shrinking in receive().
    scale(_score, 1, 0.2f);
    _score->setValue(value);
}

void ChickletAnimatedLeaderboard::animateRank(double value) {
    _rank->setValue(value);
}
