#pragma once

#include "castle/campaign/CampaignList.h"
#include "engine/ui/RecyclingList.h"

namespace Corvane {

class IContext;

/// What all cells of the map share.
struct StoryActScrollViewContext {
    IContext* Game = nullptr;
    StoryActSettingId Folding{}; // the act that folds or unfolds now
    float Spread = 1; // how far its stages are apart, from 0

    float SpreadOf(const StoryActPair& entry) const
    {
        return entry.StoryActSettingId == Folding ? Spread : 1;
    }
};

using StoryActList = eng::RecyclingListOf<StoryActPair, StoryActScrollViewContext>;
using StoryActCell = eng::RecyclingCellOf<StoryActPair, StoryActScrollViewContext>;

/// The acts and stages of the selected difficulty, to scroll through: a folded act is one entry, an unfolded
/// one has an entry for each stage. Its StoryActScrollViewWidget fills it.
class StoryActScrollView final : public StoryActList {
    DESCRIBED(StoryActScrollView, StoryActList)
    FIELD(float, m_ActLength) = 1; // how many intervals a folded act lies from its neighbours

    float stepAfter(int entry) const override
    {
        const auto isFolded = [this](int index) {
            return index >= 0 && index < count() && entries()[static_cast<size_t>(index)].IsActShown();
        };
        return isFolded(entry) || isFolded(entry + 1) ? m_ActLength : 1;
    }
};

/// What lies in a list that still moves doesn't take taps.
inline bool IsScrolling(const eng::Component& element)
{
    const auto* list = element.object().above<StoryActScrollView>();
    return list && list->isMoving();
}

} // namespace Corvane
