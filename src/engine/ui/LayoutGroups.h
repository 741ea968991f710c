#pragma once

#include "engine/text/TextStyle.h"
#include "engine/ui/Layout.h"

namespace eng {

/// Places its active children. Each keeps its own size, unless it has a FitContent or a LayoutElement, or the
/// group stretches it. Heirs may step into either pass.
class LayoutGroup : public LayoutController, public Measured {
    DESCRIBED(LayoutGroup, LayoutController)
    FIELD(Vec4, m_padding, storedAs("padding")) = Vec4(0); // left, bottom, right, top
    FIELD(HorizontalAlignment, m_horizontal, storedAs("horizontal")) = HorizontalAlignment::Left;
    FIELD(VerticalAlignment, m_vertical, storedAs("vertical")) = VerticalAlignment::Top;

public:
    Vec4 padding() const { return m_padding; }
    void setPadding(Vec4 padding);
    void setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical);
    bool placesChildren() const override { return true; }

protected:
    /// Where the rest of the room goes: 0 all behind the children, 1 all before them; from the bottom left.
    float alignment(Axis axis) const;
    float paddingBefore(Axis axis) const { return m_padding[static_cast<int>(axis)]; }
    float paddingAround(Axis axis) const;
    float room(Axis axis) const; // within the padding
    void resized() override { changed(); } // children keep their places from its edges
    /// In order, without those that are left out.
    const std::vector<Rectangle*>& children() const;

private:
    mutable std::vector<Rectangle*> m_children;
};

/// Children side by side: the base of rows and columns.
class LineLayout : public LayoutGroup {
    DESCRIBED(LineLayout, LayoutGroup)
    FIELD(float, m_spacing, storedAs("spacing")) = 0;
    FIELD(bool, m_stretchesWidth, storedAs("stretchWidth")) = false; // children share all the room
    FIELD(bool, m_stretchesHeight, storedAs("stretchHeight")) = false;

public:
    void setSpacing(float spacing);
    void setStretch(bool width, bool height);

    LayoutSize measure(Axis axis) const override;

protected:
    explicit LineLayout(Axis line)
        : m_line(line)
    {
    }
    void layout(Axis axis, bool isPlaced) override;

private:
    LayoutSize ask(const Rectangle& child, Axis axis) const;
    void placeAlong(Axis axis);
    void placeAcross(Axis axis);
    bool stretches(Axis axis) const
    {
        return axis == Axis::Horizontal ? m_stretchesWidth : m_stretchesHeight;
    }

    Axis m_line;
};

class RowLayout : public LineLayout { // from left to right
    DESCRIBED(RowLayout, LineLayout)
public:
    RowLayout()
        : LineLayout(Axis::Horizontal)
    {
    }
};

class ColumnLayout : public LineLayout { // from the top down
    DESCRIBED(ColumnLayout, LineLayout)
public:
    ColumnLayout()
        : LineLayout(Axis::Vertical)
    {
    }
};

/// Equal cells in lines from left to right, from the top down.
class GridLayout : public LayoutGroup {
    DESCRIBED(GridLayout, LayoutGroup)
    FIELD(Vec2, m_cell, storedAs("cell")) = Vec2(100);
    FIELD(Vec2, m_spacing, storedAs("spacing")) = Vec2(0);
    FIELD(int, m_columns, storedAs("columns")) = 0; // 0: as many as fit, unless the rows are fixed
    FIELD(int, m_rows, storedAs("rows")) = 0;
    /// Seven in columns of six become 4 and 3, not 6 and 1, and the last row is aligned by itself.
    FIELD(bool, m_evensRows, storedAs("evenRows")) = false;
    /// Above 0 the cells shrink, or grow up to so many times, until they fill the room.
    FIELD(float, m_mostGrowth, storedAs("mostGrowth")) = 0;

public:
    void setMostGrowth(float factor);
    void setCell(Vec2 size, Vec2 spacing);
    void setColumns(int columns);

    LayoutSize measure(Axis axis) const override;

protected:
    void layout(Axis axis, bool isPlaced) override;

private:
    Int2 counts() const; // columns, rows
    float growth() const;
};

} // namespace eng
