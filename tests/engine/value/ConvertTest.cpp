#include "engine/value/Convert.h"
#include "engine/value/NumberMarks.h"
#include "engine/value/ValueList.h"

#include <limits>

using namespace engine;

TEST(Convert, readsWholeNumbers) {
    const std::pair<Value, std::int32_t> cases[] = {
        {Value(), 0},
        {true, 1},
        {false, 0},
        {2.5, 2},
        {3.5, 4},
        {-2.5, -2},
        {2.5f, 2},
        {0.49999999999999994, 0},
        {" +12\n", 12},
        {"-7", -7},
        {"007", 7},
        {std::int64_t(1) << 40, 2147483647},
        {-1e30, -2147483647 - 1},
        {"99999999999999999999", 2147483647},
        {std::numeric_limits<double>::quiet_NaN(), 0},
    };
    for (const auto &[value, expected] : cases)
        EXPECT_EQ(convert::toInt32(value), expected) << convert::toText(value);
    EXPECT_EQ(convert::toInt64("-9223372036854775809"), std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(convert::toInt64(1e19), std::numeric_limits<std::int64_t>::max());
    for (const Value &value : {Value(""), Value("1.5"), Value("1e3"), Value("abc"), Value("+-1"), Value("1 2"),
                               Value("0x10"), Value(ValueList())})
        EXPECT_THROW(convert::toInt32(value), convert::Failure) << convert::toText(value);
}

TEST(Convert, readsDecimals) {
    const std::pair<Value, double> cases[] = {
        {Value(), 0}, {true, 1}, {7, 7}, {" 1.5 ", 1.5}, {"-.5", -0.5}, {"+1e3", 1000}, {"12", 12},
    };
    for (const auto &[value, expected] : cases)
        EXPECT_EQ(convert::toDouble(value), expected) << convert::toText(value);
    for (const char *text : {"", "1,5", "nan", "inf", "Infinity", "1.5x", "--1", "0x10", "."})
        EXPECT_THROW(convert::toFloat(text), convert::Failure) << text;
}

TEST(Convert, writesNumbersWithoutNeedlessDigits) {
    const std::pair<Value, const char *> cases[] = {
        {Value(), ""},
        {true, "True"},
        {false, "False"},
        {-5, "-5"},
        {0.1f, "0.1"},
        {0.1, "0.1"},
        {1.0 / 3, "0.333333333333333"},
        {1.0f / 3, "0.33333334"},
        {100000.0, "100000"},
        {12345678.0f, "12345678"},
        {1e14, "100000000000000"},
        {1e21, "1e+21"},
        {-0.0, "0"},
        {0.0001, "0.0001"},
        {ValueList{1, "a"}, "[1,\"a\"]"},
    };
    for (const auto &[value, expected] : cases)
        EXPECT_EQ(convert::toText(value), expected);
}

TEST(Convert, roundsDecimalsAwayFromZero) {
    const std::tuple<double, int, bool, const char *> cases[] = {
        {0.125, 2, false, "0.13"},
        {1.005, 2, false, "1.01"},
        {-2.5, 0, false, "-3"},
        {0.5, 0, false, "1"},
        {0.4, 0, false, "0"},
        {-0.004, 2, false, "0.00"},
        {9.996, 2, false, "10.00"},
        {999.5, 0, true, "1,000"},
        {1234567.891, 1, true, "1,234,567.9"},
        {-1234, 0, true, "-1,234"},
        {12, 2, false, "12.00"},
        {0.05, 1, false, "0.1"},
        {0.0005, 2, false, "0.00"},
        {1e21, 0, true, "1,000,000,000,000,000,000,000"},
    };
    for (const auto &[number, digits, grouped, expected] : cases)
        EXPECT_EQ(convert::decimals(number, digits, grouped), expected);

    // Only what people read follows their language.
    convert::numberMarks() = {.group = '.', .point = ','};
    EXPECT_EQ(convert::decimals(-1234567.891, 1, true), "-1.234.567,9");
    EXPECT_EQ(convert::decimals(1234.5, 1), "1234.5");
    convert::numberMarks() = {};
}
