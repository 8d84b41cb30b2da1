#pragma once

#include "data/markup/MarrowenML.h"
#include "engine/object/FieldType.h"

// An expression's text as an authored field of a component.
class MarrowenMLString {
public:
    const std::string &ml() const { return _ml; }
    void setMl(std::string ml) { _ml = std::move(ml); }

    // A new expression at each call.
    MarrowenML::Node render() const { return MarrowenML::Make(_ml); }

private:
    std::string _ml;
};

template <> struct engine::FieldType<MarrowenMLString> : PlainFieldType<MarrowenMLString> {
    static constexpr const char *name = "System.String";
    static bool read(const Value &value, FieldContext &, MarrowenMLString &out) {
        out.setMl(convert::toText(value));
        return true;
    }
    static Value write(const MarrowenMLString &value) { return value.ml(); }
};
