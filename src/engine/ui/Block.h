#pragma once

#include "engine/render/Palette.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Graphic.h"

namespace eng {

/// A cut block in the interface style: buttons, panels, slots and bars are made of it. In a pressed control
/// it sinks onto a thin lip with all that lies on it, in a disabled one it turns grey.
class Block : public Graphic {
    DESCRIBED(Block, Graphic)
    FIELD(Hue, m_hue, storedAs("hue"));
    FIELD(Colour, m_light, storedAs("light")); // without a hue
    FIELD(Colour, m_base, storedAs("base"));
    FIELD(Colour, m_dark, storedAs("dark"));
    FIELD(Colour, m_ink, storedAs("ink")) = rgb(0x2A1A3E);
    FIELD(Colour, m_offLight, storedAs("offLight")) = rgb(0xB4A8C0); // in disabled controls
    FIELD(Colour, m_offBase, storedAs("offBase")) = rgb(0x9A8DA9);
    FIELD(Colour, m_offDark, storedAs("offDark")) = rgb(0x76698A);
    FIELD(float, m_radius, storedAs("radius")) = 26; // at most half the smaller side
    FIELD(float, m_outline, storedAs("outline")) = 5;
    FIELD(float, m_edge, storedAs("edge")) = 7;
    FIELD(float, m_ring, storedAs("ring")) = 0;
    FIELD(float, m_lip, storedAs("lip")) = 13;
    FIELD(float, m_pressedLip, storedAs("pressedLip")) = 4;
    FIELD(float, m_shadow, storedAs("shadow")) = 0;
    FIELD(BlockSplit, m_split, storedAs("split")) = BlockSplit::None;
    FIELD(bool, m_isOpenBelow, storedAs("openBelow")) = false; // without round lower corners: tabs
    FIELD(FillKind, m_fillKind, storedAs("fill")) = FillKind::Whole;
    FIELD(float, m_fillAmount, storedAs("amount")) = 1; // 0..1
    FIELD(bool, m_fillIsReversed, storedAs("reversed")) = false;
    FIELD(float, m_fillLine, storedAs("fillLine")) = 0; // ink where a fill across ends: bars have 4

public:
    struct Tones {
        Colour light, base, dark;
    };
    Tones tones() const;
    void setTones(const Tones& tones);
    void setHue(std::string_view hue);
    void setStyle(const BlockStyle& style);
    float radius() const { return m_radius; }
    void setRadius(float radius);
    float fillAmount() const { return m_fillAmount; }
    void setFillAmount(float amount);
    void setRing(float width); // the light line of what is chosen

    void paint(Painter& painter) const override;
    void showState(ControlState state, Showing showing) override;

protected:
    void paintBlock(Painter& painter, const Rect& place) const;

private:
    BlockStyle style() const;
    Task<> sink(float depth);
    void setSunk(float share);

    mutable std::string m_knownHue; // whose tones these are
    mutable Tones m_hueTones;
    bool m_isOff = false;
    float m_sunk = 0; // 0..1
    int m_movement = 0; // a new one ends the last
};

/// Equal blocks side by side, from the left as many as fit: the merlons behind the edge of large panels.
class BlockRow final : public Block {
    DESCRIBED(BlockRow, Block)
    FIELD(float, m_width, storedAs("width")) = 64;
    FIELD(float, m_step, storedAs("step")) = 104;

public:
    void paint(Painter& painter) const override;
};

} // namespace eng
