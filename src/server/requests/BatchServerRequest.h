#pragma once

#include "server/requests/ServerRequest.h"

// Several commands in one form, and their answers in one. The rows change once, then each command gets its own answer,
// in order. Keeps itself until then.
class BatchServerRequest : public IServerRequest, public std::enable_shared_from_this<BatchServerRequest> {
public:
    static void Send(std::vector<ServerRequest::Ref> batch);

    int runCount() const override { return _runCount; }

private:
    explicit BatchServerRequest(std::vector<ServerRequest::Ref> batch);

    void run();
    void socketError();
    void done(const std::string &text);

    std::vector<ServerRequest::Ref> _batch;
    std::string _url;
    ServerData _data; // the same for all attempts
    std::string _id;
    int _runCount = 0;
    double _askedAt = 0; // by the last attempt
};
