#pragma once

#include "engine/objects/Callback.h"
#include "engine/ui/Glide.h"
#include "engine/ui/MovesAlong.h"
#include "engine/ui/Rectangle.h"

namespace eng {

/// Shows a part of a larger content and lets fingers and the wheel move it. The content gets a canvas of its
/// own, so scrolling records no picture. Content that is smaller than the view rests at its pivot's side. A
/// view that changes its size stays at its place in the content.
class ScrollView : public Component, public DragHandler, public ScrollHandler, public MovesAlong {
    DESCRIBED(ScrollView, Component)
    FIELD(Handle<Rectangle>, m_content, storedAs("content"));
    FIELD(Handle<Rectangle>, m_viewport, storedAs("viewport")); // above the content; none: the own rectangle
    FIELD(bool, m_isHorizontal, storedAs("horizontal")) = false;
    FIELD(bool, m_isVertical, storedAs("vertical")) = true;
    FIELD(ScrollBounds, m_bounds, storedAs("bounds")) = ScrollBounds::Elastic;
    FIELD(bool, m_hasInertia, storedAs("inertia")) = true;
    FIELD(float, m_slowing, storedAs("slowing")) = 0.135f; // what is left of the speed after a second
    FIELD(float, m_wheelStep, storedAs("wheelStep")) = 120; // canvas units

public:
    Rectangle* content() const { return m_content.get(); }
    void setContent(Rectangle* content);
    Rectangle& viewport() const;
    void setAxes(bool horizontal, bool vertical);
    void setBounds(ScrollBounds bounds) { m_bounds = bounds; }
    void setInertia(bool hasInertia) { m_hasInertia = hasInertia; }

    /// 0..1, 1 = top or right. An axis that fits into the view stays as it is.
    Vec2 normalisedPosition() const;
    void setNormalisedPosition(Vec2 position);
    void setNormalisedPosition(Axis axis, float position);
    /// Where it would have to be for the element to lie in the middle of the view, as far as the bounds let
    /// it.
    Vec2 positionCentredOn(const Rectangle& element) const;
    Vec2 velocity() const { return {m_glides[0].speed, m_glides[1].speed}; } // canvas units a second
    void setVelocity(Vec2 velocity);
    void stop() { setVelocity(Vec2(0)); }
    bool isDragged() const { return m_isDragged; }
    Vec2 visibleShare() const; // of the content, 0..1

    Notice<Vec2> moved; // with the normalised position
    BINDABLE(moved)

    /// Does any part of the element lie in the view?
    bool isVisible(const Rectangle& element) const;

    void dragPossible(PointerData& pointer) override;
    void dragBegan(PointerData& pointer) override;
    void dragged(PointerData& pointer) override;
    void dragEnded(PointerData& pointer) override;
    void scrolled(PointerData& pointer) override;
    bool movesAlong(Vec2 way) const override { return moves(std::abs(way.y) >= std::abs(way.x) ? 1 : 0); }

protected:
    /// All movements end here; `position` is the content's.
    virtual void moveContent(Vec2 position);
    void letGo() { m_isDragged = false; } // whichever finger holds it

    void attached() override { object().getOrAdd<Rectangle>(); }
    void created() override;
    void disabled() override;
    void lateUpdate() override;

private:
    bool moves(int axis) const { return axis == 0 ? m_isHorizontal : m_isVertical; }
    Rect contentArea() const; // in the viewport, at least as large as it
    Vec2 wayBack(Vec2 movement) const; // within the bounds, after the movement
    Vec2 middleInContent() const; // of the view
    void beginAtContent();
    void keepPlace();
    Glide::Rules rules() const;

    Glide m_glides[2];
    Vec2 m_grip{0}, m_gripPosition{0}; // where the finger took hold, and where the content was
    Vec2 m_lastPosition{0}, m_toldPosition{-1};
    Vec2 m_lastSize{0}; // of the view; 0: not known yet
    Vec2 m_lastMiddle{0}; // what lay in the middle of the view
    Vec2 m_lastShare{0}; // the normalised position as far as it could move, else the pivot
    bool m_isMirrored = false; // as of its last coming
    bool m_isDragged = false;
    int64_t m_finger = 0; // that drags it: the last one that took hold
};

/// A bar beside a scroll view: its handle shows where and how much is seen, and can be dragged. There is none
/// while everything is seen.
class ScrollBar final : public Component, public DragHandler {
    DESCRIBED(ScrollBar, Component)
    FIELD(Handle<ScrollView>, m_view, storedAs("view"));
    FIELD(Handle<Rectangle>, m_handle, storedAs("handle"));
    FIELD(bool, m_isVertical, storedAs("vertical")) = true;
    FIELD(float, m_smallest, storedAs("smallest")) = 0.1f; // share of the bar that the handle keeps

public:
    void setParts(ScrollView& view, Rectangle& handle);
    void dragged(PointerData& pointer) override;

private:
    void attached() override { object().getOrAdd<Rectangle>(); }
    void lateUpdate() override;
    float handleShare() const;
};

} // namespace eng
