#pragma once

#include "engine/base/Values.h"
#include "engine/objects/Object.h"

#include <array>

namespace eng {

class Camera;
class Canvas;

enum class Axis { Horizontal, Vertical }; // also the index of the vectors' part

/// How templates place an object in a canvas. What is left out keeps its place: at the parent's centre, 100 x
/// 100, or as far as the anchors reach.
struct RectanglePlace {
    std::optional<Vec4> anchors; // left, bottom, right, top as fractions of the parent
    std::optional<Vec2> pivot; // fraction of the own size
    std::optional<Vec4> offsets; // left, bottom, right, top from the anchors; or instead of them:
    std::optional<Vec2> size, position; // the pivot's, from the anchors
};

/// The place of an object in a canvas, relative to the rectangle of its parent; y grows upwards. All of it is
/// computed on reading, so it is right at once; only what a layout group places waits for the layout.
class Rectangle final : public Component, public Placer {
    DESCRIBED(Rectangle, Component)
    FIELD(Vec2, m_anchorMin, storedAs("anchorMin")) = Vec2(0.5f); // fractions of the parent
    FIELD(Vec2, m_anchorMax, storedAs("anchorMax")) = Vec2(0.5f);
    FIELD(Vec2, m_pivot, storedAs("pivot")) = Vec2(0.5f); // fraction of the own size
    FIELD(Vec2, m_offsetMin, storedAs("offsetMin")) = Vec2(-50); // the bottom left corner from its anchor
    FIELD(Vec2, m_offsetMax, storedAs("offsetMax")) = Vec2(50); // the top right corner from its anchor
    FIELD(float, m_depth, storedAs("depth")) = 0;

public:
    static Rectangle* of(const Object& object); // none outside of canvases
    static Rectangle& require(const Object& object);

    Vec2 anchorMin() const { return m_anchorMin; }
    Vec2 anchorMax() const { return m_anchorMax; }
    void setAnchors(Vec2 min, Vec2 max); // the offsets stay
    Vec2 pivot() const { return m_pivot; }
    void setPivot(Vec2 pivot); // the rectangle stays where it is
    Vec2 offsetMin() const { return m_offsetMin; }
    Vec2 offsetMax() const { return m_offsetMax; }
    void setOffsets(Vec2 min, Vec2 max);

    /// The pivot's distance from the anchors (from the point between them that matches the pivot).
    Vec2 position() const { return m_offsetMin + (m_offsetMax - m_offsetMin) * m_pivot; }
    void setPosition(Vec2 position);
    Vec2 size() const;
    void setSize(Vec2 size); // about the pivot; the anchors stay
    void setSize(Axis axis, float size);

    /// In own units, with the pivot at 0.
    Rect area() const;
    /// In the parent's units, from the parent's bottom left corner.
    Rect areaInParent() const;
    void placeInParent(Axis axis, float from, float size); // the anchors stay
    void place(const RectanglePlace& place);
    /// Covers the parent.
    void stretch();

    /// In the world: bottom left, top left, top right, bottom right. In an overlay canvas the world is in
    /// pixels.
    std::array<Vec3, 4> corners() const;
    /// A point of the screen in own units; `camera` is the canvas' one, none for an overlay. None when the
    /// camera looks past the rectangle's plane.
    std::optional<Vec2> toLocal(Vec2 screenPoint, const Camera* camera = nullptr) const;

    Rectangle* parent() const;
    Canvas* canvas() const; // the nearest one, perhaps on this very object
    Canvas* ownCanvas() const { return m_ownCanvas; }

    /// Moves the picture of it and of all below, but neither layout nor what the pointer hits: pressed
    /// buttons sink by it.
    void setSunk(Vec2 offset);
    Vec2 sunk() const { return m_sunk; }

    Vec3 localPosition() const override;
    void setLocalPosition(Vec3 position) override;

    void afterReading() { resizedBySetter(); }

private:
    friend class Canvas;
    friend class Canvases;
    friend class LayoutController;

    void attached() override;
    void enabled() override;
    void disabled() override;
    void destroyed() override;
    void moved() override;
    void treeChanged() override;

    void resizedBySetter();
    Vec2 parentSize() const;

    Vec2 m_sunk{0};
    Vec2 m_toldSize{-1}; // the one that the `resized` hooks know
    Canvas* m_ownCanvas = nullptr;
    mutable Canvas* m_canvas = nullptr; // as of the tree's version
    mutable uint64_t m_treeVersion = 0;
    uint8_t m_layoutControllers = 0; // how many components of the object place its children or size it
    bool m_waitsForLayout = false;
};

/// A new object with a rectangle, in a canvas.
Rectangle& createElement(std::string_view name, Object& parent);

} // namespace eng
