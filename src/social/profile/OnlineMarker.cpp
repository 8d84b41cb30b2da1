/*
 * Decides from the server's clock whether a player counts as online, and shows it as words and a
 * lamp colour that always agree, because one result picks both.
 */
#include "social/profile/OnlineMarker.h"

#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/player/PWConstants.h"
#include "engine/draw/Image.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"

using namespace engine;

bool OnlineMarker::isOnline(int lastSeen, AtLimit atLimit) {
    // If the server time were 1000 and the timeout 300, the limit would be 700: 701 is online, 699
    // is not, and 700 goes by `atLimit`.
    const int limit = ServerTime::Now() - PWConstants::OfflineTimeout;
    return lastSeen > limit || (lastSeen == limit && atLimit == AtLimit::Online);
}

bool OnlineMarker::show(Text &words, Image &lamp, int lastSeen, AtLimit atLimit) {
    const bool online = isOnline(lastSeen, atLimit);
    words.setText(online ? Translations::words("Source.ONLINE_NOW")
                         : Translations::words("Source.LAST_SEEN_AGO",
                                               {Helpers::TimeToHuman(ServerTime::Now() - lastSeen, 2, true)}));
    lamp.setColour(online ? PWConstants::OnlineDisplayColour : PWConstants::OfflineDisplayColour);
    return online;
}
