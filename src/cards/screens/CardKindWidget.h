#pragma once

#include "cards/BaseUnitSetting.h"
#include "core/ui/TextHandler.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Leads to the cards of one kind.
class CardKindWidget final : public eng::Component {
    DESCRIBED(CardKindWidget, eng::Component)
    FIELD(UnitCardType, m_UnitCardType) = UnitCardType::None; // none: the boosts that help everybody
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_Open); // seen while its cards are shown
    FIELD(eng::Handle<TextHandler>, m_UnlockedText); // how many of them the player has; may be none
    FIELD(eng::Handle<eng::Object>, m_CanRise); // seen while one of them can be raised

public:
    UnitCardType Type() const { return m_UnitCardType; }
    void SetOpen(bool open) const { m_Open->setActive(open); }
    void SetCanRise(bool canRise) const { m_CanRise->setActive(canRise); }
    void SetCounts(size_t unlocked, size_t all) const
    {
        m_UnlockedText->SetText(std::to_string(unlocked) + "/" + std::to_string(all));
    }
    eng::Notice<CardKindWidget&> Clicked;

private:
    void created() override { m_Button->SetListener({this, &CardKindWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(*this); }
};

} // namespace Corvane
