/*
 * Ties one combatant's attributes, buffs and attacks to the shared services. Initialize fetches
 * the services, then Init builds the attribute agent that buffs, figures and attack infos all rely
 * on, and InitEnemy and InitUnit add the attacks after it. An outgoing attack is an
 * AttackActionInfo filled here from a stored action item; the victim's ApplyDamage takes it in,
 * and ReturnAttackInfo hands it back to the service.
 */
#include "battle/agents/attacks/GameAttackActionAgent.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/buffs/BuffSystemService.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionService.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

// Defined here, where AttackSequence is complete: the header only declares it, and the unique_ptr
// needs the whole type to delete it.
GameAttackActionAgent::GameAttackActionAgent() = default;
GameAttackActionAgent::~GameAttackActionAgent() = default;

void GameAttackActionAgent::Initialize(IContext& context, Use use)
{
    DependencyLocator& services = context.Services();
    m_AttributeSystemService = services.Require<AttributeSystemService>();
    m_BuffSystemService = services.Require<BuffSystemService>();
    m_AttackActionService = services.Require<AttackActionService>();
    m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
    // With OnlyFigures m_Attacks stays null, so Attacks() and OnUpdate, which don't check for it,
    // must not be called then.
    if (use == Use::Battle)
        m_Attacks = std::make_unique<AttackSequence>(*this, context);
}

void GameAttackActionAgent::Init(Setup setup)
{
    m_OwnerType = setup.Side;
    // The list starts anew with the group of the attributes, then come those of the setup. Buff
    // uses the same list later.
    m_AgentAttributeGroups = {setup.Attributes.AttributeGroupId};
    for (const eng::Guid& group : setup.Groups)
        m_AgentAttributeGroups.push_back({group});
    m_AttributeAgent = setup.Agent ? std::move(setup.Agent) : std::make_unique<AttributeAgent>();
    m_AttributeAgent->Initialize({setup.Attributes, m_AgentAttributeGroups, *m_AttributeSystemService,
        setup.Override, setup.Level, setup.Owner});
    // Only now, because it needs the attribute agent made above.
    m_BuffAgent.Initialize(*m_BuffSystemService, *m_AttributeSystemService, *m_AttributeAgent);
}

void GameAttackActionAgent::InitEnemy(const EnemySettingId& enemy)
{
    const BaseEnemySetting& setting = *enemy;
    // The enemy's id is both an attribute group and the owner. Override and level keep their
    // defaults, none and 1.
    Init({AttackOwner::Enemy, setting.AttributeData, {enemy.GetGuid()}, enemy.GetGuid()});
    for (const AttackActionSettingId& action : setting.GetAttacks())
        InitAdditionalAttack(action);
}

void GameAttackActionAgent::InitUnit(const UnitInventoryItem& unit, int unitLevelAdd)
{
    const UnitSettingId id(unit.GetSettingsID().GetGuid());
    const BaseUnitSetting& setting = *id;
    // A unit of level 4 with unitLevelAdd 2 is built as level 6: upgrades, attributes and talents
    // all go by that sum.
    const int level = unit.GetLevel() + unitLevelAdd;
    // Lives only until this method returns, so whoever gets its address below may use it only
    // during the call.
    const LeveledUpgrades upgrades(setting.AttrUpgrades, level);
    Init({AttackOwner::Player, setting.AttributeData, {id.GetGuid()}, id.GetGuid(), &upgrades, level});
    for (const Talent& talent : setting.Talents)
        if (talent.IsActive(level))
            m_AttributeAgent->ConstructAttributes(talent.Attributes, &upgrades, level);
    // Talents have added attributes since Init, and the resources are made from the attributes, so
    // they are made again with the talents counted in.
    m_AttributeAgent->Reset();
    InitAdditionalAttack(setting.AttackActionId, &upgrades);
    // A unit without a second attack needs no check here, as InitAdditionalAttack skips an id
    // without settings.
    InitAdditionalAttack(setting.SecondaryAttackId, &upgrades);
}

void GameAttackActionAgent::InitAdditionalAttack(
    const AttackActionSettingId& action, const IAttributeOverride* attrOverride)
{
    if (action.IsValid())
        m_AttackActionFactory.InitAttack(
            action, {*m_AttributeAgent, *m_AttributeSystemService, *m_GameplayCommonSetting, attrOverride});
}

void GameAttackActionAgent::ResetAgent()
{
    Rest(); // first: buffs give attributes back from which the resources are made
    m_AttributeAgent->Reset();
}

void GameAttackActionAgent::Rest()
{
    m_BuffAgent.Reset();
    // Null for an agent that only shows figures, and after DeInitialize.
    if (m_Attacks)
        m_Attacks->Reset();
}

void GameAttackActionAgent::OnUpdate(float time, float timeMultiplier)
{
    // Buffs run on the unscaled time. With time 0.1 and multiplier 0.5 they advance by 0.1 s and
    // the attacks by 0.05 s, so slowing a combatant doesn't make its buffs last longer.
    m_BuffAgent.OnUpdate(time);
    m_Attacks->OnUpdate(time * timeMultiplier);
}

void GameAttackActionAgent::DeInitialize()
{
    // The sequence holds a reference to this agent, so it goes while attributes and buffs still
    // stand.
    m_Attacks.reset();
    // Null if none of the Init methods was called, so an agent that was only initialized can be
    // taken down too.
    if (!m_AttributeAgent)
        return;
    // Before the attributes go, since buffs still have to give some back to them.
    m_BuffAgent.Reset();
    m_AttributeAgent->DeInitialize();
    m_AttackActionFactory.Clear();
}

// --- figures

double GameAttackActionAgent::GetAgentAttributePower(const AttributeSettingId& attribute) const
{
    return attribute.IsEmpty() ? 0
                               : m_AttributeSystemService->GetAttributePower(*attribute, *m_AttributeAgent);
}

double GameAttackActionAgent::GetItemAttributePower(
    const AttackActionItem& action, const AttributeSettingId& attribute) const
{
    if (attribute.IsEmpty())
        return 0;
    const AttributeSettings& kind = *attribute;
    // Reckoned from the values and groups of the attack itself, where GetAgentAttributePower
    // passes the combatant's attributes.
    return m_AttributeSystemService->GetAttributePower(
        kind, action.AttributeValues.Get(kind), action.AttributeValues, action.Groups);
}

double GameAttackActionAgent::GetItemAttributePower(
    const AttackActionSettingId& action, const AttributeSettingId& attribute) const
{
    const AttackActionItem* item = GetActionItem(action);
    // An unknown attack is the caller's error here, while GetFigures answers it with default
    // figures and CreateAttackInfo with null.
    if (!item)
        throw eng::Error(eng::ErrorKind::InvalidState, "this combatant has no attack " + action.ToString());
    return GetItemAttributePower(*item, attribute);
}

AttackFigures GameAttackActionAgent::GetFigures(const AttackActionItem& action) const
{
    const AttackActionSetupAttributes& ids = action.Figures;
    const auto figure
        = [&](const AttributeSettingId& id) { return static_cast<float>(GetItemAttributePower(action, id)); };
    // Counts are rounded, not cut off: a power of 2.6 gives 3 shots.
    const auto count
        = [&](const AttributeSettingId& id) { return eng::nearestInt(GetItemAttributePower(action, id)); };
    AttackFigures figures;
    figures.Speed = figure(ids.ProjectileSpeedAttributeId);
    figures.Size = figure(ids.ProjectileSizeAttributeId);
    figures.AttackRadiusMin = figure(ids.AttackRadiusMinAttributeId);
    figures.AttackRadiusMax = figure(ids.AttackRadiusMaxAttributeId);
    figures.Penetration = count(ids.PenetrationAttributeId);
    figures.Bounce = count(ids.BounceAttributeId);
    figures.HitCount = count(ids.HitCountAttributeId);
    figures.HitInterval = figure(ids.HitIntervalAttributeId);
    figures.ProjectilesCount = count(ids.ProjectilesCountAttributeId);
    figures.AttackDelay = figure(ids.AttackDelayAttributeId);
    figures.TargetChain = count(ids.ProjectileTargetChainAttributeId);
    figures.FireAgain = count(ids.ProjectileFireAgainAttributeId);
    figures.FireAgainInterval = figure(ids.ProjectileFireAgainIntervalAttributeId);
    // An empty id would write 0; skipping it leaves the default of AttackFigures.
    if (!ids.MaxRadiusIncreaseAttributeId.IsEmpty())
        figures.MaxRadiusIncrease = figure(ids.MaxRadiusIncreaseAttributeId);
    return figures;
}

AttackFigures GameAttackActionAgent::GetFigures(const AttackActionSettingId& action) const
{
    const AttackActionItem* item = GetActionItem(action);
    return item ? GetFigures(*item) : AttackFigures();
}

// --- attacking

AttackActionInfo* GameAttackActionAgent::CreateAttackInfo(
    const AttackActionSettingId& action, float damageMultiplier)
{
    const AttackActionItem* item = GetActionItem(action);
    return item ? &CreateAttackInfo(*item, damageMultiplier, 0, false) : nullptr;
}

AttackActionInfo& GameAttackActionAgent::CreateAttackInfo(
    const AttackActionItem& action, float damageMultiplier, int actionGroupId, bool isManualAttack)
{
    AttackActionInfo& info = m_AttackActionService->CreateAttackAction();
    info.Action = &action.Setting;
    // Any id below 1 asks for a new group. Shots that belong together must be given the same
    // positive id.
    info.ActionGroupId = actionGroupId < 1 ? m_AttackActionService->GetGroupId() : actionGroupId;
    info.IsManualAttack = isManualAttack;
    m_AttributeSystemService->FillAttackInfo(
        info.AttributeAttackInfo, *m_AttributeAgent, action.Attributes, action.Groups, damageMultiplier);
    // Set after FillAttackInfo has filled the same struct. A manual damage power of 0.25 gives a
    // multiplier of 1.25.
    if (isManualAttack)
        info.AttributeAttackInfo.AimMultiplier = 1
            + static_cast<float>(GetAgentAttributePower(m_GameplayCommonSetting->ManualDamageAttributeId));
    m_BuffSystemService->CreateAttackInfo(
        info.BuffAttackInfo, action.Buffs, *m_AttributeAgent, action.Groups);
    info.AttributeAttackInfo.Action = action.Setting.GetGuid();
    // Only after the buffs have been created. Those that carry an attack of their own get the same
    // action id as the direct hit.
    for (const Corvane::Buff* buff : info.BuffAttackInfo)
        if (buff->AttackInfo)
            buff->AttackInfo->Action = action.Setting.GetGuid();
    info.AttackMetaData.Owner = m_AttributeAgent->GetOwnerGuid();
    info.SetOwner(this);
    return info;
}

void GameAttackActionAgent::ReturnAttackInfo(AttackActionInfo& info)
{
    m_AttackActionService->ReturnAttackInfo(info);
}

void GameAttackActionAgent::Buff(GameAttackActionAgent& target, const BuffSetup& setup)
{
    if (setup.BuffId.IsEmpty())
        return;
    // Made for this call alone: the service gets it as a list of one, and it ends with the method.
    const BuffItem item = AttackActionFactory::MakeBuff(setup, m_AgentAttributeGroups,
        {*m_AttributeAgent, *m_AttributeSystemService, *m_GameplayCommonSetting});
    BuffAttackInfo buffs;
    m_BuffSystemService->CreateAttackInfo(buffs, {&item, 1}, *m_AttributeAgent, m_AgentAttributeGroups);
    target.ApplyBuff(buffs, {});
    // The service made these buffs, so they go back to it, also when ApplyBuff has ignored them
    // because the target is dead or can't be hurt.
    m_BuffSystemService->ReturnBuffAction(buffs);
}

// --- being attacked

bool GameAttackActionAgent::ApplyDamage(AttackActionInfo& attack)
{
    if (IgnoreDamage)
        return false;
    // Rolled before anything is applied, so a dodge keeps off the buffs of the attack as well as
    // its damage. Without a dodge attribute there is no roll.
    const AttributeSettingId& dodge = m_GameplayCommonSetting->DodgeAttackAttributeId;
    if (!dodge.IsEmpty()
        && m_AttributeSystemService->ChanceOfDefendingAttr(
            *dodge, *m_AttributeAgent, attack.AttributeAttackInfo))
        return false;
    m_AttributeSystemService->ApplyDamage(attack.AttributeAttackInfo, *m_AttributeAgent);
    ApplyBuff(attack.BuffAttackInfo, attack.AttackMetaData); // unless that has killed it
    return true;
}

void GameAttackActionAgent::ApplyBuff(const BuffAttackInfo& buffs, const AttackMetaData& attack)
{
    // IgnoreDamage is asked again because Buff comes here without passing through ApplyDamage.
    if (!IgnoreDamage && IsAlive())
        m_BuffSystemService->ApplyDamage(buffs, m_BuffAgent, attack);
}

void GameAttackActionAgent::DirectResourceEffect(
    const ResourceGroupId& resource, double change, GameAttackActionAgent* by)
{
    if (IgnoreDamage)
        return;
    ResourceDamage damage;
    damage.TargetResource = resource;
    damage.Owner = (by ? by : this)->m_AttributeAgent.get();
    damage.FinalDamage = change;
    damage.BaseAttackDamage = damage.BaseDamageWithAllBonuses = std::abs(change);
    // The sign of the change, 0 for none. A change of -30 gives final damage -30, base damage 30
    // and multiplier -1.
    damage.DamageMultiplier = (change > 0) - (change < 0);
    m_AttributeAgent->ApplyResourceEffect(damage);
}

double GameAttackActionAgent::GetDamagePower(const AttackActionInfo& attack) const
{
    return m_AttributeSystemService->GetDamagePower(attack.AttributeAttackInfo, *m_AttributeAgent);
}

} // namespace Corvane
