/*
 * Fingerprints a level as the MD5 digest of its JSON text.
 */
#include "contract/LevelVersion.h"

#include "engine/value/Digest.h"
#include "engine/value/Json.h"

std::string versionOfLevel(const engine::ValueMap &level) {
    return engine::digest::md5(engine::json::encode(level));
}
