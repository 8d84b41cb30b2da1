#include "platform/settings/ModalBonusCode.h"

#include "server/commands/catalogue/ShopCommands.h"

void ModalBonusCode::ApplyCode(std::string_view code, ServerRequest::Callback callback) {
    ServerBase::BonusCode(code, std::move(callback));
}
