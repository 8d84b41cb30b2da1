#pragma once

#include "server/requests/ServerRequest.h"

#include <string_view>

// The dialog in which a player enters a bonus code.
// Stand-in: there is no dialog; it only sends the code.
class ModalBonusCode {
public:
    // Redeems the code; the callback gets the answered request.
    static void ApplyCode(std::string_view code, ServerRequest::Callback callback);
};

namespace Helpers {

inline void ApplyBonusCode(std::string_view code, ServerRequest::Callback callback) {
    ModalBonusCode::ApplyCode(code, std::move(callback));
}

} // namespace Helpers
