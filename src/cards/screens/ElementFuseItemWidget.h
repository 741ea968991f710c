#pragma once

#include "core/Locatable.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "inventory/InventoryIds.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Which upgrade currency the fusion is to begin with.
struct FusionSource final : Locatable {
    explicit FusionSource(ItemSettingsID currency)
        : Currency(std::move(currency))
    {
    }
    ItemSettingsID Currency;
};

/// A currency of card upgrades and an amount of it.
class ElementFuseItemWidget final : public ScreenWidget {
    DESCRIBED(ElementFuseItemWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Count);
    FIELD(eng::Handle<TextHandler>, m_Name); // this and the next two may be none
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_Selected);
    FIELD(eng::Colour, m_EnoughColour);
    FIELD(eng::Colour, m_LackingColour);

public:
    void SetData(const ItemSettingsID& currency, int count);
    void SetAffordable(bool affordable) { m_Count->SetColor(affordable ? m_EnoughColour : m_LackingColour); }
    void SetSelected(bool selected) { m_Selected->setActive(selected); }
    /// Grey while the player has none.
    void SetFaded(bool isFaded) { m_Icon->setColour(isFaded ? eng::rgb(0x6E6684) : eng::Colour()); }
    const eng::Image& Icon() const { return *m_Icon; }
    const ItemSettingsID& Currency() const { return m_Currency; }
    eng::Notice<ElementFuseItemWidget&> Clicked;

private:
    void created() override;
    void OnClicked() { Clicked.tell(*this); }

    ItemSettingsID m_Currency;
};

} // namespace Corvane
