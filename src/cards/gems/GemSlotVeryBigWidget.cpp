#include "cards/gems/GemSlotVeryBigWidget.h"

#include "cards/CharacterInventoryService.h"
#include "cards/GemForge.h"
#include "cards/gems/GemRefineScreenData.h"
#include "framework/IContext.h"
#include "inventory/items/GemInventory.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

#include <algorithm>

namespace Corvane {

void GemSlotVeryBigWidget::Initialize(IContext& context)
{
    m_Context = &context;
    m_Gear = context.Services().Require<CharacterInventoryService>();
    m_EquipButton->SetListener({this, &GemSlotVeryBigWidget::OnEquipGem});
    m_RemoveButton->SetListener({this, &GemSlotVeryBigWidget::OnRemoveGem});
    m_RefineButton->SetListener({this, &GemSlotVeryBigWidget::OnRefineGem});
    m_LockButton->changed.add({this, &GemSlotVeryBigWidget::OnLock});
}

void GemSlotVeryBigWidget::SetGem(int uid)
{
    m_GemUid = uid;
    const GemInventoryItem* gem = m_Gear->GetGem(uid);
    object().setActive(gem);
    if (!gem)
        return;
    m_GemInfo->SetGem(uid);
    const std::string sets = m_Gear->GetGemEquippedSetsLabel(uid);
    const bool isEquipped = std::ranges::count(m_Gear->GetEquippedGems(gem->GetEquipSlot()), uid) > 0;
    const bool isUseless = m_Gear->IsBetterGemEquipped(uid);
    m_EquipButton->object().setActive(!isEquipped && !isUseless);
    m_RemoveButton->object().setActive(isEquipped);
    m_CantReplaceGemMessage->setActive(isUseless);
    m_RefineButton->object().setActive(GemForge(*m_Context).GetRefineCost(uid).has_value());
    m_LockButton->setSilently(gem->IsLocked());
    m_LockedSlotsText->SetText(sets.empty() ? "" : m_LockedSlotsTerm.GetTranslationFormatted(sets));
}

void GemSlotVeryBigWidget::OnEquipGem()
{
    const CharacterInventoryService::EquipResult result = m_Gear->TryToEquipGem(m_GemUid);
    if (result == CharacterInventoryService::EquipResult::Full)
        ReplaceWanted.tell();
    else
        m_Context->Services().Require<IFlyOverManager>()->Hint(
            m_EquipTexts.at(static_cast<size_t>(result)).GetTranslation());
}

void GemSlotVeryBigWidget::OnRemoveGem()
{
    m_Gear->RemoveGem(m_GemUid);
}

void GemSlotVeryBigWidget::OnLock(bool)
{
    m_Gear->ToggleLock(m_GemUid);
}

eng::Task<> GemSlotVeryBigWidget::RefineGem()
{
    const eng::Handle<GemSlotVeryBigWidget> self(this);
    const auto gem = std::make_shared<GemRefineScreenData>();
    gem->GemUid = m_GemUid;
    SceneryData data;
    data.Add(gem);
    co_await m_Context->Services()
        .Require<ISceneryService>()
        ->Show(m_Context->Settings().Require<GameScenerySettingCollection>()->GemRefine, data)
        .WaitForHide();
    if (self)
        Refined.tell(gem->GemUid);
}

} // namespace Corvane
