#pragma once

#include "contract/AnswerCode.h"
#include "engine/base/Event.h"
#include "engine/value/ValueMap.h"
#include "server/requests/RequestQueue.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A command's parameters, in the order in which they are sent.
using ServerData = std::vector<std::pair<std::string, std::string>>;
// A parameter that is there already keeps its place.
void setParameter(ServerData &data, std::string_view key, std::string value);

struct ServerPost;

// One command to the game server and its answer. Constructing one through `Send` sends it: queued, retried until an
// answer comes, its data instructions applied to the player's rows, and then the caller's callback.
class ServerRequest : public IServerRequest, public RequestQueue, public std::enable_shared_from_this<ServerRequest> {
public:
    enum class SendBehaviour { InQueue, Immediate };
    enum class Batchability { AutoDetect, DoNotBatch, Batchable };
    class RequestMaker; // each has a header of its own
    class RowSetPurger;
    using Ref = std::shared_ptr<ServerRequest>;

    // What the caller does with the answer. Once its owner has gone it is dropped, and the command still does all that
    // it does itself:
    //
    //     Server::EventSync({this, [this](const ServerRequest::Ref &request) { … }});
    class Callback {
    public:
        using Work = std::function<void(const Ref &)>;

        Callback(std::nullptr_t = nullptr) {}
        template <class F>
        requires(!std::same_as<F, Callback> && std::constructible_from<Work, F>) Callback(F work)
            : _work(std::move(work)) {}
        Callback(engine::Owner owner, Work work) : _owner(std::move(owner)), _work(std::move(work)) {}

        explicit operator bool() const { return bool(_work); }
        void operator()(const Ref &request) const; // nothing happens when there is none

    private:
        engine::Owner _owner = engine::nobody;
        Work _work;
    };

    struct Options {
        std::string endpointOverride;
        bool process = true;            // apply the answer's data instructions
        bool sendMarrowenEvents = true; // raise row events meanwhile
        SendBehaviour sendBehaviour = SendBehaviour::InQueue;
        Batchability batchability = Batchability::AutoDetect;
        std::vector<std::pair<std::string, std::string>> fileUploads; // field name and bytes
        bool isEditor = false;                                        // on behalf of the staff, not of the player
    };
    static Ref Send(std::string method, Callback callback, ServerData data, Options options);
    static Ref Send(std::string method, Callback callback, ServerData data);

    int code() const; // an `AnswerCode`; throws when the answer has none
    bool succeeded() const { return _parsed.map().has("code") && code() == AnswerCode::Done; }
    const std::string &method() const { return _method; }
    const ServerData &data() const { return _data; }
    std::string parameter(std::string_view key) const; // empty when absent
    void setParameter(std::string_view key, std::string value) { ::setParameter(_data, key, std::move(value)); }
    const std::string &raw() const { return _raw; }
    const std::string &rawUrl() const { return _rawUrl; }
    // The answer as a map; none when it wasn't one.
    const engine::Value &parsed() const { return _parsed; }
    void setParsed(engine::Value parsed) { _parsed = std::move(parsed); }
    int runCount() const override { return _runCount; }
    bool retriesQuietly() const override;
    void performCallback();
    static Ref Answered(); // the one whose callback is running, if any

    // What every form tells, behind the command's own parameters: which command, from whom, by which game, and when.
    static void WriteCommonFields(ServerData &data, std::string command, std::string auth);
    // The checksum of a form, over all its fields but "sig".
    static std::string MakeSig(const ServerData &data);
    // One attempt to get a form to the game server. Exactly one of the two is called, in a later frame.
    static void Request(ServerPost post, std::function<void(const std::string &answer)> callback,
                        std::function<void()> timeout);

    // Holds back the data instructions of all answers while an animation shows the state before them. The action
    // releases the hold once; so does the time, when one is given. For a payout use a `PayoutHold`, which lets pass
    // what has nothing to do with it; it counts as a pause too.
    static std::function<void()> ProcessResponsesPause(float autoRelease = 0);
    static void ProcessResponsesResume();
    static bool ProcessResponsesPaused() { return ProcessReposonsePauseCount() > 0; }
    static int ProcessReposonsePauseCount();
    // Applies an answer's data instructions, now or when nothing holds them back any more.
    static void ProcessResponsesQueue(const engine::ValueMap &item, bool waitsForPayout = false);
    static void ProcessResponse(const engine::ValueMap &response); // now

    // The server has nothing more to say to this game.
    static void DispatchOldVersion() { OnOldVersion().raise(); }
    static void DispatchUserBanned(const std::string &reason, int banTime) { OnUserBanned().raise(reason, banTime); }
    static engine::Event<> &OnOldVersion();
    static engine::Event<std::string, int> &OnUserBanned(); // reason, ban time

private:
    ServerRequest(std::string method, Callback callback, ServerData data, Options options);

    bool mayBeBatched() const;
    void run();
    void complete();
    void socketError();
    void done(const std::string &answer);
    bool read();
    void reportUnreadable() const;

    friend class RequestQueue;

    std::string _method;
    Callback _callback;
    ServerData _data;
    Options _options;
    std::string _id; // the same for all attempts: the server must not do twice what it did already
    std::string _raw;
    std::string _rawUrl;
    engine::Value _parsed;
    int _runCount = 0;
    double _askedAt = 0; // by the last attempt
    std::string _events; // the analytics and statistics that this request took along, as JSON lists
    std::string _stats;
};
