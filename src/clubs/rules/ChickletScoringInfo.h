#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MonoTray;

// One day of the club event, a row of "club_collection_points": what each collection turned in on it earns. When it is
// the "currentDay", it stands out, and so do its points at "currentIndex".
class ChickletScoringInfo : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource day) override;

private:
    engine::Ref<MonoTray> _gridOfScores;
};
