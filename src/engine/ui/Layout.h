#pragma once

#include "engine/ui/Rectangle.h"

namespace eng {

/// What something asks of its layout along one axis; below 0: no opinion.
struct LayoutSize {
    float minimum = -1, preferred = -1;
    float flexible = -1; // its share of the room that is left over
};

/// A component that knows how large its object wants to be.
class Measured {
public:
    virtual LayoutSize measure(Axis axis) const = 0;
    virtual int layoutPriority() const { return 0; } // the higher opinion counts; of equal ones the larger

protected:
    ~Measured() = default;
};

/// What all components of an object ask together; nothing below 0.
LayoutSize measure(const Object& object, Axis axis);

/// Sizes or places rectangles in step 9 of the frame, first across, then up: the height of a text depends on
/// its width.
class LayoutController : public Component {
    DESCRIBED(LayoutController, Component)

public:
    /// Its settings or contents are new ones.
    void changed();
    void afterReading() { changed(); }
    virtual bool placesChildren() const { return false; }

protected:
    friend class Canvases;
    /// Sets the own size (unless a group above has done it) or places the children.
    virtual void layout(Axis axis, bool isPlaced) = 0;

    void attached() override;
    void enabled() override { changed(); }
    void disabled() override { changed(); }
    void destroyed() override;
    Rectangle& rectangle() const { return Rectangle::require(object()); }
};

/// What an object asks of the group that places it.
class LayoutElement final : public Component, public Measured {
    DESCRIBED(LayoutElement, Component)
    FIELD(Vec2, m_minimum, storedAs("minimum")) = Vec2(-1); // below 0: as large as its contents ask
    FIELD(Vec2, m_preferred, storedAs("preferred")) = Vec2(-1);
    FIELD(Vec2, m_flexible, storedAs("flexible")) = Vec2(-1);
    FIELD(int, m_priority, storedAs("priority")) = 1;
    FIELD(bool, m_isLeftOut, storedAs("leftOut")) = false;

public:
    Vec2 minimum() const { return m_minimum; }
    void setMinimum(Vec2 size);
    Vec2 preferred() const { return m_preferred; }
    void setPreferred(Vec2 size);
    void setFlexible(Vec2 shares);
    bool isLeftOut() const { return m_isLeftOut; }
    void setLeftOut(bool isLeftOut);

    LayoutSize measure(Axis axis) const override;
    int layoutPriority() const override { return m_priority; }
    void afterReading() { changed(); }

private:
    void attached() override { object().getOrAdd<Rectangle>(); }
    void enabled() override { changed(); }
    void disabled() override { changed(); }
    void changed();
};

ENUMERATION(FitKind, Own, Minimum, Preferred)

/// Makes its object as large as its contents ask: a text, or a group and its children.
class FitContent final : public LayoutController {
    DESCRIBED(FitContent, LayoutController)
    FIELD(FitKind, m_width, storedAs("width")) = FitKind::Preferred;
    FIELD(FitKind, m_height, storedAs("height")) = FitKind::Preferred;
    FIELD(Vec2, m_most, storedAs("most")) = Vec2(0); // no larger than this; 0: as large as they ask

public:
    FitKind kind(Axis axis) const { return axis == Axis::Horizontal ? m_width : m_height; }
    void setKinds(FitKind width, FitKind height);
    float limited(Axis axis, float length) const;

private:
    void layout(Axis axis, bool isPlaced) override;
};

ENUMERATION(AspectKind, HeightFollows, WidthFollows, FitsIntoParent, CoversParent)

/// Keeps the ratio of width to height: a given one, or that of the object's sprite.
class FitAspect final : public LayoutController {
    DESCRIBED(FitAspect, LayoutController)
    FIELD(AspectKind, m_kind, storedAs("kind")) = AspectKind::HeightFollows;
    FIELD(float, m_ratio, storedAs("ratio")) = 0; // 0: the sprite's

public:
    void set(AspectKind kind, float ratio = 0);

private:
    void layout(Axis axis, bool isPlaced) override;
    float ratio() const;
};

} // namespace eng
