/*
 * Fills a tray with the languages on offer and gives the chosen row's id to the caller. Both a tap
 * on a cell and a plain close end in `pick`.
 */
#include "platform/settings/ModalLanguageSelect.h"

#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ModalLanguageSelect, MonoModal) {
    field("_grid", &ModalLanguageSelect::_grid).required();
}

Ref<ModalLanguageSelect> ModalLanguageSelect::Make(Callback callback) {
    const auto modal = open<ModalLanguageSelect>("modal/modalLanguageSelect");
    modal->_callback = std::move(callback);
    modal->fill();
    return modal;
}

void ModalLanguageSelect::fill() {
    const auto languages = TypeSelect::Select("languages");
    if (!languages)
        return;
    const int suggested = LocalizationLoader::AutoDetectLanguage();
    MonoTray::DataSources cells;
    for (const auto &language : *languages) {
        const bool isSuggested = language->id() == suggested;
        // The device's language gets in even when it isn't valid, and goes to the front: rows 1,
        // 2, 3 with 2 detected become 2, 1, 3.
        if (isSuggested || LocalizationLoader::ValidLanguage(language->id()))
            cells.emplace(isSuggested ? cells.begin() : cells.end(), ValueMap{{"rec", isSuggested}}, language);
    }
    _grid->fillWith(cells);
}

void ModalLanguageSelect::pick(int id) {
    // Taken out first, so a second call finds null and the caller hears once.
    const Callback callback = std::exchange(_callback, nullptr);
    // The base's version, because this class's own `close` would call `pick` again without end.
    MonoModal::close();
    if (callback)
        callback(id);
}
