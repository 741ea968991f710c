#pragma once

#include "battle/run/BetweenRuns.h"
#include "quests/system/QuestVendor.h"

namespace Corvane {

/// All quests of the game. Their vendors look once a second whether something begins or ends, but never
/// during a run.
class QuestSystemService final : public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    QuestVendor& GetVendor(const QuestSystemVendorSettingId& id) const;
    /// All of the last of these vendors that is active, then what is still to be had from those before it.
    std::vector<const Quest*> GetQuests(const std::vector<QuestSystemVendorSettingId>& vendors) const;
    /// From whichever vendor has it. None: the quest isn't done, or its reward was taken.
    std::optional<RewardInfo> ClaimReward(const QuestSettingsId& quest);
    int GetClaimableCount() const; // of all vendors on the quests' own page
    eng::Notice<> Changed; // new counts, quests or periods

private:
    void UpdateBetweenRuns() override;
    void ChangeGameplayState(bool gameplayRunning) override;
    void OnDeed(const Deed& deed);
    void CountDay() const;

    std::vector<std::unique_ptr<QuestVendor>> m_Vendors;
    std::vector<Deed> m_RunDeeds; // of the run that goes on or has just ended
    bool m_KeepsDeeds = false;
};

} // namespace Corvane
