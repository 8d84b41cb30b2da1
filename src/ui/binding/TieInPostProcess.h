#pragma once

#include "engine/object/FieldType.h"
#include "ui/binding/TieInReceiver.h"

// One step of the chain that turns a receiver's data source into the value to show; each gets the result of the one
// before it. A template writes the operation and its arguments, with commas between the steps:
//
//     _postProcesses="GameDotMe, MarrowenObjectToRowSet friends, RowSetCount, Wrap '(' ')'"
//     _postProcesses="DataSourceValue lives, IntConditional GreaterThan 0 @PLAY @WAIT"
//
// Single quotes hold an argument that is empty or has spaces. An argument that is shown may be a text's "@KEY". For one
// with a comma there is the long form: <_postProcesses><Step _operation="Wrap" _prop2=", "/></_postProcesses>.
class TieInReceiver::PostProcess : public engine::Registered {
    REGISTERED;

public:
    enum class Operation {
        DataSourceValue,        // KEY of a data source
        Wrap,                   // BEFORE AFTER
        MarrowenObjectToRowSet, // NAME
        RowSetCount,
        RowSetSum,     // leaves its input as it is
        GetRowFromKey, // ROW_SET of the player; the input is the key
        RowValue,      // COLUMN; "0" without a row
        InvertBool,
        RowSetToRow,       // KEY
        GameDotMe,         // the player, whatever the input
        GetMarrowenObject, // TYPE; the input is the id
        TypeSelect,        // TABLE; the input is the id
        TypeRowValue,      // COLUMN
        RunFunction,       // KEY of the argument in the data source; the input is the value function
        TimeUntil,
        TimeSince,
        TimeToHuman,
        BoolConditional, // IF_TRUE IF_FALSE
        IntConditional,  // [OPERATOR] NUMBER IF_TRUE IF_FALSE
        MultiplyBy,      // NUMBER
        ConvertToFloat,
        ConvertToDataSource,
        ConvertToColor,
        ConvertToTypeRow, // leaves its input as it is
        ConvertToInt,
        ConvertToString,
        ConvertToBool, // false for "0", "false" and "False" alone
    };
    enum class Operator { Equal, LessThan, LessThanOrEqual, GreaterThan, GreaterThanOrEqual };

    // From its short form; nothing when that is wrong.
    static std::optional<PostProcess> parse(std::string_view text);

    // Throws when the input doesn't fit.
    engine::Value run(const engine::Value &input) const;
    // Whether it can work on a data source, as the first step must.
    bool mayComeFirst() const;
    std::string toString() const;

    engine::Ref<TieInReceiver> parent;

private:
    bool compare(std::int64_t number) const;

    Operation _operation = Operation::DataSourceValue;
    std::string _prop1;
    std::string _prop2;
    std::string _prop3;
    Operator _oper1 = Operator::Equal;
};

template <> struct engine::FieldType<TieInReceiver::PostProcess> : PlainFieldType<TieInReceiver::PostProcess> {
    static constexpr const char *name = "Record";
    static bool read(const Value &value, FieldContext &context, TieInReceiver::PostProcess &out);
    static Value write(const TieInReceiver::PostProcess &step) { return step.toString(); }
};
