/*
 * Boils the wishes of all active components of an object down to one minimum, one preferred length
 * and one flexible part. gather() puts the questions for one axis to each component, and a
 * separate Loudest for each of the three numbers keeps the winner.
 */
#include "engine/layout/LayoutWish.h"

#include "engine/layout/ILayoutElement.h"
#include "engine/object/SceneObject.h"

#include <climits>

namespace engine {

namespace {

// The wish that counts among those heard so far.
class Loudest {
public:
    // A negative wish is dropped before its priority counts, so a component with a high priority
    // and no wish silences nobody.
    void hear(float wish, int priority) {
        if (wish < 0 || priority < _priority)
            return;
        // A higher priority replaces the wish even with a smaller one: 300 at priority 0, then 120
        // at priority 1, leaves 120. The result doesn't depend on the order of the components.
        _wish = priority > _priority ? wish : std::max(wish, _wish);
        _priority = priority;
    }
    float wish() const { return _wish; }

private:
    float _wish = 0;
    // Lets the first real wish in at whatever priority; when none comes, the wish stays 0.
    int _priority = INT_MIN;
};

template <class Ask> LayoutWish gather(const SceneObject &object, Ask ask) {
    Loudest minimum, preferred, flexible;
    for (Component *component : object.rawComponents()) {
        const ILayoutElement *element = component->isActive() ? castComponent<ILayoutElement>(*component) : nullptr;
        if (!element)
            continue;
        const LayoutWish wish = ask(*element);
        const int priority = element->layoutPriority();
        minimum.hear(wish.minimum, priority);
        preferred.hear(wish.preferred, priority);
        flexible.hear(wish.flexible, priority);
    }
    // The numbers may come from different components: a minimum of 150 from one and a preferred 90
    // from another make the preferred length 150. Sharing out room relies on this order.
    return {minimum.wish(), std::max(minimum.wish(), preferred.wish()), flexible.wish()};
}

} // namespace

LayoutWish LayoutWish::width(const SceneObject &object) {
    return gather(object, [](const ILayoutElement &element) {
        return LayoutWish{element.minimumSize().x, element.preferredWidth(), element.flexibleSize().x};
    });
}

LayoutWish LayoutWish::height(const SceneObject &object, float width) {
    return gather(object, [&](const ILayoutElement &element) {
        const float preferred = element.preferredHeight(width); // asked first: the others may follow from it
        return LayoutWish{element.minimumSize().y, preferred, element.flexibleSize().y};
    });
}

} // namespace engine
