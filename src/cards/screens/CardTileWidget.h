#pragma once

#include "abilities/bonus/screens/CardPreviewItemWidget.h"
#include "core/Lifecycle.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// A card of battles outside of them: one that its unit hasn't opened yet tells when it does.
class CardTileWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(CardTileWidget, ScreenWidget)
    FIELD(eng::Handle<CardPreviewItemWidget>, m_Card);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<TextHandler>, m_UnlockText);
    FIELD(LocalizedTermId, m_UnlockAtText); // {0}: the unit, {1}: its level that opens the card
    FIELD(eng::Handle<eng::Object>, m_SelectedGroup);
    FIELD(eng::Handle<GuiButton>, m_CardButton);
    FIELD(eng::Handle<eng::Object>, m_CardName); // these two jump when it has become better
    FIELD(eng::Handle<eng::Object>, m_Description);

public:
    void SetCard(const BonusAbilitySetting& card);
    void SetUpgrade(const BonusAbilitySetting& card, int tier); // what it would be there, open or not
    const BonusAbilitySettingId& GetCard() const { return m_Setting; }
    void SetSelected(bool selected) { m_SelectedGroup->setActive(selected); }
    void PlayUpgrade() const;
    eng::Notice<CardTileWidget&> Clicked;

private:
    void Initialize(IContext& context) override;
    void OnClicked() { Clicked.tell(*this); }

    BonusAbilitySettingId m_Setting;
};

} // namespace Corvane
