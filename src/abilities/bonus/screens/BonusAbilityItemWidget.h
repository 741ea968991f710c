#pragma once

#include "abilities/bonus/screens/CardPreviewItemWidget.h"
#include "core/Lifecycle.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class BonusAbilityService;

/// A card in a list: a small picture that opens its details.
class BonusAbilityItemWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BonusAbilityItemWidget, ScreenWidget)
    FIELD(std::vector<eng::Handle<eng::Block>>, m_RarityBlocks);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_ItemName); // may be none
    FIELD(eng::Handle<TextHandler>, m_Count); // how often the run has taken it, from twice; may be none
    FIELD(eng::Handle<TextHandler>, m_Effect); // what each one does, and did; may be none
    FIELD(LocalizedTermId, m_DeedsText); // {0}: what it has brought in this run
    FIELD(eng::Handle<GuiButton>, m_MainButton);

public:
    void Initialize(IContext& context) override;
    void SetBonusAbility(const BonusAbilitySetting& card);

private:
    void SelectItem();
    std::string GetEffect(const BonusAbilitySetting& card) const;

    BonusAbilityService* m_BonusAbilityService = nullptr; // none outside of battles
    BonusAbilitySettingId m_SelectedBonusAbility;
};

} // namespace Corvane
