#pragma once

#include <string>

class MarrowenML;

// How far the goal of a mission, an achievement or a card back has come, for its bar: "3/10", "64K/100K".
std::string goalText(MarrowenML &goal);
