/*
 * Shows a text, either set directly or translated from a term, and answers questions about its
 * lines, pages and characters. Whatever can alter its size goes through `change`, which asks for a
 * layout as well as a new picture; the rest calls `changed` alone. The text layout is brought up
 * to date on demand from the text, `style()` and the rectangle's size. Pages and typing don't
 * alter that layout: they hide characters by alpha and shift the text.
 */
#include "engine/ui/Label.h"

#include "engine/text/Texts.h"
#include "engine/ui/Canvases.h"

namespace eng {

void Label::enabled()
{
    Texts::current().languageChanged.add({this, &Label::followLanguage});
    // The language may have changed while the label was disabled and not listening, so the term is
    // translated anew.
    showTerm();
    Graphic::enabled();
}

void Label::disabled()
{
    // The texts may already be gone when the label is disabled, and then there is nothing to
    // leave.
    if (Texts* texts = Texts::currentOrNone())
        texts->languageChanged.remove({this, &Label::followLanguage});
    Graphic::disabled();
}

void Label::afterReading()
{
    // A label that isn't running yet gets its term translated in `enabled`.
    if (isRunning())
        showTerm();
    change();
}

void Label::change()
{
    m_isPending = true;
    changed();
    Rectangle* rectangle = Rectangle::of(object());
    // Without canvases or a rectangle there is no layout to ask for, but the new picture is still
    // requested.
    if (Canvases* canvases = Canvases::currentOrNone(); canvases && rectangle)
        canvases->layoutLater(*rectangle);
}

// --- the text

void Label::showTerm()
{
    if (m_term.empty())
        return;
    const std::string& text = translate(m_term);
    const std::string& shown = text.empty() ? m_term : text; // a missing text shows what is missing
    if (m_text == shown)
        return;
    m_text = shown;
    change();
    textChanged.tell();
}

void Label::followLanguage()
{
    showTerm();
    // Needed even if the translation is the same, because `showTerm` then returns without a new
    // layout.
    change(); // perhaps in another font
}

void Label::setTerm(std::string_view term)
{
    m_term = term;
    if (isRunning())
        showTerm();
}

void Label::setText(std::string_view text)
{
    // Cleared before the comparison, so that setting the text already shown still cuts the label
    // loose from its term.
    m_term.clear();
    if (m_text == text)
        return;
    m_text = text;
    change();
    textChanged.tell();
}

void Label::setRawText(std::string_view text)
{
    m_isRaw = true;
    // `setText` returns early for an equal text, yet the same text may look different once its
    // tags are shown raw. The flag stays set for later texts.
    changed();
    setText(text);
}

void Label::setFont(AssetRef<Font> font)
{
    m_font = std::move(font);
    change();
}

void Label::setSize(float size)
{
    if (m_size == size)
        return;
    m_size = size;
    change();
}

void Label::setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical)
{
    m_horizontal = horizontal;
    m_vertical = vertical;
    // Alignment moves the text within its rectangle but leaves its preferred size alone, so no
    // layout is needed.
    changed();
}

void Label::setWraps(bool wraps)
{
    m_wraps = wraps;
    change();
}

void Label::setInk(Colour ink, float outline, float drop)
{
    m_ink = ink;
    m_outline = outline;
    m_drop = drop;
    changed();
}

// --- its layout

TextStyle Label::style() const
{
    TextStyle style;
    const Texts* texts = Texts::currentOrNone();
    // A font that the texts put in place of the label's own, say for a language, comes first; the
    // label's own is the fallback.
    style.font = texts ? texts->fontInPlaceOf(m_font.text()) : nullptr;
    if (!style.font)
        style.font = m_font.share();
    style.size = m_size;
    style.smallestSize = m_smallestSize;
    style.lineSpacing = m_lineSpacing;
    style.wraps = m_wraps;
    style.markup = m_isRaw ? Markup::Raw : Markup::Tags;
    style.horizontal = m_horizontal;
    style.vertical = m_vertical;
    // A disabled label leaves out colour and tint but keeps its own alpha, so a faded label stays
    // faded.
    style.colour = m_isOff ? m_offColour.withAlpha(m_offColour.a * alpha()) : shownColour();
    style.ink = m_isOff ? m_offInk : m_ink;
    style.outline = m_outline;
    style.drop = m_drop;
    return style;
}

const TextLayout& Label::layout() const
{
    m_layout.set(m_text, style());
    m_layout.setBox(rectangle().size());
    return m_layout;
}

Vec2 Label::preferredSize(float width) const
{
    m_layout.set(m_text, style());
    return m_layout.preferredSize(width);
}

Vec2 Label::preferredSize(std::string_view text, float width) const
{
    // A layout of its own, so that measuring a foreign text leaves the label's layout as it was.
    TextLayout layout;
    layout.set(text, style());
    return layout.preferredSize(width);
}

LayoutSize Label::measure(Axis axis) const
{
    if (!m_font)
        return {0, 0};
    // The height depends on the width the rectangle has now, so the horizontal pass must be done
    // first. Rounding up keeps a text of 40.2 units from being given 40 and wrapping.
    const float preferred
        = axis == Axis::Horizontal ? preferredSize().x : preferredSize(rectangle().size().x).y;
    return {0, std::ceil(preferred)};
}

// --- characters and pages

int Label::linesOnPage() const
{
    const auto lines = layout().lines();
    if (lines.size() < 2)
        return 1;
    // Baselines are heights, so the upper line has the larger one. The first two lines stand for
    // the spacing of all.
    const float step = lines[0].baseline - lines[1].baseline;
    // The added 0.01 keeps a height of exactly two steps from falling just short of two lines. A
    // page holds at least one line, which also keeps the divisions by it valid.
    return std::max(1, cut<int>(rectangle().size().y / std::max(step, 0.01f) + 0.01f));
}

int Label::pageCount() const
{
    const int lines = static_cast<int>(layout().lines().size()), onPage = linesOnPage();
    // Rounds up: 7 lines with 3 on a page make (7 + 2) / 3 = 3 pages. An empty text still has one.
    return std::max(1, (lines + onPage - 1) / onPage);
}

void Label::setPage(int page)
{
    m_page = page;
    changed();
}

Label::Lines Label::shownLines() const
{
    const auto lines = layout().lines();
    const int count = static_cast<int>(lines.size());
    if (m_page < 0 || count == 0)
        return {0, count, 0};
    const int onPage = linesOnPage(), first = std::min(m_page * onPage, count);
    const float shift = first < count ? lines[0].baseline - lines[static_cast<size_t>(first)].baseline : 0;
    return {first, std::min(first + onPage, count), shift};
}

void Label::fade() const
{
    // Starts afresh from the characters' own alphas, so that what an earlier page or count had
    // hidden comes back.
    m_shownAlphas = m_characterAlphas;
    if (m_page < 0 && m_visibleCharacters < 0)
        return;
    const Lines shown = shownLines();
    const auto lines = layout().lines();
    const auto glyphs = layout().glyphs();
    for (int i = 0; i < static_cast<int>(lines.size()); ++i) {
        const TextLine& line = lines[static_cast<size_t>(i)];
        for (const PlacedGlyph& glyph : glyphs.subspan(line.firstGlyph, line.glyphCount)) {
            // Characters without an alpha of their own count as fully visible.
            if (m_shownAlphas.size() <= glyph.character)
                m_shownAlphas.resize(glyph.character + 1, 1.f);
            const bool isTyped
                = m_visibleCharacters < 0 || static_cast<int>(glyph.character) < m_visibleCharacters;
            if (i < shown.first || i >= shown.end || !isTyped)
                m_shownAlphas[glyph.character] = 0;
        }
    }
}

void Label::setVisibleCharacters(int count)
{
    if (m_visibleCharacters == count)
        return;
    m_visibleCharacters = count;
    changed();
}

void Label::setCharacterAlpha(int character, float alpha)
{
    // A negative index is taken as the first character.
    const auto index = static_cast<size_t>(std::max(character, 0));
    if (m_characterAlphas.size() <= index)
        m_characterAlphas.resize(index + 1, 1.f);
    m_characterAlphas[index] = alpha;
    changed();
}

std::vector<LabelCharacter> Label::characters() const
{
    std::vector<LabelCharacter> characters;
    const auto lines = layout().lines();
    const auto glyphs = layout().glyphs();
    const Lines shown = shownLines();
    const int onPage = linesOnPage();
    for (int i = 0; i < static_cast<int>(lines.size()); ++i) {
        const TextLine& line = lines[static_cast<size_t>(i)];
        for (const PlacedGlyph& glyph : glyphs.subspan(line.firstGlyph, line.glyphCount)) {
            // Indexed by character, not by glyph: a character without a glyph keeps the defaults,
            // and of several glyphs for one character the last sets the values.
            if (characters.size() <= glyph.character)
                characters.resize(glyph.character + 1);
            LabelCharacter& character = characters[glyph.character];
            character.line = i;
            character.page = i / onPage;
            const bool isOnPage = i >= shown.first && i < shown.end;
            character.isVisible = isOnPage && glyph.font->glyph(glyph.index).texture != nullptr;
            const float baseline = line.baseline + shown.shift;
            character.ascender = baseline + glyph.font->ascender() * glyph.size;
            character.descender = baseline + glyph.font->descender() * glyph.size;
            character.low = {glyph.pen.x, character.descender};
            character.high = {glyph.pen.x + glyph.advance, character.ascender};
        }
    }
    return characters;
}

void Label::paint(Painter& painter) const
{
    // Cleared before the early return, so that an empty label doesn't stay pending.
    m_isPending = false;
    if (!m_font || m_text.empty())
        return;
    const TextLayout& layout = this->layout();
    fade();
    // The whole text is handed over; the shift brings the page's first line to the top line's
    // place, and alpha 0 hides the other pages.
    painter.text(layout, {painter.area().x, painter.area().y + shownLines().shift}, m_shownAlphas);
}

void Label::showState(ControlState state, Showing)
{
    const bool isOff = state == ControlState::Disabled;
    if (m_isOff == isOff)
        return;
    m_isOff = isOff;
    changed();
}

} // namespace eng
