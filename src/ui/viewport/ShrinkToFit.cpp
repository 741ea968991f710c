#include "engine/ui/Canvases.h"

namespace Corvane {

/// Makes its rectangle smaller, with all that is in it, where its parent has too little room: on broad
/// windows screens are lower.
class ShrinkToFit final : public eng::Component {
    DESCRIBED(ShrinkToFit, eng::Component)

    void enabled() override { eng::Canvases::current().beforeDraw.add({this, &ShrinkToFit::Fit}); }
    void disabled() override { eng::Canvases::current().beforeDraw.remove({this, &ShrinkToFit::Fit}); }

    void Fit()
    {
        const eng::Vec2 room = eng::Rectangle::require(*object().parent()).size();
        const eng::Vec2 share = room / eng::Rectangle::require(object()).size();
        const eng::Vec3 scale(std::clamp(std::min(share.x, share.y), 0.1f, 1.f));
        if (object().localScale() != scale)
            object().setLocalScale(scale);
    }
};

} // namespace Corvane
