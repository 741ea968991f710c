/*
 * Edits one line of UTF-8 text at a caret that is counted in bytes and stands at the start of a
 * character or at the end. While the field has the focus, update() turns the keys of a frame into
 * erase, type and caret steps; the first two change the text through edit(), which refreshes the
 * look and tells the listeners. Anyone who sets m_value sets m_caretAt too before refreshLook,
 * because placeCaret counts the bytes up to it.
 */
#include "engine/ui/TextField.h"

#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "engine/tasks/Time.h"

namespace eng {

namespace {

constexpr double BlinkSeconds = 0.5;

// In UTF-8 the bytes after a character's first one have the top bits 10. Of the two bytes C3 A9,
// only A9 gives 0x80 here.
bool continuesCharacter(char byte)
{
    return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

} // namespace

// --- the value

void TextField::setValue(std::string_view value)
{
    if (m_value == value)
        return;
    setSilently(value);
    changed.tell(m_value);
}

void TextField::setSilently(std::string_view value)
{
    m_value = value;
    m_caretAt = m_value.size();
    refreshLook();
}

void TextField::refreshLook(Showing showing)
{
    if (m_label.exists())
        m_label->setRawText(m_value);
    if (m_hint.exists())
        m_hint->setActive(m_value.empty());
    placeCaret();
    Control::refreshLook(showing);
}

void TextField::edit(std::string value, size_t caret)
{
    m_value = std::move(value);
    m_caretAt = caret;
    refreshLook();
    changed.tell(m_value);
}

void TextField::type(std::string_view text)
{
    std::string fitting;
    for (size_t at = 0; at < text.size();) {
        size_t end = at + 1;
        while (end < text.size() && continuesCharacter(text[end]))
            ++end;
        const std::string_view character = text.substr(at, end - at);
        const bool isControl = static_cast<unsigned char>(character[0]) < 0x20;
        // The limit falls between whole characters: with two units present and a limit of three, a
        // character of two units is left out, and so is everything after it.
        if (m_limit > 0
            && utf16Length(m_value) + utf16Length(fitting) + utf16Length(character)
                > static_cast<size_t>(m_limit))
            break;
        if (!isControl)
            fitting += character;
        at = end;
    }
    // All that was typed in a frame goes in at once, so listeners hear of it once.
    if (!fitting.empty())
        edit(std::string(m_value).insert(m_caretAt, fitting), m_caretAt + fitting.size());
}

void TextField::erase(size_t from, size_t to)
{
    if (from != to)
        edit(std::string(m_value).erase(from, to - from), from);
}

// Skips continuation bytes, so the caret never stops inside a character: in the bytes 61 C3 A9, a
// step back from 3 passes 2 and ends at 1. At either end it returns where it was, and erase then
// sees an empty span.
size_t TextField::step(size_t from, int way) const
{
    size_t at = from;
    do {
        if (way < 0 ? at == 0 : at == m_value.size())
            return at;
        at = way < 0 ? at - 1 : at + 1;
    } while (at < m_value.size() && continuesCharacter(m_value[at]));
    return at;
}

// --- focus

void TextField::focus()
{
    if (m_hasFocus || !isUsable())
        return;
    m_hasFocus = true;
    m_valueBefore = m_value;
    m_caretAt = m_value.size();
    placeCaret();
}

void TextField::leave()
{
    // The flag falls before the notice, so a listener that calls leave() again gets no second one.
    if (!std::exchange(m_hasFocus, false))
        return;
    placeCaret();
    focusLost.tell(m_value);
}

void TextField::disabled()
{
    leave();
    Control::disabled();
}

void TextField::pointerClicked(PointerData& pointer)
{
    if (pointer.button == 0)
        focus();
}

void TextField::submitted(PointerData&)
{
    focus();
}

void TextField::update()
{
    if (!m_hasFocus)
        return;
    const Input& input = Input::current();
    if (input.wasPressed() && !isInside())
        return leave();
    if (input.wasKeyPressed(Key::Backspace))
        erase(step(m_caretAt, -1), m_caretAt);
    if (input.wasKeyPressed(Key::Delete))
        erase(m_caretAt, step(m_caretAt, 1));
    if (input.wasKeyPressed(Key::Left))
        m_caretAt = step(m_caretAt, -1);
    if (input.wasKeyPressed(Key::Right))
        m_caretAt = step(m_caretAt, 1);
    if (input.wasKeyPressed(Key::Home))
        m_caretAt = 0;
    if (input.wasKeyPressed(Key::End))
        m_caretAt = m_value.size();
    type(input.typedText());
    placeCaret();
    // Escape comes after the typing, so it takes back this frame's input as well.
    if (input.wasKeyPressed(Key::Escape)) {
        edit(m_valueBefore, m_valueBefore.size());
        return leave();
    }
    if (input.wasKeyPressed(Key::Enter)) {
        // Listeners hear this while the field still has the focus; focusLost follows.
        submittedText.tell(m_value);
        leave();
    }
}

void TextField::placeCaret()
{
    if (!m_caret.exists())
        return;
    const bool isShown = m_hasFocus && std::fmod(sinceStart(), 2 * BlinkSeconds) < BlinkSeconds;
    m_caret->object().setActive(isShown);
    if (!isShown || !m_label.exists())
        return;
    // Glyphs are compared by character, the caret is in bytes, so the first bytes before it are
    // counted.
    const auto before = static_cast<uint32_t>(
        std::count_if(m_value.begin(), m_value.begin() + static_cast<ptrdiff_t>(m_caretAt),
            [](char byte) { return !continuesCharacter(byte); }));
    const TextLayout& layout = m_label->layout();
    float x
        = m_value.empty() ? m_label->rectangle().size().x * static_cast<float>(m_label->horizontal()) / 2 : 0;
    for (const PlacedGlyph& glyph : layout.glyphs()) {
        // Glyphs before the caret give their right edge, the first one behind it gives its pen.
        // With the caret after one character of three, x ends at the second glyph's pen.
        x = glyph.character < before ? glyph.pen.x + glyph.advance : glyph.pen.x;
        if (glyph.character >= before)
            break;
    }
    m_caret->setAnchors({0, m_caret->anchorMin().y}, {0, m_caret->anchorMax().y});
    m_caret->setPosition({x, m_caret->position().y});
}

} // namespace eng
