/*
 * Moves the projectiles in flight and lends them out from a pool that is filled beforehand for
 * each attack. Spawn takes an instance by the attack's id, OnUpdate moves it, and once it is over
 * Despawn gives back both the instance and its attack. One that throws is aborted but stays listed
 * until OnUpdate finds it over or Clear empties the list, so all leave by the same path.
 */
#include "battle/agents/projectiles/ProjectileManager.h"

#include "battle/agents/attacks/AttackActionService.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/pools/PreloadedAttacks.h"
#include "cards/BaseUnitSetting.h"
#include "cards/ICharacterService.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

namespace {

const RegisterService<ProjectileManager> Registered;

} // namespace

// --- the pool

void ProjectilesCache::InitializeCache(IContext& context)
{
    m_Context = &context;
    m_IsSlowDevice = IsSlowDevice(context);
    Initialize("ProjectilesCache");
}

const eng::AssetAddress& ProjectilesCache::GetProjectileTemplate(
    const ProjectileAttackActionSetting& setting) const
{
    // The return type must stay spelled out: a deduced one would copy the address, and the
    // function would return a reference to a dead temporary.
    const auto choose = [this](const auto& from) -> const eng::AssetAddress& {
        return m_IsSlowDevice && !from.LowVisual.isEmpty() ? from.LowVisual : from.Visual;
    };
    const auto* characters = m_Context->Services().Get<ICharacterService>();
    const CharacterSettingId character
        = characters ? characters->GetEquippedCharacter() : CharacterSettingId();
    // The first match wins and is final: an override with an empty visual doesn't fall back to the
    // setting's own.
    for (const CharacterProjectileOverride& own : setting.m_CharacterProjectileOverrides)
        if (own.CharacterId == character)
            return choose(own);
    return choose(setting);
}

eng::Task<> ProjectilesCache::AllocateProjectile(AttackActionSettingId attack)
{
    std::vector<eng::Task<>> loads;
    for (const ProjectileAttackActionSetting* setting : GetPreloadedAttacks(attack)) {
        if (setting->CacheAllocationCount <= 0)
            continue; // it strikes without a projectile
        // The look is settled here, when the pool is filled. Spawn later asks by the attack's id
        // alone.
        const eng::AssetAddress& visual = GetProjectileTemplate(*setting);
        if (visual.isEmpty())
            eng::logError("An attack has no projectile to shoot: " + setting->ToString());
        else
            loads.push_back(
                FillUp(AttackActionSettingId(setting->GetGuid()), visual, setting->CacheAllocationCount));
    }
    return eng::all(std::move(loads));
}

void ProjectilesCache::OnNewInstance(const AttackActionSettingId& attack, ProjectileBase& newInstance)
{
    newInstance.InitializeOnNewInstance(
        *eng::as<const ProjectileAttackActionSetting>(attack.GetSettings()), *m_Context);
}

// --- in flight

void ProjectileManager::Initialize(IContext& context)
{
    m_AttackActionService = context.Services().Require<AttackActionService>();
    m_ProjectilesCache.InitializeCache(context);
}

ProjectileBase* ProjectileManager::Spawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    const AttackActionSettingId id(attack.Action->GetGuid());
    const bool hasShape = attack.Action->CacheAllocationCount > 0; // else it strikes without one
    ProjectileBase* projectile = hasShape ? m_ProjectilesCache.Get(id) : nullptr;
    // The caller has handed its attack over in any case, so it must be given back here when
    // nothing will fly.
    if (!projectile) {
        m_AttackActionService->ReturnAttackInfo(attack);
        return nullptr;
    }
    // Listed before it is initialized, so that one which throws there is still found and returned
    // later. The caller then gets the aborted projectile, not null.
    m_Projectiles.push_back(projectile);
    try {
        projectile->InitializeOnSpawn(attack, setup);
    } catch (...) {
        eng::reportFailure(std::current_exception(), projectile);
        projectile->Abort();
    }
    return projectile;
}

void ProjectileManager::OnUpdate(float time)
{
    // Backwards and by index, because an update may spawn more. With three in flight, one that is
    // added while i is 1 lands at 3 and isn't reached in this pass, and erasing at i moves none of
    // those still to come.
    for (size_t i = m_Projectiles.size(); i-- > 0;) {
        ProjectileBase* projectile = m_Projectiles[i].get();
        if (projectile)
            Update(*projectile, time);
        if (!projectile || projectile->IsOver()) {
            // It leaves the list before it returns to the pool; otherwise the same instance could
            // be lent out again while its old entry still stands.
            m_Projectiles.erase(m_Projectiles.begin() + static_cast<ptrdiff_t>(i));
            if (projectile)
                Despawn(*projectile);
        }
    }
}

void ProjectileManager::Update(ProjectileBase& projectile, float time)
{
    try {
        projectile.OnUpdate(time);
    } catch (...) {
        eng::reportFailure(std::current_exception(), &projectile);
        projectile.Abort();
    }
}

void ProjectileManager::Despawn(ProjectileBase& projectile)
{
    projectile.DeSpawn();
    m_AttackActionService->ReturnAttackInfo(projectile.GetAttack());
    // This comes last, since the attack and the setting are still read from the projectile, and
    // from here on the pool may lend it out again.
    m_ProjectilesCache.Return(AttackActionSettingId(projectile.Setting().GetGuid()), &projectile);
}

void ProjectileManager::Clear(ClearCache cache)
{
    // The list is emptied before the loop, so whatever a despawn sets off can't change the one
    // being walked. The exchange also takes the reserved memory away, hence the new reserve below.
    for (const eng::Handle<ProjectileBase>& projectile : std::exchange(m_Projectiles, {}))
        if (projectile)
            Despawn(*projectile);
    m_Projectiles.reserve(64);
    if (cache == ClearCache::Yes)
        m_ProjectilesCache.Clear();
}

// --- loading

eng::Task<> ProjectileManager::AllocateEnemies(std::vector<EnemySettingId> enemies)
{
    // One load for each attack of each enemy: two enemies with three attacks each give six, joined
    // into the one task returned.
    std::vector<eng::Task<>> loads;
    for (const EnemySettingId& enemy : enemies)
        for (const AttackActionSettingId& attack : enemy->GetAttacks())
            loads.push_back(AllocateProjectile(attack));
    return eng::all(std::move(loads));
}

eng::Task<> ProjectileManager::AllocateUnit(UnitSettingId unit)
{
    std::vector<eng::Task<>> loads;
    loads.push_back(AllocateProjectile(unit->AttackActionId));
    loads.push_back(AllocateProjectile(unit->SecondaryAttackId));
    return eng::all(std::move(loads));
}

} // namespace Corvane
