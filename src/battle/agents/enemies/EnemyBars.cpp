/*
 * Passes levels on to up to two bars and skips those that are null. Begin stores them, health
 * first and defense second. ShowHealthAt can send the health to another display, and ShowHealth
 * then leaves the own bar alone.
 */
#include "battle/agents/enemies/EnemyBars.h"

#include "battle/agents/enemies/EnemyGameplayBar.h"

namespace Corvane {

namespace {

void Show(EnemyGameplayBar* bar, EnemyBars::Level level)
{
    if (!bar)
        return;
    bar->MakeVisible();
    // 30 of 120 gives 0.25; a maximum of 0 shows an empty bar instead of dividing by it.
    bar->SetProgress(level.Most > 0 ? static_cast<float>(level.Now) / static_cast<float>(level.Most) : 0);
}

} // namespace

void EnemyBars::Begin(EnemyGameplayBar* health, EnemyGameplayBar* defense)
{
    m_Bars = {health, defense};
    Hide();
}

void EnemyBars::ShowHealth(Level health) const
{
    if (m_Elsewhere)
        m_Elsewhere->SetProgress(health.Now, health.Most);
    else
        Show(m_Bars[0], health);
}

void EnemyBars::ShowDefense(Level defense) const
{
    Show(m_Bars[1], defense);
}

void EnemyBars::HideDefense() const
{
    if (m_Bars[1])
        m_Bars[1]->MakeInvisible();
}

void EnemyBars::ShowHealthAt(IEnemyHealth* elsewhere)
{
    // Nothing is drawn yet: either display gets its value with the next ShowHealth.
    m_Elsewhere = elsewhere;
    if (elsewhere && m_Bars[0])
        m_Bars[0]->MakeInvisible();
}

void EnemyBars::Hide() const
{
    for (EnemyGameplayBar* bar : m_Bars)
        if (bar)
            bar->MakeInvisible();
}

void EnemyBars::SetActive(bool isActive) const
{
    for (EnemyGameplayBar* bar : m_Bars)
        if (bar)
            bar->object().setActive(isActive);
}

void EnemyBars::StepAside(eng::Vec3 place) const
{
    for (EnemyGameplayBar* bar : m_Bars)
        if (bar)
            bar->object().setLocalPosition(place);
}

} // namespace Corvane
