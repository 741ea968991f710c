#include "cards/CharacterService.h"

#include "ads/IAnalyticGameService.h"
#include "cards/AvatarItemSettings.h"
#include "cards/CharacterEquipData.h"
#include "cards/IGameAttributeProviderService.h"
#include "cards/ShownCharacter.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CharacterInventory.h"
#include "quests/IUserLevelService.h"
#include "shop/ShopProductSettings.h"
#include "ui/sceneries/ISceneryService.h"

#include <algorithm>

namespace Corvane {

namespace {

const RegisterService<CharacterService> Registered;

} // namespace

void CharacterService::Initialize(IContext& context)
{
    m_SceneryService = context.Services().Require<ISceneryService>();
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_GameAttributeProviderService = context.Services().Require<IGameAttributeProviderService>();
    m_UserLevelService = context.Services().Require<IUserLevelService>();
    m_AnalyticService = context.Services().Require<IAnalyticGameService>();
    m_Wardrobe.Gained.add({this, &CharacterService::OnGained});
    m_Wardrobe.Lost.add({this, &CharacterService::OnLost});
}

void CharacterService::OnStart(IContext& context)
{
    m_CharacterSettingCollection = context.Settings().Require<CharacterSettingCollection>();
    m_CharacterEquipData = context.UserData().Require<CharacterEquipData>();
    OpenWardrobe(context);
    UserInventory& items = context.Services().Require<InventoryController>()->GetUserInventory();
    for (const CharacterSettingId& character : m_CharacterSettingCollection->GetAllSettingIds()) {
        const ItemSettingsID id(character.GetGuid());
        if (m_InventoryController->HasItem(id))
            continue;
        const ItemPointer item = items.AddItem({id, 0}).Item;
        if (!character->m_DefaultEquiped) {
            m_Wardrobe.SetNew(character, true);
            continue;
        }
        m_InventoryController->ClaimReward({{id}});
        m_CharacterEquipData->InitCharacterEquip(item->ItemUID());
        m_CharacterEquipData->Save();
    }
    ReplaceLostCharacters();
}

/// The default one stands in for who is lost, if the player has it.
void CharacterService::OpenWardrobe(IContext& context)
{
    std::vector<Wardrobe<CharacterSettingId>::Piece> pieces;
    for (const CharacterSettingId& id : m_CharacterSettingCollection->GetAllSettingIds())
        pieces.insert(
            id == m_CharacterSettingCollection->m_DefaultCharacterSettingsID ? pieces.begin() : pieces.end(),
            {id, ItemSettingsID(id.GetGuid()), id->m_NewNotificationSettingID});
    m_Wardrobe.Open(context, std::move(pieces));
}

// --- who is there

const CharacterInventoryItem* CharacterService::FindItem(const CharacterSettingId& character) const
{
    return dynamic_cast<const CharacterInventoryItem*>(
        m_InventoryController->GetFirstItemByID(ItemSettingsID(character.GetGuid())).get());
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

eng::Task<> CharacterService::ShowCharacter(CharacterSettingId character)
{
    const ShownCharacter shown(character);
    const CharacterSettingCollection& settings = *m_CharacterSettingCollection;
    co_await m_SceneryService->CloseTopScenery();
    co_await m_SceneryService->Show(settings.m_CharacterScenerySettingId, {shown}).WaitForShow();
    m_SceneryService->ShowUnder(settings.m_PlayerCharacterScenerySettingId, {shown});
}

void CharacterService::ReplaceLostCharacters()
{
    const CharacterSettingId other = m_Wardrobe.Choose({});
    if (other.IsEmpty())
        return;
    const int otherUid = FindItem(other)->ItemUID();
    bool replaced = false;
    for (const int uid : m_CharacterEquipData->GetAllEquippedCharacters()) {
        const ItemPointer item = m_InventoryController->GetItem(uid);
        if (!item || item->Category() != ItemCategory::Character || item->GetCount() < 1)
            replaced |= m_CharacterEquipData->ReplaceEquippedCharacterInAllSets(uid, otherUid);
    }
    if (replaced)
        m_CharacterEquipData->Save();
}

void CharacterService::OnGained(const CharacterSettingId& character)
{
    GivePremiumIcon(*character.operator->());
    TellGain(*character.operator->());
}

void CharacterService::OnLost(const CharacterSettingId& character)
{
    const bool wasChosen = IsEquipped(character);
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
