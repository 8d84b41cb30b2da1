/*
 * Reads the "--name value" words that describe the device and the game to begin with. Each option
 * is a row of a table with a function that takes its own words and stores them in a field, and the
 * usage text comes from the same table. Names of services are checked while they are read; a
 * language, platform or template is only stored here and checked when the run starts.
 */
#include "tools/stage/Options.h"

#include <algorithm>

namespace stage {

namespace {

struct Option {
    // The first two fields feed the usage text, and `name` is also what the words are compared
    // with. How many words follow is up to `read`.
    std::string_view name;
    std::string_view value;
    void (*read)(Options &options, Words &words);
};

const Option all[] = {
    {"--template", "PATH", [](Options &options, Words &words) { options.page = words.word(); }},
    {"--level", "ID",
     [](Options &options, Words &words) {
         options.level = int(words.number());
         // A level alone opens the play context, and a template named earlier is kept. One that is
         // named later replaces this default.
         if (options.page.empty())
             options.page = "contexts/contextPlay";
     }},
    {"--size", "1920x1080", [](Options &options, Words &words) { options.size = words.size(); }},
    {"--notch", "LEFT [RIGHT BOTTOM TOP]", [](Options &options, Words &words) { options.notch = Notch::read(words); }},
    {"--data", "DIR", [](Options &options, Words &words) { options.data = words.word(); }},
    {"--pictures", "DIR", [](Options &options, Words &words) { options.pictures = words.word(); }},
    {"--player", "NAME", [](Options &options, Words &words) { options.player = words.word(); }},
    {"--tutorials", "on", [](Options &options, Words &words) { options.tutorials = words.word() == "on"; }},
    {"--time", "2027-03-01T12:00", [](Options &options, Words &words) { options.time = words.moment(); }},
    {"--seed", "N", [](Options &options, Words &words) { options.seed = std::uint64_t(words.number()); }},
    {"--server", "ADDRESS", [](Options &options, Words &words) { options.server = words.word(); }},
    {"--platform", "NAME", [](Options &options, Words &words) { options.platform = words.word(); }},
    {"--link", "ADDRESS", [](Options &options, Words &words) { options.link = words.word(); }},
    {"--language", "NAME", [](Options &options, Words &words) { options.language = words.word(); }},
    {"--proofread", "NAME",
     [](Options &options, Words &words) {
         // Sets the language too, so a --language that comes later changes it while the
         // proofreading stays on.
         options.language = words.word();
         options.proofreads = true;
     }},
    {"--slow", "8", [](Options &options, Words &words) { options.slow = words.number(); }},
    {"--network", "NAME", [](Options &options, Words &words) { options.connection = connectionNamed(words.word()); }},
    {"--store", "NAME", [](Options &options, Words &words) { options.store = paymentNamed(words.word()); }},
    {"--consent", "NAME", [](Options &options, Words &words) { options.consent = consentNamed(words.word()); }},
    {"--ads", "NAME", [](Options &options, Words &words) { options.ads = adsNamed(words.word()); }},
    {"--ledger", "on", [](Options &options, Words &words) { options.ledger = words.word() == "on"; }},
    {"--killed", "N | COMMAND", [](Options &options, Words &words) { options.last = LastCommand::read(words); }},
};

} // namespace

Notch Notch::read(Words &words) {
    Notch notch{.left = float(words.number())};
    // The first number is required and the others are optional. `40 20` gives left 40 and right
    // 20, with bottom and top left at 0.
    for (float *edge : {&notch.right, &notch.bottom, &notch.top})
        if (words.hasNumber())
            *edge = float(words.number());
    return notch;
}

void Options::read(Words &words) {
    // Stops at the first word without the dashes and leaves it to the caller. An option that is
    // given twice keeps its last value.
    while (words.peek().starts_with("--")) {
        const std::string name = words.word();
        const auto option = std::ranges::find(all, name, &Option::name);
        if (option == std::end(all))
            throw Failure("there is no option " + name);
        option->read(*this, words);
    }
}

std::string Options::usage() {
    std::string lines;
    for (const Option &option : all)
        lines += "    " + std::string(option.name) + " " + std::string(option.value) + "\n";
    return lines;
}

} // namespace stage
