#include "ads/AdShow.h"

#include "engine/data/Guid.h"
#include "engine/tasks/Time.h"

namespace Corvane {

namespace {

// Real seconds that a provider gets, while the player looks at the game.
constexpr double DisplayPatience = 10;
constexpr double ReturnPatience = 5;
constexpr double RewardPatience = 1; // after the end
constexpr double LongestAd = 300;

int64_t Milliseconds(double from, double to)
{
    return from < 0 || to < 0 ? -1 : std::llround((to - from) * 1000);
}

} // namespace

AdShow::AdShow(int number, AdsImpressionType type, std::string placement, bool leavesGame)
    : m_Number(number)
    , m_Type(type)
    , m_Placement(std::move(placement))
    , m_ShowId(eng::Guid::random().toShortText())
    , m_LeavesGame(leavesGame)
    , m_Start(eng::sinceStart())
    , m_Here(std::in_place)
{
}

void AdShow::Take(AdsStep step, const AdInfo& ad)
{
    m_Ad = ad;
    switch (step) {
    case AdsStep::Displayed:
        m_DisplayedAt = eng::sinceStart();
        break;
    case AdsStep::Rewarded:
        m_IsRewarded = true;
        break;
    case AdsStep::Hidden:
        m_HiddenAt = eng::sinceStart();
        break;
    case AdsStep::Failed:
        m_HasFailed = true;
        break;
    }
}

void AdShow::SetForeground(bool isInForeground)
{
    m_HasLeft |= !isInForeground;
    m_Here.reset();
    if (isInForeground)
        m_Here.emplace();
}

bool AdShow::IsOver()
{
    if (m_HasFailed)
        return true;
    if (m_HiddenAt >= 0)
        return IsEarned() || eng::sinceStart() > m_HiddenAt + RewardPatience;
    if (!m_Here)
        return false;
    const double here = m_Here->seconds();
    m_HasHung = (m_LeavesGame && m_HasLeft && here > ReturnPatience)
        || (!IsDisplayed() && !m_IsRewarded && here > DisplayPatience) || here > LongestAd;
    return m_HasHung;
}

AnalyticEvent AdShow::Describe(std::string name) const
{
    return {std::move(name),
        {{"network_name", m_Ad.Network}, {"ad_format", std::string(eng::nameOf(m_Type))},
            {"ad_placement", m_Placement}, {"ad_unit_id", m_Ad.Unit}, {"creative_id", m_Ad.Creative},
            {"ad_show_id", m_ShowId}}};
}

AnalyticEvent AdShow::DescribeEnd() const
{
    const bool hasLeft = m_LeavesGame ? m_Ad.HasLeftGame : m_HasLeft; // else each ad would count
    AnalyticEvent event = Describe("ad_hidden");
    event.Parameters.insert(event.Parameters.end(),
        {{"ad_duration_ms", Milliseconds(m_Start, IsDisplayed() ? m_HiddenAt : -1)},
            {"ad_duration_source", "show_request"},
            {"ad_display_delay_ms", Milliseconds(m_Start, m_DisplayedAt)},
            {"rewarded", int64_t(m_IsRewarded)}, {"went_background", int64_t(hasLeft)}});
    return event;
}

} // namespace Corvane
