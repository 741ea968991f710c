/*
 * Plays a plan's states layer by layer and moves between them as parameters and time allow. bind
 * builds values, layers and clip bindings in the plan's own order, so the same indexes find a
 * state, its clip and its play; begin then sets the starting values and enters the first states.
 * advance chooses and enters changes before it shows the layers from the bottom up, so a new state
 * is visible in the frame that enters it. Listeners told on the way may set another plan, which
 * rebuilds these vectors.
 */
#include "engine/motion/Animator.h"

#include "engine/motion/ClipBinding.h"
#include "engine/motion/Motion.h"
#include "engine/render/ModelRenderer.h"
#include "engine/tasks/PerEngine.h"
#include "engine/tasks/Time.h"

#include <algorithm>
#include <set>

namespace eng {

using Condition = AnimatorPlan::Condition;

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::setPlan(const AssetRef<AnimatorPlan>& plan)
{
    m_plan = plan;
    bind();
    if (isRunning())
        begin();
}

// With no clip the old replacement is just removed, and bindingOf falls back on the plan. Only
// bindings of states that name this clip are made anew; the layers keep their state and time.
void Animator::replaceClip(std::string_view name, const AssetRef<Clip>& clip)
{
    std::erase_if(m_replacements, [&](const Replacement& one) { return one.name == name; });
    if (clip)
        m_replacements.push_back({std::string(name), clip});
    for (size_t layer = 0; layer < m_bindings.size(); ++layer)
        for (size_t state = 0; state < m_bindings[layer].size(); ++state)
            if (m_plan->layers[layer].states[state].clip == name)
                m_bindings[layer][state] = bindingOf(m_plan->layers[layer].states[state]);
}

// The values are only zeroed here, and begin fills them from the plan. An empty state gets a null
// entry, so the inner index still matches the state's.
void Animator::bind()
{
    m_bindings.clear();
    m_values.assign(m_plan ? m_plan->parameters.size() : 0, 0);
    m_layers.assign(m_plan ? m_plan->layers.size() : 0, {});
    for (size_t layer = 0; layer < m_layers.size(); ++layer) {
        auto& bindings = m_bindings.emplace_back();
        for (const AnimatorPlan::State& state : m_plan->layers[layer].states)
            bindings.push_back(bindingOf(state));
    }
}

// A replacement goes before the plan's own clips. A name found in neither becomes a new clip that
// carries it in joints.
std::shared_ptr<ClipBinding> Animator::bindingOf(const AnimatorPlan::State& state) const
{
    if (state.clip.empty())
        return nullptr;
    const auto replaced = std::find_if(m_replacements.begin(), m_replacements.end(),
        [&](const Replacement& one) { return one.name == state.clip; });
    if (replaced != m_replacements.end())
        return std::make_shared<ClipBinding>(replaced->clip.share(), object());
    for (const AssetRef<Clip>& clip : m_plan->clips)
        if (clip && clip->name == state.clip)
            return std::make_shared<ClipBinding>(clip.share(), object());
    auto movement = std::make_shared<Clip>();
    movement->name = m_plan.text() + "#" + state.name; // for who looks for a mistake
    movement->joints = state.clip;
    return std::make_shared<ClipBinding>(std::move(movement), object());
}

void Animator::created()
{
    bind();
}

void Animator::enabled()
{
    begin();
    Motion::current().animators().add(*this);
}

void Animator::disabled()
{
    if (Motion* motion = Motion::currentOrNone())
        motion->animators().remove(*this);
}

// Goes back to the plan's starting values, so parameters set before the animator is enabled are
// overwritten.
void Animator::begin()
{
    for (size_t i = 0; i < m_values.size(); ++i)
        m_values[i] = m_plan->parameters[i].value;
    if (!m_bindings.empty() && !m_bindings[0].empty() && !m_bindings[0][0]) { // no clip ends the last pose
        const JointBody body(object());
        if (const Model* model = body.model())
            model->rest(body.renderer()->pose());
    }
    for (size_t layer = 0; layer < m_layers.size(); ++layer)
        enter(layer, 0, 0);
}

void Animator::set(AnimatorId id, float value)
{
    if (!m_plan)
        return;
    const int parameter = m_plan->parameter(id);
    if (parameter >= 0)
        return store(static_cast<size_t>(parameter), value);
    static PerEngine<std::set<std::pair<const AnimatorPlan*, AnimatorId>>> s_Told;
    if ((*s_Told).emplace(m_plan.get(), id).second)
        logWarning(
            "the animator " + m_plan.text() + " has no parameter with the id " + std::to_string(id), this);
}

void Animator::store(size_t parameter, float value)
{
    // exchange gives back the old value: storing what is already there starts no search, and |=
    // keeps a change noted earlier.
    m_hasNewValues |= std::exchange(m_values[parameter], value) != value;
}

void Animator::play(std::string_view state, size_t layer)
{
    const auto& states = m_plan->layers.at(layer).states;
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i].name == state)
            return enter(layer, i, 0);
    throw Error(ErrorKind::Argument, path(this) + " has no state \"" + std::string(state) + "\"");
}

void Animator::advance()
{
    change();
    const float step = frameTime() * m_speed;
    for (size_t layer = 0; layer < m_layers.size(); ++layer)
        show(layer, step);
}

void Animator::change()
{
    const bool hasNewValues = std::exchange(m_hasNewValues, false);
    bool isAnyDue = false;
    for (size_t layer = 0; layer < m_layers.size(); ++layer) {
        LayerPlay& play = m_layers[layer];
        // A layer is searched only after a parameter changed or when its time has reached
        // nextLook; in between the answer would still be none.
        play.next = hasNewValues || play.time >= play.nextLook ? findChange(layer) : nullptr;
        isAnyDue |= play.next != nullptr;
    }
    if (!isAnyDue)
        return;
    // All layers may use one trigger, but listeners to the new states may set it again.
    for (const LayerPlay& play : m_layers)
        if (play.next)
            for (const Condition& condition : play.next->conditions)
                if (m_plan->parameters[condition.parameter].kind == AnimatorPlan::ParameterKind::Trigger)
                    store(condition.parameter, 0);
    // enter clears next. If a listener sets another plan, the layers are rebuilt without a next,
    // so the loop meets no pointer into the old plan.
    for (size_t layer = 0; layer < m_layers.size(); ++layer)
        if (const AnimatorPlan::Change* next = m_layers[layer].next)
            enter(layer, next->to, next->fade);
}

// nextLook becomes the nearest after still ahead: at time 0.4 with changes after 0.5 and 1 it is
// 0.5, with none ahead infinity. A change whose time has come but whose conditions fail needs no
// entry, since a new parameter value starts a search anyway. On an early return nextLook may be
// incomplete, but enter replaces it.
const AnimatorPlan::Change* Animator::findChange(size_t layer)
{
    LayerPlay& play = m_layers[layer];
    play.nextLook = std::numeric_limits<double>::infinity();
    for (const AnimatorPlan::Change& change : stateOf(layer).changes) {
        if (holds(change, play))
            return &change;
        if (const auto after = static_cast<double>(change.after); after > play.time)
            play.nextLook = std::min(play.nextLook, after);
    }
    return nullptr;
}

bool Animator::holds(const AnimatorPlan::Change& change, const LayerPlay& play) const
{
    if (play.time < static_cast<double>(change.after))
        return false;
    // all_of is true for an empty list, so a change without conditions passes on time alone.
    return std::all_of(
        change.conditions.begin(), change.conditions.end(), [this](const Condition& condition) {
            const float value = m_values[condition.parameter];
            switch (condition.test) {
            case Condition::Test::IsSet:
                return value != 0;
            case Condition::Test::IsNotSet:
                return value == 0;
            case Condition::Test::Equal:
                return value == condition.value;
            case Condition::Test::NotEqual:
                return value != condition.value;
            case Condition::Test::Greater:
                return value > condition.value;
            default:
                return value < condition.value;
            }
        });
}

// Assigning a whole LayerPlay puts time, fadeTime and nextLook back to 0 and isFresh to true, so
// the next change() searches this layer. Without a fade nothing is held, and show uses a share of
// 1 from the start.
void Animator::enter(size_t layer, size_t state, float fade)
{
    m_layers[layer] = {.state = state, .fadeSeconds = fade};
    if (const auto& clip = bindingAt(layer); clip && fade > 0)
        clip->holdPresent();
    const std::shared_ptr<AnimatorPlan> kept = m_plan.share(); // listeners may give it another one
    entered.tell(stateName(layer));
}

void Animator::show(size_t layer, float step)
{
    LayerPlay& play = m_layers[layer];
    const std::shared_ptr<ClipBinding>& binding = bindingAt(layer);
    ClipBinding* const clip = binding.get();
    const std::shared_ptr<ClipBinding> kept // who hears of it may replace it
        = clip && !clip->movesOnlyJoints() ? binding : nullptr;
    const AnimatorPlan::State& state = stateOf(layer);
    const float speed = state.speed * valueOf(state.speedParameter, 1);
    const auto [length, wrap] = clip ? clip->length() : ClipBinding::Length();
    const float seconds = length > 0 ? length : 1; // an empty state counts seconds
    const bool isFresh = std::exchange(play.isFresh, false);
    const double before = play.time;
    // time counts plays, not seconds: a step of 0.1 at speed 2 over a clip of 0.5 seconds adds
    // 0.4. The fade runs on the step alone, untouched by the state's own speed.
    if (!isFresh) {
        play.time += static_cast<double>(step * speed / seconds);
        play.fadeTime += step;
    }
    if (!clip)
        return;
    const double round = wrap == ClipWrap::Loop ? 1 : wrap == ClipWrap::PingPong ? 2 : 0; // there and back
    const auto offset = static_cast<double>(valueOf(state.offsetParameter, 0));
    // Whole rounds before this one don't count: single precision would wear out over days.
    double rounds = round > 0 ? std::floor((before + offset) / round) : 0;
    // In a loop with offset 0, before = 2.3 gives 2 rounds, and the moment counts from 0.3. before
    // = 2 gives 2 as well, but 2 - 1 <= 1 takes one back, so the stretch starts at 1, the end of
    // the round just played.
    if (rounds > 0 && static_cast<float>(before + offset - (rounds - 1) * round) <= static_cast<float>(round))
        --rounds; // it has only just ended, and the events at its beginning are still to come
    const double start = offset - rounds * round;
    const float upTo = static_cast<float>(play.time + start) * seconds;
    const float share = play.fadeTime < play.fadeSeconds ? play.fadeTime / play.fadeSeconds : 1;
    clip->show(clipMoment(upTo, seconds, wrap), share, layer == 0 ? JointLayer::Whole : JointLayer::OnTop);
    // kept is empty for clips that only move joints, so they call no events; nor does a frame in
    // which time stood still, unless the state is fresh.
    if (!kept || (play.time <= before && !isFresh))
        return;
    const float from = static_cast<float>(before + start) * seconds;
    // On a fresh state from is moved just below the start, so that an event at that very moment
    // lies after it.
    clip->callEvents(isFresh ? std::nextafter(from, -1.0f) : from, upTo, wrap);
}

float Animator::valueOf(int parameter, float absent) const
{
    return parameter < 0 ? absent : m_values[static_cast<size_t>(parameter)];
}

const AnimatorPlan::State& Animator::stateOf(size_t layer) const
{
    return m_plan->layers[layer].states[m_layers[layer].state];
}

// Refers into m_bindings, so replaceClip or bind can change or end what it refers to; show takes
// its own share before it calls events.
const std::shared_ptr<ClipBinding>& Animator::bindingAt(size_t layer) const
{
    return m_bindings[layer][m_layers[layer].state];
}

// A layer out of range gives a static empty string, so there is something for the reference to
// refer to.
const std::string& Animator::stateName(size_t layer) const
{
    static const std::string none;
    return layer < m_layers.size() ? stateOf(layer).name : none;
}

double Animator::stateTime(size_t layer) const
{
    return layer < m_layers.size() ? m_layers[layer].time : 0;
}

const Clip* Animator::clip(size_t layer) const
{
    const ClipBinding* clip = layer < m_layers.size() ? bindingAt(layer).get() : nullptr;
    return clip ? &clip->clip() : nullptr;
}

float Animator::clipSeconds(size_t layer) const
{
    const ClipBinding* clip = layer < m_layers.size() ? bindingAt(layer).get() : nullptr;
    return clip ? clip->length().seconds : 0;
}

} // namespace eng
