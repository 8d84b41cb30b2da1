/*
 * Passes the code and its callback straight to the server's bonus-code command.
 */
#include "platform/ModalBonusCode.h"

#include "server/ShopCommands.h"

void ModalBonusCode::ApplyCode(std::string_view code, ServerRequest::Callback callback) {
    ServerBase::BonusCode(code, std::move(callback));
}
