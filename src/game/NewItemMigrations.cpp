#include "cards/CardService.h"
#include "engine/base/Log.h"
#include "framework/IContext.h"
#include "game/StartingItems.h"
#include "inventory/InventoryController.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"
#include "quests/IUserLevelData.h"
#include "userdata/Migrations.h"
#include "userdata/PlayerSettings.h"

// What an update has brought reaches those who play for long: their levels' rewards are behind them.
namespace Corvane {

/// At every start: opens the cards of units whose level the player has passed.
class MigrationEverytime_UnlockUnits final : public MigrationModule {
    DESCRIBED(MigrationEverytime_UnlockUnits, MigrationModule)

    int ModuleNumber() const override { return -2; }
    void Migrate(IContext& context) const override
    {
        // A level that the player wasn't told of yet brings its units by itself.
        const int level = context.UserData<IUserLevelData>().GetLastAnnouncedLevel();
        UserInventory& items = context.Service<InventoryController>().GetUserInventory();
        CardService::AddMissingCards(context); // those that this version has brought
        for (const ItemPointer& item : items.GetItems(ItemCategory::Unit, false)) {
            auto& card = dynamic_cast<UnitInventoryItem&>(*item);
            if (card.IsUnlocked() || !card.IsAvailable()
                || card.GetSettings<BaseUnitSetting>()->m_UnlockLevel > level)
                continue;
            card.SetUnlocked(true);
            items.ItemChanged(card);
        }
    }
};

/// At every start: gives new players' things to who has none of them, unless they are spent in the game.
class MigrationEverytime_UserDefaults final : public MigrationModule {
    DESCRIBED(MigrationEverytime_UserDefaults, MigrationModule)

    int ModuleNumber() const override { return -1; }
    void Migrate(IContext& context) const override
    {
        UserInventory& items = context.Service<InventoryController>().GetUserInventory();
        for (const NewUserItem& entry : context.Settings<PlayerSettings>().UserSetup)
            if (entry.EnsureOwned && entry.Item.Sid.IsValid() && !OwnsStartingItem(items, entry.Item))
                GiveStartingItem(items, entry.Item);
    }
};

/// Something new, for players of that level or above.
struct UserMigrationNewItems {
    DESCRIBED(UserMigrationNewItems)
    FIELD(InventoryItemCreateData, Item);
    FIELD(int, UserLevel) = 0;
};

/// Once: gives what an update has brought. A token gives the unit that it unlocks.
class NewItemsMigration : public MigrationModule {
    DESCRIBED(NewItemsMigration, MigrationModule)
    FIELD(std::vector<UserMigrationNewItems>, AddItems);

    void Migrate(IContext& context) const final
    {
        const int level = context.UserData<IUserLevelData>().GetLevel();
        UserInventory& items = context.Service<InventoryController>().GetUserInventory();
        for (const UserMigrationNewItems& entry : AddItems)
            if (entry.UserLevel <= level && IsWanted(entry, items))
                GiveStartingItem(items, entry.Item);
    }

    bool IsWanted(const UserMigrationNewItems& entry, const UserInventory& items) const
    {
        const auto* token = dynamic_cast<const UnitCardUnlockTokenSetting*>(entry.Item.Sid.GetSettings());
        if (!token)
            return true;
        const UnitSettingId& unit = token->m_UnitSettingIdToUnlock;
        const std::string name = "Migration" + std::to_string(ModuleNumber()) + ": Unit:" + unit.ToString();
        if (!unit->m_CanBeUnlocked) {
            eng::logError(name + " can not be unlocked!!!");
            return false;
        }
        if (entry.UserLevel != unit->m_UnlockLevel)
            eng::logError(name + " different unlock level and migration level! UnitSettings:"
                + std::to_string(unit->m_UnlockLevel) + " != Migration:" + std::to_string(entry.UserLevel));
        return !OwnsStartingItem(items, entry.Item);
    }
};

class Migration1_NewHeroes_10_11 final : public NewItemsMigration {
    DESCRIBED(Migration1_NewHeroes_10_11, NewItemsMigration)
    int ModuleNumber() const override { return 1; }
};

class Migration2_NewWeapons_3_4_Mine final : public NewItemsMigration {
    DESCRIBED(Migration2_NewWeapons_3_4_Mine, NewItemsMigration)
    int ModuleNumber() const override { return 2; }
};

class Migration3_NewHeroesWeaponTraps final : public NewItemsMigration {
    DESCRIBED(Migration3_NewHeroesWeaponTraps, NewItemsMigration)
    int ModuleNumber() const override { return 3; }
};

class Migration5_NewWeaponsTrap final : public NewItemsMigration {
    DESCRIBED(Migration5_NewWeaponsTrap, NewItemsMigration)
    int ModuleNumber() const override { return 5; }
};

class Migration8_ChangedLevelRewardsToUnlockTokens final : public NewItemsMigration {
    DESCRIBED(Migration8_ChangedLevelRewardsToUnlockTokens, NewItemsMigration)
    int ModuleNumber() const override { return 8; }
};

class Migration11_HeroesAndWeapons final : public NewItemsMigration {
    DESCRIBED(Migration11_HeroesAndWeapons, NewItemsMigration)
    int ModuleNumber() const override { return 11; }
};

class Migration17_NewHeroes final : public NewItemsMigration {
    DESCRIBED(Migration17_NewHeroes, NewItemsMigration)
    int ModuleNumber() const override { return 17; }
};

/// For updates from now on: each takes a number above all that were there before.
class NewItemsOfUpdate final : public NewItemsMigration {
    DESCRIBED(NewItemsOfUpdate, NewItemsMigration)
    FIELD(int, Number) = 23;

    int ModuleNumber() const override { return Number; }
};

} // namespace Corvane
