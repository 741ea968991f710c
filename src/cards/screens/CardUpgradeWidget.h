#pragma once

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/screens/CardPreviewItemWidget.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class CardUpgradeService;

/// A bonus card that players can make better for good: with its price, or what is still missing.
class CardUpgradeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(CardUpgradeWidget, ScreenWidget)
    FIELD(eng::Handle<CardPreviewItemWidget>, m_Card);
    FIELD(eng::Handle<eng::Object>, m_CardName); // these two jump when it has become better
    FIELD(eng::Handle<eng::Object>, m_Description);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<TextHandler>, m_UnlockText);
    FIELD(LocalizedTermId, m_UnlockAtText); // {0}: the unit, {1}: its level that opens the card
    FIELD(eng::Handle<eng::Object>, m_MaxGroup); // it's as good as it can be
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);

public:
    void SetCard(const SettingsID<BonusAbilityAttributes>& card);
    void Refresh();
    eng::Notice<> Upgraded;

private:
    void Initialize(IContext& context) override;
    void OnUpgradeClicked();
    void PlayUpgrade() const;

    CardUpgradeService* m_CardUpgradeService = nullptr;
    SettingsID<BonusAbilityAttributes> m_Setting;
};

} // namespace Corvane
