#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/ICardLedger.h"
#include "abilities/buffs/BuffSetting.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/IBattleListener.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "core/Lifecycle.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

#include <unordered_set>

namespace Corvane {
namespace {

/// What a card can do that one can count.
enum class DeedKind {
    All, // damage of whom it has brought
    Damage, // by attacks that only it sets off
    Share, // of all that its owner does: what it added when it was taken
    Push,
    Hold, // frozen, dazzled
    Slow, // enemies who came
    Weaken, // health that they lack
    Spare, // health that the wall kept
};

constexpr std::array DeedTerms{"CARD_DID_DAMAGE", "CARD_DID_DAMAGE", "CARD_DID_SHARE", "CARD_DID_PUSH",
    "CARD_DID_HOLD", "CARD_DID_SLOW", "CARD_DID_WEAKEN", "CARD_DID_SPARE"};

struct Deed {
    DeedKind Kind;
    double Factor = 1; // of what happens that is the card's own
    eng::Guid Owner{}; // whose hits count; none: those of all weapons and heroes
    eng::Guid Cause{}; // the attack or buff; none: thorns
    double Sum = 0;
};

/// Of what came in spite of a reduction: what it has kept away.
double KeptAway(double reduction)
{
    return reduction / std::max(1 - reduction, 0.01);
}

bool Raises(const ItemAttribute& bonus, const AttributeSettingId& attribute)
{
    if (attribute.IsEmpty())
        return false;
    const AttributeList& effects = attribute->GetEffectAttributes();
    return std::ranges::find(effects, bonus.Sid) != effects.end();
}

class CardLedger final : public ICardLedger,
                         public IBattleListener,
                         public IInitializeWithContext,
                         public UsesContext {
public:
    void Initialize(IContext& context) override
    {
        context.Services().Require<WallDefendedBase>()->HealthLost.add({this, &CardLedger::OnWallHurt});
    }

    void Clear() override
    {
        m_Taken.clear();
        m_Fighters.clear();
    }

    void CardTaken(const BonusAbilitySetting& card) override
    {
        const auto& forecast = Service<ICardForecast>();
        Taken taken{card, forecast.GetEffectText(card), {}};
        if (const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card))
            taken.Deeds = FindDeeds(*bonuses);
        else if (const UnitSettingId unit = card.GetUnit(); !unit.IsEmpty())
            taken.Deeds.push_back({DeedKind::All, 1, unit.GetGuid()});
        if (const std::string figures = forecast.Describe(card); taken.Deeds.empty() && !figures.empty())
            taken.Promise += "\n" + figures;
        m_Taken.push_back(std::move(taken));
    }

    std::string GetPromise(const BonusAbilitySetting& card) const override
    {
        std::string promise;
        for (const Taken& taken : m_Taken)
            if (taken.Card.GetGuid() == card.GetGuid())
                promise = taken.Promise;
        return promise;
    }

    std::string GetDeeds(const BonusAbilitySetting& card) const override
    {
        std::map<DeedKind, double> sums;
        for (const Taken& taken : m_Taken)
            if (taken.Card.GetGuid() == card.GetGuid())
                for (const Deed& deed : taken.Deeds)
                    sums[deed.Kind] += deed.Sum;
        if (std::ranges::any_of(sums, [](const auto& deed) { return deed.second > 0; }))
            std::erase_if(sums, [](const auto& deed) { return deed.second <= 0; });
        std::string text;
        for (const auto& [kind, sum] : sums)
            text += (text.empty() ? "" : ", ")
                + eng::format(eng::translate(DeedTerms[static_cast<size_t>(kind)]),
                    FlyOverDamageFormatter::Format(static_cast<int64_t>(std::round(sum))));
        return text;
    }

private:
    struct Taken {
        BonusAbilitySettingId Card;
        std::string Promise;
        std::vector<Deed> Deeds;
    };

    std::vector<Deed> FindDeeds(const BonusAbilityAttributes& card) const
    {
        std::vector<Deed> deeds;
        const eng::Guid& unit = card.m_Unit.GetGuid();
        for (const AttackActionSettingId& attack : card.m_ActivationAttackActions)
            deeds.push_back({DeedKind::Damage, 1, unit, attack.GetGuid()});

        const auto& common = Settings<GameplayCommonSetting>();
        const GameAttackActionAgent& wall = Service<WallDefendedBase>().AttackActionAgent();
        const eng::Guid wallOwner = wall.GetAttributeAgent().GetOwnerGuid();
        const bool isForWall = card.m_Unit.IsEmpty() && card.m_GroupId != common.PlayerGroupId;
        if (const double share = deeds.empty() ? Service<ICardForecast>().GetShare(card) : 0; share > 0)
            deeds.push_back({DeedKind::Share, share, isForWall ? wallOwner : unit});

        const AttributeSettingId& thorns = common.ActionAttributes.DealBackDamageMultiplierAttributeId;
        for (const ItemAttribute& bonus : card.GetShownAttributes(card.GetUpgradeTier(Context()))) {
            if (!card.m_Unit.IsEmpty())
                AddHindrances(bonus, *card.m_Unit, deeds);
            else if (Raises(bonus, thorns))
                deeds.push_back(
                    {DeedKind::Damage, bonus.V / (wall.GetAgentAttributePower(thorns) + bonus.V), wallOwner});
            else if (bonus.V < 0 && Raises(bonus, common.MoveSpeedAttributeId))
                deeds.push_back({DeedKind::Slow});
            else if (bonus.V < 0 && bonus.Sid == common.EnemyHealthAttributeId)
                deeds.push_back({DeedKind::Weaken, KeptAway(-bonus.V)});
            else if (bonus.V < 0 && bonus.Sid == common.EnemyAttackAttributeId)
                deeds.push_back({DeedKind::Spare, KeptAway(-bonus.V)});
        }
        return deeds;
    }

    /// What its hits may leave on enemies, if that bonus makes it likelier.
    static void AddHindrances(
        const ItemAttribute& bonus, const BaseUnitSetting& unit, std::vector<Deed>& deeds)
    {
        for (const BuffSetup& buff : unit.AttackActionId->m_Buffs)
            if (Raises(bonus, buff.ApplyChance.Sid)) {
                const bool pushes = buff.BuffId->m_ActionType == BuffActionType::KnockBack;
                deeds.push_back(
                    {pushes ? DeedKind::Push : DeedKind::Hold, 1, unit.GetGuid(), buff.BuffId.GetGuid()});
            }
    }

    // --- what happens

    void Count(double amount, const auto& isFor)
    {
        for (Taken& taken : m_Taken)
            for (Deed& deed : taken.Deeds)
                if (isFor(deed))
                    deed.Sum += amount * deed.Factor;
    }

    void AgentDamage(const eng::Guid& owner, const eng::Guid& action, int64_t change, int64_t hit) override
    {
        if (hit >= 0)
            return; // enemies heal each other too
        Count(-static_cast<double>(change), [&](const Deed& deed) {
            switch (deed.Kind) {
            case DeedKind::All:
                return deed.Owner == owner;
            case DeedKind::Damage:
                return deed.Owner == owner && deed.Cause == action;
            case DeedKind::Share:
                return deed.Owner == eng::Guid() ? m_Fighters.contains(owner) : deed.Owner == owner;
            default:
                return false;
            }
        });
    }

    void EnemyHindered(const eng::Guid& owner, const BuffSetting& buff) override
    {
        Count(1, [&](const Deed& deed) {
            return (deed.Kind == DeedKind::Push || deed.Kind == DeedKind::Hold) && deed.Owner == owner
                && deed.Cause == buff.GetGuid();
        });
    }

    void EnemySpawned(EnemyBase& enemy) override
    {
        Count(1, [](const Deed& deed) { return deed.Kind == DeedKind::Slow; });
        Count(static_cast<double>(enemy.GetMaxHealth()),
            [](const Deed& deed) { return deed.Kind == DeedKind::Weaken; });
    }

    void OnWallHurt(int64_t health)
    {
        Count(static_cast<double>(health), [](const Deed& deed) { return deed.Kind == DeedKind::Spare; });
    }

    void UnitSpawned(UnitBase& unit) override
    {
        if (unit.UnitSetting().m_CardType != UnitCardType::Trap)
            m_Fighters.insert(unit.UnitSetting().GetGuid());
    }

    std::vector<Taken> m_Taken; // as they were taken, some more than once
    std::unordered_set<eng::Guid> m_Fighters; // weapons and heroes of this run
};

const RegisterService<CardLedger> Registered;

} // namespace
} // namespace Corvane
