#include "battle/BattleMessages.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "quests/bestiary/BestiaryData.h"
#include "quests/bestiary/BestiarySetting.h"
#include "quests/bestiary/IBestiaryService.h"

namespace Corvane {
namespace {

class BestiaryService final : public IBestiaryService,
                              public IInitializeWithContext,
                              public IStarteableWithContext {
public:
    void Initialize(IContext& context) override
    {
        m_InventoryController = context.Services().Require<IInventoryController>();
    }
    void OnStart(IContext& context) override
    {
        m_BestiarySetting = context.Settings().Require<BestiarySetting>();
        m_BestiaryData = context.UserData().Require<BestiaryDataV2>();
        Messages::Subscribe(BattleMessages::ENEMY_KILLED, {this, &BestiaryService::OnEnemyKilled});
    }
    void OnFinish(IContext&) override
    {
        Messages::Unsubscribe(BattleMessages::ENEMY_KILLED, {this, &BestiaryService::OnEnemyKilled});
    }

    Progress GetProgress(const EnemySettingId& enemy) const override
    {
        const RewardLadder ladder = m_BestiarySetting->GetLadder(enemy);
        const BestiaryEnemyData* known = m_BestiaryData->Find(enemy);
        const BestiaryEnemyData data = known ? *known : BestiaryEnemyData();
        const RewardStep* tier = data.Step(ladder);
        return {data.Count(), data.CountOfStep(ladder), tier ? tier->Goal : -1,
            tier ? &tier->Rewards : nullptr, data.CanClaim(ladder)};
    }

    std::optional<RewardInfo> ClaimReward(const EnemySettingId& enemy) override
    {
        BestiaryEnemyData* data = m_BestiaryData->Find(enemy);
        const RewardStep* tier = data ? data->Claim(m_BestiarySetting->GetLadder(enemy)) : nullptr;
        if (!tier)
            return {};
        m_BestiaryData->MarkAsDirty();
        RewardInfo reward = m_InventoryController->ClaimReward(tier->Rewards, {"generator", "beast_hall"});
        Messages::Publish(BestiaryMessages::CLAIM_BESTIARY, enemy);
        return reward;
    }

    int GetDiscoveredEnemyCount() const override
    {
        return static_cast<int>(m_BestiaryData->GetEnemies().size());
    }
    EnemySettingId GetDiscoveredByIndex(int index) const override
    {
        return m_BestiaryData->GetEnemies().at(static_cast<size_t>(index)).E;
    }
    bool CanSomethingBeClaimed(EnemyBestiaryClass classType) const override
    {
        return std::ranges::any_of(m_BestiaryData->GetEnemies(), [&](const BestiaryEnemyData& data) {
            return data.E.IsValid(Report::Silent)
                && (classType == EnemyBestiaryClass::None || data.E->BestiaryClass == classType)
                && data.CanClaim(m_BestiarySetting->GetLadder(data.E));
        });
    }
    bool WasOpened() const override { return m_BestiaryData->WasOpened(); }
    void SetOpened() override { m_BestiaryData->SetOpened(); }

private:
    void OnEnemyKilled(const EnemySettingId& enemy, int, bool)
    {
        BestiaryEnemyData* known = m_BestiaryData->Find(enemy);
        BestiaryEnemyData& data = known ? *known : m_BestiaryData->Add(enemy);
        data.SetCount(AddCounts(data.Count(), 1), m_BestiarySetting->GetLadder(enemy));
        m_BestiaryData->MarkAsDirty();
    }

    const BestiarySetting* m_BestiarySetting = nullptr;
    BestiaryDataV2* m_BestiaryData = nullptr;
    IInventoryController* m_InventoryController = nullptr;
};

const RegisterService<BestiaryService> Registered;

} // namespace
} // namespace Corvane
