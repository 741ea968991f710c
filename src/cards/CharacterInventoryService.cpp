#include "cards/CharacterInventoryService.h"

#include "cards/CardMessages.h"
#include "cards/CharacterEquipData.h"
#include "cards/IGameAttributeProviderService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/GameRaritySetting.h"
#include "inventory/Invest.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "quests/IUserLevelService.h"

#include <algorithm>
#include <unordered_set>

namespace Corvane {

namespace {

const RegisterService<CharacterInventoryService> Registered;

constexpr int MostQuickLevels = 20; // of each piece at once

/// That the piece gives at a level, as the character's power counts it.
double PowerAt(const EquipmentSetting& gear, int level)
{
    if (gear.ItemAttributeData.empty())
        return 0;
    const ItemAttribute& first = gear.ItemAttributeData.front();
    return first.Sid->GeneratePower(level, first.V);
}

} // namespace

void CharacterInventoryService::OnStart(IContext&)
{
    std::unordered_set<int> saved; // also those of kinds that only another version has: they only sleep
    for (const ItemPointer& gem : UserData<GemInventory>().GetSavedItems())
        saved.insert(gem->ItemUID());
    UserData<CharacterEquipData>().KeepGems([&saved](int uid) { return saved.contains(uid); });
    Service<IInventoryController>().RegisterAnyItemChange(
        {this, &CharacterInventoryService::OnUnlockItemChanged});
}

// --- gear

EquipmentInventoryItem* CharacterInventoryService::FindEquipment(EquipmentSlotType slot) const
{
    for (const ItemPointer& item : Service<IInventoryController>().GetItems(ItemCategory::Equipment)) {
        const auto* gear = item->GetSettings<EquipmentSetting>();
        if (gear && gear->SlotType == slot)
            return static_cast<EquipmentInventoryItem*>(item.get());
    }
    return nullptr;
}

const EquipmentInventoryItem* CharacterInventoryService::GetEquipment(EquipmentSlotType slot) const
{
    return FindEquipment(slot);
}

int CharacterInventoryService::GetEquipmentLevel(EquipmentSlotType slot) const
{
    const EquipmentInventoryItem* gear = FindEquipment(slot);
    return gear ? gear->GetLevel() : 0;
}

ItemList CharacterInventoryService::GetEquipUpgradeCost(EquipmentSlotType slot) const
{
    const EquipmentInventoryItem* gear = FindEquipment(slot);
    return gear ? gear->GetSettings<EquipmentSetting>()->GetUpgradeCost(gear->GetLevel()) : ItemList();
}

bool CharacterInventoryService::CanUpgrade(EquipmentSlotType slot) const
{
    const ItemList cost = GetEquipUpgradeCost(slot);
    return !cost.empty() && Service<IInventoryController>().HasEnoughItems(cost);
}

bool CharacterInventoryService::AnyEquipmentUpgradeAvailable() const
{
    return std::ranges::any_of(
        AllEquipmentSlots, [this](EquipmentSlotType slot) { return CanUpgrade(slot); });
}

bool CharacterInventoryService::TryToUpgrade(EquipmentSlotType slot)
{
    GearPlan plan;
    if (EquipmentInventoryItem* gear = FindEquipment(slot))
        plan = {{{gear, 1}}, GetEquipUpgradeCost(slot)};
    return Upgrade(plan);
}

void CharacterInventoryService::QuickUpgrade()
{
    Upgrade(PlanQuickUpgrade());
}

/// Everything that the player can pay for, each piece in turn.
CharacterInventoryService::GearPlan CharacterInventoryService::PlanQuickUpgrade() const
{
    GearPlan plan;
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        if (EquipmentInventoryItem* gear = FindEquipment(slot))
            plan.Pieces.push_back({gear, 0});
    bool rises = true;
    for (int i = 0; i < MostQuickLevels && rises; ++i) {
        rises = false;
        for (GearPlan::Piece& piece : plan.Pieces) {
            const ItemList cost = piece.Gear->GetSettings<EquipmentSetting>()->GetUpgradeCost(
                piece.Gear->GetLevel() + piece.Levels);
            ItemList sum = plan.Price;
            sum.insert(sum.end(), cost.begin(), cost.end());
            MergeStackableItems(sum);
            if (cost.empty() || !Service<IInventoryController>().HasEnoughItems(sum))
                continue;
            plan.Price = std::move(sum);
            ++piece.Levels;
            rises = true;
        }
    }
    return plan;
}

bool CharacterInventoryService::Upgrade(const GearPlan& plan)
{
    std::vector<std::pair<ItemSettingsID, int>> steps; // each level of each piece
    const auto rise = [&] {
        std::vector<Upgraded> news;
        for (const GearPlan::Piece& piece : plan.Pieces)
            for (int i = 0; i < piece.Levels; ++i) {
                piece.Gear->AddLevel(1);
                Service<IInventoryController>().ItemChanged(*piece.Gear);
                steps.emplace_back(piece.Gear->GetSettingsID(), piece.Gear->GetLevel());
                news.push_back({UpgradeType::EQUIPMENT,
                    std::string(eng::nameOf(piece.Gear->GetSettings<EquipmentSetting>()->SlotType)),
                    piece.Gear->GetLevel()});
            }
        return news;
    };
    if (plan.Price.empty() || !Invest(Context(), plan.Price, {"upgrades", "gear"}, rise))
        return false;
    for (const auto& [gear, level] : steps)
        Messages::Publish(CardMessages::UNIT_CHARACTER_GEAR, gear, level);
    EquipmentChanged.tell();
    return true;
}

CharacterInventoryService::QuickUpgradeResult CharacterInventoryService::GetQuickUpgradeCost() const
{
    const GearPlan plan = PlanQuickUpgrade();
    QuickUpgradeResult result{.Coins = plan.Price.empty() ? 0 : plan.Price.front().Count};
    double power = 0;
    for (const GearPlan::Piece& piece : plan.Pieces) {
        const auto& gear = *piece.Gear->GetSettings<EquipmentSetting>();
        power += PowerAt(gear, piece.Gear->GetLevel() + piece.Levels) - PowerAt(gear, piece.Gear->GetLevel());
        result.Levels.emplace_back(gear.SlotType, piece.Levels);
    }
    result.Power = static_cast<int64_t>(power);
    return result;
}

// --- sets

EquipmentSetType CharacterInventoryService::GetEquipmentSet() const
{
    return UserData<CharacterEquipData>().GetSelectedSetType();
}

bool CharacterInventoryService::IsSetPurchased(EquipmentSetType type) const
{
    if (type != EquipmentSetType::SetE && type != EquipmentSetType::SetF)
        return true;
    const ItemSettingsID& key = type == EquipmentSetType::SetE
        ? Settings<EquipmentSettingCollection>().UnlockItemSlotE
        : Settings<EquipmentSettingCollection>().UnlockItemSlotF;
    return Service<IInventoryController>().GetItemsCountByID(key) > 0;
}

void CharacterInventoryService::ChangeEquipmentSet(EquipmentSetType type)
{
    UserData<CharacterEquipData>().SelectSet(type);
    GemsChanged();
    Messages::Publish(CardMessages::GEAR_SET);
}

void CharacterInventoryService::OnUnlockItemChanged(const ItemPointer& item, ItemChangeStatus status, int)
{
    if (status != ItemChangeStatus::DeleteItem)
        return;
    const auto closed
        = Settings<EquipmentSettingCollection>().GetEquipmentSetByUnlockItem(item->GetSettingsID());
    if (!closed)
        return;
    UserData<CharacterEquipData>().ClearSetGems(*closed);
    if (!IsSetPurchased(GetEquipmentSet()))
        UserData<CharacterEquipData>().SelectSet(EquipmentSetType::SetA);
    GemsChanged();
}

// --- gems

const GemInventoryItem* CharacterInventoryService::GetGem(int uid) const
{
    return dynamic_cast<const GemInventoryItem*>(Service<IInventoryController>().GetItem(uid).get());
}

bool CharacterInventoryService::IsExtraSocketPurchased(EquipmentSlotType slot) const
{
    for (const EquipmentSlotShop& shop : Settings<EquipmentSettingCollection>().Slots)
        if (shop.SlotType == slot)
            return Service<IInventoryController>().GetItemsCountByID(shop.SlotUnlockItemID) > 0;
    return false;
}

std::vector<int> CharacterInventoryService::GetEquippedGems(EquipmentSlotType slot) const
{
    const auto gems = UserData<CharacterEquipData>().GetSelectedSet().GetEquipmentSlot(slot).GetGems();
    std::vector<int> known(
        gems.begin(), IsExtraSocketPurchased(slot) ? gems.end() : gems.begin() + EquipmentSlot::Sockets);
    std::ranges::replace_if(known, [this](int uid) { return !GetGem(uid); }, -1);
    return known;
}

bool CharacterInventoryService::IsEquipmentFull(EquipmentSlotType slot) const
{
    return std::ranges::count(GetEquippedGems(slot), -1) == 0;
}

int CharacterInventoryService::GetEquipmentScore(EquipmentSlotType slot) const
{
    int score = 0;
    for (const int uid : GetEquippedGems(slot))
        if (const GemInventoryItem* gem = GetGem(uid))
            score += GetScore(*gem);
    return score;
}

bool CharacterInventoryService::IsAtLeast(const GemInventoryItem& gem, const GemInventoryItem& other)
{
    const auto* setting = dynamic_cast<const GameRaritySetting*>(other.GetRarity().GetSettings());
    return gem.GetRarity() == other.GetRarity() || (setting && setting->IsRarityBetter(gem.GetRarity()));
}

int CharacterInventoryService::GetScore(const GemInventoryItem& gem)
{
    const auto* rarity = dynamic_cast<const GameRaritySetting*>(gem.GetRarity().GetSettings());
    return rarity ? rarity->RarityScore : 0;
}

RaritySettingId CharacterInventoryService::GetEquipmentRarity(EquipmentSlotType slot) const
{
    const int score = GetEquipmentScore(slot);
    RaritySettingId reached;
    for (const EquipmentScoreRarity& step : Settings<EquipmentSettingCollection>().ScoreRarities)
        if (score >= step.Score)
            reached = step.Rarity;
    return reached;
}

std::string CharacterInventoryService::GetGemEquippedSetsLabel(int uid) const
{
    std::string label;
    for (const EquipmentSetType set : UserData<CharacterEquipData>().GetGemEquippedSets(uid)) {
        label += label.empty() ? "" : " ";
        label += static_cast<char>('A' + static_cast<int>(set));
    }
    return label;
}

void CharacterInventoryService::ToggleLock(int uid)
{
    const ItemPointer item = Service<IInventoryController>().GetItem(uid);
    auto* gem = dynamic_cast<GemInventoryItem*>(item.get());
    if (!gem)
        return;
    gem->SetLocked(!gem->IsLocked());
    Service<IInventoryController>().ItemChanged(*gem);
    EquipmentChanged.tell();
}

bool CharacterInventoryService::CanReplaceGem(int uid, int replacedUid) const
{
    const GemInventoryItem* gem = GetGem(uid);
    const GemInventoryItem* replaced = GetGem(replacedUid);
    if (!gem || !replaced)
        return false;
    return gem->GetSettingsID() == replaced->GetSettingsID()
        || std::ranges::none_of(GetEquippedGems(gem->GetEquipSlot()), [&](int other) {
               const GemInventoryItem* equipped = GetGem(other);
               return equipped && equipped->GetSettingsID() == gem->GetSettingsID();
           });
}

bool CharacterInventoryService::IsBetterGemEquipped(int uid) const
{
    const GemInventoryItem* gem = GetGem(uid);
    if (!gem || UserData<CharacterEquipData>().GetSelectedSet().IsGemEquipped(uid))
        return false;
    return std::ranges::any_of(GetEquippedGems(gem->GetEquipSlot()), [&](int other) {
        const GemInventoryItem* equipped = GetGem(other);
        return equipped && equipped->GetSettingsID() == gem->GetSettingsID() && IsAtLeast(*equipped, *gem);
    });
}

CharacterInventoryService::EquipResult CharacterInventoryService::TryToEquipGem(int uid)
{
    const GemInventoryItem* gem = GetGem(uid);
    if (!gem || UserData<CharacterEquipData>().GetSelectedSet().IsGemEquipped(uid))
        return EquipResult::NotBetter;
    bool hasItsKind = false;
    for (const int other : GetEquippedGems(gem->GetEquipSlot())) {
        const GemInventoryItem* equipped = GetGem(other);
        if (!equipped || equipped->GetSettingsID() != gem->GetSettingsID())
            continue;
        hasItsKind = true;
        if (!IsAtLeast(*gem, *equipped))
            continue;
        const bool isSame = gem->GetRarity() == equipped->GetRarity();
        ReplaceGem(uid, other);
        return isSame ? EquipResult::Replaced : EquipResult::ReplacedWorse;
    }
    if (hasItsKind)
        return EquipResult::NotBetter;
    if (IsEquipmentFull(gem->GetEquipSlot()))
        return EquipResult::Full;
    ReplaceGem(uid, -1);
    return EquipResult::Equipped;
}

std::vector<const GemInventoryItem*> CharacterInventoryService::GetSpareGems(
    std::optional<EquipmentSlotType> slot) const
{
    const auto& set = UserData<CharacterEquipData>().GetSelectedSet();
    std::vector<const GemInventoryItem*> gems;
    for (const ItemPointer& item : Service<IInventoryController>().GetItems(ItemCategory::Gem)) {
        const GemInventoryItem* gem = GetGem(item->ItemUID());
        if (gem && (!slot || gem->GetEquipSlot() == slot) && !set.IsGemEquipped(item->ItemUID()))
            gems.push_back(gem);
    }
    std::ranges::sort(gems, [](const auto* a, const auto* b) { return *b < *a; });
    return gems;
}

void CharacterInventoryService::PutGems(std::span<const GemMove> moves)
{
    for (const auto& [uid, replaced] : moves)
        if (const GemInventoryItem* gem = GetGem(uid))
            PutGem(*gem, replaced);
    GemsChanged();
}

bool CharacterInventoryService::PutGem(const GemInventoryItem& gem, int replacedUid)
{
    const EquipmentSlotType slot = gem.GetEquipSlot();
    auto& data = UserData<CharacterEquipData>();
    if (replacedUid == -1) {
        const auto gems = data.GetSelectedSet().GetEquipmentSlot(slot).GetGems();
        const std::span sockets(gems.data(), GetEquippedGems(slot).size());
        auto free = std::ranges::find(sockets, -1);
        if (free == sockets.end()) // one that sleeps makes room
            free = std::ranges::find_if(sockets, [this](int uid) { return !GetGem(uid); });
        if (free == sockets.end())
            return false;
        replacedUid = *free;
    }
    if (!data.ReplaceGem(slot, replacedUid, gem.ItemUID()))
        return false;
    Messages::Publish(CardMessages::GEM_EQUIP, gem.GetSettingsID());
    return true;
}

void CharacterInventoryService::ReplaceGem(int uid, int replacedUid)
{
    const GemInventoryItem* gem = GetGem(uid);
    if (gem && PutGem(*gem, replacedUid))
        GemsChanged();
}

void CharacterInventoryService::RemoveGem(int uid)
{
    const GemInventoryItem* gem = GetGem(uid);
    if (gem && UserData<CharacterEquipData>().ReplaceGem(gem->GetEquipSlot(), uid, -1))
        GemsChanged();
}

void CharacterInventoryService::GemsChanged()
{
    UserData<CharacterEquipData>().Save();
    Service<IGameAttributeProviderService>().RebuildAttributeProviders();
    EquipmentChanged.tell();
}

// --- what it does

void CharacterInventoryService::AddAttributes(IRegisterGroupAttributes& player) const
{
    const AttributeSettingId& score = Settings<EquipmentSettingCollection>().ScoreAttribute;
    const int playerLevel = Service<IUserLevelService>().GetLevel();
    for (const EquipmentSlotType slot : AllEquipmentSlots) {
        if (const EquipmentInventoryItem* item = FindEquipment(slot)) {
            const auto& gear = *item->GetSettings<EquipmentSetting>();
            player.RegisterGroupAttributes(gear.AttributeGroupId, gear.ItemAttributeData, item->GetLevel());
            if (score.IsValid(Report::Silent))
                player.RegisterGroupAttributes(gear.AttributeGroupId,
                    {{score, static_cast<double>(GetEquipmentScore(slot))}}, item->GetLevel());
        }
        for (const int uid : GetEquippedGems(slot))
            if (const GemInventoryItem* gem = GetGem(uid)) {
                const GemRarityInfo& info = gem->GetGemRarityInfo();
                player.RegisterGroupAttributes({info.GetAttrGroupId()}, info.ItemAttributeData, playerLevel);
            }
    }
}

} // namespace Corvane
