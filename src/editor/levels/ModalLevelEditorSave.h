#pragma once

#include "contract/Levels.h"
#include "ui/modals/MonoModal.h"

namespace engine {
class Text;
}
class MonoTray;

// The editor's level browser: all levels, the newest first, with a filter for each status.
class ModalLevelEditorSave : public MonoModal {
    REGISTERED;

public:
    // The callback gets the level to open. `saveId` is the one that is open now. Either may be `unsavedLevel`;
    // `hasNewCards` then tells whether opening another would lose anything.
    static engine::Ref<ModalLevelEditorSave> Make(std::function<void(int)> callback, int saveId,
                                                  bool hasNewCards = false);

    // After a question.
    void openLevel(int openId);
    void tapNewSave();
    void tapEnterLevelID();
    void tapSave(); // the level that is open

    void tapSortBuilding() { filterLevels({"Building"}); }
    void tapSortPending() { filterLevels({"Pending"}); }
    void tapSortApproved() { filterLevels({"Approved", "Forced"}); }
    void tapSortDescheduled() { filterLevels({"Descheduled"}); }
    void tapSortFiller() { filterLevels({"Filler"}); }
    void tapSortClear() { filterLevels({}); }

private:
    // Their levels follow one another in this order; none stands for all levels.
    using Statuses = std::vector<std::string_view>;

    void make(std::function<void(int)> callback, int saveId, bool hasNewCards);
    void filterLevels(const Statuses &statuses);
    void openEntered(const std::string &text);

    engine::Ref<MonoTray> _grid;
    std::function<void(int)> _callback;
    int _saveId = unsavedLevel;
    bool _hasNewCards = false;
    Object _saveButton;
    engine::Ref<engine::Text> _textBuildingCount;
    engine::Ref<engine::Text> _textPendingCount;
    engine::Ref<engine::Text> _textApprovedCount;
    engine::Ref<engine::Text> _textDescheduledCount;
    engine::Ref<engine::Text> _textFillerCount;
    engine::Ref<engine::Text> _textAllCount;
    std::vector<Object> _filters; // each is named for its status, and has a child "chosen"
};
