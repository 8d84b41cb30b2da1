#pragma once

#include "engine/net/HttpRequest.h"
#include "engine/object/Component.h"
#include "server/bundles/AssetBundle.h"
#include "server/bundles/AssetBundleLoader.h"

#include <optional>

// One bundle on its way: from the files beside the program, from what this device kept, or from the content server.
// What comes over the network counts only with the digest that the game tables name. Sits on an object of its own until
// the load has ended.
class AssetBundleLoader::AssetBundleScript : public engine::Component {
    REGISTERED;

public:
    using Done = std::function<void(std::shared_ptr<AssetBundle>)>; // none after a failure

    // The folder of the device where bundles are kept, each in one of its own.
    static constexpr const char *CacheFolder = "bundleCache/";

    static void Load(const std::string &name, int version, const std::string &hash, Done done);

    void update() override;

private:
    void begin(const std::string &name, int version);
    void check(std::function<std::string()> read);
    void checked(const std::shared_ptr<AssetBundle> &bundle);
    void download();
    void keep(const AssetBundle &bundle) const;
    void fail(const std::string &problem);
    void end(std::shared_ptr<AssetBundle> bundle);

    std::string _name;
    std::string _hash;
    std::string _kept; // the file on this device
    std::string _address;
    Done _done;
    std::optional<engine::HttpRequest> _req;
};
