#pragma once

#include "cards/EquipmentSetting.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "ui/screens/IStandsFor.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// One piece of the character's gear, with its level and a dot for each socket. An arrow tells that it can be
/// made better.
class EquipmentWidget final : public ScreenWidget, public IInitializeWithContext, public IStandsFor {
    DESCRIBED(EquipmentWidget, ScreenWidget)
    FIELD(EquipmentSlotType, m_Slot) = EquipmentSlotType::Head;
    FIELD(eng::Handle<GuiButton>, m_GuiButton); // opens its page; may be none
    FIELD(eng::Handle<eng::Block>, m_Frame); // coloured by the rarities of its gems
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<TextHandler>, m_Level);
    FIELD(eng::Handle<eng::Object>, m_UpgradeAvailable);
    FIELD(std::vector<eng::Handle<eng::Block>>, m_Sockets); // each in the colour of its gem's rarity
    FIELD(eng::Handle<eng::Object>, m_SocketForSale); // in place of the last one until it is bought

public:
    void SetSlot(EquipmentSlotType slot);
    eng::Guid GetThing() const override;

private:
    void Initialize(IContext& context) override;
    void OnShow(bool isOnTop) override;
    void Refresh();
    void RefreshSockets();
    void OnClicked();

    int m_ShownLevel = -1; // -1: none yet
};

} // namespace Corvane
