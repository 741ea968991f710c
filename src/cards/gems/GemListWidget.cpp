#include "cards/gems/GemListWidget.h"

#include "cards/CharacterInventoryService.h"
#include "framework/IContext.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void GemListWidget::Initialize(IContext&)
{
    if (m_GemGroups)
        m_GemGroups->changed.add({this, &GemListWidget::OnFilterChanged});
}

eng::Task<> GemListWidget::OnSetupBeforeShow(const DependencyLocator&)
{
    if (m_GemGroups)
        m_GemGroups->setSilently(0); // it would hide what is new since the last visit
    return eng::finished();
}

void GemListWidget::OnShow(bool)
{
    if (!m_GemGroups)
        return;
    std::vector<eng::DropDownOption> options(1);
    options[0].text = m_AllGemsText.GetTranslation();
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        if (const EquipmentInventoryItem* gear = Service<CharacterInventoryService>().GetEquipment(slot))
            options.emplace_back().text = gear->GetSettings()->GetItemName();
    m_GemGroups->setOptions(std::move(options));
}

void GemListWidget::OnFilterChanged(int)
{
    GuiButton::Rest(); // what the open list has covered wasn't meant
    FilterChanged.tell();
}

std::vector<GemItemWidget*> GemListWidget::SetGems(std::vector<int> uids)
{
    if (const int filter = m_GemGroups ? m_GemGroups->value() : 0; filter > 0)
        std::erase_if(uids, [&](int uid) {
            const GemInventoryItem* gem = Service<CharacterInventoryService>().GetGem(uid);
            return !gem || gem->GetEquipSlot() != AllEquipmentSlots[filter - 1];
        });
    auto tiles = PopulateChildWidgets(*m_Content, *m_GemTemplate, uids.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < uids.size(); ++i) {
        tiles[i]->SetGem(uids[i]);
        tiles[i]->Clicked.clear();
        tiles[i]->Clicked.add({this, &GemListWidget::OnGemClicked});
    }
    return tiles;
}

} // namespace Corvane
