/*
 * Collects the templates of the rows that are due at one place, reports each of these rows to the
 * server, and then shows the templates in turn. The constructor does the choosing; show() passes
 * from one screen to the next through callbacks, so nothing here needs the object after its
 * construction.
 */
#include "server/bundles/Invocations.h"

#include "core/contexts/Game.h"
#include "core/creation/CreatorSceneObject.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

namespace {

bool isDue(const TypeRow &row) {
    const double now = ServerTime::NowAccurate();
    const auto end = double(row.getInt64("end_time"));
    const auto personal = Game::PreferredMe()->personal();
    const std::string count = "abi_" + row.getString("unique_name");
    // A row is due after its start and until its end; an end of 0 means that it has none. With
    // start 100 and end 500 it is due at 300, but not at 100 or 501.
    if (double(row.getInt64("start_time")) >= now)
        return false;
    if (end != 0 && end < now) {
        const double expiry = personal->getDouble(count + "_exp");
        if (expiry != 0 && expiry < now)
            ServerBase::AssetBundleInvokerExpired(nullptr);
        return false;
    }
    // The text "[]" stands for no counter-requirement and is tested first. Any other one shuts the
    // player out as soon as it is met.
    return personal->getInt(count) < row.getInt("max_invokes") && row.getMML("req_ml")->canAfford() &&
           (row.getString("anti_req_ml") == "[]" || !row.getMML("anti_req_ml")->canAfford());
}

void show(const std::shared_ptr<const std::vector<std::string>> &templates, std::size_t next,
          const std::function<void()> &callback) {
    if (next == templates->size()) {
        if (callback)
            callback();
        return;
    }
    const auto goOn = [templates, next, callback] { show(templates, next + 1, callback); };
    const auto creator = std::make_shared<Helpers::CreatorSceneObject>();
    // A template that can't be made is passed over, so the later ones and the callback still come.
    creator->onFailed = goOn;
    creator->create<SceneObject>((*templates)[next], [goOn](const Ref<Object> &creation) {
        // Without a MonoModal there is no closing to wait for, so the next one follows at once.
        if (const auto dialog = creation.as<SceneObject>()->component<MonoModal>())
            dialog->onClose.listen(nobody, goOn);
        else
            goOn();
    });
}

} // namespace

AssetBundleLoader::Invocations::Invocations(std::string_view placement, std::function<void()> callback) {
    const auto templates = std::make_shared<std::vector<std::string>>();
    const auto table = TypeSelect::Select("asset_bundle_invocations");
    const auto here = table && Game::PreferredMe() ? table->where("placement", "=", placement) : nullptr;
    // Without a table or a player the list stays empty, and the callback still runs through
    // show().
    for (const auto &row : here ? here->rows() : std::vector<TypeTable::Row>())
        if (isDue(*row)) {
            // Reported for all due rows before the first screen appears, and without waiting for
            // an answer.
            ServerBase::AssetBundleInvoked(row->id(), nullptr);
            templates->push_back(row->getString("template"));
        }
    show(templates, 0, callback);
}
