/*
 * Sends several commands as one signed form and shares out the answer. Send creates the object and
 * starts run; a failed transfer, or an answer that calls for a repeat, goes through socketError,
 * which has run called again with the same fields and id. done applies the rows of the whole
 * answer first and then calls back each command with its own part, matched by position.
 */
#include "server/requests/BatchServerRequest.h"

#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/base/Time.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/requests/RequestMaker.h"
#include "server/requests/ServerAnswer.h"

#include <stdexcept>

using namespace engine;

static std::string parametersOf(const std::vector<ServerRequest::Ref> &batch) {
    ValueList members;
    for (const auto &request : batch) {
        // The form around them is sent as `Batch`, so each member has to carry its own command.
        // This writes into the request itself.
        request->setParameter("c", request->method());
        ValueMap parameters;
        for (const auto &[key, value] : request->data())
            parameters.set(key, value);
        // The order matters: done gives the answer at place i to the request at place i.
        members.add(parameters);
    }
    return json::encode(members);
}

void BatchServerRequest::Send(std::vector<ServerRequest::Ref> batch) {
    // run calls shared_from_this, which needs an owner, so it can't be called in the constructor.
    // Afterwards the callbacks of the transfer keep the object alive.
    const std::shared_ptr<BatchServerRequest> request(new BatchServerRequest(std::move(batch)));
    ServerRequest::ActiveRequestsIncrement();
    request->run();
}

BatchServerRequest::BatchServerRequest(std::vector<ServerRequest::Ref> batch)
    : _batch(std::move(batch)), _url(Config::ApiEndpoint()), _id(ServerRequest::RequestMaker::newId()) {
    ServerRequest::WriteCommonFields(_data, "Batch", Marrowen::GetAuthority(Marrowen::AuthorityType::Server).auth);
    _data.emplace_back("batches", parametersOf(_batch));
    // Comes last because the signature is made from the fields present at this point; one added
    // later would not be part of it.
    _data.emplace_back("sig", ServerRequest::MakeSig(_data));
}

void BatchServerRequest::run() {
    // Counted before sending, as the wait after a failure depends on it: 1 after the first
    // attempt.
    ++_runCount;
    _askedAt = Time::utc();
    Helpers::Log(_url, Helpers::LogServer);
    ServerRequest::Request(
        {_url, _data, {}, _id}, [self = shared_from_this()](const std::string &answer) { self->done(answer); },
        [self = shared_from_this()] { self->socketError(); });
}

void BatchServerRequest::socketError() {
    ServerRequest::DispatchSocketError([self = shared_from_this()] { self->run(); }, *this);
}

void BatchServerRequest::done(const std::string &text) {
    // If the text calls for a repeat for just one of the commands, the whole form is sent again.
    for (const auto &request : _batch)
        if (ServerAnswer::callsForRepeat(text, request->method()))
            return socketError();
    Value answers;
    try {
        const ValueMap answer = ServerAnswer::parse(text);
        // Taken before the rows are applied, so the commands still get their parts if apply
        // throws. If parsing throws, `answers` stays empty and each command is called back with an
        // empty value.
        answers = answer["batches"];
        if (!ServerAnswer::receive(answer, _askedAt))
            return;
        ServerAnswer::apply(answer);
    } catch (const std::exception &error) {
        ServerAnswer::logUnreadable(error.what());
    }
    for (std::size_t i = 0; i < _batch.size(); ++i) {
        _batch[i]->setParsed(answers[i].isMap() ? answers[i] : Value());
        _batch[i]->performCallback();
    }
    ServerRequest::ActiveRequestsDescrement();
    ServerRequest::EndBatchRequest();
}
