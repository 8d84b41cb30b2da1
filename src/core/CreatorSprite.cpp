/*
 * Loads sprites from web addresses and leaves other paths to Creator. The callback holds a shared
 * pointer, which keeps the creator alive until the picture arrives.
 */
#include "core/CreatorSprite.h"

#include "server/RemoteImageLoader.h"

void Helpers::CreatorSprite::doCreate(const engine::ClassInfo &kind) {
    if (!RemoteImageLoader::IsAddress(path))
        return Creator::doCreate(kind);
    RemoteImageLoader::LoadSprite(path, [this, self = shared_from_this()](const auto &sprite) { finish(sprite); });
}
