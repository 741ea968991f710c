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
        const eng::Int4 data = m_BestiaryData->GetEnemyData(enemy);
        const BestiaryTierReward* tier = m_BestiarySetting->GetTier(enemy, data.x);
        return {data.y, data.x, data.y - data.z, tier ? tier->Goal : -1, tier ? &tier->Rewards : nullptr};
    }

    std::optional<RewardInfo> ClaimReward(const EnemySettingId& enemy) override
    {
        const Progress progress = GetProgress(enemy);
        if (!progress.HasReward())
            return {};
        eng::Int4 data = m_BestiaryData->GetEnemyData(enemy);
        data.x += 1;
        data.z += progress.Goal; // the other kills count for the next tier
        m_BestiaryData->SetEnemyData(enemy, data);
        RewardInfo reward = m_InventoryController->ClaimReward(
            *progress.Rewards, SaveUser::Now, {"generator", "beast_hall"}); // one save for both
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
                && GetProgress(data.E).HasReward();
        });
    }
    bool WasOpened() const override { return m_BestiaryData->WasOpened(); }
    void SetOpened() override { m_BestiaryData->SetOpened(); }

private:
    void OnEnemyKilled(const EnemySettingId& enemy, int, bool)
    {
        eng::Int4 data = m_BestiaryData->GetEnemyData(enemy);
        data.y += 1;
        m_BestiaryData->SetEnemyData(enemy, data);
    }

    const BestiarySetting* m_BestiarySetting = nullptr;
    BestiaryDataV2* m_BestiaryData = nullptr;
    IInventoryController* m_InventoryController = nullptr;
};

const RegisterService<BestiaryService> Registered;

} // namespace
} // namespace Corvane
