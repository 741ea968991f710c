#include "device/IFeelAction.h"
#include "engine/base/Log.h"
#include "engine/motion/Animator.h"

// What lets animations be felt.
namespace Corvane {

struct FeelEntry {
    DESCRIBED(FeelEntry)
    FIELD(std::string, Key); // the event's text, or the animator's state
    FIELD(FeelActionSettingsId, ActionId);
    FIELD(float, Intensity) = 1; // 0..1
    FIELD(float, StartDelay) = 0; // seconds

    void Start() const
    {
        if (IFeelAction::Current)
            IFeelAction::Current->Start(
                ActionId, {.Intensity = Intensity > 0 ? Intensity : 1, .StartDelay = StartDelay});
    }
};

/// Beside a clip player: events of its clips call TriggerFeel with the key of what is to be felt.
class AnimationFeelTrigger final : public eng::Component {
    DESCRIBED(AnimationFeelTrigger, eng::Component)
    FIELD(std::vector<FeelEntry>, m_Entries);

    void TriggerFeel(const std::string& key)
    {
        for (const FeelEntry& entry : m_Entries)
            if (entry.Key == key)
                return entry.Start();
        eng::logWarning("[AnimationFeelTrigger] No entry for key '" + key + "'", this);
    }
    BINDABLE(TriggerFeel)
};

/// Beside an animator: its states are felt when they begin.
class FeelStateBehaviour final : public eng::Component {
    DESCRIBED(FeelStateBehaviour, eng::Component)
    FIELD(std::vector<FeelEntry>, m_Entries);

    void enabled() override
    {
        auto& animator = *get<eng::Animator>();
        animator.entered.add({this, &FeelStateBehaviour::OnStateEnter});
        if (animator.isRunning()) // it stands before this one, and has told its first state already
            OnStateEnter(animator.stateName());
    }
    void disabled() override
    {
        get<eng::Animator>()->entered.remove({this, &FeelStateBehaviour::OnStateEnter});
    }
    void OnStateEnter(const std::string& state)
    {
        for (const FeelEntry& entry : m_Entries)
            if (entry.Key == state)
                entry.Start();
    }
};

} // namespace Corvane
