#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/controls/TabControl.h"

class ModalChristmasEvent;

namespace engine {
class LayoutElement;
}

// The tab of one stage of the advent calendar. It is larger while selected, and can't be chosen while the tree waits to
// be decorated.
class ChickletAdventTab : public TabControl::Tab, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource dataSource) override;
    void setActive(bool active) override;
    void tapTab();

    int tabId() const { return _tabId; }
    void setTabId(int tabId) { _tabId = tabId; }

private:
    struct StateActive : MonoState {};
    struct StateInactive : MonoState {};

    engine::Ref<engine::LayoutElement> _layoutElement;
    engine::Ref<ModalChristmasEvent> _modalChristmasEvent;
    int _tabId = 0;
};
