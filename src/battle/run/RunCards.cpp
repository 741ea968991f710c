#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ICardEffects.h"
#include "abilities/bonus/RollMessages.h"
#include "ads/IAnalyticGameService.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunCards.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "engine/tasks/Join.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"

namespace Corvane {

namespace {

/// Joins the cards to the run: enemies that fall pay for them, and what they do happens on the field.
class RunCards final : public IInitializeWithContext,
                       public IRunCards,
                       public ICardEffects,
                       public IBattleListener,
                       public UsesContext {
public:
    void Initialize(IContext&) override
    {
        Messages::Subscribe(RollMessages::EXCLUSIVE_CARD_SHOWN, {this, &RunCards::OnExclusiveCardShown});
    }

    // --- IRunCards

    void StartRollSession(const MatchData& match) override
    {
        const GameplayBehaviourSetting& behaviour = *match.GameplayBehaviourId;
        RollSession session = match.Host->GetCards(match);
        session.WallHealth = [&wall = Service<WallDefendedBase>()] { return wall.GetHealthPercentage(); };
        session.IsAlmostWon = [this] { return IsAlmostWon(); };
        session.GetPlace
            = [&match] { return match.Host->GetTitle(match) + "\n" + match.Host->GetPlace(match); };
        Service<BonusAbilityService>().StartRollSession(behaviour.BonusRollBehaviourId, std::move(session));
        if (!behaviour.BossRollBehaviourId.IsEmpty())
            Service<BonusAbilityService>().StartBossRollSession(behaviour.BossRollBehaviourId);
    }
    void EndRollSession() override { Service<BonusAbilityService>().EndRollSession(); }
    void EnemiesChanged() override { Service<BonusAbilityService>().Bonuses().Update(); }
    eng::Task<bool> SpawnWeaponViaCard(int unitUid) override
    {
        return Service<BonusAbilityService>().SpawnWeaponViaCard(unitUid);
    }
    bool ShouldSwitchToRollState() override
    {
        return Service<BonusAbilityService>().ShouldSwitchToRollState();
    }
    eng::Task<> RollBonuses() override { return Service<BonusAbilityService>().RollBonuses(); }

    // --- ICardEffects

    eng::Task<> SpawnUnit(UnitSettingId unit, AttributeSettingId trapCount) override
    {
        if (!co_await Service<UnitSpawnService>().SpawnUnit(unit, trapCount))
            eng::logWarning("there is no place for " + unit.ToString());
    }

    eng::Task<> LoadAttack(AttackActionSettingId attack) override
    {
        std::vector<eng::Task<>> loads;
        loads.push_back(Service<ParticleManager>().AllocateAttack(attack));
        loads.push_back(Service<ProjectileManager>().AllocateProjectile(attack));
        return eng::all(std::move(loads));
    }

    eng::Task<> HitWall(AttackActionSettingId attack) override
    {
        const eng::CancelToken life = eng::life(lifeMark());
        co_await LoadAttack(attack);
        life.throwIfCancelled();
        auto& wall = Service<WallDefendedBase>();
        GameAttackActionAgent& agent = wall.AttackActionAgent();
        agent.InitAdditionalAttack(attack);
        if (AttackActionInfo* hit = agent.CreateAttackInfo(attack)) {
            wall.TakeDamage(*hit, wall.object().position());
            agent.ReturnAttackInfo(*hit);
        }
    }

    bool IsOnField(const UnitSettingId& unit) const override
    {
        return Service<AgentService>().IsUnitSpawned(unit);
    }

    void BonusesChanged(const eng::Guid& target) override
    {
        for (const eng::Handle<UnitBase>& unit : Service<AgentService>().SpawnedUnits()) {
            if (!unit)
                continue;
            const BaseUnitSetting& setting = unit->UnitSetting();
            if (target == setting.GetGuid() || target == setting.AttributeData.AttributeGroupId.Id)
                unit->BonusesChanged(
                    Service<BonusAbilityService>().Progression().GetUnitUpgradeCount(setting.GetGuid()));
        }
    }

    // --- IBattleListener

    void EnemyDied(EnemyBase& enemy) override
    {
        const BaseEnemySetting& setting = enemy.EnemySetting();
        Service<BonusAbilityService>().EnemyDied(setting.DiedEvent.BattleCoins);
        if (setting.Class == EnemyClass::Boss && !IsAlmostWon())
            Service<BonusAbilityService>().BossDied();
    }

private:
    /// Nobody else comes, and those who are left fall within seconds: a card would do nothing.
    bool IsAlmostWon() const
    {
        constexpr double Seconds = 5; // as the side has fought so far
        if (Service<EnemySpawnService>().MoreIsComing())
            return false;
        double left = 0;
        for (const eng::Handle<EnemyBase>& enemy : Service<AgentService>().ActiveEnemies())
            if (enemy && !enemy->IsDeadOrInCache())
                left += static_cast<double>(enemy->GetCurrentHealth() + enemy->GetCurrentDefense());
        const auto done
            = static_cast<double>(Service<BattleInformationService>().GetCombatTotals().DamageDealt);
        return left * Service<GameplayService>().GetGameDuration() <= done * Seconds;
    }

    void OnExclusiveCardShown(const BonusAbilitySettingId& card)
    {
        Service<IAnalyticGameService>().ExclusiveCardShown(card.ToString());
    }
};

const RegisterService<RunCards> Registered;

} // namespace

} // namespace Corvane
