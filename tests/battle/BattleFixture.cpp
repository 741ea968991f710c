/*
 * Builds a small battle around a test game: settings and templates, a field, a wall to defend and
 * the services that move agents and shots. The constructor only sets up data, so a test can add
 * attacks, enemies and units before Start makes the scene. After that, Spawn and SpawnUnit bring
 * agents in, and Advance moves engine, wall, shots and agents on together. Scene shares the game's
 * settings and user data, and its services sit in one locator with the game's.
 */
#include "battle/BattleFixture.h"

#include "abilities/attributes/AttributeCommonSetting.h"
#include "battle/agents/units/SpawnPointData.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/UnitInventory.h"

#include <filesystem>
#include <fstream>

namespace Corvane {

using eng::Vec3;

namespace {

eng::Object& Mark(const char* name, Vec3 position)
{
    eng::Object& mark = eng::create(name);
    mark.setPosition(position);
    return mark;
}

} // namespace

BattleFixture::BattleFixture()
{
    Game.Settings<AttributeCommonSetting>().HealthResourceId = Health;
    Common.HealthResourceGroupId = Health;
    Common.DefenseResourceGroupId = Shield;
    Common.MoveSpeedAttributeId = MoveSpeed;
    Common.MaxMoveSpeedMultiplierAttributeId = TopSpeed;
    Common.CooldownAttributeId = Cooldown;
    Common.ActionAttributes.AttackRadiusMaxAttributeId = Range;
    Common.ActionAttributes.ProjectilesCountAttributeId = Shots;
    Common.ActionAttributes.ProjectileSpeedAttributeId = ShotSpeed;
    Common.ActionAttributes.ProjectileSizeAttributeId = ShotSize;
    Damage.TargetResource = Health;

    Write("templates/Enemy.xml", R"(
<object layer="Enemies">
  <SimpleEnemy m_Visual="#body"><m_HitColliders><collider value="#hit"/></m_HitColliders></SimpleEnemy>
  <object id="body"/>
  <object id="hit" layer="Enemies"><CapsuleCollider centre="0 1 0" radius="0.5" height="2"/></object>
</object>)");
    Write("templates/Arrow.xml", "<object><ProjectileArrow/></object>");
    Write("templates/Hero.xml", "<object><Hero/></object>");
    // The muzzle sits one unit ahead of the barrel and below it in the tree, so it swings along
    // when the barrel turns.
    Write("templates/Weapon.xml", R"(
<object>
  <WeaponUnit m_WeaponTransform="#barrel" m_FireFrom="#muzzle"/>
  <object id="barrel"><object id="muzzle" position="0 0 1"/></object>
</object>)");
}

BattleFixture::~BattleFixture()
{
    // Without a Start there is neither a wall nor a set of services to take down. Otherwise the
    // agents end first, while the wall and the services are still there.
    if (!m_IsStarted)
        return;
    Agents().GameplayEnd();
    m_Wall->DeInitialize();
    m_Services->Finish();
    m_Services->DeInitialize();
}

void BattleFixture::Write(const std::string& path, const std::string& text) const
{
    const std::filesystem::path file = std::filesystem::path(Assets.Path()) / path;
    std::filesystem::create_directories(file.parent_path());
    // The stream lives for this statement alone, so it is closed before anyone loads the text. A
    // file of the same name is replaced.
    std::ofstream(file) << text;
}

ItemAttribute BattleFixture::Of(const AttributeSettings& attribute, double value)
{
    ItemAttribute item;
    item.Sid = attribute;
    item.V = value;
    return item;
}

// --- kinds of agents

ResourceSetup BattleFixture::FullHealth() const
{
    // Names MaxHealth as the attribute behind the resource, so whoever uses this must also list
    // MaxHealth among the attributes, as the enemies, the units and the wall do.
    ResourceSetup resource;
    resource.Rgi = Health;
    resource.Attr = MaxHealth;
    return resource;
}

ProjectileAttackActionSetting& BattleFixture::AddAttack(const char* name, double damage)
{
    auto& attack = Game.Add<ProjectileAttackActionSetting>(name);
    attack.m_Attributes
        = {Of(Damage, damage), Of(Range, 100), Of(Shots, 1), Of(ShotSpeed, 20), Of(ShotSize, 1)};
    attack.Visual = eng::AssetAddress("templates/Arrow");
    attack.CacheAllocationCount = 4;
    return attack;
}

BaseEnemySetting& BattleFixture::AddEnemy(const char* name, double health)
{
    // The blow is a setting of its own and gets its own name: an enemy called "Rat" has a "Rat
    // Hit".
    auto& hit = Game.Add<ProjectileAttackActionSetting>((std::string(name) + " Hit").c_str());
    hit.m_Attributes = {Of(Damage, 5)};
    auto& enemy = Game.Add<EnemySetting>(name);
    enemy.Template = eng::AssetAddress("templates/Enemy");
    enemy.AllocateCount = 2;
    enemy.AttackActionId = hit;
    enemy.AttributeData.Attributes
        = {Of(MaxHealth, health), Of(MoveSpeed, 2), Of(TopSpeed, 1), Of(Cooldown, 1)};
    enemy.AttributeData.Resources = {FullHealth()};
    return enemy;
}

// Returns the uid of the item in the inventory, not the id of the setting, because SpawnUnit asks
// for the uid. The unit is claimed as a reward, one piece, to get such an item. The second attack
// may be null, which leaves the setting without one.
int BattleFixture::AddUnit(const char* name, const char* templateName,
    const ProjectileAttackActionSetting& attack, const ProjectileAttackActionSetting* second)
{
    auto& unit = Game.Add<BaseUnitSetting>(name);
    unit.VisualTemplate = eng::AssetAddress(templateName);
    unit.m_CardType = UnitCardType::Hero;
    unit.AttackActionId = attack;
    if (second)
        unit.SecondaryAttackId = *second;
    unit.AttributeData.Attributes = {Of(Cooldown, 1), Of(Range, 1.5), Of(MaxHealth, 20)};
    unit.AttributeData.Resources = {FullHealth()};
    auto& inventory = Game.Service<IInventoryController>();
    const ItemSettingsID id(unit.GetGuid());
    inventory.ClaimReward({{id, 1}});
    return inventory.GetFirstItemByID(id)->ItemUID();
}

// --- the battle

void BattleFixture::Start()
{
    // A second call does nothing, so the battle is never built twice.
    if (std::exchange(m_IsStarted, true))
        return;
    Game.Start();
    Scene.SetSettings(&Game.Context.Settings());
    Scene.SetUserData(&Game.Context.UserData());
    m_Services = std::make_unique<DependencyManager>(Scene);
    Scene.SetServices(m_Services.get());
    m_Services->DependencyLocator::Register(Sounds); // the first that is found: before the game's own
    for (Locatable* service : Game.Context.Services().GetAllBase())
        m_Services->DependencyLocator::Register(*service);

    m_Field = &eng::create("Field").add<FieldDescription>();
    m_Field->m_FarMiddleTarget = &Mark("Far", {0, 0, 50});
    m_Field->m_NormalShootPlane = &Mark("Shots", {0, 1, 0});
    m_Field->m_GroundShootPlane = &Mark("Ground", {0, 0, 0});
    m_Field->m_CastleTargetingCenter = &Mark("Castle", {0, 0, 0});
    FieldTypePoints& points = m_Field->m_FieldPoints.emplace_back();
    points.StartLeft = &Mark("Left", {-10, 0, 0});
    points.StartRight = &Mark("Right", {10, 0, 0});
    m_Wall = &eng::create("Wall").add<WallDefendedBase>();
    // Centred at (0, 2, -1) with a size of 24 by 4 by 2, the box reaches from -12 to 12 across and
    // from the ground to 4 up, and its front lies at z = 0, on the line between Left and Right.
    eng::Object& face = Mark("Face", {0, 2, -1});
    face.setLayer(static_cast<int>(BattleLayer::Defence));
    auto& collider = face.add<eng::BoxCollider>();
    collider.size = {24, 4, 2};
    collider.setOwner(m_Wall);
    // Field and wall go in before the services are initialized, so that those can find them in the
    // same locator.
    m_Services->DependencyLocator::Register(*m_Field);
    m_Services->DependencyLocator::Register(*m_Wall);

    ServiceFactory services;
    constexpr std::string_view Rows[]
        = {"ParticleManager", "ProjectileManager", "AgentService", "TargetCastService"};
    AddServices(Rows, services);
    m_Services->Register(std::move(services));
    Game.Run(m_Services->Initialize());
    Game.Run(m_Services->Start());

    m_Field->Initialize(FieldType::Basic);
    m_WallAttributes.Resources = {FullHealth()};
    m_WallAttributes.Attributes = {Of(MaxHealth, 1000)};
    m_Wall->Initialize({m_WallAttributes, eng::Guid::random()}, Scene);
    Agents().PrepareGameplay();
}

EnemyBase& BattleFixture::Spawn(const BaseEnemySetting& enemy, Vec3 position)
{
    // Allocation is a task and has to be over before the enemy is asked for, so the game is run
    // until it is done.
    Game.Run(Agents().AllocateEnemy(enemy));
    return *Agents().SpawnEnemy(enemy, position);
}

UnitBase& BattleFixture::SpawnUnit(int uid, Vec3 position)
{
    Game.Run(Agents().AllocateUnit(uid));
    return *Agents().SpawnUnit(uid, 0, {position});
}

void BattleFixture::Advance(double seconds, float step)
{
    // Rounded, because a float step is rarely exact: one second in steps of 0.1f gives about
    // 9.99999985, which a plain cut would turn into 9 frames and not 10.
    for (auto frames = std::lround(seconds / static_cast<double>(step)); frames > 0; --frames) {
        Game.Engine.advance(static_cast<double>(step));
        // Start has to come before this, as the wall and the services are made there.
        m_Wall->OnUpdate(step);
        Service<ProjectileManager>().OnUpdate(step);
        Agents().OnUpdate(step);
    }
}

} // namespace Corvane
