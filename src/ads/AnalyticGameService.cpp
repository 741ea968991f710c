#include "ads/IAnalyticGameService.h"
#include "ads/IEconomyAnalytics.h"
#include "core/Lifecycle.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Guid.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "platform/IAnalyticService.h"
#include "platform/IPrivacyService.h"
#include "quests/StatisticsData.h"
#include "shop/IStoreWrapper.h"
#include "userdata/CommonData.h"
#include "userdata/ICloud.h"
#include "userdata/time/TimeProviderData.h"

namespace Corvane {
namespace {

using Parameters = std::vector<std::pair<std::string, AnalyticEvent::Value>>;

std::string Lower(std::string text)
{
    for (char& letter : text)
        letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

std::string TextOf(bool value)
{
    return value ? "true" : "false";
}

std::string DayOf(eng::DateTime time) // empty: never
{
    return time == eng::DateTime::min() ? "" : eng::format("{0:dd-MM-yyyy}", time);
}

struct Skins {
    DESCRIBED(Skins)
    FIELD(std::string, castle_skin);
    FIELD(std::string, wall_skin);
    FIELD(std::string, character_skin);
};

std::string SkinsOf(const BattleOutfit& outfit)
{
    Skins skins;
    skins.castle_skin = outfit.CastleSkin;
    skins.wall_skin = outfit.WallSkin;
    skins.character_skin = outfit.Character;
    return eng::toJson(skins).toText();
}

/// Gives the events their names and parameters: the one list of them.
class AnalyticGameService final : public IAnalyticGameService,
                                  public IEconomyAnalytics,
                                  public IUserChange,
                                  public IStarteableWithContext,
                                  public UsesContext {
    std::string m_EventPairId; // joins the start and the end of a battle

    void Send(std::string name, Parameters parameters) const
    {
        Service<IAnalyticService>().LogEvent(
            AnalyticModuleType::Game, {std::move(name), std::move(parameters)});
    }

    void OnStart(IContext& context) override
    {
        Service<IStoreWrapper>().PurchaseReported.add({this, &AnalyticGameService::OnPurchaseReported});
        auto& common = context.UserData<CommonData>();
        const bool isAllowed = context.Service<IPrivacyService>().Allows().CanCollectAnalytics();
        if (common.IsPlayerSnapshotSent() || common.GetSessionCount() < 2 || !isAllowed)
            return; // without names it still fits one person
        SendPlayerSnapshot(context);
        common.SetPlayerSnapshotSent();
    }
    void SendPlayerSnapshot(IContext& context) const
    {
        const auto& common = context.UserData<CommonData>();
        const auto& purchases = context.UserData<PurchasesRecordData>();
        const auto& time = context.UserData<TimeProviderData>();
        const auto& statistics = context.UserData<StatisticsData>();
        double spent = 0;
        const std::vector<ProductRecord> paid = purchases.GetPaidRecords();
        for (const ProductRecord& record : paid)
            spent += record.m_PurchasePriceUsd;
        const auto count
            = [&](StatisticsCategory category) { return static_cast<int64_t>(statistics.GetData(category)); };
        Send("player_snapshot",
            {{"first_app_start", time.HasFirstStartTime() ? DayOf(time.GetFirstStartTime()) : ""},
                {"session_count", common.GetSessionCount()}, {"is_payer", TextOf(purchases.IsPayer())},
                {"total_purchases", static_cast<int64_t>(paid.size())},
                {"total_spend_usd", std::nearbyint(spent * 100) / 100},
                {"first_purchase_date", DayOf(purchases.GetFirstPurchaseTime())},
                {"last_purchase_date", DayOf(purchases.GetLastPurchaseTime())},
                {"utc_offset_hours", time.GetTimeZoneOffset().totalHours()},
                {"total_matches", common.GetMatchCount()},
                {"gameplay_minutes", count(StatisticsCategory::PLAY_TIME) / 60},
                {"battles_won", count(StatisticsCategory::BATTLE_WIN)},
                {"enemies_killed", count(StatisticsCategory::ENEMY_KILLED)}});
    }
    void OnBeforeUserDelete() override { Send("account_reset", {}); }

    void SetMaxStageReachedProperty(int stageNumber) override
    {
        Service<IAnalyticService>().SetUserProperty(
            AnalyticModuleType::Game, "max_stage_reached", std::to_string(stageNumber));
    }

    void StageStart(const StageStartEvent& event) override
    {
        m_EventPairId = eng::Guid::random().toShortText();
        Send("stage_start",
            {{"number", event.StageNumber}, {"mode", event.Mode}, {"spawn_preset", event.SpawnPreset},
                {"skins", SkinsOf(event.Outfit)}, {"wall_level", event.Outfit.WallLevel},
                {"cleared", TextOf(event.Cleared)}, {"event_pair_id", m_EventPairId}});
    }
    void StageEnd(const StageEndEvent& event) override
    {
        Send("stage_end",
            {{"number", event.StageNumber}, {"mode", event.Mode}, {"won", TextOf(event.Won)},
                {"wave", event.Wave}, {"health_max", event.HealthMax}, {"health_left", event.HealthLeft},
                {"dice", event.Dice}, {"heroes", event.HeroesJson}, {"main_weapon", event.MainWeapon},
                {"event_pair_id", m_EventPairId}});
    }
    void ArenaStart(const ArenaStartEvent& event) override
    {
        m_EventPairId = eng::Guid::random().toShortText();
        Send("arena_start",
            {{"name", event.Name}, {"arena_rank", event.ArenaRank}, {"spawn_preset", event.SpawnPreset},
                {"wall_level", event.Outfit.WallLevel}, {"skins", SkinsOf(event.Outfit)},
                {"event_pair_id", m_EventPairId}});
    }
    void ArenaEnd(const ArenaEndEvent& event) override
    {
        Send("arena_end",
            {{"name", event.Name}, {"main_weapon", event.MainWeapon}, {"arena_rank", event.ArenaRank},
                {"wave", event.Wave}, {"heroes", event.HeroesJson}, {"won", TextOf(event.Won)},
                {"dice", event.Dice}, {"event_pair_id", m_EventPairId}});
    }
    void ArenaLeaguePromotion(int rank) override { Send("arena_league_promotion", {{"arena_rank", rank}}); }
    void ArenaLeaderboardEnd(int rank, int place, int trophies) override
    {
        Send("arena_leaderboard_end",
            {{"arena_rank", rank}, {"arena_position", std::to_string(place)},
                {"arena_trophies_collected", trophies}});
    }
    void ArenaSeasonEnd(int season, int rank, int wins, int losses) override
    {
        Send("arena_season_end",
            {{"arena_wins", wins}, {"arena_loses", losses}, {"arena_rank", rank},
                {"arena_season_number", season}});
    }
    void DungeonStart(const DungeonStartEvent& event) override
    {
        m_EventPairId = eng::Guid::random().toShortText();
        Send("dungeon_start",
            {{"name", event.Name}, {"dungeon_floor", event.Floor}, {"spawn_preset", event.SpawnPreset},
                {"mode", "normal"}, {"wall_level", event.Outfit.WallLevel}, {"skins", SkinsOf(event.Outfit)},
                {"event_pair_id", m_EventPairId}});
    }
    void DungeonEnd(const DungeonEndEvent& event) override
    {
        Send("dungeon_end",
            {{"name", event.Name}, {"dungeon_floor", event.Floor}, {"wave", event.Wave},
                {"power_actual", event.Power}, {"power_default", event.WantedPower},
                {"boss_spawned", TextOf(event.BossSpawned)}, {"won", TextOf(event.Won)}, {"dice", event.Dice},
                {"heroes", event.HeroesJson}, {"main_weapon", event.MainWeapon},
                {"event_pair_id", m_EventPairId}});
    }
    void EmpireStart(const EmpireStartEvent& event) override
    {
        m_EventPairId = eng::Guid::random().toShortText();
        Send("empire_start",
            {{"name", event.Name}, {"number", event.Number}, {"spawn_preset", event.SpawnPreset},
                {"mode", "normal"}, {"skins", SkinsOf(event.Outfit)}, {"wall_level", event.Outfit.WallLevel},
                {"event_pair_id", m_EventPairId}});
    }
    void EmpireEnd(const EmpireEndEvent& event) override
    {
        Send("empire_end",
            {{"name", event.Name}, {"number", event.Number}, {"won", TextOf(event.Won)},
                {"heroes", event.HeroesJson}, {"dice", event.Dice}, {"revives", event.Revives},
                {"main_weapon", event.MainWeapon}, {"event_pair_id", m_EventPairId}});
    }
    void EmpireFinish(std::string_view name, int progress, bool completed) override
    {
        Send("empire_finish",
            {{"name", std::string(name)}, {"progress", progress}, {"completed", TextOf(completed)}});
    }
    void TutorialStep(int stepNumber, std::string_view stepName) override
    {
        Send("tutorial_step",
            {{"step_number", static_cast<double>(stepNumber)}, {"step_name", std::string(stepName)}});
    }
    void ExclusiveCardShown(std::string_view cardName) override
    {
        Send("exclusive_card_shown", {{"card_name", std::string(cardName)}});
    }
    void Upgrade(UpgradeType type, std::string_view name, int level) override
    {
        Send("upgrade",
            {{"upgrade_type", Lower(std::string(eng::nameOf(type)))}, {"name", std::string(name)},
                {"level", level}});
    }
    void MinigameEnd(const MinigameEndEvent& event) override
    {
        Send("minigame_end",
            {{"name", event.Name}, {"tickets_left", event.TicketsLeft}, {"tickets_spent", event.TicketsSpent},
                {"meta_currency_count", event.Progress}, {"meta_currency_max", event.ProgressMax},
                {"milestones_finished", event.ChestsReached}});
    }
    void PurchaseSkin(
        SkinType type, std::string_view skinName, std::string_view currency, double value) override
    {
        Send("purchase_skin",
            {{"skin_type", Lower(std::string(eng::nameOf(type)))}, {"skin_name", std::string(skinName)},
                {"currency", Lower(std::string(currency))}, {"value", value}});
    }
    void EquipAvatar(std::string_view avatarName) override
    {
        Send("equip_avatar", {{"avatar_name", std::string(avatarName)}});
    }
    void EquipAvatarFrame(std::string_view frameName) override
    {
        Send("equip_avatar_frame", {{"frame_name", std::string(frameName)}});
    }
    void EquipNameFrame(std::string_view frameName) override
    {
        Send("equip_name_frame", {{"frame_name", std::string(frameName)}});
    }
    void EquipNameTextColor(std::string_view colorName) override
    {
        Send("equip_name_text_color", {{"color_name", std::string(colorName)}});
    }
    void MiniQuestClaimed(std::string_view questName, int questNumber) override
    {
        Send("miniquest_claimed", {{"quest_name", std::string(questName)}, {"quest_number", questNumber}});
    }
    void OpenCalendarOffer(bool isInFirstRow) override
    {
        Send("calendar_offer_open", {{"top_offer", TextOf(isInFirstRow)}});
    }

    // --- what players earn and spend

    void OnPurchaseReported(const PurchaseReport& purchase)
    {
        Service<IAnalyticService>().LogEvent(AnalyticModuleType::MMP,
            {purchase.IsSandbox ? "test_iap" : "iap",
                {{"product_id", purchase.ProductId}, {"store_product_id", purchase.StoreProductId},
                    {"quantity", purchase.Quantity}, {"store", std::string(eng::nameOf(purchase.Store))},
                    {"price", purchase.Price}, {"currency", purchase.CurrencyCode}}});
    }
    void PurchaseShop(
        std::string_view itemName, std::string_view currency, double value, bool isDuplicate) override
    {
        Parameters parameters{
            {"item_name", std::string(itemName)}, {"currency", std::string(currency)}, {"value", value}};
        if (isDuplicate)
            parameters.emplace_back("is_iap_duplicate", TextOf(true));
        Send("purchase_shop", std::move(parameters));
    }
    void StoreRewardReceived(
        std::string_view itemName, std::string_view storeProductId, std::string_view store) override
    {
        Send("store_reward_received",
            {{"item_name", std::string(itemName)}, {"product_id", std::string(storeProductId)},
                {"store", std::string(store)}, {"is_store_reward", TextOf(true)},
                {"is_real_money", TextOf(false)}, {"value", 0.0}});
    }
    void LevelUp(int level) override
    {
        Service<IAnalyticService>().LogUserLevelUp(AnalyticModuleType::GameAndMMP, level);
    }

    static void Add(Parameters& parameters, const ItemAmounts& amounts, const char* ending)
    {
        for (const auto& [item, amount] : amounts)
            parameters.emplace_back(Lower(item) + ending, amount);
    }
    void SendAmounts(std::string name, const ItemAmounts& amounts, const ItemAmounts& balances,
        const InventorySource& source) const
    {
        const auto known = [](const std::string& text) {
            return text.empty() || text == "UNDEFINED" ? "UNDEFINED" : Lower(text);
        };
        Parameters parameters;
        Add(parameters, amounts, "");
        Add(parameters, balances, "_balance");
        parameters.emplace_back("source_group", known(source.m_GroupName));
        parameters.emplace_back("source", known(source.m_FeatureName));
        Send(std::move(name), std::move(parameters));
    }
    void EarnVirtualCurrency(
        const ItemAmounts& earned, const ItemAmounts& balances, const InventorySource& source) override
    {
        SendAmounts("earn_virtual_currency", earned, balances, source);
    }
    void SpendVirtualCurrency(
        const ItemAmounts& spent, const ItemAmounts& balances, const InventorySource& source) override
    {
        SendAmounts("spend_virtual_currency", spent, balances, source);
    }
    void CurrencyBalance(const ItemAmounts& balances) override
    {
        Parameters parameters;
        Add(parameters, balances, "_balance");
        Send("currency_balance", std::move(parameters));
    }
};

const RegisterService<AnalyticGameService> Registered;

} // namespace
} // namespace Corvane
