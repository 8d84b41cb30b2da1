#pragma once

#include "ui/binding/TieInDataSource.h"
#include "ui/lists/MonoChicklet.h"

// One line in the chat panel; it comes from a pool. Its data has the rich text as "message".
class ChickletChatMessage : public MonoChicklet {
    REGISTERED;

public:
    void setMessage(const TieInDataSource &data);
};
