/*
 * Signs in the device's one player on the spot: the fixed id "A1" serves as both user id and
 * `auth`, and the callback runs before `authenticate` returns. Each credential's platform is
 * answered with an empty map, its content unread.
 */
#include "data/rows/MarrowenAuthorityDevice.h"

#include "core/time/LocalTime.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "engine/base/Time.h"

using namespace engine;

MarrowenAuthorityDevice &MarrowenAuthorityDevice::Singleton() {
    return static_cast<MarrowenAuthorityDevice &>(Marrowen::GetAuthority(Marrowen::AuthorityType::Device));
}

void MarrowenAuthorityDevice::authenticate(const ValueMap &credentials, Answer callback) {
    static constexpr const char *player = "A1";
    ValueMap platforms;
    for (const auto &[platform, credential] : credentials)
        platforms.set(platform, ValueMap());
    auth = player;
    _me = get<User>(player);
    LocalTime::set(std::int64_t(Time::utc()));
    callback({{"userId", player}, {"auth", player}, {"platforms", platforms}});
}
