#pragma once

#include "engine/object/Waiting.h"

// Turns a puzzle piece over and shows where it belongs.
// Stand-in: it shows nothing, and is done in the next frame.
class SharedPuzzleExchange {
public:
    // Reveals the pieces that wait.
    static void Make(std::function<void()> callback) { engine::nextFrame(std::move(callback)); }
    static void MakeAnimationOnly(std::function<void()> callback, int /*collectionId*/, int /*pieceIndex*/) {
        engine::nextFrame(std::move(callback));
    }
};
