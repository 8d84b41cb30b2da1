#pragma once

#include "engine/object/Component.h"

#include <memory>

class TypeRow;

// Lets a button open the dialog of a key of the table "prefabs", without any code: bind its click to `tapOpenModal`.
class OpenModal : public engine::Component {
    REGISTERED;

public:
    // The first row with that key; null when there is none.
    static std::shared_ptr<TypeRow> Find(std::string_view key);

    void tapOpenModal();

private:
    std::string _modalKey = "Enter a key here...";
};
