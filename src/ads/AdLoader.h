#pragma once

#include "ads/IAdsProvider.h"
#include "engine/tasks/Time.h"

namespace Corvane {

/// Keeps one ad of a type at hand. The more loads fail, the longer it waits for the next one. Real seconds.
class AdLoader {
public:
    explicit AdLoader(AdsImpressionType type)
        : m_Type(type)
    {
    }
    AdsImpressionType Type() const { return m_Type; }
    void Reset() { m_NextLoad = 0, m_Failures = 0; }
    /// What made the last ones fail is over. One that still runs isn't asked for again.
    void EndRest()
    {
        if (!m_IsLoading)
            Reset();
    }
    void Update(IAdsProvider& provider)
    {
        constexpr double Patience = 30; // with an answer that never comes
        if (eng::sinceStart() < m_NextLoad || provider.IsReady(m_Type))
            return;
        m_NextLoad = eng::sinceStart() + Patience;
        m_IsLoading = true;
        provider.Load(m_Type);
    }
    void TakeResult(AdsLoad result)
    {
        constexpr double Rests[] = {2, 4, 6, 8, 12, 16, 22, 30};
        m_IsLoading = false;
        if (result == AdsLoad::Done)
            return Reset();
        m_NextLoad = eng::sinceStart() + Rests[std::min(m_Failures, std::size(Rests) - 1)];
        ++m_Failures;
    }

private:
    AdsImpressionType m_Type;
    double m_NextLoad = 0;
    size_t m_Failures = 0;
    bool m_IsLoading = false;
};

} // namespace Corvane
