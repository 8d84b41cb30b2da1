#include "engine/object/TextAsset.h"

#include "engine/device/Folder.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"

namespace engine {

REGISTER(TextAsset, Object) {
    field("text", &TextAsset::text);
}

static Ref<Object> read(const std::string &file, const std::string &) {
    auto *const asset = new TextAsset;
    asset->text = Folder("/").read(file).value_or("");
    return asset;
}
static const Resources::Registration kind(ClassInfo::of<TextAsset>(), {"texts", {".json", ".txt"}, read});

} // namespace engine
