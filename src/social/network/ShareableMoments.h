#pragma once

#include "engine/draw/Image.h"
#include "engine/value/ValueMap.h"

class User;

// Posts on the player's feed of the social network that lead back to the game; their words stand in the table
// "shareable_moments". As a component it gives a share button the network's icon.
class ShareableMoments : public engine::Component {
    REGISTERED;

public:
    // The texts get the extras, and the cells of that row of the moment's "type_table". Nothing is posted on the feed
    // of another player.
    static void Share(int momentTypeId, int typeTableTypeId, const engine::ValueMap &extras = {},
                      const std::shared_ptr<User> &to = nullptr);
    // Puts each value in place of "%key%", in the order of the map.
    static std::string VarSwap(const engine::ValueMap &values, std::string text);

    void created() override;

private:
    engine::Ref<engine::Image> _socialNetworkIcon;
    engine::Ref<engine::Sprite> _facebookSprite;
};
