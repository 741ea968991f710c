/*
 * Turns the points of dead enemies into choices of cards. EnemyDied adds points,
 * ShouldSwitchToRollState compares them with the front rule of a queue, RollItems fills an offer
 * for that rule, SetOffers adds what can be bought, and RollIsOver pays the rule's price and drops
 * it. Until then the rule stays in front, so a repeated roll still belongs to it.
 */
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ExclusiveCardChance.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/RollBehaviour.h"
#include "abilities/bonus/RollMessages.h"
#include "cards/ICardService.h"
#include "engine/data/Random.h"
#include "inventory/items/UnitInventory.h"
#include "settings/CheckedNumbers.h"

#include <deque>
#include <ranges>

namespace Corvane {

namespace {

const CheckedNumbers<BasicBonusRollBehaviourSetting> Shares(
    NumberRange::Share, {"ExclusiveCardChance", "ExclusiveCardChanceHealthThreshold", "MendsBelow"});

constexpr size_t CardsPerRoll = 3;

bool IsNormal(const BonusAbilitySetting& card)
{
    return !card.IsExclusive;
}
bool IsExclusive(const BonusAbilitySetting& card)
{
    return card.IsExclusive;
}
bool BringsHero(const BonusAbilitySetting& card)
{
    return IsNormal(card) && card.UsesHeroSlot();
}
// Judged by type alone: what the card's attack does to the wall isn't looked at.
bool MendsWall(const BonusAbilitySetting& card)
{
    return IsNormal(card) && card.GetSettingType() == BonusAbilitySettingType::AttackItem;
}

} // namespace

/// Enemies leave points; whenever there are enough for the next rule, the player picks one of three cards.
class BasicRollBehaviour final : public RollBehaviour {
public:
    BasicRollBehaviour(const BasicBonusRollBehaviourSetting& setting, IContext& context, RollSession session)
        : RollBehaviour(setting, context)
        , m_Setting(setting)
        , m_Session(std::move(session))
        , m_ExclusiveChance(setting, context)
    {
        StartWithFirstPrices(m_Setting.ReRollProducts);
        StartWithFirstPrices({m_Setting.TakeAllProduct, m_Setting.ExclusiveCardProduct});
        // Rules of the session replace those of the setting and keep their given order. Only the
        // setting's own are sorted, in this copy, so that the cheapest comes first.
        std::vector<RollRules> rules = m_Session.Rules;
        if (rules.empty()) {
            rules = m_Setting.Rules;
            std::ranges::sort(rules, {}, &RollRules::CurrencyCount);
        }
        m_RollRules.assign(rules.begin(), rules.end());
        eng::logInfo(eng::format(
            "ExclusiveCard: ProbabilityMultiplier={0:F3}", static_cast<double>(m_ExclusiveChance.Factor())));
    }

    void EnemyDied(int points) override { m_Points += points; }
    int GetCurrencyCount() const override { return m_Points; }
    int GetTargetRollCurrencyCount() const override
    {
        return m_RollRules.empty() ? 0 : m_RollRules.front().CurrencyCount;
    }
    bool ShouldSwitchToRollState() const override
    {
        // IsAlmostWon is optional; where it is set and true, no further choice begins, however
        // many points there are.
        return !m_RollRules.empty() && m_Points >= m_RollRules.front().CurrencyCount
            && !(m_Session.IsAlmostWon && m_Session.IsAlmostWon());
    }

private:
    BonusAbilities RollItems() override
    {
        // Reads the front rule without a check, as SetOffers and RollIsOver do, so a rule must be
        // left. ShouldSwitchToRollState is true only then.
        return RollItems(m_RollRules.front().RollItemOverride, m_RollRules.front().ForceExclusive);
    }
    // A repeated roll ignores the cards that the rule asks for and its forced exclusive one, or it
    // would bring the same cards again.
    BonusAbilities RollAgain() override { return RollItems({}, false); }

    void SetOffers(BonusAbilityRollData& roll) const override
    {
        const RollRules& rule = m_RollRules.front();
        roll.Number = GetRolledWaves() + 1;
        // The queue still holds the current rule: after 2 waves with 3 rules left, this is choice
        // 3 of 5.
        roll.Count = GetRolledWaves() + static_cast<int>(m_RollRules.size());
        roll.AutoSelectTime = m_Session.AutoSelect ? m_Setting.AutoSelectTime : 0;
        const bool canRollAgain = rule.ReRollAvailable && rule.ShopProductAvailable;
        roll.ReRollProducts = canRollAgain ? m_Setting.ReRollProducts : std::vector<ShopProductSettingsId>();
        // With a single card, taking all would be the same as picking it.
        const bool canTakeAll = rule.TakeAllAvailable && roll.RolledItems.size() > 1
            && IsTrue(m_Setting.TakeAllCondition.get(), Context());
        roll.TakeAllProduct = canTakeAll ? OnSale(m_Setting.TakeAllProduct) : ShopProductSettingsId();
        roll.ExclusiveCardProduct = m_Setting.ExclusiveCardProduct;
    }

    void RollIsOver(const BonusAbilityRollData*) override
    {
        // The count is a price, not a running total: with 25 points and rules of 10 and 12, 15
        // points remain and the second choice is due at once.
        m_Points -= m_RollRules.front().CurrencyCount; // what is left counts for the next one
        m_RollRules.pop_front();
    }

    /// Those that the rule asks for come first, an exclusive one last.
    BonusAbilities RollItems(const BonusAbilities& wanted, bool forceExclusive)
    {
        BonusAbilities available = AllCards(), offer;
        // A wanted card is passed over if it is active already, not in the pool, or not eligible
        // beside those chosen so far. Taking it out of the pool keeps later draws from offering it
        // twice.
        for (const BonusAbilitySettingId& card : wanted)
            if (offer.size() < CardsPerRoll && !Service().IsBonusAbilityActive(card)
                && std::ranges::find(available, card) != available.end()
                && Service().Progression().IsEligible(*card, offer)) {
                offer.push_back(card);
                std::erase(available, card);
            }
        // Only if the rule has placed no card itself. The wave count is still 0 when the first
        // choice is rolled again, so that brings a hero too.
        if (m_Setting.FirstBringsHero && GetRolledWaves() == 0 && offer.empty())
            RollStrongestHero(available, offer);
        if (m_Session.WallHealth && m_Session.WallHealth() < m_Setting.MendsBelow
            && offer.size() < CardsPerRoll)
            RollOne(available, offer, MendsWall);
        // An exclusive card is drawn here only for the last place, and a normal one takes over if
        // that fails. Refused cards are brought back only when neither kind can be drawn; the
        // place is then tried again, and the offer stays short if there are none to bring back.
        while (offer.size() < CardsPerRoll) {
            const bool isLast = offer.size() + 1 == CardsPerRoll;
            // by design: before they are unlocked a forced one comes for sure, afterwards by its chance
            const bool triesExclusive = isLast
                && (forceExclusive && !AreExclusiveCardsUnlocked() ? true : ShouldRollExclusive(available));
            if (!(triesExclusive && RollOne(available, offer, IsExclusive))
                && !RollOne(available, offer, IsNormal) && !BringBackRefused())
                break;
        }
        ReplaceIdle(available, offer);
        if (offer.size() != CardsPerRoll)
            eng::logError("BonusRoll: wrong items count RollTable issue!!! " + std::to_string(offer.size()));
        // Looks at the finished offer, so exclusive cards that the rule asked for count as well,
        // and so do those of repeated rolls.
        for (const BonusAbilitySettingId& card : offer)
            if (card->IsExclusive) {
                Messages::Publish(RollMessages::EXCLUSIVE_CARD_SHOWN, card);
                m_ExclusiveChance.CardShown();
            }
        return offer;
    }

    /// Nobody should have to pay for the only card that does something here.
    void ReplaceIdle(BonusAbilities available, BonusAbilities& offer)
    {
        const auto isFree = [](const BonusAbilitySettingId& card) { return IsNormal(*card); };
        const auto isWelcome
            = [&](const BonusAbilitySettingId& card) { return isFree(card) && !IsIdle(*card); };
        // Searched from the back, but replaced where it stands, so an exclusive card behind it
        // stays last. One normal card that does something is enough to leave the offer alone.
        const auto last = std::find_if(offer.rbegin(), offer.rend(), isFree);
        if (last == offer.rend() || std::ranges::any_of(offer, isWelcome))
            return;
        // Candidates are drawn beside the cards that stay, without the one to be replaced. Both
        // lists are copies: rejected candidates don't leave the caller's pool, and if none is
        // welcome the offer remains as it was.
        BonusAbilities others = offer;
        std::erase(others, *last);
        while (RollOne(available, others, IsNormal)) {
            if (isWelcome(others.back())) {
                *last = others.back();
                return;
            }
            others.pop_back();
        }
    }

    bool IsIdle(const BonusAbilitySetting& card) const
    {
        // Without a forecast no card counts as idle, so ReplaceIdle changes nothing.
        const auto* forecast = Context().Services().Get<ICardForecast>();
        return forecast && forecast->IsIdle(card);
    }

    /// So that players meet whom they have raised.
    void RollStrongestHero(BonusAbilities& available, BonusAbilities& offer)
    {
        const auto level = [this](const BonusAbilitySettingId& card) {
            const UnitInventoryItem* hero = Context().Service<ICardService>().GetCard(card->GetUnit());
            // A hero that the player doesn't have counts as level 0 and can still come if nobody
            // is higher.
            return hero ? hero->GetLevel() : 0;
        };
        BonusAbilities heroes = Offerable(available, offer, BringsHero);
        if (heroes.empty())
            return;
        // The maximum of an empty range is undefined, hence the return above.
        const int highest = std::ranges::max(heroes | std::views::transform(level));
        // Ties stay in: of levels 3, 7 and 7 both sevens remain, and the draw decides between
        // them.
        std::erase_if(heroes, [&](const BonusAbilitySettingId& card) { return level(card) < highest; });
        // The draw was made from the separate list of heroes, so the card must also leave the
        // pool, or a later place could offer it again.
        if (RollOne(heroes, offer, BringsHero))
            std::erase(available, offer.back());
    }

    bool AreExclusiveCardsUnlocked() const
    {
        return m_Setting.ExclusiveCardsEnabled && IsTrue(m_Setting.ExclusiveUnlockCondition.get(), Context());
    }

    bool ShouldRollExclusive(const BonusAbilities& available) const
    {
        const auto isExclusive = [](const BonusAbilitySettingId& card) { return card->IsExclusive; };
        // With 2 locked rolls, waves 0 and 1 are refused and the third choice is the first that
        // can succeed. The limit counts exclusive cards among those rolled in this run, not those
        // in the current offer.
        if (GetRolledWaves() < m_Setting.ExclusiveCardLockedRolls || !AreExclusiveCardsUnlocked()
            || std::ranges::count_if(Service().GetRolledBonusAbilities(), isExclusive)
                >= m_Setting.MaxExclusiveCards
            || std::ranges::none_of(available, isExclusive))
            return false;
        // For example, 0.2 with a session multiplier of 1, a low-health multiplier of 1.5 and a
        // factor of 0.5 gives 0.15.
        float chance = m_Setting.ExclusiveCardChance * m_Session.ExclusiveChanceMultiplier;
        if (m_Session.WallHealth && m_Session.WallHealth() < m_Setting.ExclusiveCardChanceHealthThreshold)
            chance *= m_Setting.ExclusiveCardChanceHealthMultiplier;
        chance *= m_ExclusiveChance.Factor();
        const eng::Vec2 limits = m_Setting.ExclusiveCardChanceMinMax;
        // The lower limit is applied last, so it wins over the upper one and lifts even a chance
        // of 0.
        chance = std::max(std::min(chance, limits.y), limits.x);
        eng::logInfo(eng::format("ExclusiveCard: Chance={0:F1}% (wave={1}, probMul={2:F3})",
            static_cast<double>(chance) * 100, GetRolledWaves(),
            static_cast<double>(m_ExclusiveChance.Factor())));
        // Strictly less, so that a chance of 0 fails even when 0 is drawn.
        return eng::sharedRandom().range(0.f, 1.f) < chance;
    }

    const BasicBonusRollBehaviourSetting& m_Setting;
    const RollSession m_Session;
    ExclusiveCardChance m_ExclusiveChance;
    std::deque<RollRules> m_RollRules; // the next one first
    int m_Points = 0;
};

// The behaviour keeps a reference to this setting, which therefore has to outlive it.
std::unique_ptr<RollBehaviour> BasicBonusRollBehaviourSetting::CreateBonusRollBehaviour(
    IContext& context, RollSession session) const
{
    return std::make_unique<BasicRollBehaviour>(*this, context, std::move(session));
}

} // namespace Corvane
