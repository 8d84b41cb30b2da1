/*
 * Sends a request chunk by chunk, each one after the network's answer to the last.
 */
#include "social/network/AppRequest.h"

#include "engine/services/SocialNetwork.h"

#include <algorithm>

using namespace engine;

// Of 120 recipients, 50, 50 and 20 are asked; if the second chunk fails, `onEnd` gets 70. `onEnd`
// must be set, as it is called unchecked.
void AppRequest::sendTo(Ids recipients, int sentBefore) const {
    constexpr std::ptrdiff_t largestChunk = 50;
    if (recipients.empty())
        return onEnd(sentBefore);
    const auto cut = recipients.begin() + std::min(largestChunk, std::ssize(recipients));
    const Ids chunk(recipients.begin(), cut), rest(cut, recipients.end());
    // Copies the whole request, since the caller's may be a temporary that is gone by the answer.
    const auto goOn = [=, *this](SocialNetwork::Outcome outcome) {
        if (outcome == SocialNetwork::Outcome::Cancelled)
            return onEnd(sentBefore);
        const bool isSent = outcome == SocialNetwork::Outcome::Sent;
        if (isSent && onChunkSent)
            onChunkSent(chunk);
        if (!isSent && onChunkFailed)
            onChunkFailed();
        sendTo(rest, sentBefore + (isSent ? int(chunk.size()) : 0));
    };
    Service<SocialNetwork>::get().request(message, chunk, data, title, nobody, goOn);
}
