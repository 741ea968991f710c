#include "core/ui/TextHandler.h"

#include "core/ui/KeywordLinkHandler.h"

namespace Corvane {

namespace {

IKeywordTextProcessor* s_KeywordProcessor = nullptr;

} // namespace

void TextHandler::SetText(std::string_view text)
{
    ClearLinkActions();
    if (!m_MarkupText)
        return;
    if (!m_ProcessKeywords || !s_KeywordProcessor)
        return m_MarkupText->setText(text);
    const std::string linked = s_KeywordProcessor->ProcessKeywords(text, m_MarkupText->colour());
    if (linked != text) { // players may ask about them
        m_MarkupText->object().getOrAdd<KeywordLinkHandler>();
        m_MarkupText->setTakesPointers(true);
    }
    m_MarkupText->setText(linked);
}

void TextHandler::SetText(std::string_view text, eng::Colour colour)
{
    SetColor(colour); // first: links suit it
    SetText(text);
}

std::string TextHandler::GetText() const
{
    return m_MarkupText ? m_MarkupText->text() : "";
}

void TextHandler::SetColor(eng::Colour colour)
{
    if (m_MarkupText)
        m_MarkupText->setColour(colour);
}

eng::Colour TextHandler::GetColor() const
{
    return m_MarkupText ? m_MarkupText->colour() : eng::Colour();
}

eng::Label* TextHandler::GetLabel() const
{
    return m_MarkupText.get();
}

void TextHandler::SetLinkAction(std::string_view linkId, std::function<void()> action)
{
    if (!m_MarkupText)
        return;
    if (!m_HasLinkActions)
        m_OriginalRaycastTarget = m_MarkupText->takesPointers();
    m_HasLinkActions = true;
    m_MarkupText->object().getOrAdd<KeywordLinkHandler>().SetLinkAction(linkId, std::move(action));
    m_MarkupText->setTakesPointers(true);
}

void TextHandler::ClearLinkActions()
{
    if (!std::exchange(m_HasLinkActions, false) || !m_MarkupText)
        return;
    if (auto* links = m_MarkupText->get<KeywordLinkHandler>())
        links->ClearLinkActions();
    m_MarkupText->setTakesPointers(m_OriginalRaycastTarget);
}

void TextHandler::created()
{
    if (!m_MarkupText)
        m_MarkupText = get<eng::Label>();
}

void TextHandler::SetKeywordProcessor(IKeywordTextProcessor* processor)
{
    s_KeywordProcessor = processor;
}

/// by design: without brackets around the word, as dots below its letters mark it.
std::string TextHandler::FormatLink(std::string_view linkId, std::string_view label, eng::Colour colour)
{
    return "<link=\"" + std::string(linkId) + "\"><color=" + colour.toText() + ">" + std::string(label)
        + "</color></link>";
}

} // namespace Corvane
