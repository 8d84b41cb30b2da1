#pragma once

#include "core/states/MonoStateMachine.h"

// The base of every cell of a list. A `MonoTray` makes the cell from its template and hands the row to the
// `TieInDispatcher` on the cell's root. A cell that only shows columns needs no class of its own, just receivers:
//
//     <use template="ui/rowCell" name="chickletFriend">
//         <object name="name" at="fill"><Text style="name"/><TieInReceiver/></object>
//     </use>
//
// To add a cell that decides something or takes taps:
//
// 1. Derive from this class and from `IDispatchInterceptor`, beside the dialog that shows it.
//
//        class ChickletGift : public MonoChicklet, public IDispatchInterceptor {
//            REGISTERED;
//
//        public:
//            TieInDataSource process(TieInDataSource gift) override;
//            void tapClaim();
//
//        private:
//            struct StateReady : MonoState {};
//            struct StateClaimed : MonoState {};
//        };
//
// 2. Set the whole cell up in `process`, and `set` there what receivers shall show beside the row's columns. It runs
//    again when the cell is refreshed or comes out of a pool, so keep listeners in a `Subscription` member, which a new
//    one replaces. Tap handlers read the row with `lastDataSource()`.
// 3. List the tap handlers and states in `REGISTER(ChickletGift, MonoChicklet)`.
// 4. Write `assets/templates/chicklet/chickletGift.xml` on `ui/rowCell` or `ui/tile`, with one child for each state in
//    `_stateObjects`, and give it to a list: `<use template="ui/list" cell="chicklet/chickletGift"/>`.
class MonoChicklet : public MonoStateMachine {
    REGISTERED;

public:
    ~MonoChicklet() override;

    // A child by its name, or one further below as "name/name"; null when there is none.
    Object find(std::string_view name) const { return object().child(name); }
    template <class T> engine::Ref<T> find(std::string_view name) const {
        const Object child = find(name);
        return child ? child->component<T>() : nullptr;
    }

    void wasAddedToTray() { onAddedToTray.raise(); }

    // Each time that a list takes the cell in, after it has got its data.
    engine::Event<> onAddedToTray;
};
