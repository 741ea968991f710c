#pragma once

#include "engine/data/DateTime.h"
#include "engine/types/Described.h"

namespace Corvane {

class BasicBonusRollBehaviourSetting;
class IContext;

/// Kept in a small file of its own.
struct ExclusiveCardUserData {
    DESCRIBED(ExclusiveCardUserData)
    FIELD(float, m_ProbabilityMultiplier) = 1; // 0 to 1
    FIELD(eng::DateTime, m_LastChangedTimeTicks);
};

/// Makes exclusive cards rarer for players who have just seen some. It recovers with real time, over all
/// runs.
class ExclusiveCardChance {
public:
    ExclusiveCardChance(const BasicBonusRollBehaviourSetting& setting, IContext& context);

    float Factor() const { return m_Data.m_ProbabilityMultiplier; }
    void CardShown();

private:
    void Change(float factor);
    eng::DateTime Now() const;

    const BasicBonusRollBehaviourSetting& m_Setting;
    IContext& m_Context;
    ExclusiveCardUserData m_Data;
};

} // namespace Corvane
