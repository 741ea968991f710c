#include "engine/ui/Label.h"

#include "engine/text/Texts.h"
#include "engine/ui/Canvases.h"

namespace eng {

void Label::enabled()
{
    Texts::current().languageChanged.add({this, &Label::showTerm});
    showTerm();
    Graphic::enabled();
}

void Label::disabled()
{
    if (Texts* texts = Texts::currentOrNone())
        texts->languageChanged.remove({this, &Label::showTerm});
    Graphic::disabled();
}

void Label::afterReading()
{
    if (isRunning())
        showTerm();
    change();
}

void Label::change()
{
    changed();
    Rectangle* rectangle = Rectangle::of(object());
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

void Label::setTerm(std::string_view term)
{
    m_term = term;
    if (isRunning())
        showTerm();
}

void Label::setText(std::string_view text)
{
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
    style.font = m_font.share();
    style.size = m_size;
    style.smallestSize = m_smallestSize;
    style.lineSpacing = m_lineSpacing;
    style.wraps = m_wraps;
    style.markup = m_isRaw ? Markup::Raw : Markup::Tags;
    style.horizontal = m_horizontal;
    style.vertical = m_vertical;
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
    TextLayout layout;
    layout.set(text, style());
    return layout.preferredSize(width);
}

LayoutSize Label::measure(Axis axis) const
{
    if (!m_font)
        return {0, 0};
    const float preferred
        = axis == Axis::Horizontal ? preferredSize().x : preferredSize(rectangle().size().x).y;
    return {0, std::ceil(preferred)};
}

const TextLink* Label::linkAt(Vec2 screenPoint, const Camera* camera) const
{
    const std::optional<Vec2> local = rectangle().toLocal(screenPoint, camera);
    const TextLayout& layout = this->layout();
    if (!local || layout.links().empty())
        return nullptr;
    const Rect area = rectangle().area();
    const Vec2 point = *local - Vec2(area.x, area.y);
    for (const PlacedGlyph& glyph : layout.glyphs()) {
        const Vec2 low = glyph.pen - Vec2(0, 0.3f * glyph.size);
        if (!Rect{low.x, low.y, glyph.advance, 1.2f * glyph.size}.contains(point))
            continue;
        for (const TextLink& link : layout.links())
            if (glyph.character - link.firstCharacter < link.characterCount) // unsigned: also false before it
                return &link;
    }
    return nullptr;
}

void Label::paint(Painter& painter) const
{
    if (m_font && !m_text.empty())
        painter.text(layout(), {painter.area().x, painter.area().y});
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
