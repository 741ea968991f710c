#include "abilities/bonus/BonusAbilityAttackItem.h"
#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/BonusAbilityAttributesProvider.h"
#include "abilities/bonus/ICardEffects.h"
#include "abilities/bonus/ICardForecast.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "cards/CardService.h"
#include "cards/DamageASecond.h"
#include "cards/DescribeRise.h"
#include "cards/SideStrength.h"
#include "cards/screens/ShownFigures.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

class CardForecast final : public ICardForecast, public UsesContext {
public:
    std::string Describe(const BonusAbilitySetting& card) const override
    {
        if (card.GetSettingType() == BonusAbilitySettingType::SpawnUnit)
            return DescribeNewcomer(card.GetUnit());
        if (const auto* attack = eng::as<const BonusAbilityAttackItem>(&card))
            return DescribeMending(attack->AttackActionId);
        const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
        if (!bonuses)
            return "";
        const UnitSettingId unit = card.GetUnit();
        const Figures now = Measure(unit);
        BonusAbilityAttributesProvider tried;
        tried.SetContext(Context());
        const eng::Subscription onlyHere([&] { tried.Clear(); });
        tried.Add(*bonuses, card.GetUpgradeTier(Context()));
        const Figures then = Measure(unit);
        if (Rises(now.Fighters, then.Fighters))
            return DescribeRise(IsTrap(unit) ? "ADVICE_TRAP" : "ADVICE_DAMAGE",
                unit.IsEmpty() ? eng::translate("ADVICE_ALL") : unit->GetItemName(), now.Fighters,
                then.Fighters);
        return Rises(now.Wall, then.Wall)
            ? DescribeRise("ADVICE_DAMAGE", eng::translate("ADVICE_WALL"), now.Wall, then.Wall)
            : "";
    }

private:
    struct Figures {
        double Fighters = 0, Wall = 0; // damage
    };

    /// Of one fighter, or of all on the field and the wall.
    Figures Measure(const UnitSettingId& unit) const
    {
        if (!unit.IsEmpty())
            return {.Fighters = DamageOf(unit)};
        const auto& cards = Service<CardService>();
        Figures all{.Wall = SideStrength::Measure(Context()).WallShots};
        for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero})
            for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Only))
                if (const UnitSettingId other = cards.GetUnitSettingsID(uid);
                    Service<ICardEffects>().IsOnField(other))
                    all.Fighters += DamageOf(other);
        return all;
    }

    std::string DescribeNewcomer(const UnitSettingId& unit) const
    {
        const double damage = DamageOf(unit);
        return damage > 0 ? DescribeRise(IsTrap(unit) ? "CARDS_TRAP_DAMAGE" : "CARDS_DAMAGE",
                                unit->GetItemName(), damage, damage)
                          : "";
    }

    std::string DescribeMending(const AttackActionSettingId& attack) const
    {
        auto& wall = Service<WallDefendedBase>();
        GameAttackActionAgent& agent = wall.AttackActionAgent();
        agent.InitAdditionalAttack(attack);
        AttackActionInfo* hit = agent.CreateAttackInfo(attack);
        if (!hit)
            return "";
        const auto now = static_cast<double>(wall.GetCurrentHealth()),
                   then
            = std::min(now + agent.GetDamagePower(*hit), static_cast<double>(wall.GetMaxHealth()));
        agent.ReturnAttackInfo(*hit);
        return Rises(now, then) ? DescribeRise("ADVICE_HEALTH", eng::translate("ADVICE_WALL"), now, then)
                                : "";
    }

    double DamageOf(const UnitSettingId& unit) const
    {
        const UnitInventoryItem* card = Service<CardService>().GetCard(unit);
        return !card       ? 0
            : IsTrap(unit) ? GetTrapDamage(Context(), *card)
                           : GetDamageASecond(Context(), *card);
    }

    static bool IsTrap(const UnitSettingId& unit)
    {
        return !unit.IsEmpty() && unit->m_CardType == UnitCardType::Trap;
    }
    static bool Rises(double now, double then)
    {
        constexpr double Least = 0.001; // a share that one could see
        return then > now * (1 + Least);
    }
};

const RegisterService<CardForecast> Registered;

} // namespace
} // namespace Corvane
