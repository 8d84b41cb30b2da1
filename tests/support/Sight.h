#pragma once

#include "engine/object/SceneObject.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What a player can see and hit at this moment. Points and rectangles are the engine's: pixels, with y up.
namespace sight {

using Object = engine::SceneObject;
using Question = bool (*)(const Object &);

// It draws something itself that one notices, wherever that is.
bool paints(const Object &object);
// Something of it is drawn on the screen and inside its masks, though it may lie behind something else.
bool isDrawn(const Object &object);
// It is drawn, and not wholly behind pictures that take taps, such as the shade of a dialog.
bool isSeen(const Object &object);
// It is seen, and if it is something to tap, a finger can hit it.
bool isWithinReach(const Object &object);

// Whether one of its own components acts on taps, or on drags.
bool handlesTaps(const Object &object);
bool handlesDrags(const Object &object);
// The object that a tap on this one goes to; null if nobody acts on it.
const Object *receiver(const Object &object);
// Where a finger reaches it, in its middle if possible.
std::optional<glm::vec2> tapPoint(const Object &object);

// A link in a text, or a player's name in the chat.
struct Link {
    std::string words;
    glm::vec2 point; // where a finger reaches it
};
// Those of this object's own text, from the first to the last.
std::vector<Link> links(const Object &object);

// The upright rectangle around the object's own, and what the screen and the masks leave of that.
engine::Rect bounds(const Object &object);
engine::Rect shownBounds(const Object &object);

// Visits the active objects that aren't faded out, parents first: all of them, or those at and below one.
void visit(const std::function<void(const Object &)> &visitor);
void visit(const Object &top, const std::function<void(const Object &)> &visitor);

// The objects that a path names and of which the answer is yes, the one in front first. In "list/row[2]/buy" each
// name is searched at any depth below the one before; a place counts from 1, among those of which the answer is yes.
// Throws std::invalid_argument when a place can't be read.
std::vector<const Object *> find(std::string_view path, Question counts);
// The names from the top down to the object, for messages.
std::string pathOf(const Object &object);
// Why a player can't see or hit what the path names, for messages.
std::string obstacle(std::string_view path);

// What its components say about themselves: texts, states, and "disabled" for a control that is.
std::vector<std::string> words(const Object &object);
// Whether the text stands there as whole words and whole numbers: "200" is neither in "1200" nor in "1,200".
bool containsWords(std::string_view whole, std::string_view text);

} // namespace sight
