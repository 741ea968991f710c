#pragma once

#include "engine/objects/Callback.h"
#include "engine/ui/Glide.h"
#include "engine/ui/MovesAlong.h"
#include "engine/ui/Rectangle.h"

#include <vector>

namespace eng {

class RecyclingList;

/// Shows one entry of a RecyclingList at a time. Heirs derive from RecyclingCellOf.
class RecyclingCell : public Component {
    DESCRIBED(RecyclingCell, Component)

public:
    int entry() const { return m_entry; } // -1 before the first
    RecyclingList* list() const { return m_list.get(); }

protected:
    virtual void showEntry(int index) = 0;
    /// Its place along the view, 0..1; the snap point lies at 0.5.
    virtual void moveTo(float place) = 0;

private:
    friend class RecyclingList;
    Handle<RecyclingList> m_list;
    int m_entry = -1;
};

/// Any number of entries, shown by the few cells that the view has room for: entry i by cell i mod their
/// number. The position counts in entries; at i, entry i rests at the snap point.
class RecyclingList : public Component, public DragHandler, public ScrollHandler, public MovesAlong {
    DESCRIBED(RecyclingList, Component)
    FIELD(Handle<RecyclingCell>, m_cell, storedAs("cell")); // copied for each; itself it stays switched off
    FIELD(float, m_interval, storedAs("interval")) = 0.2f; // from entry to entry, as share of the view
    FIELD(bool, m_isVertical, storedAs("vertical")) = true;
    FIELD(bool, m_isReversed, storedAs("reversed")) = false; // later entries lie above, or to the left
    FIELD(ScrollBounds, m_bounds, storedAs("bounds")) = ScrollBounds::Elastic;
    FIELD(bool, m_hasInertia, storedAs("inertia")) = true;
    FIELD(float, m_slowing, storedAs("slowing")) = 0.03f; // what is left of the speed after a second
    FIELD(bool, m_snaps, storedAs("snaps")) = true;
    FIELD(float, m_snapSpeed, storedAs("snapSpeed")) = 0.5f; // entries a second; slower it snaps
    FIELD(float, m_snapSeconds, storedAs("snapSeconds")) = 0.3f;

public:
    void setCell(RecyclingCell& cell); // before the first entries
    int count() const { return m_count; }
    float position() const { return m_position; }
    void setPosition(float position); // stops it there; tells the position only
    int selected() const { return m_selected; } // -1 before the first
    bool isMoving() const { return m_movement != Movement::None; }
    bool isLed() const { return m_movement == Movement::Scrolling; } // to the selected entry

    /// Stops, then tells `selected` and `moved`, all before it returns. The index is clamped.
    void jump(int index);
    /// Tells `selected` at once, then moves there in real time.
    void scrollTo(int index, float seconds);
    /// Gives every cell its entry again.
    void refresh();

    Notice<float> moved; // with the position
    Notice<int> selectedChanged;
    Notice<> started, rested;

    void dragPossible(PointerData& pointer) override;
    void dragForgone(PointerData& pointer) override;
    void dragBegan(PointerData& pointer) override;
    void dragged(PointerData& pointer) override;
    void dragEnded(PointerData& pointer) override;
    void scrolled(PointerData& pointer) override;
    bool movesAlong(Vec2 way) const override { return m_isVertical == (std::abs(way.y) >= std::abs(way.x)); }

protected:
    void setCount(int count); // and refreshes
    /// How many intervals a finger goes from this entry to the next. Where it's more than one, the next is a
    /// page of its own: no flick passes it.
    virtual float stepAfter(int entry) const
    {
        static_cast<void>(entry);
        return 1;
    }

    void attached() override { object().getOrAdd<Rectangle>(); }
    void created() override;
    void disabled() override;
    void lateUpdate() override;

private:
    enum class Movement { None, Held, Dragged, Gliding, Scrolling };
    enum class Cells { Moved, Refreshed };

    void makeCells();
    void place(float position, Cells cells);
    void select(int index);
    void moveBy(Movement movement);
    void rest();
    void snap();
    float walk(float position, float way) const; // as a finger that goes so many intervals
    struct Step {
        int end; // the entry that it leads to
        float length; // in intervals
    };
    Step stepFrom(float position, float direction) const;
    float wayBack(float position) const; // within the bounds
    float toEntries(Vec2 screenPoint, const Camera* camera) const; // how far along the list a finger is
    int clamped(int index) const { return std::clamp(index, 0, std::max(0, m_count - 1)); }

    int m_count = 0, m_selected = -1;
    float m_position = 0;
    Movement m_movement = Movement::None;
    Glide m_glide;
    int64_t m_finger = 0; // that drags it: the last one that took hold
    float m_notches = 0; // of the wheel, until there is a whole one
    float m_grip = 0, m_gripPosition = 0, m_lastPosition = 0;
    float m_from = 0, m_to = 0, m_time = 0, m_seconds = 0; // of a scroll
    std::vector<Handle<RecyclingCell>> m_cells;
};

/// A list of the game's entries; all its cells share one context.
template <class Entry, class Context> class RecyclingListOf : public RecyclingList {
    DESCRIBED_TEMPLATE(RecyclingListOf, RecyclingList)

public:
    const std::vector<Entry>& entries() const { return m_entries; }
    void setEntries(std::vector<Entry> entries)
    {
        m_entries = std::move(entries);
        setCount(static_cast<int>(m_entries.size()));
    }
    Context& context() { return m_context; }

private:
    std::vector<Entry> m_entries;
    Context m_context{};
};

template <class Entry, class Context> class RecyclingCellOf : public RecyclingCell {
    DESCRIBED_TEMPLATE(RecyclingCellOf, RecyclingCell)

protected:
    using List = RecyclingListOf<Entry, Context>;
    Context& context() const { return static_cast<List&>(*list()).context(); }
    virtual void show(const Entry& entry) = 0;

private:
    void showEntry(int index) final
    {
        show(static_cast<List&>(*list()).entries()[static_cast<size_t>(index)]);
    }
};

} // namespace eng
