#pragma once

#include "engine/object/Component.h"

// Replaces the authored text on its object by the translation of `typeKey`, if the tables have one. For templates of
// content bundles, which bring their own English; the game's own templates simply write `text="@KEY"`.
class LocalizationTemplate : public engine::Component {
    REGISTERED;

public:
    enum class Exportability { Export, Exclude, AutoDetect };

    // For authoring: takes key and id from the resource "localization", if that has "ROOT.OBJECT-HASH".
    bool findTypeMatch(const std::string &root);

    void created() override;

    std::string typeKey;
    int typeId = 0;
    std::string hash; // tells apart texts whose objects have the same name
    Exportability exportability = Exportability::AutoDetect;

private:
    void translate();
};
