#pragma once

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "cards/screens/CardTileWidget.h"
#include "engine/ui/Group.h"
#include "engine/ui/ScrollView.h"

namespace Corvane {

/// A card, and beside it all that it can still become.
class UpgradeCardsDetailWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(UpgradeCardsDetailWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup); // the row
    FIELD(eng::Handle<CardTileWidget>, m_Original);
    FIELD(eng::Handle<eng::Object>, m_UpgradesContent);
    FIELD(eng::Handle<CardTileWidget>, m_CardTemplate); // the next one is marked in the chosen row
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_UpgradeArrow); // while there is more to buy
    FIELD(eng::Handle<eng::Object>, m_MaxUpgradeMessage);
    FIELD(eng::Handle<GuiButton>, m_SelectButton); // over the row, until it is the chosen one

public:
    void SetData(const SettingsID<BonusAbilityAttributes>& card, bool isSelected);
    /// `overlap`: the share of the row that lies in the middle of the page. Away from there it is as pale as
    /// `unfocusedAlpha`.
    void SetFocus(float overlap, float unfocusedAlpha);
    void PlayUpgrade() const { m_Original->PlayUpgrade(); }
    eng::Notice<UpgradeCardsDetailWidget&> Clicked;

private:
    void Initialize(IContext& context) override;
    void OnClicked() { Clicked.tell(*this); }

    SettingsID<BonusAbilityAttributes> m_Card;
    int m_Tier = -1; // shown
};

} // namespace Corvane
