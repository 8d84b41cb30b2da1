/*
 * Shows one player's level, picture and card back, and lets players replace their own picture.
 * `make` loads a player through `updateImage` and then decides whether to follow that player's
 * row. A tap opens the player card or, on that card, starts `doAvatar`, from where the path goes
 * through the gallery, `gotImage`, `LoadImageAtPath` and `uploadImage` to the server. `setBusy`
 * marks the time from a granted pick to the end of the upload by locking the button and showing
 * `_waiting`.
 */
#include "social/profile/SharedAvatar.h"

#include "clubs/draws/SharedFriendlyDraw.h"
#include "contract/Profiles.h"
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/creation/PlayerPicture.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"
#include "engine/ui/Button.h"
#include "game/round/ModalPreGameInfo.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "server/downloads/RemoteImageLoader.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/profile/PhotoImporter.h"
#include "social/profile/PlayerFields.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/modals/ModalStack.h"

using namespace engine;
using PhotoImporter::Permission;

REGISTER(SharedAvatar, Component) {
    field("_avatar", &SharedAvatar::_avatar).required();
    field("_level", &SharedAvatar::_level).required();
    field("_cardImage", &SharedAvatar::_cardImage).required();
    field("_buttonMe", &SharedAvatar::_buttonMe).required();
    // Not required, unlike the other fields, so code that comes to use it has to expect null.
    field("_buttonCardBackMe", &SharedAvatar::_buttonCardBackMe);
    field("_waiting", &SharedAvatar::_waiting).required();
    method("make", &SharedAvatar::make);
    method("updateImage", &SharedAvatar::updateImage);
    method("changeTo", &SharedAvatar::changeTo);
    method("tapMe", &SharedAvatar::tapMe);
    method("tapCardBack", &SharedAvatar::tapCardBack);
}

Ref<SharedAvatar> SharedAvatar::Make(const std::string &userId) {
    const auto avatar = Helpers::create<SharedAvatar>("shared/sharedAvatar");
    avatar->make(userId);
    return avatar;
}

bool SharedAvatar::isOnlyShown(const SceneObject &object) {
    return object.componentAbove<SharedFriendlyDraw>() || object.componentAbove<ModalPreGameInfo>();
}

bool SharedAvatar::canUpload() {
    const HardwarePlatform device = Config::HardwarePlatform();
    return device == HardwarePlatform::iOS || device == HardwarePlatform::Android;
}

void SharedAvatar::make(const std::string &userId) {
    // This has to come first, since `showsMe` below judges by the `_who` that it sets.
    updateImage(userId);
    const auto row = showsMe() ? _who->defaultRow() : nullptr;
    // The assignment replaces the subscription of the player shown before; for anybody else an
    // empty one takes its place.
    _ownChanges = row ? row->onUpdate.add(this, [this](const auto &) { updateSelf(); }) : Subscription();
}

void SharedAvatar::process(const Value &userId) {
    // Data that names nobody leaves the player who is shown.
    if (const std::string id = convert::toText(userId); !id.empty())
        make(id);
}

// Leaves `_ownChanges` as it is, so after `changeTo` a subscription to one's own row can still be
// alive. When the new player has no known card back, the card image keeps the sprite it had.
void SharedAvatar::updateImage(const std::string &userId) {
    _who = MarrowenAuthorityServer::Singleton().get<User>(userId);
    _level->setText(Helpers::Grouped(_who->level()));
    RemoteImageLoader::LoadImage(_avatar, Helpers::imageURL(_who));
    if (const std::string cardBack = PlayerFields::cardImage(*_who); !cardBack.empty())
        _cardImage->setSprite(Helpers::SharedSprite(cardBack));
}

// Once the avatar was changed to somebody else, one's own changes must not take it back.
void SharedAvatar::updateSelf() {
    if (showsMe())
        updateImage(_who->id());
}

bool SharedAvatar::showsMe() const {
    // False as long as no player has been set or nobody is signed in to the game, so callers
    // needn't check for either.
    return _who && Game::Me() && _who->id() == Game::Me()->id();
}

void SharedAvatar::tapMe() {
    if (!_who || isOnlyShown(object()))
        return;
    // Outside the card a tap opens it, for one's own avatar too. On the card only one's own
    // picture reacts, and the test of `interactable` keeps a second upload from starting while
    // `setBusy` has the button locked.
    if (!object().componentAbove<ModalPlayerCard>()) {
        ModalStack::Show(ModalPlayerCard::Make(_who, false, false));
    } else if (showsMe() && canUpload() && _buttonMe->interactable())
        Asking::confirm(*this, Translations::words("Source.PROFILE_UPLOAD"), [this] { doAvatar(); });
}

void SharedAvatar::tapCardBack() {
    if (const auto card = object().componentAbove<ModalPlayerCard>())
        card->tapCardBack();
}

void SharedAvatar::setBusy(bool busy) {
    _buttonMe->setInteractable(!busy);
    _waiting->setActive(busy);
}

void SharedAvatar::doAvatar() {
    // Kept as a lambda because it may be needed twice: the first call can find that the permission
    // has yet to be asked for, and then nothing was opened.
    const auto pick = [this] {
        return PhotoImporter::GetImageFromGallery(
            this, [this](const auto &path) { gotImage(path); }, Translations::words("Source.SELECT_AVATAR"));
    };
    Permission permission = pick();
    if (permission == Permission::ShouldAsk) {
        permission = PhotoImporter::RequestPermission(PhotoImporter::PermissionType::Read);
        if (permission == Permission::Granted)
            permission = pick();
    }
    // Only a granted pick leads to `gotImage`, which sees to it that the busy state ends. If the
    // player still hasn't decided, the avatar is free again and no message appears, so another tap
    // can ask anew.
    setBusy(permission == Permission::Granted);
    if (permission != Permission::Denied)
        return;
    const std::string words = Translations::words("Source.COULD_NOT_ACCESS_THE_GALLERY");
    // The dialog offers the way to the settings only where the device can open them; elsewhere it
    // just tells what went wrong.
    if (PhotoImporter::CanOpenSettings())
        ModalConfirm::Make(words, nullptr, PhotoImporter::OpenSettings, nullptr,
                           Translations::words("Source.SETTINGS_GALLERY"));
    else
        ModalMessage::Make(words);
}

// The picture goes up also when the player leaves the card meanwhile.
void SharedAvatar::gotImage(const std::optional<std::string> &path) {
    // With `nobody` as the owner, the loader doesn't make its callback depend on this avatar. The
    // bound reference becomes the first argument of `uploadImage`, which is static so that it can
    // run without the object.
    if (path)
        PhotoImporter::LoadImageAtPath(*path, AvatarSize::shorterSide, nobody, std::bind_front(uploadImage, Ref(this)));
    else
        setBusy(false);
}

void SharedAvatar::uploadImage(const Ref<SharedAvatar> &avatar, const std::string &png) {
    // The avatar may be gone by now, so it is tested before it is freed for the next tap. The
    // message about a failure appears either way. An empty `png`, from a file that couldn't be
    // used, takes the same path as a refused upload.
    const auto afterUpload = [avatar](bool succeeded) {
        if (avatar)
            avatar->setBusy(false);
        if (!succeeded)
            ModalMessage::Make(Translations::words("Source.AVATAR_FAILED"));
    };
    if (png.empty())
        afterUpload(false);
    else
        ServerBase::AvatarUpload(png, [afterUpload](const auto &request) { afterUpload(request->succeeded()); });
}
