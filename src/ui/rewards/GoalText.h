#pragma once

#include <string>

class MarrowenML;

// How far a goal has come, for its bar: "3/10", "64K/100K".
std::string goalText(MarrowenML &goal);
