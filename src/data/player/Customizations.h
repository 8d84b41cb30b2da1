#pragma once

#include <memory>
#include <string>
#include <string_view>

class TypeRow;
class User;

// What a player has put into the slots that can be customised. Without a player it speaks of the one who plays.
class Customizations {
public:
    using Who = std::shared_ptr<User>;

    // What is equipped, or the slot's default.
    static std::shared_ptr<TypeRow> getCustomization(int slotId, const Who &who = nullptr);
    static bool customizationEquipped(int customizationId, const Who &who = nullptr);
    static bool customizationUnlocked(int customizationId, const Who &who = nullptr);
    static std::shared_ptr<TypeRow> geSlotDisplayContent(int slotId);
    // An entry of the display content of what is equipped.
    static std::string getSlotActiveTemplate(int slotId, std::string_view entry, const Who &who = nullptr);
};
