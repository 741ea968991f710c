#pragma once

#include "cards/screens/Upgradable.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// A slot of gear or a card, with its level and an arrow while the player can raise it.
class UpgradeTileWidget final : public ScreenWidget {
    DESCRIBED(UpgradeTileWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Block>, m_Frame); // coloured by the rarity
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Level);
    FIELD(eng::Handle<eng::Object>, m_UpgradeAvailable);
    FIELD(eng::Handle<eng::Object>, m_Selected);

public:
    void SetTarget(std::unique_ptr<Upgradable> target);
    void Refresh(bool canPay);
    void SetSelected(bool selected) { m_Selected->setActive(selected); }
    Upgradable& Target() const { return *m_Target; }

    eng::Notice<UpgradeTileWidget&> Clicked;

private:
    void created() override { m_Button->SetListener({this, &UpgradeTileWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(*this); }

    std::unique_ptr<Upgradable> m_Target;
};

} // namespace Corvane
