#pragma once

#include <functional>
#include <string_view>

// The way to the video script of the page that the web build runs in, and back. The page has the function
// `playVideoAd(options)`, and reports the end of a view by a text or by a code.
class WebVideoAdBridge {
public:
    enum class PlayVideoResult {
        AD_WATCHED,
        NETWORK_ERROR,
        AD_BLOCKER,
        AD_INTERRUPTED,
        AD_FALLBACK,
        ADS_UNAVAILABLE,
        CORS_ERROR,
        NO_ZONEID,
        AD_STARTED,
        SYS_CLOSING
    };
    using Callback = std::function<void(PlayVideoResult)>;

    // The game's account with the provider of the videos.
    static void init(int devId, int gameId, int zoneId, bool fallback);
    // Outside the web build the answer is `ADS_UNAVAILABLE`, at once.
    static void PlayVideo(Callback callback);

    // For the page. Nothing happens when no view waits for its result.
    static void onPlayVideoResultString(std::string_view result);
    static void VideoCompletedHandler(int code);
};
