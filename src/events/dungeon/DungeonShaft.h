#pragma once

#include "engine/render/Camera.h"
#include "engine/render/ModelRenderer.h"

namespace Corvane {

/// Three floors of the dungeon, cut open, and dark ones above them. The next one to play lies at the bottom.
class DungeonShaft final : public eng::Component {
    DESCRIBED(DungeonShaft, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(eng::Handle<eng::Object>, m_Shaft);
    FIELD(
        std::vector<eng::Handle<eng::Object>>, m_Bosses); // in the order of the dungeon's list; one is shown
    FIELD(std::vector<eng::Handle<eng::ModelRenderer>>, m_Torches); // of the third floor
    FIELD(float, m_FloorHeight) = 8;
    FIELD(eng::Vec2, m_Corner) = eng::Vec2(-9.4f, -2.2f); // x and z of a floor's left front corner
    FIELD(float, m_HalfWidth) = 10.3f; // that is always seen

public:
    /// Makes room for what lies over the picture: the three floors begin and end at these shares of its
    /// height, from below.
    void Fit(float bottom, float top);
    void ShowBoss(size_t boss);
    /// The floor that was won leaves at the bottom, and a new one comes into the light.
    void Scroll();
    /// The upper left corner of a floor, counted from the bottom, as shares of the picture.
    eng::Vec2 GetCornerOf(size_t floor) const;

private:
    void LightTorches(bool burn);
};

} // namespace Corvane
