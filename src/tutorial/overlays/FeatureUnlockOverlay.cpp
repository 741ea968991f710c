#include "core/ui/ImageExtensions.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tweens.h"
#include "tutorial/overlays/TutorialOverlay.h"

namespace Corvane {

/// Something is new: with the player's tap its picture flies to the button that leads there.
class FeatureUnlockOverlay final : public TutorialOverlay {
    DESCRIBED(FeatureUnlockOverlay, TutorialOverlay)
    FIELD(eng::Handle<eng::Image>, m_FeatureGroup); // shows the button's icon, with its pivot in the middle
    FIELD(eng::Handle<eng::Rectangle>, m_TargetLocation); // for steps without a target; may be none
    FIELD(float, m_TargetScale) = 0.5f;
    FIELD(float, m_Duration) = 0.5f; // real seconds
    FIELD(std::vector<eng::Handle<eng::Group>>, m_CanvasGroups); // fade when it leaves

    bool CoversTargets() const override { return false; }
    void OnShow(bool isOnTop) override
    {
        if (!Data().Picture.isEmpty())
            eng::detach(LoadSprite(m_FeatureGroup, Data().Picture));
        else if (const eng::Rectangle* target = Destination())
            if (const auto* icon = target->object().below<eng::Image>())
                m_FeatureGroup->setSprite(icon->sprite());
        TutorialOverlay::OnShow(isOnTop);
    }
    void OnChosen(int target) override { Run(Fly(target)); }

    eng::Rectangle* Destination() const
    {
        return (Data().Targets.empty() ? m_TargetLocation : Data().Targets.front()).get();
    }

    eng::Task<> Fly(int chosen)
    {
        constexpr double FadeSeconds = 0.1;
        SetInteractable(false);
        const eng::CancelToken life = eng::life(*this);
        eng::Object& picture = m_FeatureGroup->object();
        const eng::Rectangle* destination = Destination();
        if (!destination)
            co_return Choose(chosen); // the button has gone meanwhile
        const auto corners = destination->corners();
        const eng::Sequence flight = eng::tween::sequence();
        flight.append(eng::tween::move(picture, (corners[0] + corners[2]) / 2.f, m_Duration)
                .ease(eng::Ease::InOutCubic));
        flight.join(eng::tween::scale(picture, m_TargetScale, m_Duration).ease(eng::Ease::InOutCubic));
        for (const eng::Handle<eng::Group>& group : m_CanvasGroups)
            flight.join(eng::tween::alpha(*group, 0, FadeSeconds));
        co_await flight.on(eng::Clock::Real).ended();
        life.throwIfCancelled();
        Choose(chosen);
    }
};

} // namespace Corvane
