/*
 * Puts the picture named in the data on the chicklet's own image and passes the data on unchanged.
 */
#include "events/viewer/ChickletAssetViewer.h"

#include "core/creation/Content.h"
#include "engine/object/Register.h"

REGISTER(ChickletAssetViewer, MonoChicklet) {}

TieInDataSource ChickletAssetViewer::process(TieInDataSource data) {
    if (data.hasColumn("sprite"))
        Helpers::SetContent(object().component<engine::Image>(), data.getString("sprite"));
    return data;
}
