#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/object/Component.h"
#include "ui/binding/TieInDataSource.h"

class IDispatchInterceptor;
class TieInReceiver;

// Takes the data for a cell or dialog and hands it to the `TieInReceiver`s that show it. An `IDispatchInterceptor` on
// the same object sees it first. Unless `_receivers` lists them, its receivers are all that lie below it, hidden ones
// too, and have no nearer dispatcher:
//
//     <object name="cell">
//         <TieInDispatcher/>
//         <object name="title"><Text/><TieInReceiver/></object>
//     </object>
class TieInDispatcher : public engine::Component {
    REGISTERED;

public:
    using TieInDispatch = engine::BoundEvent<TieInDataSource>;

    void dispatch(TieInDataSource dataSource);
    // Shows the last data source again, after the interceptor has seen it again. Nothing before the first dispatch.
    void redispatch();
    // Adds a listener to `targets`, and calls it at once if something was dispatched before.
    void register_(engine::Owner owner, std::function<void(TieInDataSource)> listener);

    // After interception; nothing before the first dispatch.
    const std::optional<TieInDataSource> &lastDataSource() const { return _lastDataSource; }

    // Whether that receiver is one of its own.
    bool serves(const engine::Ref<TieInReceiver> &receiver) const;

    TieInDispatch targets;

private:
    void callReceivers();
    TieInDataSource intercepted(TieInDataSource dataSource);

    std::optional<TieInDataSource> _lastDataSource;
    std::vector<engine::Ref<TieInReceiver>> _receivers;
    engine::Ref<IDispatchInterceptor> _interceptor;
};
