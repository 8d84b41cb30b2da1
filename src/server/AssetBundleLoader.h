/*
 * Gives callers the same calls they would use for downloadable content, yet runs each load
 * callback before the call returns. Code after a load call therefore runs later than the callback.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Static.h"

#include <string>

// Content that is downloaded when it is needed. All of it comes with the program so far.
class AssetBundleLoader {
public:
    // The callback must hold a function, because calling an empty std::function throws.
    static void LoadForBootstrap(const std::function<void()> &callback) { callback(); }
    static void LoadForLanguage(const std::string &, const std::function<void()> &callback) { callback(); }
    static void CleanCache() {}

    static engine::Event<std::string> &OnBundleDownloadStarted() { return downloads().onStarted; }
    static engine::Event<float> &OnBundleDownloadProgress() { return downloads().onProgress; } // 0 to 1
    static engine::Event<std::string> &OnBundleDownloadCompleted() { return downloads().onCompleted; }

private:
    struct Downloads {
        engine::Event<std::string> onStarted;
        engine::Event<float> onProgress;
        engine::Event<std::string> onCompleted;
    };
    // Made at first use, and one for the whole program although it stands in a header.
    static Downloads &downloads() {
        static engine::Static<Downloads> downloads;
        return *downloads;
    }
};
