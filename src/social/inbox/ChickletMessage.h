#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MarrowenRow;
class User;

// A letter in the inbox, from a row of the player's "messages": its words, what it answers and what is attached. One
// from another player can be answered and reported, and its sender blocked.
class ChickletMessage : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    // The words of a letter, with its template looked up and its "vars" put in. They are plain text, not mark-up.
    static std::string RenderMessageBody(const MarrowenRow &row);

    TieInDataSource process(TieInDataSource letter) override;
    int id() const { return _id; }

    void tapDelete();
    void tapOpenAttachment();
    void tapName();
    void tapReport();
    void tapReply();

private:
    struct ParentStateAvatarArea : MonoState {};
    struct StateRegular : ParentStateAvatarArea {}; // a player's picture
    struct StateSystem : ParentStateAvatarArea {};  // the town's seal

    void showSender(TieInDataSource &letter);
    void showAttachment(TieInDataSource &letter);
    void showReply(TieInDataSource &letter);
    void report();
    void block();
    void reportAndBlock();
    void deleteAndSay(const char *key);
    void deleteMessage();

    Object _replyArea;
    Object _buttonOpenName;
    Object _buttonReport;
    Object _buttonReply;
    Object _openAttachmentButton;
    Object _alreadyOpen;
    engine::Ref<MonoStateMachine> _avatarArea;

    int _id = 0;
    std::shared_ptr<User> _who; // null for a letter of the town
    bool _hasPendingAttachment = false;
    bool _opening = false;
    engine::Subscription _rowChanges; // while the attachment is unopened
};
