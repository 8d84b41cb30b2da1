/*
 * Finds tutorials in the table by key or asset name, tests whether the player may start them, and
 * makes runs from their files. A lookup gives a row, TutorialAvailable judges it, and
 * TutorialCreate makes a run without looking at the table "tutorials". Such a run does nothing
 * until its play is called, as TriggerTutorials and PlayTutorial do.
 */
#include "tutorial/playback/Tutorials.h"

#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Resources.h"
#include "engine/value/Convert.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/TutorialScript.h"

using namespace engine;

namespace {

std::shared_ptr<TypeRow> firstRowWith(std::string_view column, std::string_view text) {
    const auto table = TypeSelect::Select("tutorials");
    return table && !text.empty() ? table->where(column, "=", text)->first() : nullptr;
}

// With the bucket's "tutorial_variants" at {"club": 2}, "club" gives 2. Without a bucket or an
// entry the answer is -1, which stands for the plain file.
int variantOfBucket(std::string_view name) {
    const int id = Game::Me()->personal()->getInt("bucket_id");
    const auto bucket = id > 0 ? TypeSelect::Select("bucket_test_buckets", id) : nullptr;
    try {
        const Value variant = bucket ? bucket->getJsonDictionary("tutorial_variants")[name] : Value();
        return variant.isNone() ? -1 : convert::toInt32(variant);
    } catch (const std::exception &failure) {
        // An entry that can't be read counts as no variant, so the player still gets the plain
        // tutorial.
        Helpers::Log(failure.what(), Helpers::LogSystem);
        return -1;
    }
}

} // namespace

std::shared_ptr<TypeRow> Helpers::TutorialRow(std::string_view keyName, std::string_view assetName) {
    if (keyName.empty())
        return firstRowWith("asset_name", assetName);
    if (const auto table = TypeSelect::Select("tutorials"))
        for (const auto &row : table->where("key_name", "=", keyName)->where("active", "=", 1)->sort("id"))
            if (row->getMML("req_ml")->canAfford())
                return row;
    return firstRowWith("key_name", keyName);
}

bool Helpers::TutorialAvailable(const std::shared_ptr<TypeRow> &row) {
    if (!row)
        return false;
    const auto mine = (*Game::Me())["tutorials"]->getOrCreate({row->getString("key_name")});
    const int limit = row->getInt("max_starts");
    // Only -1 lifts the limit here. With 2, a player who has 1 start may begin, and one who has 2
    // may not.
    return row->getInt("active") == 1 && mine->getInt("seen") == 0 && (mine->getInt("starts") < limit || limit == -1) &&
           row->getMML("req_ml")->canAfford();
}

bool Helpers::TutorialAvailable(std::string_view keyName, std::string_view assetName) {
    return TutorialAvailable(TutorialRow(keyName, assetName));
}

bool Helpers::TutorialAvailable(int id) {
    return TutorialAvailable(TypeSelect::Select("tutorials", id));
}

Ref<Tutorial> Helpers::TutorialCreate(std::string_view tutorialName, int variant, bool autoCreatePath) {
    if (variant == -1)
        variant = variantOfBucket(tutorialName);
    // "club" with variant 2 becomes "tutorials/club_v2". With -1, also after the bucket was asked,
    // it stays "tutorials/club".
    const std::string path = (autoCreatePath ? "tutorials/" : "") + std::string(tutorialName) +
                             (variant == -1 ? "" : "_v" + std::to_string(variant));
    const Ref<TutorialScript> script = Resources::load<TutorialScript>(path);
    return script ? script->make() : nullptr;
}

void Helpers::TriggerTutorials(const ValueList &tutorialList, const std::function<void()> &onNoTutorialAvailable) {
    for (const Value &entry : tutorialList)
        if (const std::string name = convert::toText(entry); TutorialAvailable("", name))
            if (const Ref<Tutorial> tutorial = TutorialCreate(name)) {
                tutorial->play();
                return;
            }
    if (onNoTutorialAvailable)
        onNoTutorialAvailable();
}

std::string PWUtils::GetTutorialAssetName(std::string_view tutorialKey) {
    if (const auto row = firstRowWith("key_name", tutorialKey))
        return row->getString("asset_name");
    log::error("Cannot find tutoral key " + std::string(tutorialKey) + "  in table tutorials");
    return {};
}

Ref<Tutorial> PWUtils::PlayTutorial(std::string_view key, const std::function<void(bool)> &onEnded) {
    const Ref<Tutorial> tutorial = Helpers::TutorialCreate(GetTutorialAssetName(key));
    // The listener has to be there before play, which can end the run before it returns.
    if (onEnded)
        tutorial ? tutorial->onEnded.listen(nobody, onEnded) : onEnded(false);
    if (tutorial)
        tutorial->play();
    return tutorial;
}
