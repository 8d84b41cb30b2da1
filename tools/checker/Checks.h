#pragma once

#include "engine/object/reading/AuthoredComponent.h"

class DataNames;
class SourceFile;

// The asset checker. The readers of templates, clips and styles name what they can't read; the checks here look for
// what loads well and still can't work. To add one, declare it below and enter it in a list of Checks.cpp.

// Loads every asset as the game would, runs all checks, and logs each mistake as "file:line: what is wrong". Call it
// before anything is loaded. Returns the number of assets. The C++ sources below that folder are held against them;
// without a folder, what only the sources can tell isn't checked.
std::size_t checkAssets(const std::string &sources = {});

// --- Checks of one component of a template. They call its `complain`. ---

// Its clips find the objects that they move and the methods that they call.
void checkClips(const engine::AuthoredComponent &authored);
// A tween has something to change, and a goal that it can read.
void checkTween(const engine::AuthoredComponent &authored);
// The step of an action sequence names a class, method or field that exists, with arguments that fit.
void checkActionStep(const engine::AuthoredComponent &authored);
// A text is written as a key that has words. Templates below dev/ may also have words of their own.
void checkTextKey(const engine::AuthoredComponent &authored);
// A title is written like one; see docs/words.md.
void checkTitle(const engine::AuthoredComponent &authored);
// What stands on a button has the same look on all of them; see docs/words.md.
void checkButtonLook(const engine::AuthoredComponent &authored);
// The sprites that its texts name exist.
void checkInlineSprites(const engine::AuthoredComponent &authored);
// A receiver has what its kind writes into, steps that can begin, and a dispatcher that knows it.
void checkReceiver(const engine::AuthoredComponent &authored);
// What a receiver or a MonoTrayFiller reads by name exists: keys, tables, row sets and columns.
void checkDataNames(const engine::AuthoredComponent &authored);
// The objects that it shows for its states are named like these.
void checkStateObjects(const engine::AuthoredComponent &authored);
// The sounds and play lists exist that it names in text fields, whose names end in "sound", "audio", "clipPath" or
// "music", or in a step that calls PlaySound.
void checkSounds(const engine::AuthoredComponent &authored);
// A tutorial holds only steps, what they name exists, and their conditions and those of a TutorialPlayer can be read.
void checkTutorialStep(const engine::AuthoredComponent &authored);

// --- Checks of other files. They log errors. ---

// The sprites that the texts of the game tables name exist.
void checkInlineSpritesOfTables();
// A text that is translated at all is translated into all languages that players can choose, with the same placeholders
// and tags.
void checkTranslationsOfTables();
// The texts of the game tables keep to docs/words.md: names, words and numbers.
void checkWordsOfTables();
// The sounds and play lists exist that they name: in columns named like those fields, and in "sound_effects".
void checkSoundsOfTables();
// A level's tutorial has a row in "tutorials", and each of those rows has its file.
void checkTutorialsOfTables();

// --- Checks of the sources. They log errors. ---

// The game server answers every command that the game sends, and gets the parameters that it asks for.
void checkCommands(const std::vector<SourceFile> &sources);
// What the game server reads by name is written somewhere, and what it writes is read.
void checkColumns(const std::vector<SourceFile> &sources);
// Something reads what stands in the game server's tables, and what they name exists. TableReferences.cpp says which
// column names what.
void checkGameTables(const std::vector<SourceFile> &sources);

// What a source of the game names between quotes exists: assets, objects of templates, texts, states, tutorials, tables
// and columns.
void checkNames(const std::vector<SourceFile> &sources);

// --- For checks ---

// What tables and sources name, to hold templates against: null until it was learnt, and without sources.
const DataNames *dataNames();
void learnDataNames(const std::vector<SourceFile> &sources);

// Calls back for each text, number and reference in a component's fields, also inside lists, maps and records.
using FieldVisitor = std::function<void(const std::string &field, const engine::Value &value)>;
void forEachValue(const engine::Component &component, const FieldVisitor &visit);
// What the field of that name holds; null when the component has no such field.
engine::Value fieldOf(const engine::Component &component, std::string_view name);

struct TableCell {
    std::string table, column, text;
    std::string place; // "file:line"

    void complain(const std::string &problem) const;
};
// Calls back for each cell of the game server's tables.
void forEachCell(const std::function<void(const TableCell &)> &visit);
