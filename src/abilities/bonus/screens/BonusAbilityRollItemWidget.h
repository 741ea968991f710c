#pragma once

#include "abilities/bonus/screens/BonusAbilityCardView.h"
#include "engine/motion/Tween.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// A card that is offered: it lies face down, is turned, chosen, and flies away. All of it in real time, as
/// the battle stands.
class BonusAbilityRollItemWidget final : public ScreenWidget {
    DESCRIBED(BonusAbilityRollItemWidget, ScreenWidget)
    FIELD(eng::Handle<BonusAbilityCardView>, m_CardView);
    FIELD(eng::Handle<eng::Object>, m_Body); // what moves; the widget itself keeps its place
    FIELD(eng::Handle<eng::Object>, m_BackGroup);
    FIELD(eng::Handle<eng::Object>, m_FrontGroup);
    FIELD(eng::Handle<eng::Object>, m_Selected); // the glow round a chosen card
    FIELD(eng::Handle<eng::Object>, m_PriceGroup); // on cards that cost something; may be none
    FIELD(eng::Handle<GuiButton>, m_MainButton);
    FIELD(float, m_SelectedRise) = 60; // how far a chosen card stands above the others, canvas units

public:
    eng::Notice<BonusAbilityRollItemWidget&> Clicked;

    /// Face down.
    void SetItem(const BonusAbilitySettingId& card, int upgradeTier);
    const BonusAbilitySettingId& GetCard() const { return m_Card; }
    bool IsRevealed() const { return m_IsRevealed; }
    void SetSelected(bool selected);
    void SetCosts(bool costs);

    void PlayRevealFlip(double delay);
    /// Over, and back as another card.
    void PlayRerollFlip(const BonusAbilitySettingId& card, int upgradeTier);
    void PlayFlight(eng::Vec3 to, double delay, float seconds); // and is gone
    void PlayDisappear();

private:
    void created() override;
    void OnClicked() { Clicked.tell(*this); }
    void ShowSide(bool front);
    void Flip(const eng::Sequence& sequence, std::function<void()> atTheEdge) const;

    BonusAbilitySettingId m_Card;
    bool m_IsRevealed = false;
};

} // namespace Corvane
