/*
 * Replaces the services of the phone with staged ones that print what the game sends out and
 * answer as told. Two settings steer them: Consent decides on sign-ins and permissions, Social on
 * what goes through the social network and the share sheet. usePhoneServices() has to come before
 * setConsent(), which writes to the service objects then in use.
 */
#include "tools/stage/services/Consent.h"

#include "engine/device/Preferences.h"
#include "engine/services/AppleSignIn.h"
#include "engine/services/PlatformUser.h"
#include "engine/services/PushMessages.h"
#include "engine/services/ShareSheet.h"
#include "engine/value/Enum.h"
#include "social/network/PretendNetwork.h"
#include "tools/stage/Words.h"

#include <stdexcept>

using namespace engine;

namespace stage {

namespace {

constexpr float secondsOfLate = 5;
constexpr const char *loginPreference = "stageSocialLogin"; // a phone stays signed in from one start to the next

Static<Consent> current;
Static<Social> social;

// Consent given, refused or earlier is answered at once; Silent drops the answer for good. Whether
// it is a yes comes from the flags that setConsent() has put on the services.
void whenAnswered(std::function<void()> answer) {
    if (*current == Consent::Late)
        after(secondsOfLate, nobody, std::move(answer));
    else if (*current != Consent::Silent)
        answer();
}

class StagedNetwork : public PretendNetwork {
public:
    StagedNetwork() { loggedIn = Preferences::has(loginPreference); }

    void logIn(const std::vector<std::string> &wanted, Owner owner, Done done) override {
        // Fails at the call itself, so neither the sign-in nor its answer takes place.
        if (*current == Consent::Failing)
            throw std::runtime_error("the sign-in can't be opened");
        whenAnswered([=, this] {
            PretendNetwork::logIn(wanted, owner, done);
            // A refused sign-in leaves no trace, so the next start is signed out as well.
            if (loggedIn)
                Preferences::set(loginPreference, 1);
        });
    }
    void logOut() override {
        SocialNetwork::logOut();
        // Without this the constructor would sign the player in again at the next start.
        Preferences::remove(loginPreference);
    }

    void call(const std::string &method, const std::string &path, Owner owner,
              std::function<void(ValueMap)> answer) override {
        // The failure comes as an answer with an "error" in it, not as an exception.
        if (*social == Social::Failing)
            return answerLater(owner, answer, ValueMap{{"error", "The service is unavailable"}});
        whenReached([=, this] { PretendNetwork::call(method, path, owner, answer); });
    }
    void request(const std::string &message, const std::vector<std::string> &friends, const std::string &data,
                 const std::string &title, Owner owner, std::function<void(Outcome)> ended) override {
        // Here the game can tell the two apart by the outcome, unlike in share(), where done is
        // called without one.
        if (*social == Social::Failing || *social == Social::Cancelled)
            return answerLater(owner, ended, *social == Social::Failing ? Outcome::Failed : Outcome::Cancelled);
        whenReached([=, this] { PretendNetwork::request(message, friends, data, title, owner, ended); });
    }
    void share(const std::string &address, const std::string &name, Owner owner, Done done) override {
        if (*social == Social::Failing || *social == Social::Cancelled)
            return answerLater(owner, done);
        whenReached([=, this] {
            std::printf("posted %s\n", address.c_str());
            PretendNetwork::share(address, name, owner, done);
        });
    }

private:
    // Like whenAnswered(), but it goes by the social setting, so a player can sign in at once and
    // still wait for his friends.
    static void whenReached(std::function<void()> work) {
        if (*social == Social::Late)
            after(secondsOfLate, nobody, std::move(work));
        else if (*social != Social::Silent)
            work();
    }
};

class StagedShareSheet : public ShareSheet {
public:
    void share(const std::string &text, const std::string &subject, const std::string &title) override {
        // Failing, cancelled and silent look the same here: nothing is printed or shared. Late is
        // as quick as good.
        if (*social != Social::Good && *social != Social::Late)
            return;
        std::printf("shared %s\n", text.c_str());
        ShareSheet::share(text, subject, title);
    }
};

class StagedApple : public AppleSignIn {
public:
    void logIn(Owner owner, std::function<void(Credential)> answer) override {
        // The delay is put before the real work, so the credential is the one set at the time the
        // answer comes.
        whenAnswered([=, this] { AppleSignIn::logIn(owner, answer); });
    }
    void state(const std::string &userId, Owner owner, std::function<void(State)> answer) override {
        whenAnswered([=, this] { AppleSignIn::state(userId, owner, answer); });
    }
};

class StagedGamesService : public PlatformUser {
public:
    void signIn(Owner owner, std::function<void(bool)> answer) override {
        whenAnswered([=, this] { PlatformUser::signIn(owner, answer); });
    }
    void reportScore(const std::string &leaderboard, std::int64_t score) override {
        PlatformUser::reportScore(leaderboard, score);
        // Goes through a string because the printf format for 64-bit numbers differs between
        // platforms.
        std::printf("reported %s to %s\n", std::to_string(score).c_str(), leaderboard.c_str());
    }
};

class StagedPush : public PushMessages {
public:
    void askPermission(Owner owner, std::function<void(bool)> answer) override {
        whenAnswered([=, this] { PushMessages::askPermission(owner, answer); });
    }
};

} // namespace

Consent consentNamed(std::string_view name) {
    if (const auto consent = parseAuthoredEnum<Consent>(name))
        return *consent;
    throw Failure("consent is given, refused, earlier, late, silent or failing");
}

void setSocial(std::string_view name) {
    const auto behaviour = parseAuthoredEnum<Social>(name);
    if (!behaviour)
        throw Failure("the social network is good, cancelled, failing, late or silent");
    *social = *behaviour;
}

void usePhoneServices() {
    auto network = std::make_unique<StagedNetwork>();
    // Has to be read before the next line replaces the network that holds it.
    network->link = Service<SocialNetwork>::get().link; // a test may have set it before the start
    Service<SocialNetwork>::use(std::move(network));
    Service<ShareSheet>::use(std::make_unique<StagedShareSheet>());
    Service<AppleSignIn>::use(std::make_unique<StagedApple>());
    Service<PlatformUser>::use(std::make_unique<StagedGamesService>());
    Service<PushMessages>::use(std::make_unique<StagedPush>());
    // Without an "id", for which the game would ask the real network for a picture.
    Service<SocialNetwork>::get().answers["/me?fields=name,first_name,last_name,email"] = {
        {"first_name", "Rosie"}, {"last_name", "Calloway"}, {"email", "rosie@ranch.example"}};
    Service<PlatformUser>::get().userName = "RodeoRosie";
    Service<PushMessages>::get().token = "pushToken";
}

void setConsent(Consent consent) {
    *current = consent;
    // Late and silent count as a yes: only the time of the answer differs, and whenAnswered() sees
    // to that.
    const bool allows = consent != Consent::Refused && consent != Consent::Failing;
    Service<SocialNetwork>::get().allows = allows;
    Service<AppleSignIn>::get().credential = {allows ? AppleSignIn::State::Authorized : AppleSignIn::State::NotFound,
                                              "rosie", "identity"};
    Service<PushMessages>::get().allows = allows;
    // Only ever switched on here; a later refusal doesn't take it back.
    if (consent == Consent::Earlier || consent == Consent::Late || consent == Consent::Silent)
        Service<PlatformUser>::get().available = true;
    // Signed in for this run only: the preference isn't written, so a restart doesn't find it.
    if (consent == Consent::Earlier)
        Service<SocialNetwork>::get().loggedIn = true;
}

} // namespace stage
