#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MLDisplay;

// A player or club in an event's standings: place, name, score and, for the first three, medal and prize. A tap opens
// the competitor's card.
class ChickletLeaderboardEvent : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource line) override;
    void tapMe();

private:
    void describePlace(TieInDataSource &line);
    void setPrize(int eventType, int cohort);

    engine::Ref<MLDisplay> _mlDisplay;
    Object _mlArea;
    std::string _id; // of the player or the club
    bool _club = false;
};
