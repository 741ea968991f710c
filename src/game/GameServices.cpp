#include "game/GameServices.h"

#include "core/FeatureFlag.h"
#include "core/ICrashService.h"
#include "framework/GameDependencyManager.h"
#include "framework/RegisterService.h"

namespace Corvane {

/// Each phase of the services' lives goes through them in this order. It matters only for the first ones and
/// the last: in OnStart a service reads its own settings and save, and asks others once all have started.
std::span<const std::string_view> GameServices()
{
    static constexpr std::string_view services[] = {
        "GamePrivacyService", // hears of a child before anybody tells of the player
        "AnalyticService", // introduces the player before others tell of him
        "GameAttributeProviderService", // sums up the player's power before conditions ask for it
        "UnfinishedRun", // gives back what a run has cost before events fill their tickets up
        "EventeryService", // brings back its events before others ask whether they run
        "UserSegmentationService", // measures the player before offers and commands ask who they are for
        "ConsentPlatform", // is asked before any other service begins
        "CrashReports", "AgeBridge", "AgeAssuranceService", "ViewportService", "DeepLinkController",
        "LocalizationService", "PlatformUtilities", "BootstrapService", "ConnectivityService", "PackStore",
        "ContentDeliveryService", "VersionedDataBootService", "LiveDataTrial", "DialogService",
        "PerformanceService", "DebugService", "TimeService", "BackendWebRequestRunnerFactory", "SceneService",
        "InputBlockingService", "SceneryManager", "EventSystemService", "GamepadInputService",
        "CameraService", "GameService", "GameUser", "FirebaseService", "CloudCopy", "RemoteConfigService",
        "PlatformGameServices", "AuthenticateService", "AccountDeletion", "SoundService",
        "GameInventoryController", "BackendVerification", "BillingService", "StoreWrapperPurchase5",
        "PurchaseInfo", "ReplacedPurchases", "PurchaseService", "OptionsService", "NotificationProvider",
        "DeviceNotificationService", "GameDebugKeys", "BattleCamera", "NewNotificationService",
        "MiniNotificationService", "KeywordTooltipService", "ShopService", "RollTableService",
        "GameCrossPromoService", "FriendInviteService", "CardService", "HeroCardLookupService",
        "CardUnlockPopupService", "CardUpgradeService", "ElementFusionService", "VipSystemService",
        "VipTokenService", "VipStatusService", "CharacterService", "CharacterInventoryService", "BestGems",
        "AttributeSystemService", "BuffSystemService", "AttackActionService", "CastleService", "StoryActs",
        "CampaignList", "StageRewards", "CampaignNews", "CampaignRun", "EnergyService",
        "FeatureUnlockService", "MatchMakingService", "RefineCrystalService", "ChestService",
        "BoosterPackPackService", "BestiaryService", "StatisticsService", "UserLevelService",
        "DailyRewardPassService", "ResourcesSystemService", "RaidService", "UserProfileService",
        "BattlePassService", "WallSkillService", "WallSkinService", "CastleSkillService", "CastleSkinService",
        "CastleSkinOffers", "TempleService", "EventDebugKeys", "UpgradeAdvisor", "EmpireEventsService",
        "MiniGamesService", "ConditionWrapperService", "EventeryCalendar", "OfferCalendar", "DeedService",
        "QuestSystemService", "MessageCenterService", "CloudInbox", "InboxService", "LeaderboardsService",
        "LeaguesService", "ArenaService", "DailyDealService", "DealShopSystem", "TokenService", "FeelService",
        "AchievementService", "PlatformAchievements", "MedalService", "GamePlayStatsService",
        "GameplayLoadingService", "AdsProvider", "OfferWallProvider", "GameAdvertisementService",
        "AdGameEvents", "CommandService", "NewerCastleWatch", "CurrencyFlyoverService",
        "SpendingRewardsService", "AnalyticGameService", "SpecialOfferService", "EventCalendarService",
        "QuestNavigationService", "RateUsService", "FirebaseAnalytic", "GameSingularAnalytic",
        "GameAttribution",
        "TutorialService", // asks what has opened; one that isn't needed now never comes again
    };
    return services;
}

void RegisterGameServices(GameDependencyManager& manager)
{
    ServiceFactory services;
    AddServices(GameServices(), services);
    eng::logInfo("the game starts with " + std::to_string(services.Services.size()) + " services");
    manager.Register(std::move(services));
    manager.SetCrashService(manager.Require<ICrashService>());

    static const DefaultFeatureFlags defaults;
    std::vector<const IFeatureFlagProvider*> providers;
    for (const IFeatureFlagProvider* provider : manager.GetAll<IFeatureFlagProvider>())
        providers.push_back(provider);
    providers.push_back(&defaults);
    FeatureFlag::Use(std::move(providers));
}

} // namespace Corvane
