/*
 * Adds up what groups of providers give to an attribute, and turns attack items into changes of a
 * combatant's resources. An attack first becomes a record: its item's entries, its owner's
 * attributes and those of the groups' providers go into one PassiveBody. Applying or previewing it
 * then runs each damage through Compute, which takes bonuses from that body and defences from the
 * combatant it lands on. Providers are held by plain pointer, so each must be unregistered before
 * it is destroyed. Records belong to m_AttackInfos, while m_FreeInfos lists those that can be
 * lent.
 */
#include "abilities/attributes/AttributeSystemService.h"

#include "abilities/attributes/AttributeCommonSetting.h"
#include "engine/base/Log.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<AttributeSystemService> Registered;

} // namespace

void AttributeSystemService::OnStart(IContext& context)
{
    // GetHeathResourceId reads through this pointer, so it can be called only after the start.
    m_AttributeCommonSetting = context.Settings().Require<AttributeCommonSetting>();
    for (int i = 0; i < m_AttributeCommonSetting->AttackInfoCacheSize; ++i) {
        // Each record is allocated by itself, so its address holds when the vector grows;
        // m_FreeInfos and borrowers rely on that.
        m_AttackInfos.push_back(std::make_unique<AttributeAttackInfo>());
        m_FreeInfos.push_back(m_AttackInfos.back().get());
    }
}

ResourceGroupId AttributeSystemService::GetHeathResourceId() const
{
    return m_AttributeCommonSetting->HealthResourceId;
}

void AttributeSystemService::RegisterProvider(const AttributeProvider& provider)
{
    auto& providers = m_Providers[provider.Group()];
    // Registering twice changes nothing; a second entry would count the provider's attributes
    // twice in every sum.
    if (std::find(providers.begin(), providers.end(), &provider) == providers.end())
        providers.push_back(&provider);
}

void AttributeSystemService::UnRegisterProvider(const AttributeProvider& provider)
{
    // Looks through all groups instead of asking the provider for its own, so it is found even if
    // its Group() has changed since it was registered.
    for (auto& [group, providers] : m_Providers)
        std::erase(providers, &provider);
}

// --- powers

/// `share`: of the base value, to which earlier groups have brought it. Reductions act on that, and raises on
/// what reductions have left, as those of one group do on each other: together they never reach 0.
double AttributeSystemService::GroupEffects(
    const AttributeSettings& attribute, const AttributeGroupId& group, double baseValue, double share) const
{
    // A lookup that doesn't insert: this method is const, and a group without providers simply
    // adds 0.
    const auto found = m_Providers.find(group);
    if (found == m_Providers.end())
        return 0;
    double added = 0;
    for (const AttributeList* list : {&attribute.GetEffectAttributes(), &attribute.GetDefenseAttributes()}) {
        for (const AttributeSettingId& id : *list) {
            const auto* effect = eng::as<const EffectAttributeSettings>(id.GetSettings());
            if (!effect)
                continue;
            double power = 0;
            // The powers of one effect are summed over the group's providers first, so ApplyEffect
            // runs once for each effect and group.
            for (const AttributeProvider* provider : found->second)
                power += provider->Attributes().Get(*effect);
            const double change = effect->ApplyEffect(power, baseValue);
            const bool compounds = effect->AttributeStackingType() == AttributeCalculationType::Multiply;
            // Effects that don't compound ignore the share. With a base of 100 and a share of 0.5,
            // a compounding -50% takes 25 and a +50% adds 25. With a share of 1.5 the reduction
            // takes 75, but the raise still adds 50, as raises are capped at the base.
            added += !compounds ? change : change * (change < 0 ? share : std::min(share, 1.));
        }
    }
    return added;
}

double AttributeSystemService::GetAttributePower(const AttributeSettings& attribute, double baseValue,
    const AttributeSet& attributes, const AttributeGroupList& groups) const
{
    // The owner's own effects come first, since their result sets the share with which the first
    // group starts.
    double power = ApplyEffects(attribute.GetEffectAttributes(), attributes, baseValue);
    for (const AttributeGroupId& group : groups)
        power
            += GroupEffects(attribute, group, baseValue, baseValue > 0 ? std::max(power / baseValue, 0.) : 1);
    return power;
}

double AttributeSystemService::GetAttributePower(
    const AttributeSettings& attribute, const AttributeAgent& agent) const
{
    return GetAttributePower(
        attribute, agent.Attributes().Get(attribute), agent.Attributes(), agent.Groups());
}

double AttributeSystemService::GetGroupsAttributePower(
    const AttributeSettings& attribute, const AttributeGroupList& groups) const
{
    double power = 0;
    // All plain values are summed before any effect, so that the effects of an early group also
    // act on what later groups give.
    for (const AttributeGroupId& group : groups)
        if (const auto found = m_Providers.find(group); found != m_Providers.end())
            for (const AttributeProvider* provider : found->second)
                power += provider->Attributes().Get(attribute);
    for (const AttributeGroupId& group : groups)
        power += GroupEffects(attribute, group, power, 1);
    return power;
}

// --- attack infos

AttributeAttackInfo& AttributeSystemService::TakeInfo()
{
    // When all records are lent, the pool grows by one and keeps it, so the configured size is a
    // start and no limit.
    if (m_FreeInfos.empty()) {
        m_AttackInfos.push_back(std::make_unique<AttributeAttackInfo>());
        m_FreeInfos.push_back(m_AttackInfos.back().get());
    }
    AttributeAttackInfo& info = *m_FreeInfos.back();
    m_FreeInfos.pop_back();
    // Cleared when taken and not when returned, so a returned record keeps its old content until
    // then.
    info.Clear();
    return info;
}

AttributeAttackInfo& AttributeSystemService::CreateAttackInfo(
    AttributeAgent& owner, const AttackItem& item, const AttributeGroupList& groups, float damageMultiplier)
{
    AttributeAttackInfo& info = TakeInfo();
    FillAttackInfo(info, owner, item, groups, damageMultiplier);
    return info;
}

void AttributeSystemService::FillAttackInfo(AttributeAttackInfo& info, AttributeAgent& owner,
    const AttackItem& item, const AttributeGroupList& groups, float damageMultiplier) const
{
    // PassiveBody is filled by adding, so a record used before would otherwise carry its last
    // attack into this one.
    info.Clear();
    info.SetOwner(owner);
    info.DamageMultiplier = damageMultiplier;
    const auto& entries = item.Entries();
    // The test comes before the decrement, so the unsigned index ends at 0 without wrapping, and
    // an empty item runs no step.
    for (size_t i = entries.size(); i-- > 0;) // by design: damages come in the reverse order of the settings
        if (const auto* attack = eng::as<const ResourceAttributeSettings>(entries[i].Attribute))
            info.AttackAttributes.push_back({attack, entries[i].Value});
    // Every entry goes in, damages included, so bonuses written on the item itself act on its own
    // damages.
    for (const AttackItem::Entry& entry : entries)
        info.PassiveBody.Add(*entry.Attribute, entry.Value);
    info.PassiveBody.Add(owner.Attributes());
    for (const AttributeGroupId& group : groups)
        if (const auto found = m_Providers.find(group); found != m_Providers.end())
            for (const AttributeProvider* provider : found->second)
                info.PassiveBody.Add(provider->Attributes());
}

AttributeAttackInfo& AttributeSystemService::DuplicateAttackInfo(const AttributeAttackInfo& copy)
{
    AttributeAttackInfo& info = TakeInfo();
    // SetOwner takes a reference, so an attack whose owner is gone is duplicated without this
    // step.
    if (AttributeAgent* owner = copy.Owner())
        info.SetOwner(*owner);
    info.Action = copy.Action;
    info.OwnerLevel = copy.OwnerLevel;
    info.AttackAttributes = copy.AttackAttributes;
    info.PassiveBody = copy.PassiveBody;
    return info;
}

// Takes back records lent by this service, each once per loan: the list isn't searched, so a
// second return would lend one record to two attacks.
void AttributeSystemService::ReturnAttackInfo(AttributeAttackInfo& info)
{
    m_FreeInfos.push_back(&info);
}

// --- damage

ResourceDamage AttributeSystemService::Compute(const AttributeAttackInfo& info,
    const AttributeAttackInfo::Attack& attack, const AttributeAgent& defender, Criticals criticals)
{
    const ResourceAttributeSettings& kind = *attack.Attribute;
    const AttributeSet& defense = defender.Attributes();
    ResourceDamage result;
    result.Attribute = &kind;
    result.Action = info.Action;
    result.TargetResource = kind.TargetResource;
    result.OwnerLevel = info.OwnerLevel;
    result.Owner = info.Owner();

    // Handed to CalculateDamage, so that a kind can make its damage depend on the size of the
    // defender's resource.
    const auto most = static_cast<double>(defender.GetResourceMaxValue(kind.TargetResource));
    double damage = kind.CalculateDamage(attack.Value, info.OwnerLevel, most);
    const AttributeSettings* chance = criticals == Criticals::Roll ? kind.GetCriticalChance() : nullptr;
    // Without a chance, or in a preview, nothing is rolled.
    if (chance && RollChance(GetAnyAttributeEffect(*chance, info.PassiveBody, defense))) {
        const AttributeSettings* factor = kind.GetCriticalMultiplier();
        const double multiplier = factor ? GetAnyAttributeEffect(*factor, info.PassiveBody, defense) : 1;
        // A successful roll with a factor of 1 or less isn't marked as critical; a kind without a
        // factor counts as 1.
        if (multiplier > 1) {
            result.IsCritical = true;
            damage *= multiplier;
        }
    }
    // Bonuses act on the damage after a critical hit, and defences on the result of both. Say 100
    // becomes 150 by a critical hit, 180 by bonuses and 90 by defences: with a scale of -2 the
    // three results are -300, -360 and -180.
    const double withBonuses = ApplyEffects(kind.GetEffectAttributes(), info.PassiveBody, damage);
    const double defended = ApplyEffects(kind.GetDefenseAttributes(), defense, withBonuses);
    result.DamageMultiplier = kind.GetEffectMultiplier();
    const double scale
        = result.DamageMultiplier * static_cast<double>(info.DamageMultiplier * info.AimMultiplier);
    result.BaseAttackDamage = damage * scale;
    result.BaseDamageWithAllBonuses = withBonuses * scale;
    // The minimum is applied before the scale, while damage is still a positive amount; afterwards
    // the sign of what takes away would turn the comparison round.
    result.FinalDamage = kind.ClampMinDamage(defended) * scale;
    return result;
}

void AttributeSystemService::ApplyDamage(AttributeAttackInfo& info, AttributeAgent& target) const
{
    // Against a dead target nothing happens at all, so the owner doesn't get the effects on itself
    // either.
    if (!target.IsAlive())
        return;
    info.EnemyDamages.clear();
    info.SelfDamages.clear();
    AttributeAgent* owner = info.Owner();
    // Everything is computed before anything is applied, so no damage of this attack sees changes
    // made by another one of it.
    for (const AttributeAttackInfo::Attack& attack : info.AttackAttributes) {
        const bool onSelf = attack.Attribute->Target == AttackTarget::Self;
        if (onSelf && !owner)
            continue; // who is gone gains nothing
        (onSelf ? info.SelfDamages : info.EnemyDamages)
            .push_back(Compute(info, attack, onSelf ? *owner : target, Criticals::Roll));
    }
    // The target gets the record while its lists are being walked, so it must not apply or refill
    // that same record from there.
    for (const ResourceDamage& damage : info.EnemyDamages)
        target.ApplyResourceEffect(damage, &info);
    // Without an owner the list is empty, so the pointer isn't followed.
    for (const ResourceDamage& damage : info.SelfDamages)
        owner->ApplyResourceEffect(damage, &info);
}

double AttributeSystemService::GetDamagePower(
    const AttributeAttackInfo& info, const AttributeAgent& target) const
{
    double power = 0;
    const AttributeAgent* owner = info.Owner();
    for (const AttributeAttackInfo::Attack& attack : info.AttackAttributes) {
        const bool onSelf = attack.Attribute->Target == AttackTarget::Self;
        // Effects on both sides go into one sum: -90 on the target and +20 on the owner give -70.
        // The record's damage lists stay as they are.
        if (!onSelf || owner)
            power += Compute(info, attack, onSelf ? *owner : target, Criticals::None).FinalDamage;
    }
    return power;
}

bool AttributeSystemService::ChanceOfDefendingAttr(
    const AttributeSettings& chance, const AttributeAgent& defender, const AttributeAttackInfo& info) const
{
    // The defender's attributes stand first and the attack's second, the reverse of critical
    // chances, because this chance belongs to the defender.
    return RollChance(GetAnyAttributeEffect(chance, defender.Attributes(), info.PassiveBody));
}

} // namespace Corvane
