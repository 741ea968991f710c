/*
 * Keeps a factor that falls when an exclusive card is shown and rises again by the hours that
 * pass. The constructor loads the stored factor and adds what was regained since the last change;
 * Change is the one place that sets and saves it.
 */
#include "abilities/bonus/ExclusiveCardChance.h"

#include "abilities/bonus/BonusRollBehaviourSetting.h"
#include "core/LocalDataUtility.h"
#include "engine/base/Log.h"
#include "engine/data/Format.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

constexpr std::string_view DataKey = "ExclusiveCardUserData";

} // namespace

ExclusiveCardChance::ExclusiveCardChance(const BasicBonusRollBehaviourSetting& setting, IContext& context)
    : m_Setting(setting)
    , m_Context(context)
{
    if (LocalDataUtility::DataExists(DataKey))
        LocalDataUtility::LoadObject(m_Data, DataKey);
    // A full factor has nothing to regain, and without a stored time there is nothing to count
    // from.
    if (Factor() >= 1 || m_Data.m_LastChangedTimeTicks == eng::DateTime())
        return;
    const double hours = (Now() - m_Data.m_LastChangedTimeTicks).totalHours();
    const double regained = std::max(hours, 0.) // a clock may have run ahead
        * static_cast<double>(m_Setting.ExclusiveCardProbabilityRegenPerHour);
    // From 0.5, three hours at 0.1 an hour give 0.8; the sum stops at 1.
    Change(std::min(1.f, Factor() + static_cast<float>(regained)));
}

void ExclusiveCardChance::CardShown()
{
    Change(Factor() * m_Setting.ExclusiveCardShownProbabilityMultiplier);
    eng::logInfo(eng::format(
        "ExclusiveCard: Shown! ProbabilityMultiplier decayed to {0:F3}", static_cast<double>(Factor())));
}

void ExclusiveCardChance::Change(float factor)
{
    m_Data.m_ProbabilityMultiplier = factor;
    // The time must move with the factor, or the next start would credit the same hours again.
    m_Data.m_LastChangedTimeTicks = Now();
    LocalDataUtility::SaveObject(m_Data, DataKey);
}

eng::DateTime ExclusiveCardChance::Now() const
{
    return m_Context.Service<ITimeService>().UtcNow();
}

} // namespace Corvane
