/*
 * Keeps the lists of enemies, bosses, units and spawn marks on the field and moves each of them
 * between its pool and the battle. Initialize fetches the services, PrepareGameplay opens a run,
 * the allocation tasks fill the pools, and only then can the spawn methods take copies from them.
 * OnUpdate drives everybody once a frame, while enemies and units call back to report deaths,
 * damage and shots, which go on to the battle listeners. An enemy that dies leaves the list of
 * bosses at once but stays among the active ones until ReturnAgent. GameplayEnd empties the lists
 * and the pools.
 */
#include "battle/agents/AgentService.h"

#include "battle/BattleMessages.h"
#include "battle/agents/attacks/AttackActionService.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/enemies/EnemySpawnPoint.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/units/SupportUnitPosition.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "battle/field/FieldDescription.h"
#include "battle/pools/PreloadedAttacks.h"
#include "engine/collision/Colliders.h"
#include "engine/data/Random.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

using eng::Vec3;

namespace {

const RegisterService<AgentService> Registered;

} // namespace

AgentService::AgentService()
{
    // Room for a usual battle, not a limit; the vectors grow beyond it if need be.
    m_ActiveEnemies.reserve(256);
    m_ActiveBosses.reserve(4);
    m_SpawnedUnits.reserve(8);
}

void AgentService::Initialize(IContext& context)
{
    m_Context = &context;
    DependencyLocator& services = context.Services();
    m_FieldDescription = services.Require<FieldDescription>();
    m_ProjectileManager = services.Require<ProjectileManager>();
    m_ParticleManager = services.Require<ParticleManager>();
    m_EnemyCache.InitializeCache(context);
    m_UnitCache.InitializeCache(context);
    m_EnemySpawnPointCache.InitializeCache();
}

// --- a run

void AgentService::PrepareGameplay()
{
    // Gathered anew for each run, so a listener that is registered later isn't told anything until
    // the next one.
    m_Listeners = m_Context->Services().GetAll<IBattleListener>();
    m_Context->Service<AttackActionService>().Reset();
    // From here to GameplayEnd, each StageHealed of the wall calls WallMoved, which passes the new
    // position on to the living enemies.
    m_StageHealed
        = m_Context->Service<WallDefendedBase>().StageHealed.subscribe({this, &AgentService::WallMoved});
    m_Wall = m_Context->Services().Require<WallDefendedBase>();
    m_SpawnIndex = 0;
}

void AgentService::GameplayEnd()
{
    m_StageHealed.end();
    ClearEnemies();
    // The member is emptied before the first unit despawns, so nothing that DeSpawn sets off finds
    // a half-cleared list. The exchange also gives away the reserved memory, hence the new reserve
    // below.
    for (const eng::Handle<UnitBase>& unit : std::exchange(m_SpawnedUnits, {})) {
        if (!unit)
            continue;
        unit->DeSpawn();
        m_UnitCache.Return(unit->GetCacheKey(), unit.get());
    }
    m_SpawnedUnits.reserve(8);
    m_UnitCache.Clear();
    m_SpawnIndex = 0;
    m_FakeEnemyTargets.clear();
}

// Marks and enemies leave the field before their pools are cleared, so that the pools aren't
// emptied while copies of theirs are still listed here. The index goes back to 0, and the next
// marks begin with the first kind again.
void AgentService::ClearEnemies()
{
    for (const eng::Handle<EnemySpawnPoint>& spawnPoint : std::exchange(m_EnemySpawnPointsInArena, {}))
        if (spawnPoint)
            m_EnemySpawnPointCache.Return(spawnPoint->Kind(), spawnPoint.get());
    m_EnemySpawnPointIndex = 0;
    m_EnemySpawnPointCache.Clear();
    ResetEnemiesOnly();
    m_EnemyCache.Clear();
}

void AgentService::ResetEnemiesOnly()
{
    // Backwards, because an enemy that leaves the list while it despawns then shifts only entries
    // that were visited already. Handles that have become empty are skipped and go with the clear
    // below.
    for (size_t i = m_ActiveEnemies.size(); i-- > 0;)
        if (EnemyBase* enemy = m_ActiveEnemies[i].get())
            enemy->Despawn();
    m_ActiveEnemies.clear();
    m_ActiveBosses.clear();
    UpdateBossHealthBar(IAgentLifeWidget::Hide::AtOnce);
}

void AgentService::ResetGameplay(NextPhase phase)
{
    // For a new floor the enemies are gone after this, and the loop below finds an empty list.
    // Only a revive has enemies whose buffs must be reset. Units are reset in both cases.
    if (phase == NextPhase::Floor)
        ClearEnemies();
    for (const eng::Handle<EnemyBase>& enemy : m_ActiveEnemies)
        if (enemy)
            enemy->ResetBuffStateForRevive();
    for (const eng::Handle<UnitBase>& unit : m_SpawnedUnits)
        if (unit)
            unit->ResetUnit();
}

// --- loading

eng::Task<> AgentService::PrepareForSpawn(
    std::vector<EnemySettingId> enemies, std::vector<eng::AssetAddress> spawnPoints)
{
    // By index, since push_back may move the vector's storage. The list ends up holding whatever
    // can be reached: if A brings B and B brings A, the list {A} grows to {A, B}, and at B nothing
    // new is found, so the loop ends.
    for (size_t i = 0; i < enemies.size(); ++i) { // it grows by those whom they bring
        const BaseEnemySetting& setting = *enemies[i];
        std::vector<EnemySettingId> next{
            setting.DiedEvent.EnemyToSpawn, setting.SpawningOtherEnemiesEvent.EnemyToSpawn};
        for (const AttackActionSettingId& id : setting.GetAttacks())
            for (const ProjectileAttackActionSetting* attack : GetPreloadedAttacks(id))
                next.push_back(attack->SpawnEnemy);
        // Events and attacks that bring nobody give an invalid id, which is dropped here. The
        // search keeps each kind from being added twice, which would also stop two kinds that
        // bring each other from ever ending the loop.
        for (const EnemySettingId& enemy : next)
            if (enemy.IsValid() && std::find(enemies.begin(), enemies.end(), enemy) == enemies.end())
                enemies.push_back(enemy);
    }
    // The enemy pool gets a copy of the finished list, which its coroutine needs for itself, as it
    // reads the list again after its first wait. The list must be complete before any of these
    // loads starts.
    std::vector<eng::Task<>> loads{m_EnemyCache.AllocateEnemies(enemies)};
    loads.push_back(m_EnemySpawnPointCache.AllocateSpawnPoints(std::move(spawnPoints)));
    loads.push_back(m_ParticleManager->AllocateEnemies(enemies));
    loads.push_back(m_ProjectileManager->AllocateEnemies(enemies));
    return eng::all(std::move(loads));
}

eng::Task<> AgentService::AllocateEnemy(EnemySettingId enemyId)
{
    // A loaded template is taken as a sign that the shots, effects and followers of this kind were
    // loaded with it, as PrepareForSpawn asks for them together.
    return m_EnemyCache.HasTemplate(enemyId) ? eng::finished() : PrepareForSpawn({enemyId});
}

eng::Task<> AgentService::AllocateUnit(int unitUid)
{
    // Throws for an unknown card before any load has begun.
    const UnitSettingId unit = m_UnitCache.GetUnitSettingId(unitUid);
    std::vector<eng::Task<>> loads;
    loads.push_back(m_UnitCache.AllocateUnit(unitUid));
    loads.push_back(m_ProjectileManager->AllocateUnit(unit));
    loads.push_back(m_ParticleManager->AllocateUnit(unit));
    return eng::all(std::move(loads));
}

// --- coming

EnemyBase* AgentService::SpawnEnemy(const EnemySettingId& enemyId, Vec3 position, Death death)
{
    EnemyBase* enemy = m_EnemyCache.Get(enemyId);
    if (!enemy)
        return nullptr;
    try {
        // The number is raised before the call: the first to come in a run gets 1, and one whose
        // spawn fails uses up its number too.
        enemy->Spawn(position, *this, ++m_SpawnIndex);
    } catch (...) {
        RemoveFailed(*enemy);
        return nullptr;
    }
    enemy->ShouldRegisterDeath = death == Death::Counts;
    // TellFakeEnemyTarget reaches only those in the list, so a newcomer has to be given the
    // present target here. This and the death flag are set before the listeners hear of the enemy.
    enemy->FakeTarget = FakeEnemyTarget();
    m_ActiveEnemies.push_back(enemy);
    for (IBattleListener* listener : m_Listeners)
        listener->EnemySpawned(*enemy);
    if (enemy->EnemySetting().Class == EnemyClass::Boss) {
        // The bar shows the boss who came first, so a second one changes nothing until the first
        // has left the list.
        m_ActiveBosses.push_back(enemy);
        UpdateBossHealthBar(IAgentLifeWidget::Hide::Animated);
    }
    return enemy;
}

UnitBase* AgentService::SpawnUnit(int unitUid, int wallPositionIndex, const SpawnPointData& place)
{
    UnitBase* unit = m_UnitCache.Get(unitUid);
    if (!unit)
        return nullptr;
    unit->Spawn(++m_SpawnIndex, place, *this);
    unit->SetWallSpawnIndex(wallPositionIndex);
    m_SpawnedUnits.push_back(unit);
    for (IBattleListener* listener : m_Listeners)
        listener->UnitSpawned(*unit);
    return unit;
}

/// Whom a dead enemy leaves come a little behind it, to both sides.
void AgentService::SpawnEnemies(const EnemyBase& deadEnemy, const EnemySettingId& enemyId, int count)
{
    const Vec3 position = deadEnemy.GetPosition();
    for (int i = 0; i < count; ++i) {
        // The draw is scaled to 1.2. A draw of (0.6, -0.8) becomes (0.72, -0.96) and gives the
        // offset (-0.72, 0, 1.46): the side is free, but the depth is at least 0.5 because of the
        // absolute value. The followers are spawned with the default Death::Counts, and one that
        // can't be spawned is passed over.
        const eng::Vec2 chance = eng::sharedRandom().inUnitCircle() * 1.2f;
        const Vec3 offset(-chance.x, 0, 0.5f + std::abs(chance.y));
        SpawnEnemy(enemyId, m_FieldDescription->ClampMove(position, position + offset));
    }
}

EnemySpawnPoint& AgentService::ShowEnemySpawnPoint(Vec3 worldPosition, int spawnPointCount)
{
    // With three kinds the calls get 0, 1, 2, 0 and so on. The number is also the key under which
    // AllocateSpawnPoints stored the template, so the count must not exceed the number of
    // templates loaded. The max avoids a division by zero when the count is 0.
    const int kind = m_EnemySpawnPointIndex++ % std::max(spawnPointCount, 1);
    EnemySpawnPoint* spawnPoint = m_EnemySpawnPointCache.Get(kind);
    if (!spawnPoint)
        throw eng::Error(eng::ErrorKind::InvalidState, "the marks for enemies were never loaded");
    spawnPoint->OnSpawnInitialize(worldPosition, kind);
    m_EnemySpawnPointsInArena.push_back(spawnPoint);
    return *spawnPoint;
}

void AgentService::HideEnemySpawnPoint(EnemySpawnPoint& spawnPoint)
{
    // Taken off the list first, so that ClearEnemies doesn't return the same mark a second time.
    std::erase(m_EnemySpawnPointsInArena, eng::Handle<EnemySpawnPoint>(&spawnPoint));
    m_EnemySpawnPointCache.Return(spawnPoint.Kind(), &spawnPoint);
}

void AgentService::UpdateUnitPositions(std::span<const eng::Handle<SupportUnitPosition>> positions)
{
    for (const eng::Handle<UnitBase>& unit : m_SpawnedUnits) {
        // The cast turns -1 into the largest size_t, the same value that an empty handle gets, so
        // the single comparison below leaves out traps, vanished units and places beyond the list.
        const auto place = unit ? static_cast<size_t>(unit->GetWallSpawnIndex()) : SIZE_MAX; // -1: none
        if (place >= positions.size() || !positions[place])
            continue;
        unit->object().setPosition(positions[place]->object().position());
        unit->object().setRotation({1, 0, 0, 0});
    }
}

// --- a frame

void AgentService::OnUpdate(float deltaTime)
{
    // Enemies move first, then the spacing works on their new places, and units act after both.
    // The colliders are synced last, also when the wall has fallen and the units are skipped.
    UpdateEnemies(deltaTime);
    m_EnemySpacing.Update(m_ActiveEnemies, deltaTime);
    if (!m_Wall->IsDestroyed()) // else nobody shoots on from its ruins
        UpdateUnits(deltaTime);
    eng::Colliders::current().sync();
}

/// From the last to the first: who comes meanwhile waits for the next frame.
void AgentService::UpdateEnemies(float deltaTime)
{
    for (size_t i = m_ActiveEnemies.size(); i-- > 0;) {
        // If the enemy at 5 of six takes two others with it, three remain: 4 and 3 are skipped
        // here and the loop goes on at 2.
        if (i >= m_ActiveEnemies.size())
            continue; // several have left at once
        EnemyBase* enemy = m_ActiveEnemies[i].get();
        if (!enemy) {
            m_ActiveEnemies.erase(m_ActiveEnemies.begin() + static_cast<ptrdiff_t>(i));
            continue;
        }
        try {
            enemy->OnUpdate(deltaTime);
        } catch (...) {
            // One enemy's failure costs only that enemy; the others still get their frame.
            RemoveFailed(*enemy);
        }
    }
}

// Must be called from within a catch block, since std::current_exception is null elsewhere. The
// failure is reported while the enemy is still as it was, before it despawns.
void AgentService::RemoveFailed(EnemyBase& enemy)
{
    eng::reportFailure(std::current_exception(), &enemy);
    enemy.Despawn();
}

void AgentService::UpdateUnits(float deltaTime)
{
    for (size_t i = m_SpawnedUnits.size(); i-- > 0;) {
        UnitBase* unit = m_SpawnedUnits[i].get();
        bool hasFailed = false;
        try {
            if (unit)
                unit->OnUpdate(deltaTime);
        } catch (...) {
            eng::reportFailure(std::current_exception(), unit);
            hasFailed = true;
        }
        // A unit leaves when its handle is empty, when its update threw, or when it asks to return
        // to the cache. New units are appended at the end, so i still points at the same entry
        // after the update.
        if (unit && !hasFailed && !unit->IsReturnToCache())
            continue;
        m_SpawnedUnits.erase(m_SpawnedUnits.begin() + static_cast<ptrdiff_t>(i));
        if (unit) {
            unit->DeSpawn();
            m_UnitCache.Return(unit->GetCacheKey(), unit);
        }
    }
}

// --- who is there

bool AgentService::AreAllEnemiesDead() const
{
    // True for an empty list as well. Enemies that have fallen but are still shown count as dead.
    return std::ranges::all_of(
        m_ActiveEnemies, [](const eng::Handle<EnemyBase>& enemy) { return !enemy || enemy->HasFallen(); });
}

bool AgentService::IsBossFalling() const
{
    // Looks through all active enemies, because AgentDied has already taken a fallen boss out of
    // m_ActiveBosses.
    return std::ranges::any_of(m_ActiveEnemies, [](const eng::Handle<EnemyBase>& enemy) {
        return enemy && enemy->HasFallen() && enemy->EnemySetting().Class == EnemyClass::Boss;
    });
}

bool AgentService::IsUnitSpawned(const UnitSettingId& id) const
{
    return std::ranges::any_of(m_SpawnedUnits, [&](const eng::Handle<UnitBase>& unit) {
        return unit && unit->UnitSetting().GetGuid() == id.GetGuid();
    });
}

std::vector<std::string> AgentService::GetNamesOfSpawnedUnits() const
{
    // The first slot stays an empty string without a weapon, so heroes always begin at index 1.
    // Cards of other types add nothing.
    std::vector<std::string> names(1); // the weapon's, also when there is none
    for (const eng::Handle<UnitBase>& unit : m_SpawnedUnits) {
        if (!unit)
            continue;
        const BaseUnitSetting& setting = unit->UnitSetting();
        if (setting.m_CardType == UnitCardType::Weapon)
            names.front() = setting.m_AnalyticsName;
        else if (setting.m_CardType == UnitCardType::Hero)
            names.push_back(setting.m_AnalyticsName);
    }
    return names;
}

std::vector<UnitSettingId> AgentService::GetSpawnedHeroes() const
{
    std::vector<UnitSettingId> heroes;
    for (const eng::Handle<UnitBase>& unit : m_SpawnedUnits)
        if (unit && unit->UnitSetting().m_CardType == UnitCardType::Hero)
            heroes.emplace_back(unit->UnitSetting().GetGuid());
    return heroes;
}

int AgentService::ResolveUnitAttribute(int unitUid, const AttributeSettingId& attribute)
{
    // Borrows a copy from the pool, reads the figure without spawning it, and gives it back.
    // Without a copy the result is 0, which a caller can't tell from a real 0.
    UnitBase* unit = m_UnitCache.Get(unitUid);
    if (!unit)
        return 0;
    const int value = eng::nearestInt(unit->AttackActionAgent().GetAgentAttributePower(attribute));
    m_UnitCache.Return(unitUid, unit);
    return value;
}

void AgentService::Register(IAgentLifeWidget* widget)
{
    m_AgentLifeWidget = widget;
    // A new widget is brought up to date at once instead of waiting for the next change among the
    // bosses; null only stops the updates.
    UpdateBossHealthBar(IAgentLifeWidget::Hide::AtOnce);
}

// The way of hiding matters only when no boss is left.
void AgentService::UpdateBossHealthBar(IAgentLifeWidget::Hide hide)
{
    if (!m_AgentLifeWidget)
        return;
    if (m_ActiveBosses.empty())
        m_AgentLifeWidget->HideBar(hide);
    else
        m_AgentLifeWidget->ShowHealth(*m_ActiveBosses.front());
}

void AgentService::AddFakeEnemyTarget(IFakeEnemyTarget& target)
{
    m_FakeEnemyTargets.push_back(&target);
    TellFakeEnemyTarget();
}

void AgentService::RemoveFakeEnemyTarget(IFakeEnemyTarget& target)
{
    // With A and then B added, removing B makes A the target again, while removing A leaves B in
    // place. After the last one the enemies are given null.
    std::erase(m_FakeEnemyTargets, &target);
    TellFakeEnemyTarget();
}

IFakeEnemyTarget* AgentService::FakeEnemyTarget() const
{
    return m_FakeEnemyTargets.empty() ? nullptr : m_FakeEnemyTargets.back();
}

void AgentService::TellFakeEnemyTarget()
{
    for (const eng::Handle<EnemyBase>& enemy : m_ActiveEnemies)
        if (enemy)
            enemy->FakeTarget = FakeEnemyTarget();
}

void AgentService::WallMoved(Vec3 wallPosition)
{
    // Those who are dying are still in the list, but no longer need to know where the wall is.
    for (const eng::Handle<EnemyBase>& enemy : m_ActiveEnemies)
        if (enemy && !enemy->IsDeadOrInCache())
            enemy->WallMoved(wallPosition);
}

// --- called by enemies and units

void AgentService::AgentDied(EnemyBase& enemy, int lastAttackActionGroupId, bool lastAttackManual)
{
    for (IBattleListener* listener : m_Listeners)
        listener->EnemyDied(enemy);
    // Listeners and EnemyFell are told while the enemy is still listed as a boss; the bar follows
    // after them.
    EnemyFell.tell(enemy);
    // std::erase returns how many it removed, so the bar is touched only if the dead enemy was a
    // boss.
    if (std::erase(m_ActiveBosses, eng::Handle<EnemyBase>(&enemy)))
        UpdateBossHealthBar(IAgentLifeWidget::Hide::Animated);
    Messages::Publish(BattleMessages::ENEMY_KILLED, enemy.Id(), lastAttackActionGroupId, lastAttackManual);
    const EnemySettingDiedEvent& died = enemy.EnemySetting().DiedEvent;
    // The followers join the active enemies before this returns, so AreAllEnemiesDead takes them
    // into account from then on.
    if (died.EnemyToSpawn.IsValid())
        SpawnEnemies(enemy, died.EnemyToSpawn, died.EnemyCount);
}

void AgentService::ReturnAgent(EnemyBase& enemy)
{
    std::erase(m_ActiveEnemies, eng::Handle<EnemyBase>(&enemy));
    // A boss who died was removed in AgentDied already; this catches one who leaves the field
    // without that call.
    if (std::erase(m_ActiveBosses, eng::Handle<EnemyBase>(&enemy)))
        UpdateBossHealthBar(IAgentLifeWidget::Hide::AtOnce);
    m_EnemyCache.Return(enemy.Id(), &enemy);
}

// This and the four methods below pass the event on to the listeners that PrepareGameplay
// gathered; before the first run there are none, and nothing happens.
void AgentService::AgentDamage(const eng::Guid& owner, const eng::Guid& action, int64_t change, int64_t hit)
{
    for (IBattleListener* listener : m_Listeners)
        listener->AgentDamage(owner, action, change, hit);
}

void AgentService::EnemyHindered(const eng::Guid& owner, const eng::Guid& cause) const
{
    for (IBattleListener* listener : m_Listeners)
        listener->EnemyHindered(owner, cause);
}

void AgentService::UnitBonusChanged(UnitBase& unit, int bonus)
{
    for (IBattleListener* listener : m_Listeners)
        listener->UnitBonusChanged(unit, bonus);
}

void AgentService::ShotAimed(bool atSomebody) const
{
    for (IBattleListener* listener : m_Listeners)
        listener->ShotAimed(atSomebody);
}

void AgentService::ShotByCrew() const
{
    for (IBattleListener* listener : m_Listeners)
        listener->ShotByCrew();
}

} // namespace Corvane
