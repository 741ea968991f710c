#pragma once

#include "core/Locatable.h"

namespace Corvane {

class CastleService;
class IAnalyticGameService;
class IContext;
struct EnemyWaveSetup;
struct MatchData;

/// What analytics hear of a run in the campaign. The steps of a tutorial are told once each, while its stage
/// isn't cleared yet.
class RunAnalytics {
public:
    explicit RunAnalytics(IContext& context);
    void StageStarts(const MatchData& match) const;
    void WaveStarts(const MatchData& match, const EnemyWaveSetup& wave, int waveNumber) const;
    void StageIsWon(const MatchData& match) const; // before that counts
    void StageEnds(const MatchData& match) const;

private:
    bool IsNew(const MatchData& match) const;

    IContext& m_Context;
    IAnalyticGameService& m_Analytics;
    CastleService& m_Castle;
};

} // namespace Corvane
