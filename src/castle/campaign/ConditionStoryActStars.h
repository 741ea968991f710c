#pragma once

#include "castle/CastleIds.h"
#include "framework/Condition.h"

namespace Corvane {

/// Whether so many stars were collected in all of the acts together.
class ConditionStoryActStars final : public Condition {
    DESCRIBED(ConditionStoryActStars, Condition)
public:
    FIELD(std::vector<StoryActSettingId>, m_StoryActSettingId);
    FIELD(int, m_StarsRequired) = 0;

    bool Holds(const IContext& context) const override;
};

} // namespace Corvane
