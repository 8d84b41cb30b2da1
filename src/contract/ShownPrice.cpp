/*
 * Sums amounts under "set/key/column" names and writes them out. The map sorts the names, so the
 * order of the add calls doesn't change the text; sums of zero are left out.
 */
#include "contract/ShownPrice.h"

void ShownPrice::add(std::string_view rowSet, std::string_view rowKey, std::string_view column, std::int64_t amount) {
    std::string name(rowSet);
    name.append("/").append(rowKey).append("/").append(column);
    _amounts[name] += amount;
}

std::string ShownPrice::text() const {
    std::string text;
    for (const auto &[name, amount] : _amounts)
        if (amount != 0)
            text += (text.empty() ? "" : " ") + name + "=" + std::to_string(amount);
    return text;
}
