#pragma once

#include "engine/draw/Sprite.h"
#include "ui/modals/MonoModal.h"

class ChickletEmoji;
class MonoTray;
namespace engine {
class InputField;
class Text;
} // namespace engine

// A page of the emoji picker, as its template lists them.
class EmojiPage : public engine::Registered {
    REGISTERED;

public:
    std::string name;
    int buttonSpriteIndex = 0;         // which of its emoji stands on its button
    std::vector<std::string> unicodes; // names of sprites of the emoji sheet
    engine::Ref<engine::Sprite> icon;  // on the button, if the sheet lacks that emoji
};

// Pages of emoji, each of which a tap appends to an input field. It lies in front of the chat panel.
class ModalPickEmoji : public MonoModal {
    REGISTERED;

public:
    // With `isChat` the chat panel comes back afterwards.
    static engine::Ref<ModalPickEmoji> Make(const engine::Ref<engine::InputField> &inputField, bool isChat);

    void setPage(int pageNum);
    // Leafs through the whole sheet instead, forward with 1 and back with -1.
    void tapPage(int dir);
    void close() override;
    void processReturnInput() override { close(); }

private:
    using Sprites = std::vector<engine::Ref<engine::Sprite>>;

    void fill();
    void show(const Sprites &sprites, int page);

    engine::Ref<MonoTray> _emojiTray;
    engine::Ref<MonoTray> _pageTray;
    engine::Ref<engine::Text> _preview; // of the field, which the picker covers
    std::vector<EmojiPage> _generatedEmojiPages;
    int _startingPageIndex = 0;

    std::vector<engine::Ref<ChickletEmoji>> _emojiChicklets;
    int _index = 0; // of the first sprite, while leafing through the sheet
    engine::Ref<engine::InputField> _inputField;
    bool _isChat = false;
};
