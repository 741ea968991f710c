#include "cards/gems/EquipmentWidget.h"

#include "cards/CharacterInventoryService.h"
#include "cards/gems/CharacterGemItemEquipScreenData.h"
#include "core/ui/ImageExtensions.h"
#include "engine/motion/Tweens.h"
#include "framework/IContext.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void EquipmentWidget::Initialize(IContext&)
{
    if (m_GuiButton)
        m_GuiButton->SetListener({this, &EquipmentWidget::OnClicked});
}

void EquipmentWidget::OnShow(bool)
{
    m_ShownLevel = -1;
    Follow(Service<CharacterInventoryService>().EquipmentChanged, {this, &EquipmentWidget::Refresh});
}

void EquipmentWidget::SetSlot(EquipmentSlotType slot)
{
    m_Slot = slot;
    m_ShownLevel = -1;
    Refresh();
}

eng::Guid EquipmentWidget::GetThing() const
{
    const EquipmentInventoryItem* gear = Service<CharacterInventoryService>().GetEquipment(m_Slot);
    return gear ? gear->GetSettingsID().GetGuid() : eng::Guid();
}

void EquipmentWidget::Refresh()
{
    const auto& worn = Service<CharacterInventoryService>();
    const EquipmentInventoryItem* gear = worn.GetEquipment(m_Slot);
    if (!gear)
        return;
    if (const RaritySettingId rarity = worn.GetEquipmentRarity(m_Slot); rarity.IsValid())
        m_Frame->setHue(rarity->Hue);
    eng::detach(LoadSprite(m_Image, gear->GetSettings()->ItemIcon()));
    m_Level->SetText(std::to_string(gear->GetLevel()));
    m_UpgradeAvailable->setActive(worn.CanUpgrade(m_Slot));
    RefreshSockets();
    if (m_ShownLevel >= 0 && gear->GetLevel() > m_ShownLevel) {
        eng::tween::complete(object());
        eng::tween::punchScale(object(), eng::Vec3(0.14f), 0.35);
    }
    m_ShownLevel = gear->GetLevel();
}

void EquipmentWidget::RefreshSockets()
{
    const auto& worn = Service<CharacterInventoryService>();
    const std::vector<int> gems = worn.GetEquippedGems(m_Slot);
    m_SocketForSale->setActive(gems.size() < m_Sockets.size());
    for (size_t i = 0; i < m_Sockets.size(); ++i) {
        m_Sockets[i]->object().setActive(i < gems.size());
        const GemInventoryItem* gem = i < gems.size() ? worn.GetGem(gems[i]) : nullptr;
        m_Sockets[i]->setHue(gem ? gem->GetRarity()->Hue : "night");
    }
}

void EquipmentWidget::OnClicked()
{
    CharacterGemItemEquipScreenData data;
    data.Slot = m_Slot;
    Service<ISceneryService>().Show(
        Settings<GameScenerySettingCollection>().CharacterGemItemEquipScreen, {data});
}

} // namespace Corvane
