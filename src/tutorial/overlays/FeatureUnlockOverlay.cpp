#include "core/Lifecycle.h"
#include "engine/ui/Tweens.h"
#include "framework/IContext.h"
#include "tutorial/TutorialService.h"
#include "tutorial/overlays/TutorialOverlay.h"

namespace Corvane {

/// Something is new: with the player's tap its picture flies to the button that leads there.
class FeatureUnlockOverlay final : public TutorialOverlay, public IInitializeWithContext {
    DESCRIBED(FeatureUnlockOverlay, TutorialOverlay)
    FIELD(eng::Handle<eng::Object>, m_FeatureGroup); // the picture, with its pivot in the middle
    FIELD(TutorialItemGuidReference, m_TargetButton);
    FIELD(float, m_TargetScale) = 0.5f;
    FIELD(float, m_Duration) = 0.5f; // real seconds
    FIELD(std::vector<eng::Handle<eng::Group>>, m_CanvasGroups); // fade when it leaves
    const TutorialService* m_TutorialService = nullptr;

    void Initialize(IContext& context) override
    {
        m_TutorialService = context.Services().Require<TutorialService>();
    }
    void OnTapped(int target) override { Run(Fly(target)); }

    eng::Task<> Fly(int chosen)
    {
        constexpr double FadeSeconds = 0.1;
        SetInteractable(false);
        const eng::CancelToken life = eng::life(*this);
        const auto corners = m_TutorialService->Buttons.Get(m_TargetButton).GetTransform().corners();
        const eng::Sequence flight = eng::tween::sequence();
        flight.append(eng::tween::move(*m_FeatureGroup, (corners[0] + corners[2]) / 2.f, m_Duration)
                .ease(eng::Ease::InOutCubic));
        flight.join(
            eng::tween::scale(*m_FeatureGroup, m_TargetScale, m_Duration).ease(eng::Ease::InOutCubic));
        for (const eng::Handle<eng::Group>& group : m_CanvasGroups)
            flight.join(eng::tween::alpha(*group, 0, FadeSeconds));
        co_await flight.on(eng::Clock::Real).ended();
        life.throwIfCancelled();
        Choose(chosen);
    }
};

} // namespace Corvane
