/*
 * Shows sprites in one set of cells that all pages share, fed by a page of the template or by a
 * stretch of the whole sheet. Make() has to set the field before fill(), which hands it to each
 * cell as it builds them. After that, setPage() and tapPage() only choose sprites, and show()
 * spreads them over the cells and updates the page buttons. The cells write to the field
 * themselves, while the picker just mirrors its text in the preview.
 */
#include "clubs/emoji/ModalPickEmoji.h"

#include "clubs/chat/SharedChatClient.h"
#include "clubs/emoji/ChickletEmoji.h"
#include "clubs/emoji/ChickletEmojiPageButton.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/text/TextSprites.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

namespace {

constexpr int spritesOfLeaf = 50, fewestOfLeaf = 28;

std::vector<Ref<Sprite>> spritesOf(const EmojiPage &page) {
    std::vector<Ref<Sprite>> sprites;
    for (const std::string &name : page.unicodes)
        sprites.push_back(TextSprites::named(name));
    return sprites;
}

Ref<Sprite> iconOf(const EmojiPage &page) {
    // A negative index becomes a huge one through the cast, so it ends at the page's icon just
    // like an index past the end.
    const auto index = std::size_t(page.buttonSpriteIndex);
    const auto sprite = index < page.unicodes.size() ? TextSprites::named(page.unicodes[index]) : nullptr;
    return sprite ? sprite : page.icon;
}

} // namespace

REGISTER(EmojiPage, Registered) {
    field("name", &EmojiPage::name);
    field("buttonSpriteIndex", &EmojiPage::buttonSpriteIndex);
    field("unicodes", &EmojiPage::unicodes);
    field("icon", &EmojiPage::icon);
}

REGISTER(ModalPickEmoji, MonoModal) {
    field("_emojiTray", &ModalPickEmoji::_emojiTray).required();
    field("_pageTray", &ModalPickEmoji::_pageTray).required();
    field("_preview", &ModalPickEmoji::_preview).required();
    field("_generatedEmojiPages", &ModalPickEmoji::_generatedEmojiPages);
    field("_startingPageIndex", &ModalPickEmoji::_startingPageIndex);
    method("tapPage", &ModalPickEmoji::tapPage);
}

Ref<ModalPickEmoji> ModalPickEmoji::Make(const Ref<InputField> &inputField, bool isChat) {
    const auto picker = open<ModalPickEmoji>("modal/modalPickEmoji");
    picker->_inputField = inputField;
    picker->_isChat = isChat;
    picker->fill();
    return picker;
}

void ModalPickEmoji::fill() {
    int index = 0;
    for (const EmojiPage &page : _generatedEmojiPages) {
        _pageTray->addDefaultChicklet(ValueMap{
            {"pickEmoji", Value::of(Ref(this))}, {"index", index++}, {"icon", Ref<engine::Object>(iconOf(page))}});
        // Adds only the cells that are still lacking, so the longest page sets their number: pages
        // of 30, 50 and 40 emoji give 50 cells.
        while (_emojiChicklets.size() < page.unicodes.size())
            _emojiChicklets.push_back(_emojiTray->addDefaultChicklet(ValueMap{{"input", Value::of(_inputField)}})
                                          ->component<ChickletEmoji>());
    }
    setPage(_startingPageIndex);
    if (!_inputField)
        return;
    _preview->setText(_inputField->text());
    listen(_inputField->change, [this](const std::string &text) { _preview->setText(text); });
}

void ModalPickEmoji::setPage(int pageNum) {
    // The cast makes a negative number fail this test too; a page that doesn't exist leaves the
    // picker as it is.
    if (std::size_t(pageNum) < _generatedEmojiPages.size())
        show(spritesOf(_generatedEmojiPages[std::size_t(pageNum)]), pageNum);
}

void ModalPickEmoji::tapPage(int dir) {
    const Sprites sheet = TextSprites::allEmoji();
    const int first = _index + spritesOfLeaf * dir;
    // A leaf needs at least 28 sprites. From 50, a step forward goes to 100 if the sheet has 130,
    // since 30 remain, but is refused if it has 120.
    if (first < 0 || first + fewestOfLeaf > std::ssize(sheet))
        return;
    _index = first;
    show({sheet.begin() + first, sheet.end()}, -1);
}

void ModalPickEmoji::show(const Sprites &sprites, int page) {
    // Cells beyond the end of the list get null, which hides them; sprites beyond the last cell
    // are not shown.
    for (std::size_t i = 0; i < _emojiChicklets.size(); ++i)
        _emojiChicklets[i]->updateSprite(i < sprites.size() ? sprites[i] : nullptr);
    for (const auto &button : _pageTray->object().componentsBelow<ChickletEmojiPageButton>())
        button->showPage(page);
    _emojiTray->scrollToStart();
}

void ModalPickEmoji::close() {
    // Both are fetched before the base class closes the picker, so that nothing after that call
    // reads a member.
    const Ref<InputField> input = _inputField;
    const auto chat = _isChat ? SharedChatClient::Singleton() : nullptr;
    MonoModal::close();
    if (input && chat) {
        chat->open();
        input->focus();
    }
}
