#pragma once

#include "engine/motion/AnimatorPlan.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Object.h"

namespace eng {

class ClipBinding;

/// Shows the clips of its plan on its object and everything below, as the parameters say, on game time.
/// Switched off and on, it starts at its first state with the plan's parameters.
class Animator final : public Component {
    DESCRIBED(Animator, Component)
    FIELD(AssetRef<AnimatorPlan>, m_plan, storedAs("plan"));
    FIELD(float, m_speed, storedAs("speed")) = 1;

public:
    Animator();
    ~Animator() override;

    void setPlan(const AssetRef<AnimatorPlan>& plan);
    const AssetRef<AnimatorPlan>& plan() const { return m_plan; }

    // --- parameters; unknown ones are logged once
    void setFloat(AnimatorId id, float value) { set(id, value); }
    void setInt(AnimatorId id, int value) { set(id, static_cast<float>(value)); }
    void setBool(AnimatorId id, bool value) { set(id, value ? 1 : 0); }
    void setTrigger(AnimatorId id) { set(id, 1); } // until a change uses it
    void resetTrigger(AnimatorId id) { set(id, 0); }

    float speed() const { return m_speed; } // of all; 0 freezes it
    void setSpeed(float speed) { m_speed = speed; }
    void play(std::string_view state, size_t layer = 0); // at once; throws for an unknown state

    /// Shows another clip wherever the plan names this one; none takes it back.
    void replaceClip(std::string_view name, const AssetRef<Clip>& clip);

    // --- what it shows
    const std::string& stateName(size_t layer = 0) const;
    double stateTime(size_t layer = 0) const; // how often its clip has played, parts included
    const Clip* clip(size_t layer = 0) const; // none in an empty state
    float clipSeconds(size_t layer = 0) const;

    Notice<const std::string&> entered; // a state, with its name

protected:
    void created() override;
    void enabled() override;
    void disabled() override;

private:
    friend class Motion;
    struct LayerPlay {
        size_t state = 0;
        double time = 0; // how often the clip has played
        float fadeSeconds = 0, fadeTime = 0;
        bool isFresh = true; // it shows its first moment before it goes on
        const AnimatorPlan::Change* next = nullptr; // due in this frame
        double nextLook = 0; // the time at which another change may be due, if no parameter changes before
    };
    struct Replacement {
        std::string name;
        AssetRef<Clip> clip;
    };

    void set(AnimatorId id, float value);
    void store(size_t parameter, float value);
    void bind(); // finds everything that it moves, so that nothing is searched for in battle
    std::shared_ptr<ClipBinding> bindingOf(const AnimatorPlan::State& state) const;
    void begin();
    void advance();
    void change();
    const AnimatorPlan::Change* findChange(size_t layer); // none is due
    void enter(size_t layer, size_t state, float fade);
    void show(size_t layer, float step);
    bool holds(const AnimatorPlan::Change& change, const LayerPlay& play) const;
    float valueOf(int parameter, float absent) const;
    const AnimatorPlan::State& stateOf(size_t layer) const;
    const std::shared_ptr<ClipBinding>& bindingAt(size_t layer) const; // none in an empty state

    std::vector<float> m_values; // of the plan's parameters
    bool m_hasNewValues = false; // since changes were looked for
    std::vector<LayerPlay> m_layers;
    std::vector<Replacement> m_replacements;
    std::vector<std::vector<std::shared_ptr<ClipBinding>>> m_bindings; // by layer and state
};

} // namespace eng
