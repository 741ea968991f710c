/*
 * Builds enemies, shields and shots for tests by filling in settings and writing small object
 * templates that these settings point to. The constructor wires the fixture's attributes into the
 * common settings and starts counting kills from messages; the destructor stops the counting. The
 * other helpers act on living enemies directly, so a test needs no real fight to wound, freeze or
 * strike one.
 */
#include "battle/enemies/EnemyKinds.h"

#include "abilities/buffs/BuffSetting.h"

namespace Corvane {

namespace {

// Every kill message counts, whatever its flag says. The counters are static because this is a
// free function that knows no fixture.
void CountKill(const EnemySettingId&, int attack, bool)
{
    ++EnemyKinds::Kills;
    EnemyKinds::LastKiller = attack;
}

} // namespace

EnemyKinds::EnemyKinds()
{
    Kills = 0;
    Messages::Subscribe(BattleMessages::ENEMY_KILLED, {&CountKill});
    Common.ActionAttributes.HitCountAttributeId = Hits;
    Common.ActionAttributes.HitIntervalAttributeId = HitInterval;
    Common.ActionAttributes.AttackDelayAttributeId = Delay;
    Mend.TargetResource = Health;
    Mend.Target = AttackTarget::Enemy;
}

EnemyKinds::~EnemyKinds()
{
    // Names the same function as the subscription did, so that the handler is gone before the next
    // fixture subscribes its own.
    Messages::Unsubscribe(BattleMessages::ENEMY_KILLED, {&CountKill});
}

void EnemyKinds::UseClass(
    BaseEnemySetting& enemy, const char* enemyClass, const std::string& fields, const std::string& inside)
{
    // The address comes from the name alone, and `AddShot` uses the same folder, so enemies and
    // shots in one test need different names to keep their own templates.
    const std::string address = "templates/" + enemy.GetName();
    Write(address + ".xml",
        "<object id=\"self\" layer=\"Enemies\"><" + std::string(enemyClass)
            + " m_Visual=\"#body\" m_AttackPoint=\"#muzzle\" " + fields
            + "><m_HitColliders><collider value=\"#hit\"/></m_HitColliders>" + inside + "</" + enemyClass
            + R"(>
  <object id="body"/>
  <object id="hit" layer="Enemies"><CapsuleCollider centre="0 1 0" radius="0.5" height="2"/></object>
  <object id="muzzle" position="0 1 0"/>
</object>)");
    enemy.Template = eng::AssetAddress(address);
}

BaseEnemySetting& EnemyKinds::AddKind(
    const char* enemyClass, double health, const std::string& fields, const std::string& inside)
{
    BaseEnemySetting& enemy = AddEnemy(enemyClass, health);
    UseClass(enemy, enemyClass, fields, inside);
    return enemy;
}

void EnemyKinds::GiveShield(BaseEnemySetting& enemy, double shield)
{
    enemy.AttributeData.Attributes.push_back(Of(MaxShield, shield));
    ResourceSetup& resource = enemy.AttributeData.Resources.emplace_back();
    resource.Rgi = Shield;
    resource.Attr = MaxShield;
    // Damage aimed at Health is sent to Shield first and to Health after it.
    ResourceTargetingOverride& order = enemy.AttributeData.Overrides.emplace_back();
    order.Resource = Health;
    order.OverrideOrder = {Shield, Health};
}

ProjectileAttackActionSetting& EnemyKinds::AddShot(const char* name, const char* shotClass, double damage)
{
    ProjectileAttackActionSetting& attack = AddAttack(name, damage);
    const std::string address = "templates/" + std::string(name);
    Write(address + ".xml", "<object><" + std::string(shotClass) + "/></object>");
    attack.Visual = eng::AssetAddress(address);
    return attack;
}

void EnemyKinds::Hurt(EnemyBase& enemy, double damage)
{
    enemy.AttackActionAgent().DirectResourceEffect(Health, -damage);
}

void EnemyKinds::Freeze(EnemyBase& enemy)
{
    auto& freeze = Game.Add<BuffSetting>("Freeze");
    freeze.m_ActionType = BuffActionType::Freeze;
    // Starts the action at the listener itself, without applying a buff whose end would stop it.
    static_cast<IBuffActionListener&>(enemy.BuffBehaviour()).StartBuffAction(freeze, 1, {});
}

void EnemyKinds::Strike(EnemyBase& attacker, EnemyBase& victim)
{
    GameAttackActionAgent& agent = attacker.AttackActionAgent();
    // The attack needs no shot or swing. The info is borrowed from the attacker's agent, so it
    // goes back only after the hit and is not used again.
    AttackActionInfo& attack = *agent.CreateAttackInfo(attacker.EnemySetting().AttackActionId);
    victim.HitBy(attack);
    agent.ReturnAttackInfo(attack);
}

} // namespace Corvane
