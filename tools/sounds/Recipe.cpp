/*
 * Picks the kind of recipe from the first line that is neither blank nor a comment. A Score takes
 * that line in its constructor, while an Effect still has to read it like those that follow.
 */
#include "tools/sounds/Recipe.h"

#include "tools/sounds/Effect.h"
#include "tools/sounds/Score.h"

#include <memory>
#include <stdexcept>

namespace sounds {

Track playRecipe(std::istream &lines, const std::string &name) {
    std::unique_ptr<Recipe> recipe;
    // Counts skipped lines too. Mistakes found while playing are reported at the last line.
    int number = 0;
    try {
        for (std::string line; std::getline(lines, line);) {
            ++number;
            if (line.find_first_not_of(' ') == std::string::npos || line[0] == '#')
                continue;
            if (recipe)
                recipe->read(line);
            else if (line.starts_with("tempo="))
                recipe = std::make_unique<Score>(line);
            else
                (recipe = std::make_unique<Effect>())->read(line);
        }
        Track track = recipe ? recipe->play() : Track();
        if (!(peakOf(track) > 0))
            throw std::runtime_error("there is nothing to hear");
        return track;
    } catch (const std::exception &error) {
        throw std::runtime_error(name + ":" + std::to_string(number) + ": " + error.what());
    }
}

} // namespace sounds
