/*
 * Turns what the player has won into strength, working only through the game's services and
 * keeping no state but the context. Rewards are taken by the claiming and chest methods; the two
 * spending methods take none, so a caller runs those first. Spend builds a list of purchases with
 * Upgrades and goes through it round after round until a round buys nothing. FollowAdvice instead
 * asks the advisor for one step at a time and carries it out with Follow. Both begin with
 * RiseInLevel, and both reach UpgradeBonus, which fuses lower elements into missing ones before it
 * pays.
 */
#include "designer/Steward.h"

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/loot/ChestService.h"
#include "cards/CardService.h"
#include "cards/CardUpgradeService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/ElementFusionService.h"
#include "cards/estimates/BestGems.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/UnitInventory.h"
#include "minigames/core/MiniGamesService.h"
#include "quests/UserLevelService.h"
#include "quests/system/QuestSystemService.h"
#include "settings/SettingsManager.h"

namespace Corvane {

void Steward::OpenChestsOf(const StageSettingId& stage) const
{
    auto& rewards = Service<StageRewards>();
    // Only chests in the Unlocked state are taken, so a stage has to be recorded as won before
    // this call has anything to find.
    for (const StageClearRewardType chest : AllChests)
        if (rewards.GetStageClearRewardState(stage, chest) == StageClearRewardState::Unlocked)
            rewards.TakeStageReward(stage, chest);
    for (const StageDifficulty difficulty : {StageDifficulty::Common, StageDifficulty::Epic})
        rewards.TakeActReward(Service<StoryActs>().GetActFromStage(stage, difficulty));
}

void Steward::ClaimQuests() const
{
    for (BaseMiniGameBehaviour* game : Service<MiniGamesService>().GetRunning())
        game->SetScreenOpenData(); // their quests are behind it
    for (const auto& id : SettingsManager::Get<QuestSystemVendorSettingCollection>()->GetAllSettingIds()) {
        QuestVendor& vendor = Service<QuestSystemService>().GetVendor(id);
        vendor.Update({});
        for (const Quest* quest : vendor.GetQuests())
            vendor.ClaimReward(quest->SettingsId());
        for (size_t i = 0; i < vendor.Settings().Rewards.size(); ++i)
            vendor.ClaimBigReward(i);
    }
}

void Steward::OpenChests() const
{
    auto& inventory = Service<IInventoryController>();
    for (const ItemPointer& chest : inventory.GetItems(ItemCategory::Chest, true))
        for (int left = chest->GetCount(); left > 0; --left) {
            inventory.Consume(chest->ItemUID(), 1);
            Service<ChestService>().CollectReward(
                ChestSettingId(chest->GetSettingsID().GetGuid()), ChestService::Nested::Open);
        }
}

void Steward::RiseInLevel() const
{
    // Several levels can wait at once, so this goes on until none is left to announce.
    while (Service<UserLevelService>().HasLevelToAnnounce())
        Service<UserLevelService>().ProcessLevelUp();
}

std::vector<int> Steward::Weapons() const
{
    auto& cards = Service<CardService>();
    std::vector<int> weapons = cards.GetCompleteCardList(UnitCardType::Weapon, CardService::Unlocked::Only);
    // "Oldest" means the lowest unlock level. The sort isn't stable, so weapons with the same
    // unlock level come in no promised order.
    std::ranges::sort(weapons, {}, [&cards](int uid) { return cards.GetUnitSettingsID(uid)->m_UnlockLevel; });
    return weapons;
}

void Steward::TakeBetterWeapon() const
{
    auto& cards = Service<CardService>();
    // An empty id means that there is nothing better, and the hand stays as it is. The answer
    // names a setting while Equip wants the uid of an owned item, hence the lookup.
    if (const UnitSettingId weapon = cards.GetBetterWeapon(); !weapon.IsEmpty())
        cards.Equip(cards.GetCard(weapon)->ItemUID());
}

int Steward::Spend(Means first) const
{
    RiseInLevel();
    for (const ItemPointer& gem : Service<IInventoryController>().GetItems(ItemCategory::Gem))
        Service<CharacterInventoryService>().TryToEquipGem(gem->ItemUID());
    constexpr int MostRounds = 1000; // data may sell something for nothing
    // count_if calls its predicate once for each element, so counting is what does the buying: one
    // try for each purchase in a round. The list is built anew each time, so it follows what
    // earlier rounds changed.
    const auto buy = [this](Means of) {
        return static_cast<int>(
            std::ranges::count_if(Upgrades(of), [](const Purchase& upgrade) { return upgrade(); }));
    };
    int all = 0, bought = 1;
    // bought starts at 1 only to let the first round in. With Weapon as first, a round that finds
    // no weapon step to pay tries the whole list; if that buys something, the next round asks for
    // the weapon again. Only a round in which both come to 0 ends the loop.
    for (int round = 0; round < MostRounds && bought > 0; ++round) {
        bought = buy(first);
        // When first is All, the fallback would just repeat the list that has failed.
        if (bought == 0 && first != Means::All)
            bought = buy(Means::All);
        all += bought;
    }
    return all;
}

int Steward::FollowAdvice(bool bringsWeapon) const
{
    RiseInLevel();
    int bought = 0;
    auto& castle = Service<CastleSkinService>();
    while (castle.CanUpgradeCastle() && castle.UpgradeCastle())
        ++bought;
    constexpr int Most = 500; // data may sell something for nothing
    // One step for each piece of advice, which is asked for again because the last step may have
    // changed it. Missing advice, a price that can't be paid or a step that fails ends the loop;
    // going on after a failure could bring the same advice again.
    for (int i = 0; i < Most; ++i) {
        const std::optional<UpgradeAdvice> advice = Service<IUpgradeAdvisor>().GetAdvice(bringsWeapon);
        if (!advice || !advice->CanPay || !Follow(*advice))
            break;
        ++bought;
    }
    // Boosts are one kind of bonus ability among others, and the cast skips the rest. Each boost
    // gets at most one step in a call, after the advice has had first claim on the means.
    for (const auto& card : SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds())
        if (const auto* boost = dynamic_cast<const BonusAbilityAttributes*>(card.GetSettings()))
            bought += UpgradeBonus(*boost);
    return bought;
}

bool Steward::Follow(const UpgradeAdvice& advice) const
{
    auto& cards = Service<CardService>();
    auto& gear = Service<CharacterInventoryService>();
    switch (advice.Kind) {
    // This case and Jewels report success without an answer from their services, so they count as
    // bought in FollowAdvice. Should the same advice keep coming, its limit of 500 steps is what
    // stops it.
    case UpgradeKind::OtherWeapon:
        cards.Equip(cards.GetCard(UnitSettingId(advice.Thing))->ItemUID());
        return true;
    case UpgradeKind::Jewels:
        Service<BestGems>().Equip();
        return true;
    case UpgradeKind::Card:
        return cards.LevelUp(cards.GetCard(UnitSettingId(advice.Thing))->ItemUID());
    case UpgradeKind::Gear:
        // The upgrade is part of the condition, so any_of stops at the first slot that holds the
        // advised item and could be upgraded. If two slots hold the same item, one piece of advice
        // still pays for one step only.
        return std::ranges::any_of(AllEquipmentSlots, [&](EquipmentSlotType slot) {
            const auto* item = gear.GetEquipment(slot);
            return item && item->GetSettingsID().GetGuid() == advice.Thing && gear.TryToUpgrade(slot);
        });
    case UpgradeKind::CastleSkill:
        return Service<CastleSkillService>().Upgrade(advice.Thing);
    case UpgradeKind::WallSkill:
        return Service<WallSkillService>().Upgrade(advice.Thing);
    case UpgradeKind::Wall:
        return Service<WallSkinService>().UpgradeWall();
    }
    return false;
}

// Nothing is bought here: each entry checks and pays when it is called. The order of the list
// decides who gets at the means first in a round: weapon, heroes, traps, wall, then what serves
// all. The entries hold references to services and cards, so they are meant to be used at once and
// not kept.
std::vector<Steward::Purchase> Steward::Upgrades(Means of) const
{
    std::vector<Purchase> all;
    for (const auto& [kind, means] : {std::pair(UnitCardType::Weapon, Means::Weapon),
             std::pair(UnitCardType::Hero, Means::Heroes), std::pair(UnitCardType::Trap, Means::Traps)})
        if (of == Means::All || of == means)
            AddCards(kind, all);
    if (of == Means::All || of == Means::Wall)
        AddWall(all);
    if (of == Means::All)
        AddWhatHelpsAll(all);
    return all;
}

void Steward::AddCards(UnitCardType kind, std::vector<Purchase>& all) const
{
    auto& cards = Service<CardService>();
    for (const int uid : kind == UnitCardType::Weapon
            ? std::vector{cards.GetEquipped()}
            : cards.GetCompleteCardList(kind, CardService::Unlocked::Only)) {
        const UnitInventoryItem& card = *cards.GetCard(uid);
        // The level is read when the purchase runs, not when the list is made, so the check for
        // the highest level also holds if the entry is called repeatedly. The card is held by
        // reference and has to outlive the list.
        all.emplace_back([&cards, &card, uid] {
            return !card.GetSettings<BaseUnitSetting>()->ReachedMaxLevel(card.GetLevel())
                && cards.LevelUp(uid);
        });
        for (const auto& bonus :
            Service<CardUpgradeService>().GetCards(UnitSettingId(card.GetSettingsID().GetGuid())))
            all.emplace_back([this, bonus] { return UpgradeBonus(*bonus); });
    }
}

void Steward::AddWall(std::vector<Purchase>& all) const
{
    auto& wall = Service<WallSkinService>();
    all.emplace_back([&wall] { return wall.CanUpgradeWall() && wall.UpgradeWall(); });
    auto& skills = Service<WallSkillService>();
    for (const WallSkillSettingId& skill : skills.GetAllSkills())
        all.emplace_back([&skills, skill] { return skills.Upgrade(skill.GetGuid()); });
}

void Steward::AddWhatHelpsAll(std::vector<Purchase>& all) const
{
    auto& gear = Service<CharacterInventoryService>();
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        all.emplace_back([&gear, slot] { return gear.CanUpgrade(slot) && gear.TryToUpgrade(slot); });
    auto& castle = Service<CastleSkinService>();
    all.emplace_back([&castle] { return castle.CanUpgradeCastle() && castle.UpgradeCastle(); });
    auto& skills = Service<CastleSkillService>();
    for (const CastleSkillSettingId& skill : skills.GetAllSkills())
        all.emplace_back([&skills, skill] {
            // Asked at the time of the purchase, so a skill that an earlier entry of the same
            // round has unlocked can be had in that round.
            return skills.GetLook(skill.GetGuid()).IsUnlocked && skills.Upgrade(skill.GetGuid());
        });
}

bool Steward::UpgradeBonus(const BonusAbilityAttributes& card) const
{
    auto& bonuses = Service<CardUpgradeService>();
    // For a locked card nothing is fused, or elements would be used up for a step that can't be
    // had yet. Upgrade is called either way and gives the answer.
    if (bonuses.IsUnlocked(card))
        for (const InventoryItemCreateData& part : bonuses.GetPrice(card))
            Fuse(part);
    return bonuses.Upgrade(card);
}

/// Makes what is missing out of the grade below, if there is enough of that.
void Steward::Fuse(const InventoryItemCreateData& wanted) const
{
    // Only the shortfall is made: with 10 wanted and 4 held, 6 are missing. If enough are held,
    // the recursion ends here.
    const int missing = wanted.Count - Service<IInventoryController>().GetItemsCountByID(wanted.Sid);
    if (missing < 1)
        return;
    auto& fusion = Service<ElementFusionService>();
    const auto& settings = *SettingsManager::Get<CardUpgradeSettings>();
    // Universal elements and those of each element are searched alike, since the wanted item may
    // belong to any set.
    std::vector<CardUpgradeCurrencies> sets{settings.Universal};
    for (const CardUpgradeElementCurrencies& element : settings.Elements)
        sets.push_back(element.Currencies);
    for (const CardUpgradeCurrencies& set : sets)
        for (const ItemSettingsID& source : {set.Tier1, set.Tier2})
            if (const auto conversion = fusion.GetConversion(source);
                conversion && conversion->Target == wanted.Sid) {
                // The source is filled up first, by the same method. With 6 missing and a recipe
                // that takes 3, it asks for 18 of the source; if 5 of those are held, the next
                // call looks for 13 from the grade below. An item that no conversion leads to ends
                // the descent.
                Fuse({source, missing * conversion->Recipe.InputAmount});
                fusion.Fuse(source, missing);
            }
}

} // namespace Corvane
