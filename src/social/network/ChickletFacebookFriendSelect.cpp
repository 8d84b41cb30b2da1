/*
 * Hands each cell, as it receives its data, to the picker under the friend's id, so that the
 * picker can set its tick and hear of changes.
 */
#include "social/network/ChickletFacebookFriendSelect.h"

#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "social/network/ModalFacebookFriendSelect.h"

using namespace engine;

REGISTER(ChickletFacebookFriendSelect, MonoChicklet) {
    field("_toggle", &ChickletFacebookFriendSelect::_toggle).required();
}

TieInDataSource ChickletFacebookFriendSelect::process(TieInDataSource data) {
    _id = data.getString("id");
    if (const auto picker = Scene::first<ModalFacebookFriendSelect>())
        picker->addChicklet(_id, this);
    return data;
}
