#pragma once

#include <vector>

class CheckedTables;
class SourceFile;

// The rows exist that the game server's rules know by their ids; see gameserver/rules/Ids.h.
void checkIds(const std::vector<SourceFile> &code, const CheckedTables &tables);
