#pragma once

#include <vector>

class CheckedTables;
class SourceFile;

// The rows exist that the game and its server know by their ids: each `enum Id` in src/contract/, and
// SettingId.h.
void checkIds(const std::vector<SourceFile> &code, const CheckedTables &tables);
