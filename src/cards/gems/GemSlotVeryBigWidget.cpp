#include "cards/gems/GemSlotVeryBigWidget.h"

#include "cards/CharacterInventoryService.h"
#include "cards/GemForge.h"
#include "cards/GemTexts.h"
#include "cards/gems/GemRefineScreenData.h"
#include "framework/IContext.h"
#include "inventory/items/GemInventory.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

#include <algorithm>

namespace Corvane {

void GemSlotVeryBigWidget::Initialize(IContext&)
{
    m_EquipButton->SetListener({this, &GemSlotVeryBigWidget::OnEquipGem});
    m_UselessButton->SetListener({this, &GemSlotVeryBigWidget::OnUseless});
    m_RemoveButton->SetListener({this, &GemSlotVeryBigWidget::OnRemoveGem});
    m_RefineButton->SetListener({this, &GemSlotVeryBigWidget::OnRefineGem});
    m_LockButton->changed.add({this, &GemSlotVeryBigWidget::OnLock});
}

void GemSlotVeryBigWidget::SetGem(int uid)
{
    auto& gear = Service<CharacterInventoryService>();
    m_GemUid = uid;
    const GemInventoryItem* gem = gear.GetGem(uid);
    object().setActive(gem);
    if (!gem)
        return;
    m_GemInfo->SetGem(uid);
    const std::string sets = gear.GetGemEquippedSetsLabel(uid);
    const bool isEquipped = std::ranges::count(gear.GetEquippedGems(gem->GetEquipSlot()), uid) > 0;
    const bool isUseless = gear.IsBetterGemEquipped(uid);
    m_EquipButton->object().setActive(!isEquipped && !isUseless);
    m_RemoveButton->object().setActive(isEquipped);
    m_UselessButton->object().setActive(isUseless);
    m_RefineButton->object().setActive(GemForge(Context()).GetRefineCost(uid).has_value());
    m_LockButton->setSilently(gem->IsLocked());
    m_LockedSlotsText->SetText(sets.empty() ? "" : m_LockedSlotsTerm.GetTranslationFormatted(sets));
}

void GemSlotVeryBigWidget::OnEquipGem()
{
    const CharacterInventoryService::EquipResult result
        = Service<CharacterInventoryService>().TryToEquipGem(m_GemUid);
    if (result == CharacterInventoryService::EquipResult::Full)
        ReplaceWanted.tell();
    else
        Service<IFlyOverManager>().Hint(m_EquipTexts.at(static_cast<size_t>(result)).GetTranslation());
}

void GemSlotVeryBigWidget::OnUseless()
{
    if (const GemInventoryItem* gem = Service<CharacterInventoryService>().GetGem(m_GemUid))
        Service<IFlyOverManager>().Hint(m_UselessText.GetTranslationFormatted(GetGearName(Context(), *gem)));
}

void GemSlotVeryBigWidget::OnRemoveGem()
{
    Service<CharacterInventoryService>().RemoveGem(m_GemUid);
    Service<IFlyOverManager>().Hint(m_RemovedText.GetTranslation());
}

void GemSlotVeryBigWidget::OnLock(bool)
{
    Service<CharacterInventoryService>().ToggleLock(m_GemUid);
}

eng::Task<> GemSlotVeryBigWidget::RefineGem()
{
    const eng::Handle<GemSlotVeryBigWidget> self(this);
    const auto gem = std::make_shared<GemRefineScreenData>();
    gem->GemUid = m_GemUid;
    SceneryData data;
    data.Add(gem);
    co_await Service<ISceneryService>()
        .Show(Settings<GameScenerySettingCollection>().GemRefine, data)
        .WaitForHide();
    if (self)
        Refined.tell(gem->GemUid);
}

} // namespace Corvane
