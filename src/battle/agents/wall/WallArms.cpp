/*
 * Builds the weapons that stand on a wall and the commander's attack feature, then updates both in
 * every frame. Load does the waiting: it prepares the attacks, loads the template, copies it once
 * for each attack, and starts the feature last. The weapons are held by handles that may become
 * empty, so each use checks them first. The destructor takes the copies out of the scene.
 */
#include "battle/agents/wall/WallArms.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/effects/ParticleManager.h"
#include "core/ICrashService.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"

namespace Corvane {

// The setup is taken by value: it is read again after the task has waited, when a caller's own
// might be gone.
eng::Task<std::unique_ptr<WallArms>> WallArms::Load(WallArmsSetup setup, IContext& context,
    GameAttackActionAgent& wall, eng::Handle<eng::Object> weapons, eng::Vec3 character)
{
    constexpr float Distance = 2.4f; // from one weapon to the next
    // Ties the waiting to the life of the wall's agent, which the loads and weapons work with.
    const eng::CancelToken run = eng::life(wall.lifeMark());
    auto arms = std::make_unique<WallArms>();
    // Weapons need attacks, a look and a place. If one is missing there are none, but the feature
    // below still comes.
    if (!setup.Attacks.empty() && !setup.Weapon.isEmpty() && weapons) {
        std::vector<eng::Task<>> loads;
        for (const WallAttackSetup& attack : setup.Attacks) {
            wall.InitAdditionalAttack(attack.AttackActionId, setup.Upgrades ? &*setup.Upgrades : nullptr);
            loads.push_back(context.Service<ProjectileManager>().AllocateProjectile(attack.AttackActionId));
            loads.push_back(context.Service<ParticleManager>().AllocateAttack(attack.AttackActionId));
        }
        // Projectiles and effects load side by side, and no weapon exists before they are done.
        co_await eng::attach(eng::all(std::move(loads)), run);
        // Kept as a member, so that the template is held as long as its copies are in use.
        arms->m_Template = co_await eng::load<eng::Object>(setup.Weapon, run);
        const AttributeSettingId& cooldown
            = context.Settings().Require<GameplayCommonSetting>()->GetCooldownAttrByElement(setup.Element);
        for (const WallAttackSetup& attack : setup.Attacks) {
            eng::Object& copy = eng::copy(*arms->m_Template, weapons.get());
            // The number of weapons so far gives the place: the first stands at 0, the next at
            // 2.4, then 4.8.
            copy.setLocalPosition({Distance * static_cast<float>(arms->m_Weapons.size()), 0, 0});
            auto* weapon = copy.get<WallWeapon>();
            weapon->Initialize(context, wall, attack, cooldown);
            arms->m_Weapons.emplace_back(weapon);
        }
    }
    if (setup.Feature.IsValid()) {
        arms->m_Feature = setup.Feature->ConstructAttackFeature();
        co_await eng::attach(arms->m_Feature->Initialize(context, setup.PlayerLevel), run);
        // Spawned once its initialisation is through, as that may wait.
        arms->m_Feature->Spawn(character);
    }
    co_return arms;
}

WallArms::~WallArms()
{
    for (const eng::Handle<WallWeapon>& weapon : m_Weapons)
        if (weapon)
            eng::destroy(eng::Handle<eng::Object>(&weapon->object()));
}

void WallArms::MoveTo(const eng::Handle<eng::Object>& weapons)
{
    // The local place is kept, so the weapons stand side by side in the same way at the new wall.
    for (const eng::Handle<WallWeapon>& weapon : m_Weapons)
        if (weapon && weapons)
            weapon->object().setParent(weapons.get(), eng::KeepPlace::Local);
}

void WallArms::OnUpdate(float time)
{
    for (const eng::Handle<WallWeapon>& weapon : m_Weapons)
        if (weapon)
            eng::guard(weapon.get(), [&] { weapon->OnUpdate(time); });
    if (!m_Feature)
        return;
    // A feature that throws is reported, and the frame goes on; it is tried again in the next one.
    try {
        m_Feature->OnUpdate(time);
    } catch (...) {
        eng::reportFailure(
            FailureOf("AttackSequence: " + eng::className(*m_Feature), std::current_exception()));
    }
}

} // namespace Corvane
