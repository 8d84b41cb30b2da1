#pragma once

namespace engine::convert {

// How `decimals` writes a grouped number, which is one for people: "1,234.5", or "1.234,5" in German. All other numbers
// read alike on every device.
struct NumberMarks {
    char group = ',';
    char point = '.';
};
NumberMarks &numberMarks();

} // namespace engine::convert
