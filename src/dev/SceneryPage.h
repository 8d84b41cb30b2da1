#pragma once

#include "ui/scenery/ThemeObjects.h"

class GridController;
class SharedBackground;

// The page dev/scenery: cards in front of the table's background, which a tap sends into a stampede and back.
class SceneryPage : public engine::Component {
    REGISTERED;

public:
    void started() override;

    void tapStampede();
    void tapCalm();
    void tapDeal();
    void tapStyleGuide();

private:
    void showTheme(bool isStampede);

    engine::Ref<GridController> _cards;
    ThemeObjects _calm;
    ThemeObjects _stampede;

    engine::Ref<SharedBackground> _background;
};
