/*
 * Turns a row of "shareable_moments" into a post that links to a page on the game's server.
 * `Share` collects values from the extras and from a row of the moment's own table, `VarSwap` puts
 * them into each text column, and `sharePage` packs the results into the address handed to the
 * social network. The component's icon is set apart from all this, in `created`.
 */
#include "social/network/ShareableMoments.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "core/time/ServerTime.h"
#include "data/tables/TypeSelect.h"
#include "engine/net/WebAddress.h"
#include "engine/object/Register.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Convert.h"

using namespace engine;

REGISTER(ShareableMoments, Component) {
    field("_socialNetworkIcon", &ShareableMoments::_socialNetworkIcon).required();
    field("_facebookSprite", &ShareableMoments::_facebookSprite).required();
}

namespace {

std::string pageOfServer(std::string_view page) {
    return "https://" + std::string(Config::HostName) + std::string(page);
}

ValueMap valuesFor(const TypeRow &moment, int rowId, const ValueMap &extras) {
    // Works on a deep copy, so the caller's extras stay as they are. The cells are set afterwards
    // and replace extras of the same name.
    ValueMap values = Value(extras).deepCopy().map();
    const std::string table = moment.getString("type_table");
    // A moment without a "type_table", or a row that isn't found, leaves just the extras.
    if (const auto row = table.empty() ? nullptr : TypeSelect::Select(table, rowId))
        for (const auto [column, cell] : row->cells())
            values.set(column, row->getString(column));
    return values;
}

std::string sharePage(const ValueMap &texts, bool withImage) {
    // Encoding keeps a "&" or "=" within a text from being read as the start of another parameter.
    const auto escaped = [&](const char *key) { return urlEncode(texts[key].text()); };
    return pageOfServer("/shareableMoments.php?time=") + std::to_string(ServerTime::get()) + "&url=" + escaped("link") +
           "&title=" + escaped("title") + "&description=" + escaped("caption") +
           (withImage ? "&image=" + escaped("attachment_url") : "");
}

} // namespace

void ShareableMoments::created() {
    _socialNetworkIcon->setSprite(_facebookSprite);
}

void ShareableMoments::Share(int momentTypeId, int typeTableTypeId, const ValueMap &extras,
                             const std::shared_ptr<User> &to) {
    const auto moment = TypeSelect::Select("shareable_moments", momentTypeId);
    if (!moment)
        return Helpers::LogError("There is no shareable moment " + std::to_string(momentTypeId));
    const ValueMap values = valuesFor(*moment, typeTableTypeId, extras);
    ValueMap texts;
    for (const char *column : {"link", "title", "caption", "body", "attachment_url"})
        texts.set(column, VarSwap(values, moment->getString(column)));
    // Tested after the placeholders are filled, so a value may also yield "default". For moment 7
    // the link then ends in "?shareable=7".
    if (texts["link"].text() == "default")
        texts.set("link", pageOfServer("/launcher.php?shareable=") + std::to_string(momentTypeId));
    Helpers::Dump(texts);
    // A missing `to` means one's own feed. Texts that are not posted have still been dumped by
    // now.
    if (moment->getString("method") == "FacebookStory" && (!to || to == Game::Me()))
        Service<SocialNetwork>::get().share(sharePage(texts, moment->getString("attachment_type") == "Image"),
                                            texts["title"].text(), nobody, nullptr);
}

std::string ShareableMoments::VarSwap(const ValueMap &values, std::string text) {
    for (const auto [key, value] : values) {
        const std::string placeholder = "%" + std::string(key) + "%", words = convert::toText(value);
        // The search goes on behind the inserted words, so a value that contains its own
        // placeholder can't loop for ever. With "Al" for "name", "%name% won" becomes "Al won" and
        // the search resumes at 2. A placeholder of a later key inside the words is still replaced
        // when its turn comes.
        for (auto at = text.find(placeholder); at != text.npos; at = text.find(placeholder, at + words.size()))
            text.replace(at, placeholder.size(), words);
    }
    return text;
}
