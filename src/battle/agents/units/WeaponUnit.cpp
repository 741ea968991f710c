/*
 * Aims the weapon on the wall, fires it, and loads the character who serves it. In each update a
 * drag of the player, helped towards an enemy, sets the angle; without one the weapon turns to the
 * target that the attack sequence names. When the cooldown ends, OnCooldown fires one or two
 * barrels through that same sequence. Both ways meet in m_ManualTargeting, which AimManually sets
 * and which holds until the shot has left, even if the finger is lifted before. Loading runs
 * beside all this, and a counter tells it whether its character is still wanted.
 */
#include "battle/agents/units/WeaponUnit.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/attacks/VolleyGeometry.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/CharacterLL.h"
#include "battle/agents/units/WeaponTrajectory.h"
#include "battle/field/FieldDescription.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "engine/assets/Asset.h"
#include "engine/collision/Collider.h"
#include "engine/collision/Colliders.h"

namespace Corvane {

using eng::Vec2;
using eng::Vec3;

void WeaponUnit::Initialize(const UnitInventoryItem& card, IContext& context)
{
    UnitBase::Initialize(card, context);
    m_Context = &context;
    // OnCooldown fires the second attack whenever there are two barrels, so a second barrel
    // without a valid attack is dropped here.
    if (m_Barrels.size() > 1 && !UnitSetting().SecondaryAttackId.IsValid(Report::Silent)) {
        eng::logError("A weapon with two barrels has no second attack: " + UnitSetting().ToString(), this);
        m_Barrels.resize(1);
    }
    // The input keeps pointers to these three, so they have to live as long as it is used.
    m_ManualInput.Initialize(Field(), *m_WeaponTransform, *m_FireFrom);
    if (const auto* characters = context.Services().Get<ICharacterService>())
        eng::detach(LoadCharacter(characters->GetEquippedCharacter()));
}

void WeaponUnit::UnloadCharacter()
{
    // A load that still waits finds another number when it wakes, and gives up.
    ++m_CharacterLoad;
    // The character may hold the weapon, so it goes back to the barrel before he is destroyed.
    if (m_WeaponRoot)
        m_WeaponRoot->setParent(m_WeaponTransform.get(), eng::KeepPlace::Local);
    eng::destroy(std::exchange(m_Character, nullptr));
    m_CharacterSettingId = {};
}

eng::Task<> WeaponUnit::LoadCharacter(CharacterSettingId character)
{
    // Whoever is shown or already on his way isn't loaded again. UnloadCharacter clears the id, so
    // after it the same one can come back.
    if (character == m_CharacterSettingId)
        co_return;
    UnloadCharacter();
    m_CharacterSettingId = character;
    // Taken after UnloadCharacter has counted up. If this load is number 1 and another begins
    // while it waits, the counter says 2 and this one ends without a copy.
    const int load = m_CharacterLoad;
    if (!m_CharacterDummy || character.IsEmpty() || character->m_Template.isEmpty())
        co_return;
    const eng::Asset<eng::Object> loaded
        = co_await eng::load<eng::Object>(character->m_Template, eng::life(*this));
    if (load != m_CharacterLoad) // somebody else is wanted by now, or he himself once more
        co_return;
    m_Character = &eng::copy(*loaded, m_CharacterDummy.get());
    // Without something to take in his hands, he just stands at his place.
    auto* holder = m_WeaponRoot ? m_Character->get<CharacterLL>() : nullptr;
    if (holder)
        co_await holder->TakeWeapon(*m_WeaponRoot, static_cast<size_t>(m_WeaponSlotIndex), *character);
}

void WeaponUnit::Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner)
{
    UnitBase::Spawn(spawnIndex, place, owner);
    m_CanUseManualFire = CanUseManualFire();
    StopAiming();
}

void WeaponUnit::ResetUnit()
{
    StopAiming(); // or its line would hang over a wall that falls
    UnitBase::ResetUnit();
}

void WeaponUnit::StopAiming()
{
    m_ManualTargeting = false;
    HideTrajectory();
}

void WeaponUnit::HideTrajectory()
{
    if (m_Trajectory)
        m_Trajectory->HideTrajectoryLine();
}

Vec3 WeaponUnit::PredictHit(const EnemyBase& target) const
{
    const Vec3 from = m_WeaponTransform->position();
    // The enemy is brought to the weapon's height first, so that the lead is worked out in a level
    // plane.
    Vec3 aim = target.GetPosition();
    aim.y = from.y;
    return VolleyGeometry::PredictedTargetHitPosition(from, aim, target.GetVelocity(), Figures().Speed);
}

const eng::Collider* WeaponUnit::FindObstacle(float yawDegrees, float distance) const
{
    // What is thrown flies over obstacles.
    if (m_Throws)
        return nullptr;
    const float yaw = eng::toRadians(yawDegrees);
    const Vec3 weapon = m_WeaponTransform->position(),
               from(weapon.x, Field().GetNormalShootingPlanePosition().y, weapon.z);
    eng::Hit hit;
    // Yaw 0 looks along z and 90 along x. The ray starts over the pivot at the height of shots,
    // and its layer leaves enemies out.
    eng::Colliders::current().ray({from, {std::sin(yaw), 0, std::cos(yaw)}}, distance,
        Common().TargetingLayers.m_EnvironmentLayer, {&hit, 1});
    return hit.collider;
}

// Looks for the enemy closest to the player's line, measured in units beside it and not in
// degrees. The given aim keeps the player's line for all comparisons and collects the two flags;
// the result starts as that line and changes to the best enemy so far.
WeaponUnit::Aim WeaponUnit::HelpToAim(Aim aim) const
{
    constexpr float NearWall = 3; // units: there the least step would turn the weapon far
    constexpr float ForLostShots = 2; // those at somebody who can't be hurt turn further to others
    const Vec3 from = m_WeaponTransform->position();
    const eng::Collider* obstacle = FindObstacle(aim.Yaw, Figures().AttackRadiusMax);
    const bool isLost = obstacle && eng::as<ICollideWithProjectile>(obstacle->owner());
    // With a help of 2.2 units, a shot that would be lost reaches for enemies up to 4.4 units
    // aside.
    const float reach = m_AimHelp * (isLost ? ForLostShots : 1);
    float least = reach;
    bool isAnybodyThere = false;
    Aim helped = aim;
    for (const eng::Handle<EnemyBase>& enemy : Agents().ActiveEnemies()) {
        if (!enemy || !enemy->IsValidTarget())
            continue;
        const Vec3 hit = PredictHit(*enemy);
        const float distance = glm::distance(hit, from), yaw = m_ManualInput.YawTo(hit);
        const float turn = eng::toRadians(yaw - aim.Yaw);
        // For a thrown shot it is the distance between both landing places, otherwise that from
        // the enemy to the line. 10 units away and 10 degrees off is 1.7 units aside, within 2.2;
        // 15 units away it is 2.6, too far.
        const float aside = m_Throws
            ? glm::length(Vec2(distance * std::sin(turn), distance * std::cos(turn) - aim.Distance))
            : distance * std::abs(std::sin(turn));
        isAnybodyThere |= distance <= Figures().AttackRadiusMax;
        // The flags tell whom the player means, so they are set before the conditions below: an
        // enemy behind an obstacle or close to the wall counts here, though the weapon won't be
        // turned to him.
        aim.IsAtSomebody |= aside < reach;
        aim.IsAtAttacker |= aside < reach && enemy->IsInDistanceToAttack();
        // The ray costs most and comes last, for those who would otherwise be chosen. Of two
        // equally close ones the first stays.
        if (aside >= least || hit.z - from.z < NearWall || distance > Figures().AttackRadiusMax
            || FindObstacle(yaw, distance))
            continue;
        least = aside;
        helped = {yaw, distance};
    }
    // Choosing an enemy has replaced the whole aim, flags included, so they are put back here.
    // With nobody in range, the shot counts as aimed at somebody.
    helped.IsAtSomebody = aim.IsAtSomebody || !isAnybodyThere;
    helped.IsAtAttacker = aim.IsAtAttacker;
    return helped;
}

void WeaponUnit::AimManually(float yawDegrees, float distance)
{
    constexpr float WidestTurn = 70; // degrees to each side
    const Aim aim = HelpToAim({yawDegrees, distance});
    m_IsAtSomebody = aim.IsAtSomebody;
    m_IsAtAttacker = aim.IsAtAttacker;
    // Limited after the help, so that an enemy can't pull the weapon past its widest turn either.
    m_WeaponTransform->setAngles({0, std::clamp(aim.Yaw, -WidestTurn, WidestTurn), 0});
    const Vec3 barrel = m_FireFrom->position() - m_WeaponTransform->position();
    // The aim counts from the pivot, the shot from the muzzle: 15 units with a muzzle 2 units
    // ahead leave 13. The weapon must have turned before, as both vectors depend on it. At least
    // 1, because 0 would tell the trajectory that nothing is thrown.
    m_AimDistance = std::max(aim.Distance - glm::dot(barrel, m_WeaponTransform->forward()), 1.f);
    m_ManualTargeting = true;
    if (m_Trajectory)
        m_Trajectory->ShowTrajectoryLine({.From = GetFirePosition(),
            .Direction = m_WeaponTransform->forward(),
            .Muzzle = m_FireFrom->position(),
            .ThrownTo = m_Throws ? m_AimDistance : 0,
            .Bounces = Figures().Bounce,
            .Walls = Common().TargetingLayers.m_EnvironmentLayer,
            .Enemies = Common().TargetingLayers.m_EnemyTargetingLayer});
}

Vec3 WeaponUnit::GetFirePosition(const eng::Object& muzzle) const
{
    // At 0 the shot leaves from its own muzzle, at 1 from the middle. Muzzles 1 unit to both sides
    // shoot from 0.5 with a share of 0.5.
    const Vec3 position = eng::mix(muzzle.position(), m_FireFrom->position(), m_ShotsToMiddle);
    return {position.x, Field().GetNormalShootingPlanePosition().y, position.z};
}

bool WeaponUnit::CanUseManualFire() const
{
    return IsTrue(Common().ManualFireActivationCondition.get(), *m_Context);
}

bool WeaponUnit::TurnTo(Vec3 point, float time)
{
    constexpr float DegreesASecond = 600;
    const Vec3 way = point - m_WeaponTransform->position();
    const float yaw = m_WeaponTransform->angles().y, most = DegreesASecond * time;
    // The remainder finds the shorter way round: from 170 to -170 degrees it turns by 20, not by
    // -340. A frame of 1/60 second allows 10 of these, so the weapon turns halfway and the answer
    // is false.
    const float turn = std::remainder(eng::toDegrees(std::atan2(way.x, way.z)) - yaw, 360.f);
    m_WeaponTransform->setAngles({0, yaw + std::clamp(turn, -most, most), 0});
    return std::abs(turn) <= most;
}

void WeaponUnit::OnUpdateInternal(float time)
{
    constexpr float TimeToTurn = 0.2f; // seconds before the shot, when it chooses whom that is for
    // The exchange has to come first: it yields the right of the last frame and stores the new
    // one. So the input is asked once more after the right has ended.
    if (std::exchange(m_CanUseManualFire, CanUseManualFire()) || m_CanUseManualFire)
        if (const std::optional<float> yaw = m_ManualInput.HandleInput())
            AimManually(*yaw, m_ManualInput.Distance());
    AttackSequence& attacks = AttackActionAgent().Attacks();
    m_HasTarget = m_IsTurning = false;
    // An aimed shot needs no target and waits for no turn, as m_IsTurning is false by now.
    if (m_ManualTargeting) {
        attacks.SetCurrentTarget(nullptr);
        return;
    }
    m_IsAtAttacker = false;
    HideTrajectory(); // not as the shot leaves: whoever still holds his finger there aims the next one
    const Vec3 from = m_WeaponTransform->position();
    // Chosen once for each shot, as OnCooldown clears the mark. In the other frames the weapon
    // just follows whom FindTarget names.
    const bool chooses = !m_HasChosen && Cadence().SecondsToAttack() < TimeToTurn;
    m_HasChosen |= chooses;
    const EnemyBase* target = chooses ? attacks.ChooseTarget(UnitSetting().AttackActionId, from)
                                      : attacks.FindTarget(UnitSetting().AttackActionId, from);
    if (!target)
        return;
    // IsReady says no until the weapon has come round to the predicted place.
    m_IsTurning = !TurnTo(PredictHit(*target), time);
    m_HasTarget = true;
}

bool WeaponUnit::OnCooldown(float timeAfterFromCooldown)
{
    // Nothing to shoot at: no shot is counted, and the choice for the next one stays as it is.
    if (!m_ManualTargeting && !m_HasTarget)
        return false;
    m_HasChosen = false;
    if (m_ManualTargeting)
        Agents().ShotAimed(m_IsAtSomebody);
    else
        Agents().ShotByCrew();
    const eng::Object& first = m_Barrels.empty() ? *m_FireFrom : *m_Barrels.front();
    Fire(UnitSetting().AttackActionId, first, timeAfterFromCooldown);
    if (m_Barrels.size() > 1)
        Fire(UnitSetting().SecondaryAttackId, *m_Barrels[1], timeAfterFromCooldown);
    m_ManualTargeting = false; // only now: all that has left goes where the player aimed
    return true;
}

void WeaponUnit::Fire(
    const AttackActionSettingId& attack, const eng::Object& muzzle, float timeAfterFromCooldown)
{
    // AttackOnTarget takes the place of the flash from here, so it is set before the attack
    // begins.
    m_FiredFrom = &muzzle;
    AttackData data;
    data.WantedTargetingPosition = m_WeaponTransform->position();
    data.FirePosition = GetFirePosition(muzzle);
    data.SimulationTime = timeAfterFromCooldown;
    data.Muzzle = muzzle.position();
    data.KeepsTarget = true;
    // 0 unless the player aimed, as m_AimDistance keeps its value from earlier shots.
    data.AimDistance = m_ManualTargeting ? m_AimDistance : 0;
    AttackActionAgent().Attacks().Attack(attack, data, *this);
}

void WeaponUnit::AttackOnTarget(const EnemyBase*)
{
    // Both barrels flash like the first attack; just the place is that of the muzzle last fired.
    const ProjectileAttackActionSetting& setting
        = AttackActionAgent().GetActionItem(UnitSetting().AttackActionId)->Setting;
    Effects().Spawn(setting.MuzzleFlashParticle, m_FiredFrom->position(), m_WeaponTransform->rotation());
    if (m_AnimatorController)
        m_AnimatorController->Play(m_FireAnimation, {}, AnimatorController::IfPlaying::Restart);
    if (AnimatorController* character = m_WeaponRoot ? Crew() : nullptr)
        character->Play(m_FireAnimation, {}, AnimatorController::IfPlaying::Restart);
}

AnimatorController* WeaponUnit::Crew() const
{
    return m_Character ? m_Character->get<AnimatorController>() : nullptr;
}

} // namespace Corvane
