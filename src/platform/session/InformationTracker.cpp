/*
 * Fills in what the player's profile lacks, for two users alike: the one the server knows and the
 * one kept for the device. `started` hooks `fill` to each `GetMe`, and `fill` picks one source of
 * names per run, Facebook before the games service before the defaults. The offer functions then
 * compare with what is stored and write only a difference. Flags shared by the whole process keep
 * a source that was already asked from being asked again.
 */
#include "platform/session/InformationTracker.h"

#include "contract/Profiles.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/PlayerPicture.h"
#include "core/values/Conversion.h"
#include "data/player/User.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/services/PlatformUser.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Convert.h"
#include "engine/value/Random.h"
#include "platform/signin/AuthenicationGameCenter.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "platform/signin/AuthenticationGPGS.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "server/commands/catalogue/SocialCommands.h"

#include <algorithm>

using namespace engine;

namespace {

// Outlives the component, so a second tracker neither listens again nor repeats a request.
struct Process {
    bool Loaded = false;
    bool DidFacebook = false;
    bool DidSocial = false;
};
Static<Process> process;

// Sets the "name" or the "image" of the server's player and of the device's, unless it was set by a method above that.
template <class Command> void offer(const std::string &column, const std::string &value, int replaces) {
    // The comparison below relies on the numeric order of `ProfileMethod`. An equal value is
    // skipped, so the repeated runs after `GetMe` send no needless command.
    const std::string method = column + "_method";
    const auto wants = [&](const std::shared_ptr<User> &user) {
        return user && user->defaultRow() && user->getInt(method) <= replaces &&
               convert::toText(user->val(column)) != value;
    };
    if (wants(Game::Me()))
        Command(value, ProfileMethod::Automatic, nullptr);
    // Stamped Automatic even for a default, so a default offered later with Never no longer
    // replaces it, while a name from a network still does.
    if (wants(Game::DeviceMe()))
        Game::DeviceMe()->defaultRow()->update({{column, value}, {method, ProfileMethod::Automatic}});
}

void offerName(const std::string &name, int replaces) {
    if (!name.empty())
        offer<ServerBase::SetName>("name", name, replaces);
}

void offerPicture(const std::string &address, int replaces) {
    offer<ServerBase::SetImage>("image", address, replaces);
}

void offerContact(const std::string &email, const std::string &firstName, const std::string &lastName) {
    const ValueMap details{{"email", email}, {"first_name", firstName}, {"last_name", lastName}};
    const auto wants = [&](const std::shared_ptr<User> &user) {
        const auto personal = user ? user->personal() : nullptr;
        if (!personal || personal->getInt("contact_info_method") == ProfileMethod::ByPlayer)
            return false;
        for (const auto &[column, value] : details)
            if (personal->getString(column) != value.text())
                return true;
        return false;
    };
    if (wants(Game::Me()))
        ServerBase::SetContactInfo(email, firstName, lastName, ProfileMethod::Automatic, nullptr);
    if (wants(Game::DeviceMe()))
        Game::DeviceMe()->personal()->update(details);
}

// "Ada L."
std::string shortName(const std::string &firstName, const std::string &lastName) {
    if (lastName.empty())
        return firstName;
    const auto beginsCharacter = [](char byte) { return (byte & 0xC0) != 0x80; };
    // Stops at the second character, not the second byte: in "Éluard" the É takes two bytes in
    // UTF-8, the search passes over the second and ends at "l", which gives "Ada É.". Starting at
    // begin + 1 needs the test for an empty name above.
    const auto second = std::find_if(lastName.begin() + 1, lastName.end(), beginsCharacter);
    return firstName + " " + std::string(lastName.begin(), second) + ".";
}

void takeProfile(const ValueMap &profile) {
    const std::string firstName = profile["first_name"].text(), lastName = profile["last_name"].text();
    const bool hasNames = profile.has("first_name") && profile.has("last_name");
    if (hasNames)
        offerName(shortName(firstName, lastName), ProfileMethod::Automatic);
    if (profile.has("id"))
        offerPicture(Helpers::FacebookProfilePic(convert::toText(profile["id"])), ProfileMethod::Automatic);
    if (hasNames && Helpers::isEmailValid(profile["email"].text()))
        offerContact(profile["email"].text(), firstName, lastName);
}

std::string defaultName(std::vector<std::string> names) {
    // The setting replaces the component's list altogether; when it holds nothing, "Player" is
    // left.
    if (Helpers::SettingExists("default_names")) {
        names.clear();
        for (const Value &name : Helpers::settingJson("default_names").list())
            names.push_back(convert::toText(name));
    }
    return names.empty() ? "Player" : Random::global().pick(names);
}

bool lacksName(const std::shared_ptr<User> &user) {
    return user && user->getInt("name_method") == ProfileMethod::Never;
}

bool isKnownToGamesService() {
    constexpr auto connected = PublishingEngine::Authenication::ConnectedState::Connected;
    return PublishingEngine::AuthenticationGPGS::State() == connected ||
           PublishingEngine::AuthenicationGameCenter::State() == connected;
}

void fill(bool setsName, const std::vector<std::string> &defaultNames) {
    if (PublishingEngine::AuthenticationFacebook::Connected()) {
        // The flag goes up before the answer comes, so at most one request is sent in a process.
        if (!std::exchange(process->DidFacebook, true))
            Service<SocialNetwork>::get().call("GET", "/me?fields=name,first_name,last_name,email", nobody,
                                               takeProfile);
        // Leaves even when the request was made earlier, so that no default takes the place of
        // what Facebook gives.
        return;
    }
    if (isKnownToGamesService()) {
        if (std::exchange(process->DidSocial, true))
            return;
        if (setsName)
            offerName(Service<PlatformUser>::get().name(), ProfileMethod::Automatic);
    } else if (setsName && (lacksName(Game::Me()) || lacksName(Game::DeviceMe()))) {
        // One name is picked for both users, and `offer` passes over the one whose name was
        // already set.
        offerName(defaultName(defaultNames), ProfileMethod::Never);
    }
    offerPicture(Helpers::DefaultAvatar(), ProfileMethod::Never);
}

} // namespace

REGISTER(InformationTracker, Component) {
    field("autoSetName", &InformationTracker::autoSetName);
    field("defaultPlayerNames", &InformationTracker::defaultPlayerNames);
}

void InformationTracker::started() {
    if (std::exchange(process->Loaded, true))
        return;
    // Copies the two fields instead of capturing the component, since the listener stays for the
    // process and may outlive it.
    const auto run = [setsName = autoSetName, names = defaultPlayerNames] { fill(setsName, names); };
    ServerBase::OnAfterGetMe().listen(nobody, run);
    run();
}
