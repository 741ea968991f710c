#pragma once

#include "abilities/attributes/ElementWidget.h"
#include "cards/CardIds.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "inventory/widgets/RarityPips.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// The card of a hero, weapon or trap, wherever one appears. Each of its parts may be none.
class BasicCardWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BasicCardWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_CardName);
    FIELD(eng::Handle<TextHandler>, m_CardLevel);
    FIELD(eng::Handle<eng::Image>, m_CardIcon);
    FIELD(eng::Handle<eng::Block>, m_CardFrame); // coloured by the rarity
    FIELD(eng::Handle<RarityPips>, m_Pips);
    FIELD(eng::Handle<ElementWidget>, m_CardElementIcon);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // while the player hasn't unlocked it
    FIELD(eng::Handle<GuiButton>, m_Button);

public:
    void SetCard(const UnitSettingId& unit);
    const UnitSettingId& GetCard() const { return m_Card; }
    eng::Notice<BasicCardWidget&> Clicked;

private:
    void Initialize(IContext& context) override;
    void OnClicked() { Clicked.tell(*this); }

    UnitSettingId m_Card;
};

} // namespace Corvane
