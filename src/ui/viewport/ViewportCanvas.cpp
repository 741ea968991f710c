#include "engine/ui/Canvas.h"

namespace Corvane {

/// The canvas of the game's screens. Broad windows scale it by their height too, so that tall screens still
/// fit.
class ViewportCanvas final : public eng::Canvas {
    DESCRIBED(ViewportCanvas, eng::Canvas)

    float computeScale(eng::Vec2 view) const override
    {
        struct Match {
            float HighestAspect; // height by width
            float Share; // 0: only the width counts, 1: only the height
        };
        constexpr Match Matches[] = {{1.2f, 0.8f}, {1.5f, 0.65f}, {1.6f, 0.5f}, {1.7f, 0.3f}};

        const float aspect = view.y / view.x;
        float share = 0;
        for (const Match& match : Matches)
            if (aspect <= match.HighestAspect) {
                share = match.Share;
                break;
            }
        const eng::Vec2 ratio = view / eng::Vec2(1080, 1920);
        return std::pow(ratio.x, 1 - share) * std::pow(ratio.y, share);
    }
};

} // namespace Corvane
