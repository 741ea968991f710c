#pragma once

#include "abilities/bonus/screens/CardPreviewItemWidget.h"
#include "engine/motion/Tweens.h"
#include "shop/IPurchaseService.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// A card that is offered: it comes face down, is turned, chosen, and flies away. All of it in real time, as
/// the battle stands.
class BonusAbilityRollItemWidget final : public ScreenWidget {
    DESCRIBED(BonusAbilityRollItemWidget, ScreenWidget)
    FIELD(eng::Handle<CardPreviewItemWidget>, m_CardView);
    FIELD(eng::Handle<eng::Object>, m_Body); // what moves; the widget itself keeps its place
    FIELD(eng::Handle<eng::Object>, m_BackGroup);
    FIELD(eng::Handle<eng::Object>, m_FrontGroup);
    FIELD(eng::Handle<eng::Object>, m_Selected); // the glow round a chosen card
    FIELD(eng::Handle<eng::Object>, m_Cover); // while another may be chosen: a tap on a word chooses its card
    FIELD(eng::Handle<eng::Object>, m_PriceGroup); // on cards that cost something
    FIELD(eng::Handle<eng::Image>, m_PriceIcon);
    FIELD(eng::Handle<TextHandler>, m_PriceText);
    FIELD(eng::Colour, m_PriceColor) = eng::rgb(0xFFFBF0);
    FIELD(eng::Colour, m_MissingPriceColor) = eng::rgb(0xFF9B85); // while the player has less
    FIELD(eng::Handle<GuiButton>, m_MainButton);
    FIELD(eng::Handle<GuiButton>, m_DetailsButton); // seen on the chosen card
    FIELD(float, m_SelectedRise) = 60; // how far a chosen card stands above the others, canvas units

public:
    eng::Notice<BonusAbilityRollItemWidget&> Clicked, DetailsWanted;

    /// Face down.
    void SetItem(const BonusAbilitySettingId& card);
    const BonusAbilitySettingId& GetCard() const { return m_Card; }
    bool IsRevealed() const { return m_IsRevealed; }
    void SetSelected(bool selected);
    void SetPrice(const IPurchaseService::PriceLabel& price); // an empty one: none

    void PlayAppear(double delay); // out of the middle of all cards
    void PlayRevealFlip(double delay);
    void PlayRerollFlip(const BonusAbilitySettingId& card); // over, and back as another card
    void PlayIdleShake(); // once: "turn me"
    void PlayFlight(eng::Vec3 to, double delay, float seconds); // and is gone
    void PlayDisappear();

private:
    void created() override;
    void OnClicked() { Clicked.tell(*this); }
    void OnDetailsClicked() { DetailsWanted.tell(*this); }
    void Show(const BonusAbilitySettingId& card);
    void ShowSide(bool front);
    void Flip(const eng::Sequence& sequence, std::function<void()> atTheEdge) const;

    BonusAbilitySettingId m_Card;
    bool m_IsRevealed = false;
};

} // namespace Corvane
