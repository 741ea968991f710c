#pragma once

#include "core/Lifecycle.h"
#include "framework/IGameState.h"
#include "quests/system/QuestVendor.h"

namespace Corvane {

/// All quests of the game. Their vendors look once a second whether something begins or ends, but never
/// during a run.
class QuestSystemService final : public IStarteableWithContext, public ISlowUpdate, public IGameplayState {
public:
    void OnStart(IContext& context) override;
    void OnFinish(IContext& context) override;

    QuestVendor& GetVendor(const QuestSystemVendorSettingId& id) const;
    bool IsAnyVendorActive() const;
    int GetClaimableCount() const; // of all vendors
    eng::Notice<> Changed; // new counts, quests or periods

private:
    void OnSlowUpdate(float time) override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }
    void OnDeed(const Deed& deed);

    std::vector<std::unique_ptr<QuestVendor>> m_Vendors;
    bool m_GameplayRunning = false;
};

} // namespace Corvane
