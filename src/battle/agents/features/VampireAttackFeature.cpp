/*
 * Strikes a random choice of the enemies in a box before the wall and applies a second attack to
 * the wall for each one struck. Spawn lays out the box from the attack's radius; Attack looks for
 * colliders in it, takes the attack infos from the agent, lets Strike use them and gives them
 * back. The second attack is optional, and without it the enemies are struck all the same.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/features/BaseAttackFeature.h"
#include "battle/agents/projectiles/StruckOnce.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/field/FieldDescription.h"
#include "engine/collision/Colliders.h"
#include "engine/data/Random.h"
#include "framework/IContext.h"

namespace Corvane {

using eng::Vec3;

namespace {

/// Strikes some of those before the wall, whoever they are. For each of them the wall gets the second attack,
/// which may mend it.
class VampireAttackFeature final : public BaseAttackFeature {
public:
    using BaseAttackFeature::BaseAttackFeature;

private:
    eng::Task<> Initialize(IContext& context, int level) override
    {
        m_Wall = context.Services().Require<WallDefendedBase>();
        m_Field = context.Services().Require<FieldDescription>();
        return BaseAttackFeature::Initialize(context, level);
    }

    void Spawn(Vec3 position) override
    {
        BaseAttackFeature::Spawn(position);
        // Read after the base has reset the agent. The area is fixed here, so a radius that
        // changes later counts from the next Spawn.
        const float half = Agent().GetFigures(Setting().MainAttackAction).AttackRadiusMax / 2;
        // The box is given by its middle and half sizes, so it starts at the position and reaches
        // forward by the full radius. A radius of 8 gives a half of 4 and a box from z to z + 8.
        m_Area = {position + Vec3(0, 0, half), {m_Field->GetFieldWidth() / 2, 10, half}};
    }

    bool Attack(float) override
    {
        // At most 256 colliders are looked at; with more of them, the rest can't be chosen.
        std::array<eng::Collider*, 256> colliders;
        const int found = eng::Colliders::current().overlapBox(
            m_Area, Common().TargetingLayers.m_EnemyOnlyHitLayer, colliders);
        // Tells the base that there was nobody, so a first attack isn't counted as done.
        if (found == 0)
            return false;
        AttackActionInfo* strike = Agent().CreateAttackInfo(Setting().MainAttackAction);
        AttackActionInfo* gain = Agent().CreateAttackInfo(Setting().GetSecondAttackAction());
        if (strike) {
            Effects().Spawn(strike->Action->MuzzleFlashParticle, Position());
            Effects().Play(strike->Action->AttackSound);
            Strike(std::span(colliders).first(static_cast<size_t>(found)), *strike, gain);
        }
        // Given back only after Strike, which still reads both. Either may be none.
        for (AttackActionInfo* info : {gain, strike})
            if (info)
                Agent().ReturnAttackInfo(*info);
        return true;
    }

    void Strike(std::span<eng::Collider*> colliders, AttackActionInfo& strike, AttackActionInfo* gain)
    {
        // Counts enemies, not colliders: those skipped below don't use up a hit.
        int left = Agent().GetFigures(Setting().MainAttackAction).HitCount;
        StruckOnce struck;
        for (size_t i = 0; i < colliders.size() && left > 0; ++i) {
            // Draws one of the colliders not yet looked at and puts it in this place, so none is
            // drawn twice. Of five, the first draw is among all five and the second among the
            // other four.
            std::swap(colliders[i], colliders[eng::sharedRandom().range(i, colliders.size())]);
            auto* enemy = eng::as<EnemyBase>(colliders[i]->owner());
            // An enemy may come up again through another collider; its spawn index lets it be
            // struck only once.
            if (!enemy || enemy->IsDeadOrInCache() || !struck.Add(enemy->GetSpawnIndex()))
                continue;
            --left;
            enemy->HitBy(strike);
            Effects().Spawn(strike.Action->HitEnemy, enemy->GetPosition(), enemy->object().rotation());
            // Applied once for each enemy struck, so three of them give it three times. A
            // destroyed wall gets nothing.
            if (gain && !m_Wall->IsDestroyed())
                m_Wall->AttackActionAgent().ApplyDamage(*gain);
        }
        // Shown once for the whole attack, however many were struck.
        if (gain) {
            constexpr Vec3 AtTheWall(0, 0, -0.82f);
            Effects().Spawn(gain->Action->HitEnemy, AtTheWall);
            Effects().Play(gain->Action->HitSound);
        }
    }

    WallDefendedBase* m_Wall = nullptr;
    FieldDescription* m_Field = nullptr;
    eng::Box m_Area;
};

} // namespace

class VampireAttackFeatureSetting final : public AttackFeatureSetting {
    DESCRIBED(VampireAttackFeatureSetting, AttackFeatureSetting)
    FIELD(AttackActionSettingId, SecondAttackAction); // that the wall gets for each enemy

    std::unique_ptr<BaseAttackFeature> ConstructAttackFeature() const override
    {
        return std::make_unique<VampireAttackFeature>(*this);
    }
    // The base asks for this in Initialize, too, so the second attack is set up and loaded like
    // the main one.
    AttackActionSettingId GetSecondAttackAction() const override { return SecondAttackAction; }
};

} // namespace Corvane
