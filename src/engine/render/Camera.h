#pragma once

#include "engine/base/Values.h"
#include "engine/objects/Component.h"

namespace eng {

/// Shows the field without perspective, along its object's forward direction. Screen points are pixels from
/// the window's lower left corner; viewport points run from 0 to 1 over the camera's own rectangle. The z of
/// both is the distance before the camera.
class Camera final : public Component {
    DESCRIBED(Camera, Component)
    FIELD(float, m_size, storedAs("size")) = 10;
    FIELD(float, m_near, storedAs("near")) = 0;
    FIELD(float, m_far, storedAs("far")) = 300;
    FIELD(LayerMask, m_layers, storedAs("layers")) = LayerMask::all();
    FIELD(float, m_depth, storedAs("depth")) = 0;
    FIELD(Rect, m_view, storedAs("view")) = Rect { 0, 0, 1, 1 };
    FIELD(Colour, m_clearColour, storedAs("clearColour")) = Colour { 0, 0, 0, 1 };

public:
    float size() const { return m_size; } // half the visible height, in world units
    void setSize(float size) { m_size = size; }
    float nearest() const { return m_near; } // how far before the camera things begin to show
    float farthest() const { return m_far; }
    void setReach(float nearest, float farthest);
    LayerMask layers() const { return m_layers; } // none: it draws nothing
    void setLayers(LayerMask layers) { m_layers = layers; }
    float depth() const { return m_depth; } // higher ones draw over lower ones
    void setDepth(float depth) { m_depth = depth; }
    Colour clearColour() const { return m_clearColour; } // with alpha 0 it draws over what is there
    void setClearColour(Colour colour) { m_clearColour = colour; }

    Rect view() const { return m_view; } // its part of the window, as fractions
    void setView(const Rect& view) { m_view = view; }
    Rect pixelRect() const;
    void setPixelRect(const Rect& pixels);
    float aspect() const; // width by height of its rectangle

    Vec3 worldToViewport(Vec3 point) const;
    Vec3 worldToScreen(Vec3 point) const;
    Vec3 viewportToWorld(Vec3 point) const;
    Vec3 screenToWorld(Vec3 point) const;
    Vec3 screenToViewport(Vec3 point) const;
    Vec3 viewportToScreen(Vec3 point) const;
    Ray screenRay(Vec2 point) const;

    /// From the world to the rectangle's -1 to 1.
    Mat4 matrix() const;

    static std::span<Camera* const> running(); // by depth, of equal ones the older first

    /// The window's size in pixels, which the points above are measured in.
    static Int2 windowSize() { return s_windowSize; }
    static void setWindowSize(Int2 pixels) { s_windowSize = pixels; }

protected:
    void enabled() override;
    void disabled() override;

private:
    static inline Int2 s_windowSize{540, 960};
};

} // namespace eng
