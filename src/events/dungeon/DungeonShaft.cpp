/*
 * Fits the camera to the floors, tells where a floor's corner appears in the picture, and plays
 * the move to a new floor. Fit sets the view that GetCornerOf then measures in, while Scroll
 * shifts only the shaft and leaves the camera alone.
 */
#include "events/dungeon/DungeonShaft.h"

#include "engine/motion/Tweens.h"

namespace Corvane {

void DungeonShaft::Fit(float bottom, float top)
{
    constexpr float Floors = 3;
    eng::Object& camera = m_Camera->object();
    const eng::Vec3 up = camera.up();
    const float height = Floors * m_FloorHeight * up.y;
    // The size is half the visible height, and the larger need wins. With up.y at 0.8, three
    // floors of 8 measure 19.2; as 0.6 of the picture they need 32, so half is 16.
    const float size = std::max(m_HalfWidth / m_Camera->aspect(), height / (top - bottom) / 2);
    m_Camera->setSize(size);
    const eng::Vec3 edge = object().position() + eng::Vec3(0, 0, m_Corner.y);
    // At size 16 and bottom 0.25 the camera's middle lies 8 above the edge, which puts the edge a
    // quarter up the picture.
    const float wanted = glm::dot(edge, up) + (0.5f - bottom) * 2 * size;
    camera.setPosition(camera.position() + up * (wanted - glm::dot(camera.position(), up)));
}

eng::Vec2 DungeonShaft::GetCornerOf(size_t floor) const
{
    const float height = static_cast<float>(floor + 1) * m_FloorHeight;
    return eng::Vec2(
        m_Camera->worldToViewport(m_Shaft->position() + eng::Vec3(m_Corner.x, height, m_Corner.y)));
}

void DungeonShaft::ShowBoss(size_t boss)
{
    for (size_t i = 0; i < m_Bosses.size(); ++i)
        m_Bosses[i]->setActive(i == boss);
}

void DungeonShaft::Scroll()
{
    constexpr double ScrollSeconds = 0.8;
    eng::tween::kill(*m_Shaft);
    m_Shaft->setLocalPosition({0, m_FloorHeight, 0});
    LightTorches(false);
    eng::tween::moveLocal(*m_Shaft, eng::Vec3(0), ScrollSeconds)
        .ease(eng::Ease::OutCubic)
        .on(eng::Clock::Real)
        .onCompleted([shaft = eng::Handle<DungeonShaft>(this)] {
            // The shaft may be gone when the motion ends.
            if (shaft)
                shaft->LightTorches(true);
        });
}

void DungeonShaft::LightTorches(bool burn)
{
    for (const eng::Handle<eng::ModelRenderer>& torch : m_Torches)
        torch->showJoint(torch->joint("fire"), burn);
}

} // namespace Corvane
