#pragma once

#include "abilities/attributes/AttributeProvider.h"

namespace Corvane {

class AttributeSystemService;
class GameAttackActionAgent;

/// The weaker the wall, the stronger it strikes. All three name attributes of the wall.
struct DamageBonusPerHealth {
    DESCRIBED(DamageBonusPerHealth)
    FIELD(AttributeSettingId, DamageBonusAttrId); // for each step
    FIELD(AttributeSettingId, PerHealthPartAttrId); // a step, as a share of the full health
    FIELD(AttributeSettingId, CalculatedDamageBonusAttrId); // receives the bonus
};

/// The wall mends itself during the run.
struct AgentHealing {
    DESCRIBED(AgentHealing)
    FIELD(AttributeSettingId, AddHealthAttrId);
    FIELD(AttributeSettingId, HealingDurationAttrId); // seconds between
    FIELD(ResourceGroupId, m_HealthResourceGroupId);
};

/// The first of these in one run: a bonus for all who belong to the wall's skin.
class WallDamageBonus {
public:
    WallDamageBonus(const DamageBonusPerHealth& setting, const eng::Guid& skin,
        const GameAttackActionAgent& wall, AttributeSystemService& attributes);
    WallDamageBonus(const WallDamageBonus&) = delete;
    WallDamageBonus& operator=(const WallDamageBonus&) = delete;
    ~WallDamageBonus();
    void UpdateHealth(int64_t health, int64_t maxHealth);

private:
    AttributeSystemService& m_AttributeSystemService;
    AttributeProvider m_Provider;
    const AttributeSettings* m_Attribute = nullptr; // none: the wall hasn't this power
    float m_Bonus = 0, m_Step = 0;
};

/// The second one in one run.
class WallHealing {
public:
    WallHealing(const AgentHealing& setting, GameAttackActionAgent& wall);
    void OnUpdate(float time);

private:
    GameAttackActionAgent& m_Wall;
    ResourceGroupId m_Resource;
    int64_t m_Health = 0; // of one healing; 0: the wall hasn't this power
    float m_Interval = 0, m_TimeLeft = 0; // seconds
};

} // namespace Corvane
