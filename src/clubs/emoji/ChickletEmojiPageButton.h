#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class ModalPickEmoji;

// Turns the emoji picker to one of its pages. Its data has "pickEmoji", "index" and "icon".
class ChickletEmojiPageButton : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void showPage(int shownPage); // marks the button if that is its own
    void tapPage();

private:
    Object _mark;
    int _index = 0;
    engine::Ref<ModalPickEmoji> _pickEmoji;
};
