/*
 * Keeps the attributes and resources of one combatant and applies damage and healing to them.
 * Attributes are summed first, and the maximum of each resource is computed from them afterwards.
 * A change then goes through `ApplyResourceEffect`: it picks the resource, lets a refusal or an
 * outright kill replace the amount, limits the result and tells the listeners. After
 * `DeInitialize` there are no settings, so `Initialize` has to come before the next use.
 */
#include "abilities/attributes/AttributeAgent.h"

#include "abilities/attributes/AttributeAttackInfo.h"
#include "abilities/attributes/AttributeSystemService.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NeededMembers<ResourceTargetingOverride> Needed{"OverrideOrder"};

} // namespace

void AttributeAgent::Initialize(const Setup& setup)
{
    // A pooled agent keeps its address from life to life, so attacks can't tell by the pointer
    // that their owner is gone. Ending the life mark tells them.
    eng::Slots::endLife(m_Life);
    m_Setting = &setup.Setting;
    m_Groups = &setup.Groups;
    m_Service = &setup.Service;
    m_Level = setup.Level;
    m_Owner = setup.Owner;
    m_HealthResource = setup.Service.GetHeathResourceId();
    m_Attributes.Clear();
    ConstructAttributes(m_Setting->Attributes, setup.Override, m_Level);
    for (const GenerateItemAttribute& generated : m_Setting->GenerateAttributes) {
        // The power of the groups is scaled by V: a power of 200 and a V of 0.5 register 100 for
        // the target attribute. Here the override gets this product, and no level is applied; in
        // `ConstructAttributes` it gets the value of the settings, and the level comes after it.
        double value = m_Service->GetGroupsAttributePower(*generated.SSid, *m_Groups) * generated.V;
        if (setup.Override)
            value = setup.Override->GetAttributeData(generated.TSid, value);
        RegisterAttribute(*generated.TSid, value);
    }
    // Has to be last, since the maximums depend on all the attributes registered above.
    ConstructResources();
}

void AttributeAgent::DeInitialize()
{
    eng::Slots::endLife(m_Life);
    m_Resources.clear();
    m_DamageListeners.clear();
    m_Attributes.Clear();
    m_Setting = nullptr;
}

void AttributeAgent::ConstructAttributes(
    const ItemAttributes& attributes, const IAttributeOverride* attrOverride, int level)
{
    for (const ItemAttribute& attribute : attributes) {
        const AttributeSettings& kind = *attribute.Sid;
        const double value
            = attrOverride ? attrOverride->GetAttributeData(attribute.Sid, attribute.V) : attribute.V;
        RegisterAttribute(kind, kind.GeneratePower(level, value));
    }
}

void AttributeAgent::ConstructResources()
{
    m_Resources.clear();
    for (const ResourceSetup& resource : m_Setting->Resources) {
        const int64_t full = eng::nearest(m_Service->GetAttributePower(*resource.Attr, *this));
        m_Resources.push_back({resource.Rgi, full, full});
    }
}

void AttributeAgent::Reset()
{
    ConstructResources();
    for (IAttributeAgentDamageListener* listener : m_DamageListeners)
        listener->ResetAttributeAgent();
}

const AttributeAgent::Resource* AttributeAgent::Find(const ResourceGroupId& id) const
{
    for (const Resource& resource : m_Resources)
        if (resource.Id == id)
            return &resource;
    return nullptr;
}

AttributeAgent::Resource* AttributeAgent::Find(const ResourceGroupId& id)
{
    // Casting const away is allowed here because this overload is called on an agent that isn't
    // const.
    return const_cast<Resource*>(std::as_const(*this).Find(id));
}

int64_t AttributeAgent::GetResourceValue(const ResourceGroupId& id) const
{
    const Resource* resource = Find(id);
    return resource ? resource->CurrentValue : 0;
}

int64_t AttributeAgent::GetResourceMaxValue(const ResourceGroupId& id) const
{
    const Resource* resource = Find(id);
    return resource ? resource->MaxValue : 0;
}

void AttributeAgent::SetResourceValue(const ResourceGroupId& id, int64_t value)
{
    // An unknown resource is ignored. The value isn't limited to the maximum, unlike in
    // `ApplyResourceEffect`.
    if (Resource* resource = Find(id))
        resource->CurrentValue = value;
}

// Finds the resource that really takes a change. With an override, it is the first in the order
// that has at least 1 left: if A has 0 and B has 50, B is taken. If all are empty the result is
// null and the change is dropped, which holds for healing as well.
AttributeAgent::Resource* AttributeAgent::Target(const ResourceGroupId& aimedAt)
{
    for (const ResourceTargetingOverride& targeting : m_Setting->Overrides) {
        if (!(targeting.Resource == aimedAt))
            continue;
        for (const ResourceGroupId& id : targeting.OverrideOrder)
            if (Resource* resource = Find(id); resource && resource->CurrentValue >= 1)
                return resource;
        return nullptr;
    }
    return Find(aimedAt);
}

bool AttributeAgent::IsKilled(const Resource& resource, const AttributeAttackInfo* attack) const
{
    if (!attack)
        return false;
    // The first entry that fits both the resource and the attack decides. If its roll fails, later
    // entries aren't tried.
    for (const ResourceKillAttr& kill : m_Setting->ResourceKillAttrs)
        if (kill.Resource == resource.Id && attack->PassiveBody.Has(*kill.KillAttrID))
            return RollChance(GetAnyAttributeEffect(*kill.KillAttrID, attack->PassiveBody, m_Attributes));
    return false;
}

void AttributeAgent::ApplyResourceEffect(const ResourceDamage& damage, const AttributeAttackInfo* attack)
{
    Resource* resource = Target(damage.TargetResource);
    if (!resource)
        return;
    ResourceDamage applied = damage;
    const int64_t before = resource->CurrentValue;
    // Asked before the kill is rolled, so a refused hit can't kill. Changes that give aren't asked
    // about.
    if (damage.DamageMultiplier < 0 && !OnCanTakeDamage()) {
        applied.FinalDamage = 0;
    } else if (IsKilled(*resource, attack)) {
        // Has to be read before the resource is emptied, so that listeners get the amount that was
        // left: 80 becomes -80.
        applied.FinalDamage = -static_cast<double>(resource->CurrentValue);
        resource->CurrentValue = 0;
    } else {
        const double value
            = static_cast<double>(resource->CurrentValue) + static_cast<double>(damage.GetFinalDamage());
        // With 30 left, a final damage of -50 ends at 0, and `Change` below is -30. The inner
        // `max` keeps the upper limit from falling below the lower one, for which `std::clamp` has
        // no defined result.
        resource->CurrentValue
            = std::clamp(eng::cut<int64_t>(value), int64_t(0), std::max(resource->MaxValue, int64_t(0)));
    }
    applied.Change = resource->CurrentValue - before;
    // Goes by index and reads the size each time, because a listener may register another one or
    // deinitialise the agent during the call, which iterators wouldn't survive.
    for (size_t i = 0; i < m_DamageListeners.size(); ++i)
        m_DamageListeners[i]->DamageReceived(applied);
}

// A second registration changes nothing, so nobody is told twice. The plain pointer stays until
// `DeInitialize`, so the listener has to live that long.
void AttributeAgent::RegisterDamageListener(IAttributeAgentDamageListener& listener)
{
    if (std::find(m_DamageListeners.begin(), m_DamageListeners.end(), &listener) == m_DamageListeners.end())
        m_DamageListeners.push_back(&listener);
}

} // namespace Corvane
