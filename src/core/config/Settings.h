#pragma once

#include "data/tables/ListOrNone.h"
#include "engine/value/Value.h"

#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class MarrowenMLNode;

// Designer-tuned values from the game table "settings". Read anew at every call, so a reload is seen at once.
namespace Helpers {

// By name, with what holds when there is no such setting.
int settingInt(std::string_view name, int defaultValue = 0);
float settingFloat(std::string_view name, float defaultValue = 0);
bool settingBool(std::string_view name, bool defaultValue = false);
std::string settingString(std::string_view name, std::string_view defaultValue = {});
ListOrNone settingList(std::string_view name);
std::vector<int> settingListInt(std::string_view name);
engine::Value settingJson(std::string_view name);
engine::Value settingDictionary(std::string_view name); // a map or none
std::shared_ptr<MarrowenMLNode> settingMML(std::string_view name);
bool SettingExists(std::string_view name);

// By row id; see SettingId.h. A missing one is reported, except by `settingBool`, and reads as 0, the empty text or
// none.
int settingInt(int id);
float settingFloat(int id);
std::string settingString(int id);
bool settingBool(int id, bool defaultValue);
ListOrNone settingList(int id);
std::vector<int> settingListInt(int id);
engine::Value settingJson(int id);
glm::vec3 settingVector2(int id);
glm::vec3 settingVector3(int id);
std::shared_ptr<MarrowenMLNode> settingMML(int id, int level = 1);

// "(1.5, 2)", with or without the brackets. What is missing is 0.
glm::vec3 stringToVector2(std::string_view text);
glm::vec3 stringToVector3(std::string_view text);

} // namespace Helpers
