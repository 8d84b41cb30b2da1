#pragma once

#include "events/panels/EventPanel.h"

class MonoTray;

// The panel of a goal that all players work towards together: a bar of their summed score, with a mark and a reward for
// each tier. It asks the server for the sum once.
class SharedGlobalCollectionEvent : public EventPanel {
    REGISTERED;

protected:
    void showEvent() override;

private:
    void setTierPlacements();
    void progressBarDisplay(const ServerRequest &request);

    Object _progressbarFrame;
    engine::Ref<MonoTray> _progressTray;
    engine::Ref<MonoTray> _rewardsTray;
    engine::Ref<engine::Image> _fillbar;
    engine::Ref<engine::Text> _currentScore;
    double _maxScore = 0; // of the top tier
};
