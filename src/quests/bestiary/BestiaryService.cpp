#include "battle/BattleMessages.h"
#include "core/Lifecycle.h"
#include "device/IDebugService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "quests/bestiary/BestiaryData.h"
#include "quests/bestiary/BestiarySetting.h"
#include "quests/bestiary/IBestiaryService.h"
#include "settings/CheckedClass.h"

#include <set>

namespace Corvane {
namespace {

class BestiaryService final : public IBestiaryService, public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext&) override
    {
        Messages::Subscribe(BattleMessages::ENEMY_KILLED, {this, &BestiaryService::OnEnemyKilled});
        if (auto* debug = Services().Get<IDebugService>())
            debug->AddCommand(
                {"kills", "counts defeated enemies for the bestiary: kills 50 Enemies setting/Classes/Brute",
                    [this](const std::string& order) { AddKills(order); }});
    }

    Progress GetProgress(const EnemySettingId& enemy) const override
    {
        const RewardLadder ladder = Settings<BestiarySetting>().GetLadder(enemy);
        const BestiaryEnemyData* known = UserData<BestiaryDataV2>().Find(enemy);
        const BestiaryEnemyData data = known ? *known : BestiaryEnemyData();
        const RewardStep* tier = data.Step(ladder);
        return {data.Count(), tier ? data.Count() - data.CountOfStep(ladder) + tier->Goal : -1,
            static_cast<int>(data.StepIndex(ladder)) + 1, tier ? &tier->Rewards : nullptr,
            data.CanClaim(ladder)};
    }

    std::optional<RewardInfo> ClaimReward(const EnemySettingId& enemy) override
    {
        BestiaryEnemyData* data = UserData<BestiaryDataV2>().Find(enemy);
        const RewardStep* tier = data ? data->Claim(Settings<BestiarySetting>().GetLadder(enemy)) : nullptr;
        if (!tier)
            return {};
        UserData<BestiaryDataV2>().MarkAsDirty();
        RewardInfo reward
            = Service<IInventoryController>().ClaimReward(tier->Rewards, {"generator", "beast_hall"});
        Messages::Publish(BestiaryMessages::CLAIM_BESTIARY, enemy);
        return reward;
    }

    int GetDiscoveredEnemyCount() const override
    {
        return static_cast<int>(UserData<BestiaryDataV2>().GetEnemies().size());
    }
    EnemySettingId GetDiscoveredByIndex(int index) const override
    {
        return UserData<BestiaryDataV2>().GetEnemies().at(static_cast<size_t>(index)).Enemy;
    }
    bool CanSomethingBeClaimed(EnemyBestiaryClass classType) const override
    {
        return std::ranges::any_of(
            UserData<BestiaryDataV2>().GetEnemies(), [&](const BestiaryEnemyData& data) {
                return data.Enemy.IsKnown()
                    && (classType == EnemyBestiaryClass::None || data.Enemy->BestiaryClass == classType)
                    && data.CanClaim(Settings<BestiarySetting>().GetLadder(data.Enemy));
            });
    }
    bool WasOpened() const override { return UserData<BestiaryDataV2>().WasOpened(); }
    void SetOpened() override { UserData<BestiaryDataV2>().SetOpened(); }

private:
    void OnEnemyKilled(const EnemySettingId& enemy, int, bool)
    {
        auto& bestiaryData = UserData<BestiaryDataV2>();
        BestiaryEnemyData* known = bestiaryData.Find(enemy);
        BestiaryEnemyData& data = known ? *known : bestiaryData.Add(enemy);
        data.SetCount(AddCounts(data.Count(), 1), Settings<BestiarySetting>().GetLadder(enemy));
        bestiaryData.MarkAsDirty();
    }

    void AddKills(const std::string& order)
    {
        const auto [count, enemy] = ReadOrder<EnemySettingId>(order);
        for (int i = 0; i < count; ++i)
            OnEnemyKilled(enemy, 0, false);
    }
};

const RegisterService<BestiaryService> Registered;

const CheckedClass<BestiarySetting> Checked([](const BestiarySetting& bestiary) {
    Mistakes mistakes;
    std::set<eng::Guid> enemies;
    for (const EnemyTierReward& enemy : bestiary.m_ETR)
        if (!enemies.insert(enemy.EnemyId.GetGuid()).second)
            mistakes.push_back("has two ladders in m_ETR for " + enemy.EnemyId.ToString());
    std::set<EnemyBestiaryClass> classes;
    for (const EnemyClassReward& each : bestiary.m_ECTR)
        if (!classes.insert(each.EnemyClass).second)
            mistakes.push_back("has two ladders in m_ECTR for " + eng::nameOf(each.EnemyClass));
    return mistakes;
});

} // namespace
} // namespace Corvane
