/*
 * Turns two sets of wall attributes into powers, reading their figures once, on construction. One
 * converts lost health into a bonus and publishes it through its own provider, so it changes only
 * when a new health figure is handed in. The other counts down the time it is given and adds
 * health to the wall. A power whose figures are too small stays idle, and its update returns at
 * once.
 */
#include "battle/agents/wall/WallPowers.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"

#include <cmath>

namespace Corvane {

namespace {

constexpr float Least = 0.001f; // smaller figures stand for none

} // namespace

WallDamageBonus::WallDamageBonus(const DamageBonusPerHealth& setting, const eng::Guid& skin,
    const GameAttackActionAgent& wall, AttributeSystemService& attributes)
    : m_AttributeSystemService(attributes)
    , m_Bonus(static_cast<float>(wall.GetAgentAttributePower(setting.DamageBonusAttrId)))
    , m_Step(static_cast<float>(wall.GetAgentAttributePower(setting.PerHealthPartAttrId)))
{
    if (m_Step <= Least || m_Bonus <= Least)
        return;
    m_Attribute = &*setting.CalculatedDamageBonusAttrId;
    AttributeGroupId group;
    group.Id = skin;
    m_Provider.Initialize(group);
    m_AttributeSystemService.RegisterProvider(m_Provider);
}

WallDamageBonus::~WallDamageBonus()
{
    m_AttributeSystemService.UnRegisterProvider(m_Provider);
}

void WallDamageBonus::UpdateHealth(int64_t health, int64_t maxHealth)
{
    if (!m_Attribute)
        return;
    const AttributeGroupId group = m_Provider.Group();
    // Starting from nothing makes the new bonus replace the last one instead of adding to it, so
    // it shrinks again as the wall is healed.
    m_Provider.Initialize(group); // empty
    const float lost = 1 - static_cast<float>(health) / static_cast<float>(maxHealth);
    // Only whole steps count: with a step of 0.1 and a bonus of 5, health 650 of 1000 is 3.5 steps
    // lost, cut to 3, which gives 15. A maximum of 0 makes the result infinite or not a number,
    // and then nothing is added.
    const float steps = std::trunc(lost / m_Step);
    if (std::isfinite(steps) && steps >= 1)
        m_Provider.AddPower(*m_Attribute, static_cast<double>(m_Bonus * steps));
}

WallHealing::WallHealing(const AgentHealing& setting, GameAttackActionAgent& wall)
    : m_Wall(wall)
    , m_Resource(setting.m_HealthResourceGroupId)
{
    const auto health = static_cast<int64_t>(wall.GetAgentAttributePower(setting.AddHealthAttrId));
    m_Interval = m_TimeLeft = static_cast<float>(wall.GetAgentAttributePower(setting.HealingDurationAttrId));
    if (m_Interval > Least)
        m_Health = std::max<int64_t>(health, 0);
}

void WallHealing::OnUpdate(float time)
{
    if (m_Health == 0)
        return;
    const AttributeAgent& agent = m_Wall.GetAttributeAgent();
    // At full health the countdown starts over, so the first healing after a loss comes a whole
    // interval later.
    if (agent.GetResourceValue(m_Resource) >= agent.GetResourceMaxValue(m_Resource)) {
        m_TimeLeft = m_Interval;
        return;
    }
    m_TimeLeft -= time;
    if (m_TimeLeft > 0)
        return;
    m_TimeLeft = m_Interval;
    m_Wall.DirectResourceEffect(m_Resource, static_cast<double>(m_Health));
}

} // namespace Corvane
