#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"
#include "shop/purchases/PublishingIAP.h"

// Stands on the words that tell the player that nothing is charged, and hides them where that isn't true. Screens with
// prices in real money use the template "shop/playMoneyNote".
class SharedPlayMoneyNote : public engine::Component {
    REGISTERED;

public:
    void created() override { object().setActive(!PublishingIAP::TakesRealMoney()); }
};

REGISTER(SharedPlayMoneyNote, engine::Component) {}
