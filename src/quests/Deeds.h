#pragma once

#include "core/Messages.h"
#include "engine/data/Guid.h"
#include "engine/types/Described.h"

namespace Corvane {

/// What players do that quests and awards count. Behind some: the settings that it was done to.
// clang-format off
ENUMERATION(DeedKind, None,
    BattleWon, HardBattleStarted, WaveSurvived, LootDoubled,
    StageWon, // the stage
    StageWonUnhurt, // the stage; the wall has all its health
    EnemyDefeated, // its kind
    EnemyDefeatedByHand, // its kind; by an attack that the player had aimed
    CardChosen, // the card, in a run
    CardsRerolled,
    ChestOpened, // the chest
    PrizeFound, // the chest, as often as there were things in it
    ItemEarned, ItemSpent, // the item, as often as it has changed hands
    CardUpgraded, // the unit's card
    GearUpgraded, GemEquipped, // the item
    GemsCombined, // the new gem's rarity
    CastleUpgraded, LevelReached,
    BestiaryClaimed, // the enemy
    ProductBought, // for money
    FreeProductTaken, // the product
    QuestDone, // the quest
    DayCounted) // the quest vendor
// clang-format on

struct Deed {
    DeedKind Kind = DeedKind::None;
    eng::Guid Subject; // empty where there is none
    int Count = 1;
};

/// All of it in one place, whoever tells of it first.
inline const MessageChannel<const Deed&> DEED_DONE("DEED_DONE", 1);

} // namespace Corvane
