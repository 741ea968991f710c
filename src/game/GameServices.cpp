#include "game/GameServices.h"

#include "core/FeatureFlag.h"
#include "core/ICrashService.h"
#include "framework/GameDependencyManager.h"
#include "framework/RegisterService.h"

namespace Corvane {

/// Each phase of the services' lives goes through them in this order. Few need it: they ask for each other,
/// and for conditions in the data, only once all have started. The reasons that remain stand at their rows.
std::span<const std::string_view> GameServices()
{
    static constexpr std::string_view services[] = {
        "CrashReports",
        "GamePrivacyService",
        "AgeBridge",
        "AgeAssuranceService",
        "GameViewportService",
        "DeepLinkController",
        "LocalizationService",
        "PlatformUtilities",
        "BootstrapService",
        "ConnectivityService",
        "PackStore",
        "ContentDeliveryService",
        "VersionedDataBootService",
        "DialogService",
        "GamePerformanceService",
        "BaseDebugService",
        "TimeService",
        "BackendWebRequestRunnerFactory",
        "SceneService",
        "InputBlockingService",
        "SceneryManager",
        "EventSystemService",
        "GamepadInputService",
        "CameraService",
        "GameService",
        "GameUser",
        "FirebaseService",
        "CloudCopy",
        "RemoteConfigService",
        "PlatformGameServices",
        "AuthenticateService",
        "AccountDeletion",
        "SoundService",
        "GameInventoryController",
        "BackendIAPVerificationService",
        "BillingService",
        "StoreWrapper",
        "PurchaseInfo",
        "ReplacedPurchases",
        "GamePurchaseService",
        "OptionsService",
        "NotificationProvider",
        "DeviceNotificationService",
        "GameDebugKeys",
        "NewNotificationService",
        "MiniNotificationService",
        "KeywordTooltipService",
        "ShopService",
        "RollTableController",
        "GameCrossPromoService",
        "GameFriendInviteService",
        "CardService",
        "HeroCardLookupService",
        "CardUnlockPopupService",
        "CardUpgradeService",
        "ElementFusionService",
        "VipSystemService",
        "VipTokenService",
        "VipStatusService",
        "CharacterService",
        "CharacterInventoryService",
        "AttributeSystemService",
        "BuffSystemService",
        "AttackActionService",
        "CastleService", // adds new stages to the save before the acts ask for them
        "StoryActs",
        "CampaignList",
        "StageRewards",
        "CampaignNews",
        "CampaignRun",
        "EnergyService",
        "FeatureUnlockService",
        "MatchMakingService",
        "UnfinishedRun", // gives back what a run has cost before events fill their tickets up
        "RefineCrystalService",
        "ChestService",
        "BoosterPackPackService",
        "BestiaryService",
        "StatisticsService",
        "GameUserLevelService",
        "DailyRewardPassService",
        "ResourcesSystemService",
        "RaidService",
        "UserProfileService",
        "BattlePassService",
        "WallSkillService",
        "WallSkinService",
        "CastleSkillService",
        "CastleSkinService",
        "CastleSkinOffers",
        "TempleService",
        "GameAttributeProviderService", // asks all above that make the player's side stronger
        "UpgradeAdvisor",
        "EmpireEventsService",
        "MiniGamesService",
        "ConditionWrapperService",
        "GameEventeryService", // brings back its events before quests and offers ask whether they run
        "EventeryCalendar",
        "OfferCalendar",
        "DeedService",
        "QuestSystemService",
        "MessageCenterService",
        "CloudInbox",
        "GameInboxService",
        "LeaderboardsService",
        "LeaguesService",
        "ArenaService",
        "DailyDealService",
        "DealShopSystem",
        "TokenService",
        "FeelService",
        "AchievementService",
        "PlatformAchievements",
        "MedalService",
        "GamePlayStatsService",
        "GameplayLoadingService",
        "AdsProvider",
        "OfferWallProvider",
        "GameAdvertisementService",
        "AdGameEvents",
        "GameCommandService",
        "CurrencyFlyoverService",
        "UserSegmentationService",
        "SpendingRewardsService",
        "AnalyticGameService",
        "GameSpecialOfferService",
        "GameTutorialService", // asks what has opened; one that isn't needed now never comes again
        "GameEventCalendarService",
        "QuestNavigationService",
        "RateUsService",
        "FirebaseAnalytic",
        "GameSingularAnalytic",
        "GameAttribution",
        "AnalyticService",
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
