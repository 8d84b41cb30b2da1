/*
 * Puts a time limit around the social network's calls, so that a reader gets an answer even when
 * the network stays silent. `readPages` builds on `get`: `readPage` hands over one page's entries
 * and calls itself with the new cursor until there is no further page.
 */
#include "social/network/SocialGraph.h"

#include "core/reporting/Logging.h"
#include "core/time/TimeLimit.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Convert.h"
#include "engine/value/ValueList.h"

using namespace engine;

namespace {

constexpr float patience = 10; // seconds; the lobby's pop-ups may be waiting

void readPage(const std::string &path, const std::string &cursor, const SocialGraph::Reader &entry,
              const std::function<void()> &done) {
    // The lambda copies everything, since the references may be gone when the answer comes. The
    // path must already hold a "?", because the cursor is added with "&".
    SocialGraph::get(cursor.empty() ? path : path + "&after=" + cursor, [=](const ValueMap &page) {
        for (const Value &one : page["data"].list())
            entry(one.map());
        const std::string next = convert::toText(page["paging"]["cursors"]["after"]);
        // Without a new cursor the same page would come for ever.
        if (!page.has("data") || !page["paging"].map().has("next") || next.empty() || next == cursor)
            return done();
        Helpers::Log(next);
        readPage(path, next, entry, done);
    });
}

} // namespace

void SocialGraph::get(const std::string &path, Reader answer) {
    // Shared by the network's callback and the time limit. It is empty until an answer comes, so
    // running out of time hands over a map without "data".
    const auto arrived = std::make_shared<ValueMap>();
    const auto goOn = withTimeLimit(patience, [arrived, answer = std::move(answer)] { answer(*arrived); });
    Service<SocialNetwork>::get().call("GET", path, nobody, [arrived, goOn](const ValueMap &given) {
        *arrived = given;
        goOn();
    });
}

void SocialGraph::readPages(const std::string &path, Reader entry, std::function<void()> done) {
    readPage(path, "", entry, done);
}

void SocialGraph::remove(const std::string &id) {
    Service<SocialNetwork>::get().call("DELETE", id, nobody, nullptr);
}
