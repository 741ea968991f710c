/*
 * Traps that hold enemies and hit those around them at each cooldown. DecoyTrap does the common
 * work: it runs down and holds whoever walks in each frame, keeps the health bar right, and after
 * each hit calls Pulse, or PulseAlone if nobody is near. TrapDefocus adds itself to the agents'
 * fake targets while it stands; TrapVampire turns its pulses into health for the wall.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/enemies/EnemyGameplayBar.h"
#include "battle/agents/units/BlockingTrap.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "framework/IContext.h"
#include "ui/flyovers/FlyOverSetting.h"

namespace Corvane {

/// A trap that holds enemies up for a time, and strikes all around it again and again.
class DecoyTrap : public BlockingTrap {
    DESCRIBED(DecoyTrap, BlockingTrap)
    FIELD(eng::Handle<EnemyGameplayBar>, m_HealthBar); // shown once it is hurt

public:
    void Initialize(const UnitInventoryItem& card, IContext& context) override
    {
        BlockingTrap::Initialize(card, context);
        m_TrapHitDamageProperty = context.Settings<FlyOverSettingCollection>().TrapHit;
    }
    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override
    {
        BlockingTrap::Spawn(spawnIndex, place, owner);
        m_HealthBar->MakeInvisible();
    }

protected:
    virtual void Pulse(Enemies around) = 0; // at least one
    virtual void PulseAlone() { }

    void UpdateAttributes() override
    {
        // The base sets the health anew, so the bar can only be drawn after it.
        BlockingTrap::UpdateAttributes();
        ShowHealth(); // it may be whole again, for the next floor
    }
    void Kill() override
    {
        m_HealthBar->MakeInvisible();
        BlockingTrap::Kill();
    }

private:
    void OnUpdateInternal(float time) override
    {
        // Once its time has run down it dies in that same frame, and takes hold of nobody any
        // more.
        if (RunDown(time))
            Kill();
        else
            Hold(FindInVolume());
    }

    bool OnCooldown(float) override
    {
        const Enemies around = FindAround(Figures().AttackRadiusMax);
        if (around.empty()) {
            PulseAlone();
            // True here too, so a pulse that finds nobody counts like one that hits.
            return true;
        }
        Hit(around, UnitSetting().AttackActionId);
        PlayAttackEffects(UnitSetting().AttackActionId);
        Pulse(around);
        return true;
    }

    void OnDamageReceived(const ResourceDamage& damage) override
    {
        constexpr eng::Vec3 AboveIt(0, 3, 0);
        MeetEnemies(); // who shoots may stand far away
        m_HealthBar->MakeVisible();
        ShowHealth();
        Effects().ShowDamage(GetSpawnIndex(), GetPosition() + AboveIt, damage.GetFinalDamage(),
            damage.IsCritical, m_TrapHitDamageProperty);
    }

    void ShowHealth()
    {
        // 30 of 120 fills a quarter of the bar. The 1 keeps a greatest health of 0 from dividing
        // by zero.
        m_HealthBar->SetProgress(static_cast<float>(GetCurrentHealth())
            / static_cast<float>(std::max<int64_t>(GetMaxHealth(), 1)));
    }

    FlyOverSettingId m_TrapHitDamageProperty;
};

/// A dummy at which all archers shoot, instead of the wall.
class TrapDefocus final : public DecoyTrap, public IFakeEnemyTarget {
    DESCRIBED(TrapDefocus, DecoyTrap)

    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override
    {
        DecoyTrap::Spawn(spawnIndex, place, owner);
        m_Agents = &owner;
        owner.AddFakeEnemyTarget(*this);
    }
    void DeSpawn() override
    {
        // Has to come before the base clears up, so that nobody is left aiming at a dummy that is
        // gone.
        Release();
        DecoyTrap::DeSpawn();
    }
    void Kill() override
    {
        Release();
        DecoyTrap::Kill();
    }
    void Release()
    {
        // Both Kill and DeSpawn come through here. The first call empties m_Agents, so the second
        // does nothing and the target is removed only once.
        if (m_Agents)
            std::exchange(m_Agents, nullptr)->RemoveFakeEnemyTarget(*this);
    }
    void Pulse(Enemies) override { }
    void PulseAlone() override { ShowPulse(UnitSetting().AttackActionId); } // it wants to be seen
    eng::Vec3 GetPosition() const override { return DecoyTrap::GetPosition(); } // for both of its kinds

    AgentService* m_Agents = nullptr; // while it stands
};

/// A hungry flower: its bites mend the wall.
class TrapVampire final : public DecoyTrap {
    DESCRIBED(TrapVampire, DecoyTrap)

    void Initialize(const UnitInventoryItem& card, IContext& context) override
    {
        DecoyTrap::Initialize(card, context);
        m_WallDefendedBase = context.Services().Require<WallDefendedBase>();
    }

    // Runs only after a hit on at least one enemy; alone, the flower gives the wall nothing.
    void Pulse(Enemies) override
    {
        if (!m_WallDefendedBase->CanBeHealed())
            return;
        if (AttackActionInfo* gain = AttackActionAgent().CreateAttackInfo(UnitSetting().SecondaryAttackId)) {
            // The gain reaches the wall by the same way as a blow, so it is the secondary attack
            // that has to make it mend. The info is only borrowed, and goes back right after.
            m_WallDefendedBase->TakeDamage(*gain, m_WallDefendedBase->object().position());
            AttackActionAgent().ReturnAttackInfo(*gain);
        }
    }

    WallDefendedBase* m_WallDefendedBase = nullptr;
};

} // namespace Corvane
