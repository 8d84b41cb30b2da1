/*
 * Holds the clips that a component refers to against the objects that could play them, and
 * complains about tracks and calls that find nothing there. Each possible player gets its own list
 * of misfits; the shortest list is reported, with the line in the clip's file that asks for too
 * much. Clips of a state machine are treated apart, since there the player is known: the object
 * named like the state. Tweens bring their own verdict, which is only passed on.
 */
#include "core/states/MonoAnimStateMachine.h"
#include "engine/draw/Image.h"
#include "engine/motion/AuthoredTween.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/object/reading/JsonFile.h"
#include "engine/value/Unicode.h"
#include "tools/checker/Checks.h"

#include <algorithm>

using namespace engine;

namespace {

// What a clip asks of the object that plays it, in vain.
struct Misfit {
    JsonFile::Path path; // in the clip's file
    std::string problem;
};

// A sprite needs an Image on the object itself, while being active asks for no component.
// Everything else depends on whether findAnimated comes back with a target.
bool canChange(SceneObject &object, Animated animated) {
    if (animated == Animated::Sprite)
        return object.component<Image>().exists();
    return animated == Animated::Active || findAnimated(object, animated).target.exists();
}

// The first component that has the method decides, so the arguments of a call are held against
// that one even if a later component has a method of the same name.
const Method *findMethod(const SceneObject &object, std::string_view name) {
    for (const Component *component : object.rawComponents())
        if (const Method *method = component->classInfo().method(name))
            return method;
    return nullptr;
}

std::vector<Misfit> misfitsOf(const Clip &clip, SceneObject &player) {
    std::vector<Misfit> misfits;
    const std::string name(player.name());
    for (const Clip::Track &track : clip.tracks()) {
        const Ref<SceneObject> target = track.object.empty() ? &player : player.child(track.object);
        // Several tracks in a row may move the same missing object. Comparing with the last misfit
        // reports it once, so three tracks for a missing "Arm" count as one misfit when the
        // nearest player is chosen.
        const JsonFile::Path path = {"objects", track.object};
        if (!target && (misfits.empty() || misfits.back().path != path))
            misfits.push_back({path, name + " has no object " + track.object});
        else if (target && !canChange(*target, track.animated))
            misfits.push_back({path, std::string(target->name()) + " has no " + std::string(enumName(track.animated))});
    }
    for (const Clip::Call &call : clip.calls())
        if (const Method *method = findMethod(player, call.method); !method)
            misfits.push_back({{"calls", call.method}, name + " has no method " + call.method});
        else if (!method->accepts(call.arguments, sceneContext()))
            misfits.push_back({{"calls", call.method}, method->description + " doesn't take these arguments"});
    return misfits;
}

// A clip is found again by loading the known paths until one yields the same object. Its JSON is
// then read anew to turn the path of the misfit into a place.
std::string placeOf(const Ref<Clip> &clip, const JsonFile::Path &place) {
    for (const std::string &path : Resources::paths(ClassInfo::of<Clip>()))
        if (Clip::load(path) == clip)
            return JsonFile::read(Resources::file("clips/" + path + ".json")).placeOf(place);
    return "its clip";
}

// The clip has to fit one of the objects. If it fits none, the misfits of the nearest miss are named.
void check(const AuthoredComponent &authored, const std::string &field, const Ref<Clip> &clip,
           const std::vector<Ref<SceneObject>> &players) {
    if (!clip)
        return;
    // There must be at least one player, because std::ranges::min needs an element; both callers
    // see to that. With 2, 0 and 3 misfits the second player fits and nothing is logged. On a tie
    // the earlier player is named.
    std::vector<std::vector<Misfit>> attempts;
    for (const Ref<SceneObject> &player : players)
        attempts.push_back(misfitsOf(*clip, *player));
    for (const Misfit &misfit : std::ranges::min(attempts, {}, &std::vector<Misfit>::size))
        authored.complain(field, misfit.problem + " for " + placeOf(clip, misfit.path));
}

// A state's clips play on the state's object.
void checkStateClips(const AuthoredComponent &authored, const std::string &field) {
    const ValueList objects = fieldOf(authored.component(), "_stateObjects").list();
    for (const Value &entry : fieldOf(authored.component(), field).list()) {
        const std::string state(entry["_stateName"].text());
        const auto found = std::find_if(objects.begin(), objects.end(), [&](const Value &each) {
            const Ref<SceneObject> object = each.object().as<SceneObject>();
            return object && unicode::fold(object->name()) == unicode::fold(state);
        });
        if (found == objects.end())
            authored.complain(field, "none of the _stateObjects is called " + state);
        else
            for (const auto &[kind, clip] : entry["_anims"].map())
                check(authored, field, clip.object().as<Clip>(), {found->object().as<SceneObject>()});
    }
}

// Only its code knows where a component plays a clip: on its own object, or on one that it refers to.
std::vector<Ref<SceneObject>> possiblePlayers(const Component &component) {
    // The component's own object comes first, so that it wins a tie against the objects it refers
    // to.
    std::vector<Ref<SceneObject>> players = {&component.object()};
    forEachValue(component, [&](const std::string &, const Value &value) {
        if (const Ref<SceneObject> object = value.object().as<SceneObject>())
            players.push_back(object);
        else if (const Ref<Component> other = value.object().as<Component>())
            players.push_back(&other->object());
    });
    return players;
}

} // namespace

void checkClips(const AuthoredComponent &authored) {
    const std::string stateClips = "_stateAnimClips";
    Component &component = authored.component();
    if (castComponent<MonoAnimStateMachine>(component))
        checkStateClips(authored, stateClips);
    // The clips of states are left out here, as checkStateClips has a stricter rule for them: they
    // must fit their state's object, not just one of several.
    forEachValue(component, [&](const std::string &field, const Value &value) {
        if (const Ref<Clip> clip = value.object().as<Clip>(); clip && field != stateClips)
            check(authored, field, clip, possiblePlayers(component));
        else if (const Ref<AnimationStates> states = value.object().as<AnimationStates>())
            for (const AnimationStates::State &state : states->states())
                check(authored, field, state.clip, possiblePlayers(component));
    });
}

void checkTween(const AuthoredComponent &authored) {
    if (const auto *tween = castComponent<AuthoredTween>(authored.component()); tween && !tween->problem().empty())
        authored.complain("to", tween->problem());
}
