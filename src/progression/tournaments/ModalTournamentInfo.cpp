#include "progression/tournaments/ModalTournamentInfo.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalTournamentInfo, StackableModal) {
    method("Make", &ModalTournamentInfo::Make);
}

Ref<ModalTournamentInfo> ModalTournamentInfo::Make() {
    return open<ModalTournamentInfo>("modal/modalTournamentInfo");
}
