#include "castle/campaign/StageDataV2.h"
#include "core/ICrashService.h"
#include "engine/data/Clock.h"
#include "events/arena/ArenaSettings.h"
#include "framework/IContext.h"
#include "inbox/messages/MessagesData.h"
#include "inventory/InventoryController.h"
#include "offers/vip/VipInventory.h"
#include "quests/awards/AwardUserData.h"
#include "quests/system/QuestUserData.h"
#include "shop/PurchasesRecordData.h"
#include "shop/ShopProductSettings.h"
#include "tutorial/TutorialSetting.h"
#include "tutorial/TutorialUserData.h"
#include "ui/badges/NewNotificationData.h"
#include "ui/badges/NewNotificationSetting.h"
#include "userdata/CommonData.h"
#include "userdata/Migrations.h"
#include "userdata/time/ITimeService.h"
#include "userdata/time/TimeProviderData.h"

// Steps that bring players of earlier versions up to date, once each. The settings name those that are
// needed.
namespace Corvane {

/// Passes that end but have never begun.
class Migration4_VipInventory final : public MigrationModule {
    DESCRIBED(Migration4_VipInventory, MigrationModule)

    int ModuleNumber() const override { return 4; }
    void Migrate(IContext& context) const override
    {
        UserInventory& items = context.Service<InventoryController>().GetUserInventory();
        for (const ItemPointer& item : items.GetItems(ItemCategory::VipPass, false)) {
            auto& pass = dynamic_cast<VipPassPassInventoryItem&>(*item);
            if (pass.IsActivated() || pass.GetPassEndTime() == eng::DateTime::min())
                continue;
            pass.Activate(pass.GetPassEndTime(), context.Service<ITimeService>().UtcNow());
            items.ItemChanged(pass);
        }
    }
};

/// Takes the tickets that no longer fit.
class Migration6_ArenaTicketAmountCapper final : public MigrationModule {
    DESCRIBED(Migration6_ArenaTicketAmountCapper, MigrationModule)

    int ModuleNumber() const override { return 6; }
    void Migrate(IContext& context) const override
    {
        const auto& arena = context.Settings<ArenaSettings>();
        UserInventory& items = context.Service<InventoryController>().GetUserInventory();
        const ItemPointer tickets
            = items.Inventory(ItemCategory::Currency).GetFirstItem(arena.Ticket.Sid.GetGuid());
        if (tickets && tickets->GetCount() > arena.BaseTicketCapacity)
            items.ConsumeItem(tickets->ItemUID(), tickets->GetCount() - arena.BaseTicketCapacity);
    }
};

/// Chests of kinds that will never come back.
class Migration7_CleanUpDeletedChests final : public MigrationModule {
    DESCRIBED(Migration7_CleanUpDeletedChests, MigrationModule)

    int ModuleNumber() const override { return 7; }
    void Migrate(IContext& context) const override
    {
        InventoryBase& chests
            = context.Service<InventoryController>().GetUserInventory().Inventory(ItemCategory::Chest);
        for (const ItemPointer& chest : chests.GetSavedItems())
            if (!chest->GetSettingsID().IsValid())
                chests.RemoveItem(chest->ItemUID());
    }
};

/// Leaves one of each.
class Migration9_VipItems final : public MigrationModule {
    DESCRIBED(Migration9_VipItems, MigrationModule)
    FIELD(ItemList, AddItems);

    int ModuleNumber() const override { return 9; }
    void Migrate(IContext& context) const override
    {
        UserInventory& items = context.Service<InventoryController>().GetUserInventory();
        for (const InventoryItemCreateData& kind : AddItems) {
            std::vector<ItemPointer> owned = items.GetItems(kind.Sid->Category(), false);
            std::erase_if(owned, [&](const ItemPointer& item) { return item->GetSettingsID() != kind.Sid; });
            if (owned.size() < 2)
                continue;
            owned.pop_back();
            for (const ItemPointer& item : owned)
                items.ConsumeItem(item->ItemUID(), 1);
            eng::logError("Removing " + std::to_string(owned.size()) + "x " + kind.Sid.ToString());
        }
    }
};

/// A vendor's period that was to last until a certain day.
class Migration10_ValentineData final : public MigrationModule {
    DESCRIBED(Migration10_ValentineData, MigrationModule)
    FIELD(QuestSystemVendorSettingId, m_MigrateQuestSystemVendorSettingId);

    int ModuleNumber() const override { return 10; }
    void Migrate(IContext& context) const override
    {
        static const eng::DateTime end(2026, 4, 1); // UTC
        auto& quests = context.UserData<QuestUserData>();
        const QuestSystemVendorSettingId& vendor = m_MigrateQuestSystemVendorSettingId;
        if (eng::now() >= end || quests.GetVendor(vendor).StartTime == eng::DateTime::min())
            return; // by the device's clock: the game's own isn't set yet
        quests.Vendor(vendor).ResetTime = end;
        quests.MarkAsDirty();
    }
};

/// Badges for what is new.
class Migration12_AddNotificationManualy final : public MigrationModule {
    DESCRIBED(Migration12_AddNotificationManualy, MigrationModule)
    FIELD(std::vector<NewNotificationSettingID>, NotificationsToAdd);

    int ModuleNumber() const override { return 12; }
    void Migrate(IContext& context) const override
    {
        auto& badges
            = context.UserData<NewNotificationData>(); // its service would save before the clock is set
        for (size_t i = NotificationsToAdd.size(); i-- > 0;)
            if (NotificationsToAdd[i].IsValid())
                badges.m_SavedNotifications.push_back(NotificationsToAdd[i]);
        badges.MarkAsDirty();
    }
};

/// Purchases that don't know yet what they cost in dollars.
class Migration13_PurchaseRecords final : public MigrationModule {
    DESCRIBED(Migration13_PurchaseRecords, MigrationModule)

    int ModuleNumber() const override { return 13; }
    void Migrate(IContext& context) const override
    {
        std::map<std::string, float> prices; // the first product to name an id keeps it
        for (const auto& product : context.Settings<ShopSettingCollection>().GetAllSettingIds())
            for (const ShopProductPriceTier& tier : product->m_PriceTiers)
                if (tier.PriceType() == PriceType::InAppPurchase)
                    prices.emplace(tier.GetProductId(), tier.EditorPriceUSD);
        context.UserData<PurchasesRecordData>().FillMissingPrices(prices);
    }
};

/// by design: does nothing, and keeps its place among the numbers.
class Migration14_AddGemForTutorial final : public MigrationModule {
    DESCRIBED(Migration14_AddGemForTutorial, MigrationModule)
    int ModuleNumber() const override { return 14; }
    void Migrate(IContext&) const override { }
};

struct StageTutorials {
    DESCRIBED(StageTutorials)
    FIELD(StageSettingId, Stage);
    FIELD(std::vector<TutorialSettingId>, Tutorials);
};

/// Who has won a stage needs no tutorial that now leads there.
class Migration16_FinishTutorialsOnCondition final : public MigrationModule {
    DESCRIBED(Migration16_FinishTutorialsOnCondition, MigrationModule)
    FIELD(std::vector<StageTutorials>, m_StageTutorials);

    int ModuleNumber() const override { return 16; }
    void Migrate(IContext& context) const override
    {
        auto& progress = context.UserData<TutorialUserData>();
        for (const StageTutorials& entry : m_StageTutorials)
            if (entry.Stage.IsValid()
                && context.UserData<StageDataV2>().WasStageClearedOnFirstStar(entry.Stage))
                for (const TutorialSettingId& tutorial : entry.Tutorials)
                    if (tutorial.IsValid() && !progress.IsTutorialFinished(tutorial))
                        progress.SetTutorialFinished(tutorial);
    }
};

/// Who has won that stage may aim the weapon.
class Migration18_WeaponAim final : public MigrationModule {
    DESCRIBED(Migration18_WeaponAim, MigrationModule)
    FIELD(StageSettingId, m_StageSettingId);

    int ModuleNumber() const override { return 18; }
    void Migrate(IContext& context) const override
    {
        if (context.UserData<StageDataV2>().WasStageClearedOnFirstStar(m_StageSettingId))
            context.UserData<CommonData>().SetCannonControlEnabled(true);
    }
};

/// by design: does nothing. `PlatformAchievements` looks at every start which achievements are to be
/// reported.
class Migration19_PlatformAchievements final : public MigrationModule {
    DESCRIBED(Migration19_PlatformAchievements, MigrationModule)
    int ModuleNumber() const override { return 19; }
    void Migrate(IContext&) const override { }
};

/// Forgets which messages have come. They come again then, with their gifts: for players who shall have them.
class Migration20_ResetMessageHistory final : public MigrationModule {
    DESCRIBED(Migration20_ResetMessageHistory, MigrationModule)

    int ModuleNumber() const override { return 20; }
    void Migrate(IContext& context) const override
    {
        auto& messages = context.UserData<MessagesData>();
        messages.m_MessageData.clear();
        messages.MarkAsDirty();
    }
};

/// Awards that have got a tier in front of their others: nobody is paid again for a tier that he had.
class Migration21_AchievementIntroductoryTiers final : public MigrationModule {
    DESCRIBED(Migration21_AchievementIntroductoryTiers, MigrationModule)
    FIELD(std::vector<AwardSettingId>, Achievements);

    int ModuleNumber() const override { return 21; }
    void Migrate(IContext& context) const override
    {
        for (const AwardSettingId& award : Achievements)
            context.UserData<AchievementUserData>().MigratePrependedTier(award);
    }
};

/// Gives back the first start to those whose saved one was lost: a medal has counted the days since then.
class Migration22_FirstStartTime final : public MigrationModule {
    DESCRIBED(Migration22_FirstStartTime, MigrationModule)
    FIELD(AwardSettingId, LifetimeDaysMedal);

    int ModuleNumber() const override { return 22; }
    void Migrate(IContext& context) const override
    {
        static const eng::DateTime affectedRelease(2026, 10, 16); // UTC; it lost them
        auto& time = context.UserData<TimeProviderData>();
        const Award* medal = context.UserData<MedalUserData>().Find(LifetimeDaysMedal);
        const int savedDays = medal ? medal->Count() : 0;
        const eng::DateTime first = time.GetFirstStartTime(), current = time.GetCurrentStartTime();
        const bool isKnown = first > eng::DateTime::min();
        if (isKnown && !time.HasFirstStartTime() && current >= first) {
            time.SetFirstStartTime(first);
            return;
        }
        const bool isRight = isKnown
            && ((time.HasFirstStartTime() && first < affectedRelease)
                || (current >= first && static_cast<int>((current - first).totalDays()) >= savedDays));
        if (savedDays < 1 || isRight)
            return;
        if (savedDays < static_cast<int>((affectedRelease - eng::DateTime::min()).totalDays()))
            time.SetFirstStartTime(affectedRelease - eng::TimeSpan::ofDays(savedDays));
        else
            context.Service<ICrashService>().LogException(
                FailureOf("First-start migration: invalid saved lifetime days (" + std::to_string(savedDays)
                    + "); repair skipped, timestamp unchanged."));
    }
};

} // namespace Corvane
