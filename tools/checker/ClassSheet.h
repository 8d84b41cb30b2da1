#pragma once

#include <string>

namespace engine {
class ClassInfo;
}

// What an author can write for a class, as text: its fields with their defaults, and its methods, inherited ones too.
std::string classSheet(const engine::ClassInfo &kind);
