#include "cards/CharacterService.h"

#include "ads/IAnalyticGameService.h"
#include "cards/AvatarItemSettings.h"
#include "cards/CharacterEquipData.h"
#include "cards/IGameAttributeProviderService.h"
#include "cards/ShownCharacter.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/InventoryController.h"
#include "inventory/SkinPrice.h"
#include "inventory/items/CharacterInventory.h"
#include "quests/IUserLevelService.h"
#include "ui/sceneries/ISceneryService.h"

#include <algorithm>

namespace Corvane {

namespace {

const RegisterService<CharacterService> Registered;

} // namespace

void CharacterService::Initialize(IContext&)
{
    m_Wardrobe.Gained.add({this, &CharacterService::OnGained});
    m_Wardrobe.Lost.add({this, &CharacterService::OnLost});
}

void CharacterService::OnStart(IContext& context)
{
    OpenWardrobe(context);
    UserInventory& items = context.Service<InventoryController>().GetUserInventory();
    for (const CharacterSettingId& character : Settings<CharacterSettingCollection>().GetAllSettingIds()) {
        const ItemSettingsID id(character.GetGuid());
        if (Service<IInventoryController>().HasItem(id))
            continue;
        const ItemPointer item = items.AddItem({id, 0}).Item;
        if (!character->m_DefaultEquiped) {
            m_Wardrobe.SetNew(character, true);
            continue;
        }
        Service<IInventoryController>().ClaimReward({{id}});
        UserData<CharacterEquipData>().InitCharacterEquip(item->ItemUID());
        UserData<CharacterEquipData>().Save();
    }
    ReplaceLostCharacters();
    for (const CharacterSettingId& character : Settings<CharacterSettingCollection>().GetAllSettingIds())
        if (IsOwned(character)) // perhaps since before there was an icon
            GivePremiumIcon(*character);
}

/// The default one stands in for who is lost, if the player has it.
void CharacterService::OpenWardrobe(IContext& context)
{
    std::vector<Wardrobe<CharacterSettingId>::Piece> pieces;
    for (const CharacterSettingId& id : Settings<CharacterSettingCollection>().GetAllSettingIds())
        pieces.insert(id == Settings<CharacterSettingCollection>().m_DefaultCharacterSettingsID
                ? pieces.begin()
                : pieces.end(),
            {id, ItemSettingsID(id.GetGuid()), id->m_NewNotificationSettingID});
    m_Wardrobe.Open(context, std::move(pieces));
}

// --- who is there

const CharacterInventoryItem* CharacterService::FindItem(const CharacterSettingId& character) const
{
    return dynamic_cast<const CharacterInventoryItem*>(
        Service<IInventoryController>().GetFirstItemByID(ItemSettingsID(character.GetGuid())).get());
}

CharacterSettingId CharacterService::GetEquippedCharacter() const
{
    const ItemPointer item
        = Service<IInventoryController>().GetItem(UserData<CharacterEquipData>().GetEquippedCharacter());
    return item && item->Category() == ItemCategory::Character
        ? CharacterSettingId(item->GetSettingsID().GetGuid())
        : Settings<CharacterSettingCollection>().m_DefaultCharacterSettingsID;
}

std::vector<CharacterSettingId> CharacterService::GetAllCharacters() const
{
    std::vector<CharacterSettingId> characters;
    const auto sortIndex = [](const CharacterSettingId& character) { return character->SortIndex; };
    for (const CharacterSettingId& character : Settings<CharacterSettingCollection>().GetAllSettingIds())
        characters.insert(
            std::ranges::upper_bound(characters, character->SortIndex, {}, sortIndex), character);
    return characters;
}

CharacterSettingId CharacterService::GetNeighbour(const CharacterSettingId& of, int steps) const
{
    std::vector<CharacterSettingId> characters = Settings<CharacterSettingCollection>().GetAllSettingIds();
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
    UserData<CharacterEquipData>().SetEquippedCharacter(item->ItemUID());
    UserData<CharacterEquipData>().Save();
    Service<IGameAttributeProviderService>().RebuildAttributeProviders();
}

eng::Task<> CharacterService::ShowCharacter(CharacterSettingId character)
{
    const ShownCharacter shown(character);
    const CharacterSettingCollection& settings = Settings<CharacterSettingCollection>();
    auto& sceneries = Service<ISceneryService>();
    co_await sceneries.CloseTopScenery();
    co_await sceneries.Show(settings.m_CharacterScenerySettingId, {shown}).WaitForShow();
    sceneries.ShowUnder(settings.m_PlayerCharacterScenerySettingId, {shown});
}

void CharacterService::ReplaceLostCharacters()
{
    auto& characterEquipData = UserData<CharacterEquipData>();
    const CharacterSettingId other = m_Wardrobe.Choose({});
    if (other.IsEmpty())
        return;
    const int otherUid = FindItem(other)->ItemUID();
    bool replaced = false;
    for (const int uid : characterEquipData.GetAllEquippedCharacters()) {
        const ItemPointer item = Service<IInventoryController>().GetItem(uid);
        if (!item) // only another version of the game has them
            continue;
        if (item->Category() != ItemCategory::Character || item->GetCount() < 1)
            replaced |= characterEquipData.ReplaceEquippedCharacterInAllSets(uid, otherUid);
    }
    if (replaced)
        characterEquipData.Save();
}

void CharacterService::OnGained(const CharacterSettingId& character)
{
    GivePremiumIcon(*character);
    TellGain(*character);
}

void CharacterService::OnLost(const CharacterSettingId& character)
{
    const bool wasChosen = IsEquipped(character);
    ReplaceLostCharacters();
    if (wasChosen)
        Service<IGameAttributeProviderService>().RebuildAttributeProviders();
}

void CharacterService::TellGain(const CharacterSetting& character) const
{
    const ShopProductSettingsId& product = character.m_ProductSettingsId;
    const ShopProductPriceTier* tier = product.IsEmpty() ? nullptr : product->GetPriceTier(0);
    const PriceReport price = ReportSkinPrice(tier);
    Service<IAnalyticGameService>().PurchaseSkin(
        SkinType::CHARACTER, character.GetName(), price.Currency, price.Value);
}

void CharacterService::GivePremiumIcon(const CharacterSetting& character)
{
    const ItemSettingsID icon(character.m_PremiumIcon.GetGuid());
    if (icon.IsEmpty() || Service<IInventoryController>().GetItemsCountByID(icon) > 0)
        return;
    Service<IInventoryController>().ClaimReward({{icon}});
}

// --- what it does

void CharacterService::AddAttributes(IRegisterGroupAttributes& player) const
{
    if (const CharacterSettingId character = GetEquippedCharacter(); !character.IsEmpty())
        player.RegisterGroupAttributes(
            character->m_AttributeProviderSetting, Service<IUserLevelService>().GetLevel());
}

AttributeProvider CharacterService::GetChange(const CharacterSettingId& character) const
{
    const int level = Service<IUserLevelService>().GetLevel();
    AttributeProvider change;
    change.Initialize(character->m_AttributeProviderSetting, level);
    for (const ItemAttribute& gone : GetEquippedCharacter()->m_AttributeProviderSetting.Attributes)
        change.AddPower(*gone.Sid, -gone.Sid->GeneratePower(level, gone.V));
    return change;
}

} // namespace Corvane
