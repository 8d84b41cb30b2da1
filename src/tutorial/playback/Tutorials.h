#pragma once

#include "engine/object/Ref.h"
#include "engine/value/ValueList.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Tutorial;
class TypeRow;

// How the game starts a tutorial, by a key of the table "tutorials":
//
//     if (Helpers::TutorialAvailable("tutorial_lobby", ""))
//         PWUtils::PlayTutorial("tutorial_lobby");
namespace Helpers {

// Of a key's active rows the first whose condition holds, or else any of its rows. With an empty key, the asset's row.
std::shared_ptr<TypeRow> TutorialRow(std::string_view keyName, std::string_view assetName);

// Whether it is active, unseen, has starts left, and its condition holds.
bool TutorialAvailable(std::string_view keyName, std::string_view assetName);
bool TutorialAvailable(const std::shared_ptr<TypeRow> &row);
bool TutorialAvailable(int id);

// A run that hasn't begun; null when there is no such file. With the variant -1 the player's test bucket chooses.
engine::Ref<Tutorial> TutorialCreate(std::string_view tutorialName, int variant = -1, bool autoCreatePath = true);

// Plays the first of these assets that is available.
void TriggerTutorials(const engine::ValueList &tutorialList, const std::function<void()> &onNoTutorialAvailable = {});

} // namespace Helpers

namespace PWUtils {

// Of the key's first row. Without one, an error is logged and the name is empty.
std::string GetTutorialAssetName(std::string_view tutorialKey);

// `onEnded` comes once, with true after the last step, and with false when the tutorial is missing, refused or killed.
// Returns the run, or null when it is over already.
engine::Ref<Tutorial> PlayTutorial(std::string_view key, const std::function<void(bool completed)> &onEnded = nullptr);

} // namespace PWUtils
