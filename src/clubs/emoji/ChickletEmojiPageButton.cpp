/*
 * Takes its page index and the picker from its data, and on a tap asks the picker for that page.
 */
#include "clubs/emoji/ChickletEmojiPageButton.h"

#include "clubs/emoji/ModalPickEmoji.h"
#include "engine/object/Register.h"

REGISTER(ChickletEmojiPageButton, MonoChicklet) {
    field("_mark", &ChickletEmojiPageButton::_mark).required();
    method("tapPage", &ChickletEmojiPageButton::tapPage);
}

TieInDataSource ChickletEmojiPageButton::process(TieInDataSource data) {
    _index = data.getInt("index");
    _pickEmoji = data.get<engine::Ref<ModalPickEmoji>>("pickEmoji");
    return data;
}

void ChickletEmojiPageButton::showPage(int shownPage) {
    // While the picker leafs through the whole sheet it passes -1, which clears the mark on every
    // button.
    _mark->setActive(shownPage == _index);
}

void ChickletEmojiPageButton::tapPage() {
    _pickEmoji->setPage(_index);
}
