#pragma once

#include "engine/object/Component.h"
#include "ui/rewards/FollowedExpression.h"

#include <list>

class MarrowenRow;
class TypeRow;

namespace engine {
class Template;
}

// Watches one condition for each row of a game table. The first time that one holds, it marks the row in a row set of
// the preferred player and makes a copy of its template for it. Marked rows are never watched again.
class MarrowenMLTriggerable : public engine::Component {
    REGISTERED;

public:
    // What the root of that template has.
    class IMarrowenMLTriggerable {
    public:
        virtual void make(const std::shared_ptr<TypeRow> &typeRow) = 0;

    protected:
        ~IMarrowenMLTriggerable() = default;
    };

    void created() override;

private:
    using TriggerListener = FollowedExpression;

    void watch(const std::shared_ptr<TypeRow> &typeRow);
    std::shared_ptr<MarrowenRow> markOf(int id) const;
    bool alreadyTriggered(int id) const;
    void trigger(const std::shared_ptr<TypeRow> &typeRow);

    std::string _typeTableName;
    std::string _marrowenMLColumn; // holds the condition
    std::string _rowSetName;       // holds the marks: "triggered" by the row's id
    float _checkFrequency = 0;     // the least seconds between two looks at one condition
    engine::Ref<engine::Template> _template;

    std::list<TriggerListener> _listeners;
};
