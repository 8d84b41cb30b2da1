#pragma once

#include "ui/modals/MonoModal.h"

class MonoTray;

// The list of the languages that the player may choose, the device's first. It changes nothing itself.
class ModalLanguageSelect : public MonoModal {
    REGISTERED;

public:
    static constexpr int noChoice = -1;
    using Callback = std::function<void(int languageId)>;

    // Calls back once, when the list has closed: with a row of "languages", or with `noChoice`.
    static engine::Ref<ModalLanguageSelect> Make(Callback callback);

    void pick(int id);
    void close() override { pick(noChoice); }

private:
    void fill();

    engine::Ref<MonoTray> _grid;
    Callback _callback;
};
