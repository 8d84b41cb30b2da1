#pragma once

#include "server/requests/ServerRequest.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// A club that the search has found. A tap opens its card; its button asks to join.
class ChickletAllianceSearch : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    // What follows the answer to every `AllianceJoin`: `Welcome`, or the message that it didn't work.
    static void AfterJoin(const ServerRequest::Ref &request);
    // For a new member, and for a founder: a message, a note in the club's chat, the club's upkeep, and then its screen
    // in place of the one in front. At the table that waits for the lobby.
    static void Welcome();

    TieInDataSource process(TieInDataSource club) override;
    void tapJoin();
    void tapMe();
};
