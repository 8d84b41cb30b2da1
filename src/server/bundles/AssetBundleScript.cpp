/*
 * Fetches one bundle and hands it, or nullptr, to the callback that Load() got. It tries the files
 * beside the program first, then the copy on this device, then the network. The last two go
 * through check(), which compares digests on a worker and returns to checked() in a later frame.
 * Each way closes with end(), which removes the object that carries the script.
 */
#include "server/bundles/AssetBundleScript.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/reporting/Logging.h"
#include "engine/device/Folder.h"
#include "engine/device/Window.h"
#include "engine/device/Worker.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/value/Digest.h"

using namespace engine;

REGISTER(AssetBundleLoader::AssetBundleScript, Component) {}

void AssetBundleLoader::AssetBundleScript::Load(const std::string &name, int version, const std::string &hash,
                                                Done done) {
    const Ref<SceneObject> object = SceneObject::make("bundle " + name);
    object->setPersistent();
    const auto script = object->add<AssetBundleScript>();
    // The fields are filled before begin(), which may reach end() at once and then needs `_done`.
    script->_name = name;
    script->_hash = hash;
    script->_done = std::move(done);
    script->begin(name, version);
}

void AssetBundleLoader::AssetBundleScript::begin(const std::string &name, int version) {
    const std::string folder = name + "/" + std::to_string(version);
    const std::string place = folder + "/" + std::string(enumName(Config::HardwarePlatform())) + "/" + name;
    // For a bundle "ui" of version 3 this looks for "bundles/ui/3/", the platform and "/ui", and
    // then for "bundles/ui/3/Editor/ui".
    for (const std::string &shipped : {place, folder + "/Editor/" + name}) // the latter serves every platform
        if (auto bundle = AssetBundle::ofFolder("bundles/" + shipped))
            return end(std::move(bundle));
    // Without a digest neither the kept copy nor a download could be checked, so neither is tried.
    if (_hash.empty())
        return fail("it didn't come with the program, and the game tables have no digest for a download");
    _kept = CacheFolder + folder;
    _address = Helpers::settingBool("bundles_from_game_server")
                   ? Config::ArtFolder() + "bundles/" + folder + ".tar"
                   : std::string(Config::ContentServer) + Config::AppPackage + "/" + place;
    if (Folder::persistent().exists(_kept))
        check([file = Folder::persistent().path(_kept)] { return Folder("/").read(file).value_or(""); });
    else
        download();
}

// Bundles are large: reading and checking one takes longer than a frame has.
void AssetBundleLoader::AssetBundleScript::check(std::function<std::string()> read) {
    // One worker for all scripts, made at the first check.
    static Worker worker;
    // The job takes a Ref and its own copy of the digest, because the script's object can be gone
    // before the answer is back; `if (script)` tests for that.
    worker.run([script = Ref(this), hash = _hash, read = std::move(read)] {
        std::string archive = read();
        // Compared before the archive is moved away below. A bundle is built only if the digest
        // matches.
        const bool isRight = digest::sha256(archive) == hash;
        nextFrame([script, bundle = isRight ? AssetBundle::ofArchive(std::move(archive)) : nullptr] {
            if (script)
                script->checked(bundle);
        });
    });
    // Without a window the game's time runs ahead of the real one, and would outrun the worker.
    if (!Window::isShown())
        worker.settle();
}

void AssetBundleLoader::AssetBundleScript::checked(const std::shared_ptr<AssetBundle> &bundle) {
    // `_req` has a value only after download(), so it tells a fresh archive from a kept one. A
    // kept copy that doesn't match leads to one download; a download that doesn't match ends in
    // failure, so this can't go round in circles.
    const bool isNew = _req.has_value();
    if (bundle && isNew)
        keep(*bundle);
    if (bundle)
        end(bundle);
    else if (isNew)
        fail("the download isn't what the game tables name");
    else
        download();
}

void AssetBundleLoader::AssetBundleScript::download() {
    _req = HttpRequest::get(_address);
    _req->send().then(this, [this](const HttpRequest &answer) {
        if (answer.error().empty())
            check([archive = answer.answer()] { return archive; });
        else
            fail(answer.error());
    });
}

void AssetBundleLoader::AssetBundleScript::update() {
    // `_req` stays set after the answer, so progress is also raised while the download is being
    // checked.
    if (_req)
        OnBundleDownloadProgress().raise(_req->progress());
}

void AssetBundleLoader::AssetBundleScript::keep(const AssetBundle &bundle) const {
    // The folder of the bundle goes with the versions in it before the new one is written: after a
    // download of version 4, version 3 is no longer kept.
    const std::string versions = CacheFolder + _name;
    if (Folder::persistent().exists(versions))
        Folder::persistent().remove(versions);
    Folder::persistent().write(_kept, bundle.archive());
}

void AssetBundleLoader::AssetBundleScript::fail(const std::string &problem) {
    Helpers::Log("bundle " + _name + ": " + problem);
    end(nullptr);
}

void AssetBundleLoader::AssetBundleScript::end(std::shared_ptr<AssetBundle> bundle) {
    // Taken out of the script before its object is destroyed; after that no member is touched.
    const Done done = std::move(_done);
    object().destroy();
    done(std::move(bundle));
}
