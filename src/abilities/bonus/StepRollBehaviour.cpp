#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/BonusRollBehaviourSetting.h"
#include "abilities/bonus/RollBehaviour.h"
#include "cards/BaseUnitSetting.h"
#include "cards/ICardService.h"

namespace Corvane {

/// How one choice goes: so many sets, one after the other, each with so many cards.
struct StepRollRule {
    DESCRIBED(StepRollRule)
    FIELD(int, Sets) = 1;
    FIELD(int, Cards) = 3;
    FIELD(int, Picks) = 1; // of each set
};

/// Cards come with certain steps of a run, its waves or stages, and before the first one. There the player
/// may get a line-up: two heroes and the main weapon, some of which he can change.
class StepBonusRollBehaviourSetting final : public BonusRollBehaviourSetting {
    DESCRIBED(StepBonusRollBehaviourSetting, BonusRollBehaviourSetting)
public:
    FIELD(RollTableSettingId, FirstRollTable); // for a run's line-up, or its first set; none: the usual one
    FIELD(ScenerySettingId, LineUpSceneryId);
    // By choice, further ones are like the last.
    FIELD(std::vector<StepRollRule>, RollCountRules);
    FIELD(std::vector<StepRollRule>, LineUpRollCountRules); // for runs that begin with it: it is the first
    FIELD(std::vector<ShopProductSettingsId>, LineUpReRollProducts); // the first payable one, or the last
    FIELD(std::vector<ShopProductSettingsId>, ReRollProducts);
    FIELD(ShopProductSettingsId, TakeAllProduct);
    FIELD(std::shared_ptr<Condition>, TakeAllCondition);

    std::unique_ptr<RollBehaviour> CreateBonusRollBehaviour(
        IContext& context, RollSession session) const override;
};

class StepRollBehaviour final : public RollBehaviour {
public:
    StepRollBehaviour(const StepBonusRollBehaviourSetting& setting, IContext& context, RollSession session)
        : RollBehaviour(setting, context)
        , m_Setting(setting)
        , m_Session(std::move(session))
    {
        StartWithFirstPrices(m_Setting.LineUpReRollProducts);
        StartWithFirstPrices(m_Setting.ReRollProducts);
        StartWithFirstPrices({m_Setting.TakeAllProduct});
    }

    bool ShouldSwitchToRollState() const override
    {
        const int step = m_Session.GetStep();
        return IsFirst()
            || (step != m_LastStep && std::ranges::find(m_Session.Steps, step) != m_Session.Steps.end());
    }

private:
    bool IsFirst() const { return GetRolledWaves() == 0; }
    bool IsLineUp() const { return IsFirst() && m_Session.HasLineUp; }
    bool IsFirstSet() const { return IsFirst() && !IsLineUp() && m_Set <= 1; }
    StepRollRule Rule() const
    {
        const auto& rules = m_Session.HasLineUp ? m_Setting.LineUpRollCountRules : m_Setting.RollCountRules;
        return rules.empty() ? StepRollRule()
                             : rules[std::min(static_cast<size_t>(GetRolledWaves()), rules.size() - 1)];
    }

    BonusAbilities RollItems() override
    {
        ++m_Set;
        return IsLineUp() ? RollLineUp({}) : RollSet({});
    }
    BonusAbilities RollAgain() override
    {
        return IsLineUp() ? RollLineUp(Roll()->RolledItems) : RollSet(Roll()->RolledItems);
    }
    /// By design also for who has paid for all cards of the set before.
    bool HasNextOffer() const override { return !IsLineUp() && m_Set < Rule().Sets; }
    const RollTableSettingId& GetTable() const override
    {
        return (IsLineUp() || IsFirstSet()) && !m_Setting.FirstRollTable.IsEmpty()
            ? m_Setting.FirstRollTable
            : RollBehaviour::GetTable();
    }
    ScenerySettingId GetScenery() const override
    {
        return IsLineUp() ? m_Setting.LineUpSceneryId : RollBehaviour::GetScenery();
    }
    void RollIsOver(const BonusAbilityRollData*) override
    {
        m_Set = 0;
        m_LastStep = m_Session.GetStep();
    }

    void SetOffers(BonusAbilityRollData& roll) const override
    {
        const int cards = static_cast<int>(roll.RolledItems.size());
        if (IsLineUp()) {
            roll.Picks = cards;
            roll.ReRollProducts = m_Setting.LineUpReRollProducts;
            return;
        }
        roll.Number = m_Set;
        roll.Count = Rule().Sets;
        roll.Picks = std::min(Rule().Picks, cards);
        roll.Place = m_Session.GetPlace ? m_Session.GetPlace() : "";
        roll.Elements = m_Session.Elements;
        roll.ReRollProducts = m_Setting.ReRollProducts;
        const bool canTakeAll = cards > roll.Picks && IsTrue(m_Setting.TakeAllCondition.get(), Context());
        roll.TakeAllProduct = canTakeAll ? OnSale(m_Setting.TakeAllProduct) : ShopProductSettingsId();
    }

    // --- a set

    /// `present`: cards to change, but for those that the player keeps.
    BonusAbilities RollSet(const BonusAbilities& present)
    {
        Filter filter = [](const BonusAbilitySetting& card) { return !card.IsExclusive; };
        if (IsFirstSet())
            filter = [](const BonusAbilitySetting& card) { return !card.IsExclusive && !card.IsElite; };
        else if (m_Setting.ExclusiveCardsEnabled)
            filter = [](const BonusAbilitySetting&) { return true; };
        BonusAbilities available = AllCards(), offer;
        std::erase_if(available,
            [&](const BonusAbilitySettingId& card) { return !IsOfTheseElements(*card) || IsKept(card); });
        for (size_t i = 0; i < static_cast<size_t>(Rule().Cards); ++i) {
            if (i < present.size() && IsKept(present[i]))
                offer.push_back(present[i]);
            else if (!RollOne(available, offer, filter)
                && !(BringBackRefused() && RollOne(available, offer, filter)))
                break;
            if (offer.back()->UsesHeroSlot())
                ++Service().ReservedHeroSlots; // the player may take several of these cards
        }
        return offer;
    }

    bool IsKept(const BonusAbilitySettingId& card) const { return Roll() && Roll()->IsKept(card); }

    /// Who comes to the field must; what helps him may be anything.
    bool IsOfTheseElements(const BonusAbilitySetting& card) const
    {
        return m_Session.Elements.empty() || card.GetSettingType() != BonusAbilitySettingType::SpawnUnit
            || !card.GetUnit().IsValid()
            || std::ranges::find(m_Session.Elements, card.GetUnit()->m_ElementType)
            != m_Session.Elements.end();
    }

    // --- the line-up

    BonusAbilities RollLineUp(const BonusAbilities& present)
    {
        BonusAbilities lineUp;
        for (const UnitCardType type : {UnitCardType::Hero, UnitCardType::Weapon, UnitCardType::Hero}) {
            const size_t place = lineUp.size();
            const bool isKept = place < present.size() && IsKept(present[place]);
            if (isKept || !RollUnit(type, present, lineUp)) {
                if (place >= present.size())
                    break; // nobody is left who could come
                lineUp.push_back(present[place]);
            }
        }
        return lineUp;
    }

    /// Somebody new, of this week's elements if there is anybody.
    bool RollUnit(UnitCardType type, const BonusAbilities& present, BonusAbilities& lineUp)
    {
        BonusAbilities others = SpawnCards(type), wanted;
        std::erase_if(others, [&](const BonusAbilitySettingId& card) {
            return std::ranges::find(present, card) != present.end()
                || std::ranges::find(lineUp, card) != lineUp.end();
        });
        std::ranges::copy_if(others, std::back_inserter(wanted),
            [&](const BonusAbilitySettingId& card) { return IsOfTheseElements(*card); });
        const Filter any = [](const BonusAbilitySetting&) { return true; };
        return RollOne(wanted, lineUp, any) || (BringBackRefused() && RollOne(wanted, lineUp, any))
            || RollOne(others, lineUp, any);
    }

    /// Weapons must be the player's. Other runs bring theirs along, so that no choice lists them.
    BonusAbilities SpawnCards(UnitCardType type) const
    {
        auto cards = Context().Settings().Require<BonusAbilitySettingCollection>()->GetAllSettingIds();
        const auto& units = Context().Service<ICardService>();
        std::erase_if(cards, [&](const BonusAbilitySettingId& id) {
            const UnitSettingId unit = id->GetUnit();
            if (id->GetSettingType() != BonusAbilitySettingType::SpawnUnit || !unit.IsValid()
                || unit->m_CardType != type)
                return true;
            return type == UnitCardType::Weapon ? !units.IsUnlocked(unit) : !id->ItemEnabled;
        });
        return cards;
    }

    const StepBonusRollBehaviourSetting& m_Setting;
    const RollSession m_Session;
    int m_Set = 0; // of the present choice, from 1
    int m_LastStep = 0; // that brought one
};

std::unique_ptr<RollBehaviour> StepBonusRollBehaviourSetting::CreateBonusRollBehaviour(
    IContext& context, RollSession session) const
{
    return std::make_unique<StepRollBehaviour>(*this, context, std::move(session));
}

} // namespace Corvane
