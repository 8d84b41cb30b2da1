#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/controls/TabControl.h"

// A tab of `ModalShopTabbed`. Its state is its place in the strip and whether it is selected; "state" in its data names
// the first one.
class ChickletShopTab : public TabControl::Tab, public IDispatchInterceptor {
    REGISTERED;

public:
    void setActive(bool active) override;
    TieInDataSource process(TieInDataSource data) override;
    void tapTab() { request(); }

private:
    struct StateLeftActive : MonoState {};
    struct StateLeftInactive : MonoState {};
    struct StateCentreActive : MonoState {};
    struct StateCentreInactive : MonoState {};
    struct StateRightActive : MonoState {};
    struct StateRightInactive : MonoState {};

    template <class Active, class Inactive> void switchBetween(bool active);
};
