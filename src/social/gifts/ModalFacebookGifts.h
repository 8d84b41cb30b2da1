#pragma once

#include "ui/modals/StackableModal.h"

// The gifts that friends on the social network have sent.
// Stand-in: gifts are switched off.
class ModalFacebookGifts {
public:
    static bool GiftsEnabled() { return false; }
    static void HasPendingGift(const std::function<void(bool)> &callback) { callback(false); }
    static engine::Ref<StackableModal> Make(bool /*openFriendSelectToo*/) { return nullptr; }
};
