#pragma once

#include <string>

class MarrowenML;

// How far the goal of a mission or an achievement has come, for its bar: "3/10".
std::string goalText(MarrowenML &goal);
