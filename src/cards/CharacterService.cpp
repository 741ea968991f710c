#include "cards/CharacterService.h"

#include "ads/IAnalyticGameService.h"
#include "cards/AvatarItemSettings.h"
#include "cards/CharacterEquipData.h"
#include "cards/IGameAttributeProviderService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CharacterInventory.h"
#include "quests/IUserLevelService.h"
#include "shop/ShopProductSettings.h"
#include "ui/badges/INewNotificationService.h"

#include <algorithm>

namespace Corvane {

namespace {

const RegisterService<CharacterService> Registered;

} // namespace

void CharacterService::Initialize(IContext& context)
{
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_GameAttributeProviderService = context.Services().Require<IGameAttributeProviderService>();
    m_UserLevelService = context.Services().Require<IUserLevelService>();
    m_AnalyticService = context.Services().Require<IAnalyticGameService>();
}

void CharacterService::OnStart(IContext& context)
{
    m_CharacterSettingCollection = context.Settings().Require<CharacterSettingCollection>();
    m_CharacterEquipData = context.UserData().Require<CharacterEquipData>();
    m_InventoryController->RegisterCategoryChange(
        ItemCategory::Character, {this, &CharacterService::OnCharacterChanged});

    auto& badges = *context.Services().Require<INewNotificationService>();
    UserInventory& items = context.Services().Require<InventoryController>()->GetUserInventory();
    for (const CharacterSettingId& character : m_CharacterSettingCollection->GetAllSettingIds()) {
        const ItemSettingsID id(character.GetGuid());
        if (m_InventoryController->HasItem(id))
            continue;
        const ItemPointer item = items.AddItem({id, 0}).Item;
        if (!character->m_DefaultEquiped) {
            if (!character->m_NewNotificationSettingID.IsEmpty())
                badges.AddNotification(character->m_NewNotificationSettingID);
            continue;
        }
        m_InventoryController->ClaimReward({{id}});
        m_CharacterEquipData->InitCharacterEquip(item->ItemUID());
        m_CharacterEquipData->Save();
    }
    ReplaceLostCharacters();
}

void CharacterService::OnFinish(IContext&)
{
    m_InventoryController->UnRegisterCategoryChange(
        ItemCategory::Character, {this, &CharacterService::OnCharacterChanged});
}

// --- who is there

const CharacterInventoryItem* CharacterService::FindItem(const CharacterSettingId& character) const
{
    return dynamic_cast<const CharacterInventoryItem*>(
        m_InventoryController->GetFirstItemByID(ItemSettingsID(character.GetGuid())).get());
}

bool CharacterService::IsOwned(const CharacterSettingId& character) const
{
    const CharacterInventoryItem* item = FindItem(character);
    return item && item->IsOwned();
}

CharacterSettingId CharacterService::GetEquippedCharacter() const
{
    const ItemPointer item = m_InventoryController->GetItem(m_CharacterEquipData->GetEquippedCharacter());
    return item && item->Category() == ItemCategory::Character
        ? CharacterSettingId(item->GetSettingsID().GetGuid())
        : m_CharacterSettingCollection->m_DefaultCharacterSettingsID;
}

std::vector<CharacterSettingId> CharacterService::GetAllCharacters() const
{
    std::vector<CharacterSettingId> characters;
    const auto sortIndex = [](const CharacterSettingId& character) { return character->SortIndex; };
    for (const CharacterSettingId& character : m_CharacterSettingCollection->GetAllSettingIds())
        characters.insert(
            std::ranges::upper_bound(characters, character->SortIndex, {}, sortIndex), character);
    return characters;
}

CharacterSettingId CharacterService::GetNeighbour(const CharacterSettingId& of, int steps) const
{
    std::vector<CharacterSettingId> characters = m_CharacterSettingCollection->GetAllSettingIds();
    std::erase_if(characters, [](const CharacterSettingId& character) { return character->m_Locked; });
    if (characters.empty())
        return of;
    const auto count = std::ssize(characters);
    const auto place = std::ranges::find(characters, of) - characters.begin();
    const auto start = place == count ? -1 : place; // somebody else comes before the first one
    return characters[static_cast<size_t>((start + steps + count) % count)];
}

// --- who is chosen

void CharacterService::EquipCharacter(const CharacterSettingId& character)
{
    const CharacterInventoryItem* item = FindItem(character);
    if (!item)
        return;
    m_CharacterEquipData->SetEquippedCharacter(item->ItemUID());
    m_CharacterEquipData->Save();
    m_GameAttributeProviderService->RebuildAttributeProviders();
}

const CharacterInventoryItem* CharacterService::FindOwned() const
{
    if (IsOwned(m_CharacterSettingCollection->m_DefaultCharacterSettingsID))
        return FindItem(m_CharacterSettingCollection->m_DefaultCharacterSettingsID);
    for (const CharacterSettingId& character : m_CharacterSettingCollection->GetAllSettingIds())
        if (IsOwned(character))
            return FindItem(character);
    return nullptr;
}

void CharacterService::ReplaceLostCharacters()
{
    const CharacterInventoryItem* other = FindOwned();
    if (!other)
        return;
    bool replaced = false;
    for (const int uid : m_CharacterEquipData->GetAllEquippedCharacters()) {
        const ItemPointer item = m_InventoryController->GetItem(uid);
        if (!item || item->Category() != ItemCategory::Character || item->GetCount() < 1)
            replaced |= m_CharacterEquipData->ReplaceEquippedCharacterInAllSets(uid, other->ItemUID());
    }
    if (replaced)
        m_CharacterEquipData->Save();
}

void CharacterService::OnCharacterChanged(const ItemPointer& item, ItemChangeStatus status, int)
{
    const auto* character = item->GetSettings<CharacterSetting>();
    if (character && (status == ItemChangeStatus::IncreasedCount || status == ItemChangeStatus::NewItem)) {
        GivePremiumIcon(*character);
        TellGain(*character);
    }
    if (status != ItemChangeStatus::DecreasedCount || item->GetCount() > 0)
        return;
    const bool wasChosen = m_CharacterEquipData->GetEquippedCharacter() == item->ItemUID();
    ReplaceLostCharacters();
    if (wasChosen)
        m_GameAttributeProviderService->RebuildAttributeProviders();
}

void CharacterService::TellGain(const CharacterSetting& character) const
{
    const ShopProductSettingsId& product = character.m_ProductSettingsId;
    const ShopProductPriceTier* tier = product.IsEmpty() ? nullptr : product->GetPriceTier(0);
    const PriceReport price = tier ? ReportPrice(*tier) : PriceReport();
    m_AnalyticService->PurchaseSkin(SkinType::CHARACTER, character.GetName(), price.Currency, price.Value);
}

void CharacterService::GivePremiumIcon(const CharacterSetting& character)
{
    const ItemSettingsID icon(character.m_PremiumIcon.GetGuid());
    if (icon.IsEmpty() || m_InventoryController->GetItemsCountByID(icon) > 0)
        return;
    m_InventoryController->ClaimReward({{icon}});
}

// --- what it does

void CharacterService::AddAttributes(IRegisterGroupAttributes& player) const
{
    if (const CharacterSettingId character = GetEquippedCharacter(); !character.IsEmpty())
        player.RegisterGroupAttributes(character->m_AttributeProviderSetting, m_UserLevelService->GetLevel());
}

std::string CharacterService::GetCharacterSkillDescription(const CharacterSettingId& character) const
{
    const ItemAttributes& attributes = character->m_AttributeProviderSetting.Attributes;
    if (attributes.empty() || !character->m_OverridedPowerDescription.HasValidTermId())
        return {};
    const AttributeSettings& first = *attributes.front().Sid.operator->();
    return character->m_OverridedPowerDescription.GetTranslationFormatted(
        first.FormatData(first.GetDisplayPower(attributes.front().V), 1, {}));
}

} // namespace Corvane
