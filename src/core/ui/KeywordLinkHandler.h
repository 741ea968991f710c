#pragma once

#include "engine/ui/PointerHandlers.h"

#include <functional>
#include <map>

namespace eng {
class Label;
class Rectangle;
}

namespace Corvane {

class IKeywordTooltipDisplay {
public:
    virtual void ShowTooltip(std::string_view keywordTag, eng::Rectangle& anchor)
        = 0; // as wide as the word, as high as its text

protected:
    ~IKeywordTooltipDisplay() = default;
};

/// Makes the links of the label beside it tappable. The rest of the text lets pointers through, perhaps to a
/// button below; a link doesn't press that.
class KeywordLinkHandler final : public eng::Component,
                                 public eng::PointerDownHandler,
                                 public eng::PointerClickHandler,
                                 public eng::PointerFilter {
    DESCRIBED(KeywordLinkHandler, eng::Component)
    FIELD(eng::Vec2, m_LinkPadding) { 8 }; // how far beside a link a finger still hits it, canvas units

public:
    static inline IKeywordTooltipDisplay* Display = nullptr; // for links without an action

    void SetLinkAction(std::string_view linkId, std::function<void()> action); // none removes it
    void ClearLinkActions() { m_LinkActions.clear(); }

    /// The link's index, -1 beside all of them. On a link wins over near one, and the nearest of those.
    int FindLink(eng::Vec2 screenPoint, const eng::Camera* camera) const;

    void pointerDown(eng::PointerData&) override { }
    void pointerClicked(eng::PointerData& pointer) override;
    bool takes(eng::Vec2 screenPoint, const eng::Camera* camera) const override;

private:
    void enabled() override;
    void disabled() override;
    eng::Rectangle& PositionAnchorAtLink(int link);

    eng::Handle<eng::Label> m_Text;
    eng::Handle<eng::Rectangle> m_LinkAnchor;
    eng::Vec4 m_OriginalRaycastPadding{0};
    std::map<std::string, std::function<void()>, std::less<>> m_LinkActions;
};

} // namespace Corvane
