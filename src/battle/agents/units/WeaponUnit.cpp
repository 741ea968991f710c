#include "battle/agents/units/WeaponUnit.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/attacks/VolleyGeometry.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/WeaponTrajectory.h"
#include "battle/field/FieldDescription.h"
#include "cards/ICharacterService.h"
#include "engine/assets/Asset.h"
#include "settings/gameplay/GameplayCommonSetting.h"
#include "settings/items/CharacterSetting.h"

namespace Corvane {

using eng::Vec3;

void WeaponUnit::Initialize(const UnitInventoryItem& card, IContext& context)
{
    UnitBase::Initialize(card, context);
    m_Context = &context;
    m_ManualInput.Initialize(Field(), *m_WeaponTransform, *m_FireFrom);
    if (const auto* characters = context.Services().Get<ICharacterService>())
        eng::detach(LoadCharacter(characters->GetEquippedCharacter()));
}

void WeaponUnit::UnloadCharacter()
{
    eng::destroy(std::exchange(m_Character, nullptr));
    m_CharacterSettingId = {};
}

eng::Task<> WeaponUnit::LoadCharacter(CharacterSettingId character)
{
    if (character == m_CharacterSettingId)
        co_return;
    UnloadCharacter();
    m_CharacterSettingId = character;
    if (!m_CharacterDummy || character.IsEmpty() || character->m_Template.isEmpty())
        co_return;
    const eng::Asset<eng::Object> loaded
        = co_await eng::load<eng::Object>(character->m_Template, eng::life(*this));
    if (character == m_CharacterSettingId) // nobody else is wanted by now
        m_Character = &eng::copy(*loaded, m_CharacterDummy.get());
}

void WeaponUnit::Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner)
{
    UnitBase::Spawn(spawnIndex, place, owner);
    m_CanUseManualFire = IsTrue(Common().ManualFireActivationCondition.get(), *m_Context);
    m_ManualTargeting = false;
    if (m_Trajectory)
        m_Trajectory->HideTrajectoryLine();
}

void WeaponUnit::AimManually(float yawDegrees)
{
    constexpr float WidestTurn = 70; // degrees to each side
    m_WeaponTransform->setAngles({0, std::clamp(yawDegrees, -WidestTurn, WidestTurn), 0});
    m_ManualTargeting = true;
    if (m_Trajectory)
        m_Trajectory->ShowTrajectoryLine({.From = GetFirePosition(),
            .Direction = m_WeaponTransform->forward(),
            .Muzzle = m_FireFrom->position(),
            .Bounces = m_BounceCount,
            .Walls = Common().TargetingLayers.m_EnvironmentLayer,
            .Enemies = Common().TargetingLayers.m_EnemyTargetingLayer});
}

Vec3 WeaponUnit::GetFirePosition() const
{
    const Vec3 muzzle = m_FireFrom->position();
    return {muzzle.x, Field().GetNormalShootingPlanePosition().y, muzzle.z};
}

void WeaponUnit::OnUpdateInternal(float)
{
    if (m_CanUseManualFire)
        if (const std::optional<float> yaw = m_ManualInput.HandleInput())
            AimManually(*yaw);
    AttackSequence& attacks = AttackActionAgent().Attacks();
    m_HasTarget = false;
    if (m_ManualTargeting) {
        attacks.SetCurrentTarget(nullptr);
        return;
    }
    const Vec3 from = m_WeaponTransform->position();
    const EnemyBase* target = attacks.FindTarget(UnitSetting().AttackActionId, from);
    if (!target)
        return;
    Vec3 aim = target->GetPosition();
    aim.y = from.y;
    const Vec3 hit
        = VolleyGeometry::PredictedTargetHitPosition(from, aim, target->GetVelocity(), m_ProjectileSpeed);
    m_WeaponTransform->setForward(hit - from);
    m_HasTarget = true;
}

bool WeaponUnit::OnCooldown(float timeAfterFromCooldown)
{
    if (!m_ManualTargeting && !m_HasTarget)
        return false;
    AttackData data;
    data.WantedTargetingPosition = m_WeaponTransform->position();
    data.FirePosition = GetFirePosition();
    data.SimulationTime = timeAfterFromCooldown;
    data.Muzzle = m_FireFrom->position();
    AttackActionAgent().Attacks().Attack(UnitSetting().AttackActionId, data, *this);
    return true;
}

void WeaponUnit::AttackOnTarget(const EnemyBase*)
{
    const ProjectileAttackActionSetting& setting
        = AttackActionAgent().GetActionItem(UnitSetting().AttackActionId)->Setting;
    Effects().Spawn(setting.MuzzleFlashParticle, m_FireFrom->position(), m_WeaponTransform->rotation());
    if (m_AnimatorController)
        m_AnimatorController->Play(m_FireAnimation, {}, AnimatorController::IfPlaying::Restart);
    if (m_ManualTargeting && m_Trajectory)
        m_Trajectory->HideTrajectoryLine();
    m_ManualTargeting = false;
}

void WeaponUnit::Cheer()
{
    if (auto* animations = m_Character ? m_Character->below<AnimatorController>() : nullptr)
        animations->Play(m_CheerAnimation);
}

} // namespace Corvane
