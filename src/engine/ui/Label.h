#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/objects/Callback.h"
#include "engine/text/Font.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace eng {

/// A character of a label, counted without tags. Places are measured from the rectangle's lower left corner.
struct LabelCharacter {
    int line = 0, page = 0;
    bool isVisible = false; // has ink, and lies on the shown page
    Vec2 low{0}, high{0};
    float ascender = 0, descender = 0; // heights of its line's upper and lower edge
};

/// A text in a canvas: one of its own, or a term that follows the language.
class Label : public Graphic, public Measured {
    DESCRIBED(Label, Graphic)
    FIELD(std::string, m_text, storedAs("text"));
    FIELD(std::string, m_term, storedAs("term"));
    FIELD(AssetRef<Font>, m_font, storedAs("font")) = AssetRef<Font>("fonts/Title");
    FIELD(float, m_size, storedAs("size")) = 36; // of one em, in canvas units
    FIELD(float, m_smallestSize, storedAs("smallestSize")) = 0; // it may shrink so far to fit; 0: never
    FIELD(float, m_lineSpacing, storedAs("lineSpacing")) = 1;
    FIELD(bool, m_wraps, storedAs("wraps")) = true;
    FIELD(bool, m_isRaw, storedAs("raw")) = false; // shows tags as they are: for what players type
    FIELD(HorizontalAlignment, m_horizontal, storedAs("horizontal")) = HorizontalAlignment::Centre;
    FIELD(VerticalAlignment, m_vertical, storedAs("vertical")) = VerticalAlignment::Middle;
    FIELD(float, m_outline, storedAs("outline")) = 0; // in em; 0.1 over colours and the field
    FIELD(float, m_drop, storedAs("drop")) = 0; // in em
    FIELD(Colour, m_ink, storedAs("ink")) = rgb(0x2A1A3E);
    FIELD(Colour, m_offColour, storedAs("offColour")) = rgb(0xE6DEEC); // in disabled controls
    FIELD(Colour, m_offInk, storedAs("offInk")) = rgb(0x5B4D70);

public:
    Label() { setTakesPointersByDefault(false); }

    const std::string& text() const { return m_text; }
    void setText(std::string_view text); // no longer follows a term
    void setRawText(std::string_view text);
    const std::string& term() const { return m_term; }
    void setTerm(std::string_view term); // empty: the text stays as it is

    const AssetRef<Font>& font() const { return m_font; }
    void setFont(AssetRef<Font> font);
    float size() const { return m_size; }
    void setSize(float size);
    void setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical);
    HorizontalAlignment horizontal() const { return m_horizontal; }
    VerticalAlignment vertical() const { return m_vertical; }
    void setWraps(bool wraps);
    void setInk(Colour ink, float outline, float drop = 0);

    Notice<> textChanged;

    /// Without waiting for the layout: of its own text, or of another in the same style.
    Vec2 preferredSize(float width = TextLayout::Unlimited) const;
    Vec2 preferredSize(std::string_view text, float width = TextLayout::Unlimited) const;
    Vec2 renderedSize() const { return layout().size(); }
    /// Lines, glyphs and links as they are now. Places are measured from the rectangle's lower left corner.
    const TextLayout& layout() const;
    std::vector<LabelCharacter> characters() const;
    void setVisibleCharacters(int count); // the others are hidden: texts that type themselves; -1: all
    void setCharacterAlpha(int character, float alpha);

    /// Lines that don't fit into the rectangle stand on further pages.
    void setPage(int page);
    int page() const { return m_page; }
    int pageCount() const;
    /// Something has changed since it was last drawn.
    bool hasPendingChanges() const { return m_isPending; }

    void paint(Painter& painter) const override;
    void showState(ControlState state, Showing showing) override;
    LayoutSize measure(Axis axis) const override;
    void afterReading();

protected:
    void enabled() override;
    void disabled() override;

private:
    TextStyle style() const;
    struct Lines {
        int first, end;
        float shift; // upwards
    };
    Lines shownLines() const;
    int linesOnPage() const;
    void fade() const; // fills m_shownAlphas
    void showTerm();
    void followLanguage();
    void change(); // the text or what its size depends on

    bool m_isOff = false;
    mutable bool m_isPending = true;
    int m_page = -1; // -1: everything is shown, whether it fits or not
    int m_visibleCharacters = -1;
    std::vector<float> m_characterAlphas;
    mutable std::vector<float> m_shownAlphas;
    mutable TextLayout m_layout;
};

} // namespace eng
