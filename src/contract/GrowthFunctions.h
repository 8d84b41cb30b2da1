#pragma once

#include "engine/value/Value.h"

// Values that grow with a level, a progress or a tier, as designers write them: "linear/10/5" is 10 + 5x. The kinds:
//     linear/a/b        a + bx
//     expo/a/b/c        a + b * x^c
//     triangular/a/b    a + b * x(x + 1)/2
//     static/a          a
//     points/a/b/…      a for 1, b for 2, …
//     set/a/b/…         a up to 0, b for 1, …, the last from there on
//     index/t/a/u/b/…   a from t on, b from u on, …; the last also below t
//     range/a/b         a random whole number from a to b
// Any other text is a number, or 0.
namespace Functions {

// A malformed text, or a place that "points" doesn't have, throws engine::convert::Failure.
double run(const engine::Value &method, const engine::Value &x);
// The x for which "expo" gives y; -1 for "linear", "static" and "points", y itself for the other kinds.
double runInverse(const engine::Value &method, const engine::Value &y);

} // namespace Functions
