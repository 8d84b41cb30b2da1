#pragma once

#include "server/commands/Command.h"

// Letters to the staff. They say which game on which device they come from.
namespace ServerBase {

class SupportTicketCreate : public ServerCommand {
public:
    SupportTicketCreate(std::string_view issueId, std::string_view subject, std::string_view message,
                        std::string_view replyEmail, int reportedId, Callback callback);
};
class SendSupportEmail : public ServerCommand {
public:
    SendSupportEmail(std::string_view title, std::string_view type, std::string_view message,
                     std::string_view replyEmail, Callback callback);
};

} // namespace ServerBase
