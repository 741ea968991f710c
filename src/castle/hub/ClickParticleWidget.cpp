#include "core/Lifecycle.h"
#include "engine/input/Input.h"
#include "engine/render/ParticleEffect.h"
#include "engine/ui/Rectangle.h"
#include "framework/IContext.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "ui/widgets/Fingertip.h"

namespace Corvane {

/// A small burst wherever the player taps, over all screens of its scene, and a finger where the next tap
/// should go.
class ClickParticleWidget final : public eng::Component,
                                  public IInitializeWithContext,
                                  private INavigationPointer {
    DESCRIBED(ClickParticleWidget, eng::Component)
    FIELD(eng::Handle<eng::ParticleEffect>, m_Particle);
    FIELD(eng::Handle<eng::Rectangle>, m_CanvasRectTransform); // where it lies
    FIELD(float, m_DragThreshold) = 10; // pixels: fingers that moved farther didn't tap
    FIELD(eng::Handle<eng::Object>, m_NavigationPointer);
    FIELD(float, m_HandLength) = 190; // of that, below what it shows
    IQuestNavigationService* m_QuestNavigationService = nullptr;
    eng::Handle<const eng::Rectangle> m_Target; // what the finger shows
    std::optional<eng::Vec2> m_PressStartPosition;

    void Initialize(IContext& context) override
    {
        m_QuestNavigationService = context.Services().Require<IQuestNavigationService>();
        m_QuestNavigationService->RegisterPointer(*this);
    }
    void DeInitialize() override { m_QuestNavigationService->UnregisterPointer(*this); }

    void PointAt(const eng::Object& target) override
    {
        m_Target = &eng::Rectangle::require(target);
        FollowTarget();
    }
    void HidePointer() override
    {
        m_Target = nullptr;
        m_NavigationPointer->setActive(false);
    }
    void FollowTarget()
    {
        if (!m_Target)
            return HidePointer();
        if (!m_Target->object().isActive()) // its page is still to come, or was left
            return m_NavigationPointer->setActive(false);
        const auto corners = m_Target->corners();
        const std::optional<eng::Vec2> low = m_CanvasRectTransform->toLocal(eng::Vec2(corners[0])),
                                       high = m_CanvasRectTransform->toLocal(eng::Vec2(corners[2]));
        m_NavigationPointer->setActive(low && high);
        if (!low || !high)
            return;
        const float depth = FingertipDepth(high->y - low->y);
        const bool fitsBelow = low->y + depth - m_HandLength > m_CanvasRectTransform->area().y;
        m_NavigationPointer->setLocalAngles(eng::Vec3(0, 0, fitsBelow ? 0 : 180));
        eng::Rectangle::require(*m_NavigationPointer)
            .setPosition({(low->x + high->x) / 2, fitsBelow ? low->y + depth : high->y - depth});
    }

    void update() override
    {
        FollowTarget();
        const eng::Input& input = eng::Input::current();
        if (input.wasPressed()) {
            m_PressStartPosition = input.position();
            HidePointer();
        } else if (m_PressStartPosition && input.wasReleased()) {
            Release(input.position(), *std::exchange(m_PressStartPosition, {}));
        }
    }

    void Release(eng::Vec2 position, eng::Vec2 pressed)
    {
        const std::optional<eng::Vec2> place = m_CanvasRectTransform->toLocal(position);
        if (!place || glm::distance(position, pressed) > m_DragThreshold)
            return;
        m_Particle->stopAndClear(); // of the last tap: its shards would jump here
        eng::Rectangle::require(m_Particle->object()).setPosition(*place);
        m_Particle->play();
    }
};

} // namespace Corvane
