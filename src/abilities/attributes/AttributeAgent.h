#pragma once

#include "abilities/attributes/AttributeSet.h"
#include "abilities/attributes/ItemAttribute.h"
#include "abilities/attributes/ResourceDamage.h"
#include "engine/objects/Handle.h"

#include <span>

namespace Corvane {

class AttributeAttackInfo;
class AttributeSystemService;

class IAttributeAgentDamageListener {
public:
    /// After every change of a resource, also one that was refused (then FinalDamage is 0).
    virtual void DamageReceived(const ResourceDamage& damage) = 0;
    virtual void ResetAttributeAgent() { } // all resources are full again

protected:
    ~IAttributeAgentDamageListener() = default;
};

/// Groups whose providers add to a combatant's attributes.
using AttributeGroupList = std::vector<AttributeGroupId>;

/// The stats and resources of one combatant. Damage and healing reach a resource only through it. A pooled
/// combatant initialises it anew for each of its lives.
class AttributeAgent {
public:
    AttributeAgent() = default;
    AttributeAgent(const AttributeAgent&) = delete;
    AttributeAgent& operator=(const AttributeAgent&) = delete;
    virtual ~AttributeAgent() = default;

    struct Setup {
        const AttributeAgentSetting& Setting;
        const AttributeGroupList& Groups; // must stay while the agent lives
        AttributeSystemService& Service;
        const IAttributeOverride* Override = nullptr;
        int Level = 1;
        eng::Guid Owner{}; // of the unit's, enemy's or wall's settings
    };
    void Initialize(const Setup& setup);
    void DeInitialize();
    /// More attributes of its owner; `Reset` lets the resources see them.
    void ConstructAttributes(
        const ItemAttributes& attributes, const IAttributeOverride* attrOverride, int level);
    void Reset(); // every resource anew from the attributes, and full

    int GetUserLevel() const { return m_Level; }
    const eng::Guid& GetOwnerGuid() const { return m_Owner; }
    const AttributeGroupList& Groups() const { return *m_Groups; }
    const AttributeSet& Attributes() const { return m_Attributes; }
    void RegisterAttribute(const AttributeSettings& attribute, double value)
    {
        m_Attributes.Add(attribute, value);
    }
    void UnRegisterAttribute(const AttributeSettings& attribute, double value)
    {
        m_Attributes.Add(attribute, -value);
    }

    bool IsAlive() const { return GetResourceValue(m_HealthResource) > 0; }
    int64_t GetResourceValue(const ResourceGroupId& resource) const; // 0 when it has none
    int64_t GetResourceMaxValue(const ResourceGroupId& resource) const;
    void SetResourceValue(const ResourceGroupId& resource, int64_t value); // tells nobody
    /// `attack` is none for changes that no attack made; they never kill outright.
    void ApplyResourceEffect(const ResourceDamage& damage, const AttributeAttackInfo* attack = nullptr);

    void RegisterDamageListener(IAttributeAgentDamageListener& listener);

    /// Lets attacks in flight notice that this combatant's life is over.
    const eng::LifeMark& lifeMark() const { return m_Life; }

protected:
    virtual bool OnCanTakeDamage() { return true; } // asked once for each change that would take

private:
    struct Resource {
        ResourceGroupId Id;
        int64_t CurrentValue = 0, MaxValue = 0;
    };
    const Resource* Find(const ResourceGroupId& id) const;
    Resource* Find(const ResourceGroupId& id);
    Resource* Target(const ResourceGroupId& aimedAt);
    void ConstructResources();
    bool IsKilled(const Resource& resource, const AttributeAttackInfo* attack) const;

    AttributeSet m_Attributes;
    std::vector<Resource> m_Resources;
    std::vector<IAttributeAgentDamageListener*> m_DamageListeners;
    const AttributeAgentSetting* m_Setting = nullptr;
    const AttributeGroupList* m_Groups = nullptr;
    AttributeSystemService* m_Service = nullptr;
    ResourceGroupId m_HealthResource;
    eng::Guid m_Owner;
    int m_Level = 1;
    eng::LifeMark m_Life;
};

} // namespace Corvane
