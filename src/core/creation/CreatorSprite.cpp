/*
 * Downloads a sprite whose path is a web address and leaves every other path to
 * `Creator::doCreate`.
 */
#include "core/creation/CreatorSprite.h"

#include "server/downloads/RemoteImageLoader.h"

void Helpers::CreatorSprite::doCreate(const engine::ClassInfo &kind) {
    if (!RemoteImageLoader::IsAddress(path))
        return Creator::doCreate(kind);
    RemoteImageLoader::LoadSprite(path, [this, self = shared_from_this()](const auto &sprite) { finish(sprite); });
}
