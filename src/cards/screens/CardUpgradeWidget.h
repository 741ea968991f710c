#pragma once

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "cards/screens/CardTileWidget.h"
#include "inventory/widgets/PriceListWidget.h"

namespace Corvane {

/// A bonus card that players can make better for good, with its price.
class CardUpgradeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(CardUpgradeWidget, ScreenWidget)
    FIELD(eng::Handle<CardTileWidget>, m_Card);
    FIELD(eng::Handle<TextHandler>, m_Rise); // what its price brings
    FIELD(eng::Handle<eng::Object>, m_MaxGroup); // it's as good as it can be
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);

public:
    void SetCard(const SettingsID<BonusAbilityAttributes>& card);
    void Refresh();
    eng::Notice<CardTileWidget&>& Clicked() { return m_Card->Clicked; }

private:
    void Initialize(IContext& context) override;
    void OnUpgradeClicked();
    void Upgrade();

    SettingsID<BonusAbilityAttributes> m_Setting;
};

} // namespace Corvane
