#pragma once

#include "engine/ui/Label.h"

#include <functional>

namespace Corvane {

/// Puts links into texts before they are shown.
class IKeywordTextProcessor {
public:
    /// `colour`: of the text around them.
    virtual std::string ProcessKeywords(std::string_view text, eng::Colour colour) = 0;

protected:
    ~IKeywordTextProcessor() = default;
};

/// Through it screens write their texts. Without a label it does nothing.
class TextHandler final : public eng::Component {
    DESCRIBED(TextHandler, eng::Component)
    FIELD(eng::Handle<eng::Label>, m_MarkupText); // none: the one on this object
    FIELD(bool, m_ProcessKeywords) = false;

public:
    void SetText(std::string_view text); // its link actions go
    void SetText(std::string_view text, eng::Colour colour);
    std::string GetText() const;
    void SetColor(eng::Colour colour);
    eng::Colour GetColor() const; // white without a label
    eng::Label* GetLabel() const; // for sizes, pages and the like

    /// What a tap on a <link> does instead of showing the keyword's tooltip. Holds until the next text.
    void SetLinkAction(std::string_view linkId, std::function<void()> action);
    void ClearLinkActions();

    static void SetKeywordProcessor(IKeywordTextProcessor* processor); // none: texts stay as they are
    static constexpr eng::Colour OriginalLinkColor{1, 0.92156863f, 0.015686275f, 1};
    static inline eng::Colour DefaultLinkColor = OriginalLinkColor;
    static std::string FormatLink(
        std::string_view linkId, std::string_view label, eng::Colour colour = DefaultLinkColor);

private:
    void created() override;

    bool m_HasLinkActions = false;
    bool m_OriginalRaycastTarget = false; // whether the label took pointers before its first link action
};

} // namespace Corvane
