/*
 * Plays the game as one person would, without a screen: wins stages on paper, spends what they
 * bring, and fights battles to their end. Fight starts a battle and lets frames pass until the
 * completion message reaches OnCompleted, which leaves the outcome in m_Result for Fight to
 * return. Meanwhile the game hands rolled cards to Choose, which follows the guide of the current
 * battle or else the traveller's own taste. Between battles, UseRewards or FollowAdvice collects
 * rewards and lets the steward pay for upgrades.
 */
#include "designer/Traveller.h"

#include "battle/BattleMessages.h"
#include "battle/run/BattleCombatTotals.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "designer/Collector.h"
#include "designer/GameData.h"
#include "engine/data/Random.h"
#include "events/empire/EmpireSettings.h"
#include "inventory/GameRaritySetting.h"
#include "settings/SettingsManager.h"
#include "shop/IPurchaseService.h"

namespace Corvane {

namespace {

const ShopProductSettingsId& SecondChance()
{
    return SettingsManager::Get<EmpireEventsCommonSetting>()->m_ReviveShopProduct;
}

} // namespace

// The aimer and the steward use the field's context, so m_Field has to stay declared before them:
// it is then built first and destroyed last.
Traveller::Traveller(Hand hand, uint32_t seed, const HeadlessGame::Phone& phone)
    : m_Field(seed, phone)
    , m_Aimer(hand, m_Field.Context(), seed)
    , m_Steward(m_Field.Game.Context())
{
    m_Field.Context().Services().Register(*this);
    Messages::Subscribe(BattleMessages::GameplayBattleCompleted, {this, &Traveller::OnCompleted});
    constexpr int SoldOut = 1000;
    Service<IPurchaseService>().SetProductPriceTier(SecondChance(), SoldOut,
        eng::DateTime::max()); // nobody is there to be asked for one
}

Traveller::~Traveller()
{
    Service<IPurchaseService>().RemoveProductTierResetTime(SecondChance());
    Messages::Unsubscribe(BattleMessages::GameplayBattleCompleted, {this, &Traveller::OnCompleted});
    m_Field.Context().Services().Unregister(*this);
}

void Traveller::Grow(int stages)
{
    auto& castle = Service<CastleService>();
    const std::vector<StageSettingId>& all = castle.GetMainCastleId()->Stages;
    // m_StagesBehind is both the count and the next index, so calls add up: Grow(5) after Grow(3)
    // wins only the stages at 3 and 4. A smaller number does nothing, and a larger one than the
    // campaign has stops at its end.
    for (; m_StagesBehind < std::min(stages, static_cast<int>(all.size())); ++m_StagesBehind) {
        const StageSettingId& stage = all[static_cast<size_t>(m_StagesBehind)];
        castle.UpdateStageData(stage, 1, 60, StageDifficulty::Common);
        Service<StageRewards>().ClaimStageReward(stage, StageDifficulty::Common, 1);
        m_Steward.OpenChestsOf(stage);
        UseRewards();
    }
}

void Traveller::UseRewards() const
{
    m_Steward.ClaimQuests();
    m_Steward.OpenChests();
    m_Steward.Spend();
}

int Traveller::FollowAdvice(bool bringsWeapon) const
{
    // Chests are opened after the quests and the collecting, so that any which those bring are
    // opened too.
    m_Steward.ClaimQuests();
    CollectAll(m_Field.Game.Context());
    m_Steward.OpenChests();
    // Without a favourite the game's advice decides. With one, bringsWeapon plays no part, and the
    // favoured means is paid for first.
    if (!m_Favoured)
        return m_Steward.FollowAdvice(bringsWeapon);
    m_Steward.TakeBetterWeapon();
    return m_Steward.Spend(*m_Favoured);
}

bool Traveller::Buy(const char* product)
{
    const auto id = Named<ShopProductSettingsId>(product);
    auto& shop = Service<IPurchaseService>();
    const ShopProductPriceTier* tier = shop.CanBuyProduct(id).Tier;
    // Only prices in items and free offers go through; a missing tier or another kind of price
    // answers false before any purchase is started.
    const bool needsNoStore
        = tier && (tier->PriceType() == PriceType::InventoryItem || tier->PriceType() == PriceType::Free);
    return needsNoStore
        && m_Field.Game.WaitFor(shop.ProcessPurchase(id, tier)).Status == PurchaseStatus::Success;
}

int64_t Traveller::Power() const
{
    return Service<IGameAttributeProviderService>().GetPlayerCharacterPower();
}

Traveller::Battle Traveller::Fight(const MatchRequest& request, Guide guide)
{
    // The wait below ends as soon as a result exists, so that of the last battle must be gone
    // before this one begins.
    m_Result.reset();
    m_Guide = std::move(guide);
    m_Field.Begin(request);
    constexpr int Hour = 3600; // seconds: some battles are long
    m_Field.Game.WaitUntil(
        [&] {
            m_Aimer.OnFrame();
            if (m_Guide.OnFrame)
                m_Guide.OnFrame();
            return m_Result.has_value();
        },
        "the end of the battle", Hour);
    m_Field.End();
    m_Guide = {}; // it may know what ends with this call
    return *m_Result;
}

void Traveller::OnCompleted(const MatchData& match, bool win, const BattleCombatTotals& totals)
{
    const auto share = [](int64_t part, int64_t all) {
        // The divisor is at least 1, so a total of 0 gives a share of 0 and no division by zero.
        return static_cast<float>(part) / static_cast<float>(std::max<int64_t>(all, 1));
    };
    const int fallen = totals.EnemiesDefeated;
    // Everything is read while the battle still stands, since Fight calls End only afterwards.
    // Wave counts from 0, hence the 1: Wave 4 of 10 gives 0.5. With 30 fallen and 10 left, Enemies
    // is 0.75.
    m_Result = Battle{.Win = win,
        .BroughtWeapon = match.MainUnitUid >= 0,
        .Waves = share(match.Wave + 1, match.WaveCount),
        .Enemies = share(fallen, fallen + m_Field.Gameplay().GetEnemiesLeft()),
        .Wall = share(match.Health, match.MaxHealth),
        .Seconds = m_Field.Gameplay().GetGameDuration(),
        .Damage = DamageOfBattle(m_Field.Context())};
}

/// Cards that make all stronger are better than those of other means.
int Traveller::FavourOf(const BonusAbilitySetting& card) const
{
    if (Favoured() == Means::All)
        return 0;
    const Means means = MeansOf(m_Field.Context(), card);
    // With traps favoured, a trap card gets 2, one that helps all gets 1 and a hero card 0.
    return means == Favoured() ? 2 : means == Means::All ? 1 : 0;
}

void Traveller::Choose(BonusAbilityRollData& roll)
{
    if (m_Guide.Choose)
        return roll.SelectItems(m_Guide.Choose(roll));
    BonusAbilities cards = roll.RolledItems;
    // Shuffled first, so that chance decides between cards that the sort finds equal. Favour
    // weighs more than rarity: a pair of (1, 0) beats (0, 99).
    eng::sharedRandom().shuffle(cards);
    std::ranges::sort(cards, std::ranges::greater(), [this](const BonusAbilitySettingId& card) {
        const auto* rarity = dynamic_cast<const GameRaritySetting*>(card->ItemRarity.GetSettings());
        return std::pair(FavourOf(*card), rarity ? rarity->RarityScore : 0);
    });
    // A roll may hold fewer cards than picks; resize would otherwise fill up with empty ids.
    cards.resize(std::min(cards.size(), static_cast<size_t>(roll.Picks)));
    roll.SelectItems(std::move(cards));
}

} // namespace Corvane
