#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Text;
}
class SharedPuzzlePiece;
class User;

// A piece of which the player has copies to spare, and how many. On the puzzle's screen a tap gives one to a friend.
// Its data is the player's row of the piece; with "empty" in it, the cell waits for the piece to fly in.
class ChickletPuzzlePieceExtra : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;

    bool empty() const { return isIn<StateEmpty>(); }
    int index() const { return _index; }

    void updateCounter();
    void showPeice();
    void tapMe();
    void onSelect(const User &who);

private:
    struct StateEmpty : MonoState {};
    struct StateNormal : MonoState {};

    bool isInDialog() const;
    void doSend();
    void afterSend(const std::string &recipient);

    engine::Ref<engine::Text> _title;
    engine::Ref<engine::Text> _text;
    Object _holder;

    std::shared_ptr<MarrowenRow> _row;
    int _collectionType = 0;
    int _index = 0;
    engine::Ref<SharedPuzzlePiece> _art;
};
