/*
 * Compares the names row by row, so the first of several equal names counts; a missing table ends
 * like a missing row.
 */
#include "data/tables/AnimationLength.h"

#include "data/tables/TypeSelect.h"
#include "engine/base/Log.h"

float Helpers::animationLength(std::string_view name) {
    if (const auto table = TypeSelect::Select("animations"))
        for (const auto &row : *table)
            if (row->getString("name") == name)
                return row->getFloat("length");
    engine::log::error("the table animations has no row \"" + std::string(name) + "\"");
    return 0.5f;
}
