#include "engine/ui/ScrollView.h"
#include "engine/ui/Tweens.h"

namespace Corvane {

/// Stands on a list, and lets it come to rest with one of its entries in the middle.
class ScrollSnapper final : public eng::Component {
    DESCRIBED(ScrollSnapper, eng::Component)
    FIELD(float, m_VelocityThreshold) = 100; // canvas units a second: slower ones glide to the nearest entry
    FIELD(float, m_SnapSeconds) = 0.3f;
    bool m_WasMoved = false; // by the player, since it last came to rest

    void lateUpdate() override
    {
        auto* list = get<eng::ScrollView>();
        if (list->isDragged() && !std::exchange(m_WasMoved, true))
            eng::tween::kill(*list);
        if (list->isDragged() || !m_WasMoved || glm::length(list->velocity()) > m_VelocityThreshold)
            return;
        m_WasMoved = false;
        list->stop();
        eng::tween::scroll(*list, NearestTo(*list), m_SnapSeconds)
            .ease(eng::Ease::OutQuad)
            .on(eng::Clock::Real);
    }

    static eng::Vec2 NearestTo(const eng::ScrollView& list)
    {
        const eng::Vec2 now = list.normalisedPosition();
        eng::Vec2 nearest = now;
        float least = FLT_MAX;
        for (const eng::Object* entry : list.content()->object().children()) {
            if (!entry->isActive())
                continue;
            const eng::Vec2 place = list.positionCentredOn(eng::Rectangle::require(*entry));
            if (const float distance = glm::distance(place, now); distance < least) {
                least = distance;
                nearest = place;
            }
        }
        return nearest;
    }
};

} // namespace Corvane
