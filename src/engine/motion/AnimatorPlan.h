#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/motion/Clip.h"

namespace eng {

/// A parameter's name as a number, made once: constexpr AnimatorId Attack = animatorId("Attack").
using AnimatorId = int32_t;
constexpr AnimatorId animatorId(std::string_view name)
{
    uint32_t hash = 2166136261; // FNV-1a
    for (const char c : name)
        hash = (hash ^ static_cast<uint8_t>(c)) * 16777619;
    return static_cast<AnimatorId>(hash);
}

/// Which clips an animator shows and when it changes between them, from data/animators:
///
///     <Animator>
///       <bool name="Walking"/> <trigger name="Attack"/> <int name="Variant"/>
///       <float name="WalkSpeed" value="1"/> <float name="WalkOffset"/>
///       <state name="Idle" clip="idle"/>
///       <state name="Walk" clip="walk" speed="WalkSpeed" offset="WalkOffset"/>
///       <state name="Attack" clip="attack"/>
///       <change to="Attack" when="Attack and Variant = 0" fade="0.1"/>
///       <change from="Idle" to="Walk" when="Walking" fade="0.15"/>
///       <change from="Attack" to="Idle" after="1"/>
///     </Animator>
///
/// The first state is where it starts, and of several possible changes the first in the file wins: one
/// without "from" leads there from any state, "after" counts how often the clip has played. Clips are named
/// as those of the model, or as files of data/clips in a <clip file="clips/..."/>. More layers follow in
/// <layer> elements with states and changes of their own: their clips lie on top of those before.
struct AnimatorPlan {
    enum class ParameterKind { Float, Int, Bool, Trigger };
    struct Parameter {
        std::string name;
        AnimatorId id = 0;
        ParameterKind kind = ParameterKind::Float;
        float value = 0; // at the start
    };
    struct Condition {
        enum class Test { IsSet, IsNotSet, Equal, NotEqual, Greater, Less };
        size_t parameter = 0;
        Test test = Test::IsSet;
        float value = 0;
    };
    struct Change {
        size_t to = 0;
        std::vector<Condition> conditions; // all must hold
        float after = 0; // how many times the clip must have played; it may be a part of one
        float fade = 0; // seconds
    };
    struct State {
        std::string name, clip;
        float speed = 1;
        int speedParameter = -1, offsetParameter = -1; // floats; the offset is a share of the clip
        std::vector<Change> changes; // in the file's order
    };
    struct Layer {
        std::vector<State> states; // at least one
    };

    std::vector<Parameter> parameters;
    std::vector<Layer> layers; // at least one
    std::vector<AssetRef<Clip>> clips;

    int parameter(AnimatorId id) const; // -1: none
};

/// Its clips are named, not loaded yet. `path` is what errors call it. Any thread.
std::shared_ptr<AnimatorPlan> readAnimatorPlan(const std::string& text, const std::string& path);

} // namespace eng
