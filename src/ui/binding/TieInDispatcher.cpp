/*
 * Passes a data source through the interceptor, then raises it to the registered receivers and
 * keeps it for those that come later. The first dispatch also gathers the receivers; redispatch
 * only repeats the interception and the raise, starting from the source that was intercepted last.
 */
#include "ui/binding/TieInDispatcher.h"

#include "engine/object/Register.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/binding/TieInReceiver.h"

using namespace engine;

REGISTER(TieInDispatcher, Component) {
    field("targets", &TieInDispatcher::targets);
    field("_receivers", &TieInDispatcher::_receivers);
    method("redispatch", &TieInDispatcher::redispatch);
}

void TieInDispatcher::dispatch(TieInDataSource dataSource) {
    if (!_interceptor)
        _interceptor = object().component<IDispatchInterceptor>();
    dataSource = intercepted(dataSource);
    // Has to come before _lastDataSource is set. The search below runs only while that is empty,
    // and register_ would otherwise call each new receiver at once, and the raise would then call
    // it a second time.
    callReceivers();
    _lastDataSource = dataSource;
    targets.raise(dataSource);
}

void TieInDispatcher::redispatch() {
    if (!_lastDataSource)
        return;
    const TieInDataSource dataSource = intercepted(*_lastDataSource);
    _lastDataSource = dataSource;
    targets.raise(dataSource);
}

void TieInDispatcher::register_(Owner owner, std::function<void(TieInDataSource)> listener) {
    targets.listen(std::move(owner), listener);
    if (_lastDataSource)
        listener(*_lastDataSource);
}

bool TieInDispatcher::serves(const Ref<TieInReceiver> &receiver) const {
    if (_receivers.empty())
        return receiver->ownDispatcher().get() == this;
    return std::ranges::find(_receivers, receiver) != _receivers.end();
}

void TieInDispatcher::callReceivers() {
    // Later dispatches skip the search, as receivers created after the first one register
    // themselves. Listed receivers are offered each time, which addListener ignores once they
    // listen.
    const bool searches = _receivers.empty() && !_lastDataSource;
    for (const auto &receiver : searches ? object().componentsBelow<TieInReceiver>(true) : _receivers)
        if (receiver && (!searches || serves(receiver)))
            receiver->addListener(this);
}

// A cell that fails to set itself up still shows its data, and the list that it stands in goes on.
TieInDataSource TieInDispatcher::intercepted(TieInDataSource dataSource) {
    // If the interceptor throws, the assignment doesn't happen and the source that came in is
    // returned.
    if (_interceptor)
        guarded([&] { dataSource = _interceptor->process(dataSource); });
    return dataSource;
}
