/*
 * Puts a picture or a placed template into an image. SetContent() removes the template that is
 * there and chooses by the source's form: templates go through CreateImageTemplate() to
 * SetUpContentTemplate(), other sources to CreateImageSprite(). ShowSprite() and
 * CreateImageTemplate() may finish late, so each carries a PictureWish and changes the image only
 * while that wish still holds. placedTemplates remembers which template stands in which image, so
 * the next content can remove it.
 */
#include "core/creation/Content.h"

#include "core/config/Settings.h"
#include "core/creation/Creation.h"
#include "core/creation/SpriteResolution.h"
#include "core/reporting/Logging.h"
#include "engine/base/Static.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"
#include "server/downloads/PictureWish.h"
#include "server/downloads/RemoteImageLoader.h"
#include "ui/binding/TieInDispatcher.h"

#include <set>
#include <unordered_map>

using namespace engine;

static Static<std::unordered_map<Handle, Ref<SceneObject>>> placedTemplates; // by image

// Once, however many cells or coins ask for it. A download that fails is the loader's matter.
static void reportMissing(const Value &source) {
    static Static<std::set<std::string>> reported;
    const std::string name = source.isText() ? std::string(source.text()) : json::encode(source);
    // insert() tells whether the name is new, so each name is logged once; addresses are passed
    // over before they are stored.
    if (!RemoteImageLoader::IsAddress(name) && reported->insert(name).second)
        log::warning("There is no picture " + name);
}

namespace Helpers {

void SetContent(const Ref<Image> &image, const Value &source, bool setNativeSize, std::function<void()> callback) {
    destroyContentTemplate(image);
    const PictureWish wish(image); // also an empty content ends what is on its way
    // The list may come as JSON text. In ["prefab", "events/bannerHarvest", {...}] parts[1] is the
    // path, and the whole list goes along because SetUpContentTemplate() takes the data from
    // parts[2].
    if (source.text().starts_with("[\"prefab\",")) {
        const Value parts = json::decode(source.text());
        CreateImageTemplate(image, convert::toText(parts[1]), std::move(callback), parts);
    } else if (!source["prefab"].isNone()) {
        CreateImageTemplate(image, convert::toText(source["prefab"]), std::move(callback), source);
    } else if (!source.text().empty() || !source["path"].isNone()) {
        CreateImageSprite(image, source, setNativeSize, std::move(callback));
    }
}

void CreateImageSprite(const Ref<Image> &image, const Value &source, bool setNativeSize,
                       std::function<void()> callback) {
    if (settingBool("enable_auto_resolution"))
        return SetAvailableSprite(source, image, std::move(callback), setNativeSize);
    ShowSprite(image, source, setNativeSize, std::move(callback));
}

void ShowSprite(const Ref<Image> &image, const Value &source, bool setNativeSize, std::function<void()> callback) {
    const auto show = [wish = PictureWish(image), setNativeSize,
                       callback = std::move(callback)](const Ref<Sprite> &sprite) {
        const Ref<Image> &image = wish.image();
        if (!image)
            return;
        if (wish.holds()) {
            image->setEnabled(true);
            image->setSprite(sprite);
            // SetContent() has removed a template beforehand, but a direct call hasn't; then it
            // stays until the sprite has arrived.
            destroyContentTemplate(image);
            if (setNativeSize)
                image->setNativeSize();
        }
        // Also runs when a later content has won, as long as the image exists.
        if (callback)
            callback();
    };
    const auto creator = std::make_shared<CreatorSprite>();
    creator->onFailed = [source] { reportMissing(source); };
    creator->create<Sprite>(source, [show](const Ref<Object> &sprite) { show(sprite.as<Sprite>()); });
}

void CreateImageTemplate(const Ref<Image> &image, const std::string &path, std::function<void()> callback,
                         const Value &parts) {
    const auto place = [wish = PictureWish(image), callback = std::move(callback),
                        parts](const Ref<SceneObject> &object) {
        // An object that arrives after a newer wish has no place and is destroyed instead of being
        // left in the scene.
        if (wish.holds())
            SetUpContentTemplate(wish.image(), object, parts, callback);
        else
            object->destroy();
    };
    CreateSceneObject(path, place);
}

void SetUpContentTemplate(const Ref<Image> &image, const Ref<SceneObject> &placed, const Value &parts,
                          const std::function<void()> &callback) {
    if (!placed)
        return;
    if (!image) {
        placed->destroy();
        return;
    }
    // Has to come before setEnabled(false), because removing an old template enables the image
    // again.
    destroyContentTemplate(image);
    placed->setParent(&image->object(), false);
    placed->toBack();
    Log("set as first sibling", LogUI);
    placed->transform().setAnchoredPosition({0, 0});
    checkStretchToFill(placed->transform());
    image->setEnabled(false);
    // Drops the entries of images that are gone, which would otherwise pile up.
    std::erase_if(*placedTemplates, [](const auto &entry) { return !entry.first.exists(); });
    (*placedTemplates)[image.handle()] = placed;

    // A list holds the data at its third place; a map is passed whole, "prefab" included.
    if (const auto dispatcher = placed->component<TieInDispatcher>())
        dispatcher->dispatch((parts.isList() ? parts[2] : parts).map());
    if (callback)
        callback();
}

void destroyContentTemplate(const Ref<Image> &image) {
    const auto placed = placedTemplates->find(image.handle());
    if (placed == placedTemplates->end())
        return;
    if (placed->second)
        placed->second->destroy();
    placedTemplates->erase(placed);
    if (image)
        image->setEnabled(true);
}

void checkStretchToFill(Transform &transform) {
    // Anchors are compared with a tolerance for rounding; with them at (0, 0) and (1, 1), zero
    // offsets put the edges on the parent's.
    constexpr float nothing = 1e-5f;
    if (glm::distance(transform.anchorMin(), {0, 0}) < nothing &&
        glm::distance(transform.anchorMax(), {1, 1}) < nothing)
        transform.setOffsets({0, 0}, {0, 0});
}

void spriteFromBundleAtlas(const Ref<Image> &image, const Value &source) {
    image->setSprite(SharedSprite(source));
}

Ref<Material> GetMaterial(std::string_view name) {
    // With the prefixes "a/" and "b/", the name "gold" is looked for as "fonts/a/gold", then as
    // "fonts/b/gold".
    for (const Value &prefix : settingList("material_prefixes").list())
        if (const auto material = ResourceLoad<Material>("fonts/" + convert::toText(prefix) + std::string(name)))
            return material;
    return nullptr;
}

} // namespace Helpers
