#pragma once

#include "core/Messages.h"
#include "engine/data/Guid.h"
#include "engine/types/Described.h"
#include "shop/ShopProductPriceTier.h"

namespace Corvane {

/// What players do that quests and awards count. Behind some: what it was done to, and with.
// clang-format off
ENUMERATION(DeedKind, None,
    BattleWon, HardBattleStarted, WaveSurvived, LootDoubled,
    StageWon, // the stage; the castle's look. Tells what was left of the wall
    StageRaided, // the stage
    DungeonFloorWon, // the dungeon. Tells which floor, from 1
    EmpireStageWon, // the event. Tells which step of its ladder, from 1
    ArenaFought, // won or lost
    TrophiesMoved, // as many as an arena battle gave or took
    LeagueReached, // tells which rank, from 1
    EnemyDefeated, // its kind. Tells how many the same attack has defeated
    EnemyDefeatedByHand, // its kind; by an attack that the player had aimed
    CardChosen, // the card, in a run
    CardsRerolled,
    ChestOpened, // the chest
    PrizeFound, // the chest, as often as there were things in it
    ItemEarned, ItemSpent, // the item, as often as it has changed hands; its rarity
    CardUpgraded, // the unit's card
    GearUpgraded, GemEquipped, // the item
    GearSetChosen,
    GemsCombined, // the new gem's rarity
    GemsGambled, // at the jeweller, won or lost
    BuildingBuilt, BuildingUpgraded, HarvestBrought, // the building; a harvest piece by piece
    CastleUpgraded, StageOpened, PowerChanged, LevelReached, NameChanged, PictureChanged, VipChanged,
    CastleVisited, JewellerVisited, BestiaryVisited,
    BestiaryClaimed, // the enemy
    ProductTaken, // the product. Tells how it was paid
    VideoWatched, InterstitialSeen, // the place that offered it
    QuestDone, // the quest; its group
    DayPlayed, // tells for how many days without a gap
    DayCounted) // the quest vendor
// clang-format on

struct Deed {
    DeedKind Kind = DeedKind::None;
    eng::Guid Subject{}; // empty where there is none
    int Count = 1;
    eng::Guid With{}; // empty where there is none
    float WallLeft = 0; // 0 to 1
    int InARow = 1;
    int Reached = 0; // how far it is, where that counts more than how often
    PriceType PaidBy = PriceType::Free;
};

/// All of it in one place, whoever tells of it first.
inline const MessageChannel<const Deed&> DEED_DONE("DEED_DONE", 1);

} // namespace Corvane
