/*
 * Opens the picker for the field set in the template, and switches its own object off at the start
 * on iOS and Android.
 */
#include "clubs/emoji/EmojiPlacer.h"

#include "clubs/emoji/ModalPickEmoji.h"
#include "core/config/Config.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"

REGISTER(EmojiPlacer, engine::Component) {
    // Not required: without a field the picker still opens, but its emoji add nothing.
    field("_input", &EmojiPlacer::_input);
    field("_chat", &EmojiPlacer::_chat);
    method("tapEmoji", &EmojiPlacer::tapEmoji);
}

// The input needs no watching: a field drops broken characters by itself.
void EmojiPlacer::started() {
    if (const auto platform = Config::HardwarePlatform();
        platform == HardwarePlatform::iOS || platform == HardwarePlatform::Android)
        object().setActive(false);
}

void EmojiPlacer::tapEmoji() {
    ModalPickEmoji::Make(_input, _chat);
}
