#include "designer/CardTrial.h"

#include "abilities/attributes/ResourceDamage.h"
#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ConditionHasBonusAbilityActive.h"
#include "abilities/bonus/ICardChooser.h"
#include "abilities/bonus/RollBehaviour.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameService.h"
#include "battle/run/MatchMakingService.h"
#include "cards/CardService.h"
#include "castle/campaign/CastleService.h"
#include "castle/wall/WallData.h"
#include "designer/Aimer.h"
#include "designer/OpenField.h"
#include "engine/data/Random.h"
#include "engine/tasks/Time.h"
#include "inventory/items/UnitInventory.h"
#include "settings/SettingsManager.h"

#include <algorithm>
#include <cstdio>
#include <map>

namespace Corvane {

namespace {

constexpr int UnitLevel = 10; // opens all cards of a unit
constexpr int WallLevel = 4; // it has a weapon, and no shield yet
constexpr int BattleFrames = 20 * 30; // longer than any trap lives

class Trials final : private ICardChooser {
public:
    explicit Trials(uint32_t seed)
        : m_Seed(seed)
        , m_Field(seed)
    {
        m_Field.Context().Services().Register(static_cast<ICardChooser&>(*this));
        auto& cards = m_Field.Service<CardService>();
        for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero, UnitCardType::Trap})
            for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Any)) {
                auto& card = const_cast<UnitInventoryItem&>(*cards.GetCard(uid));
                card.SetUnlocked(true);
                card.SetLevel(UnitLevel);
            }
        m_Field.Game.Context().UserData().Require<WallData>()->m_Levels.Wall = WallLevel;
    }
    ~Trials() { m_Field.Context().Services().Unregister(static_cast<ICardChooser&>(*this)); }

    /// A card of a weapon that isn't there must change nothing, to the last bit, or the trials tell nothing.
    void CheckField()
    {
        BonusAbilitySettingId card, ofAnotherWeapon;
        card.setText("Items/BonusAbilityCollection/Heavy Bolts");
        ofAnotherWeapon.setText("Items/BonusAbilityCollection/Steady Hand");
        bool isOffered = true;
        if (!(Fight(card, {}, isOffered) == Fight(card, ofAnotherWeapon, isOffered)))
            throw eng::Error(eng::ErrorKind::InvalidState, "the same battle ends in two ways");
    }

    /// Some cards need a certain chance: another battle may show what this one didn't.
    CardTrial Try(int index, const BonusAbilitySettingId& card)
    {
        constexpr uint32_t MostBattles = 3;
        const uint32_t first = m_Seed;
        CardTrial trial{.Card = index, .IsOffered = true, .Without = {}, .With = {}};
        for (; m_Seed < first + MostBattles && trial.IsOffered && !trial.ChangesSomething(); ++m_Seed) {
            trial.Without = Fight(card, {}, trial.IsOffered);
            trial.With = Fight(card, card, trial.IsOffered);
        }
        m_Seed = first;
        return trial;
    }

private:
    void Choose(BonusAbilityRollData& roll) override { roll.SelectItems({}); }

    /// In which that card could be offered; another one is taken, or none.
    TrialFigures Fight(const BonusAbilitySettingId& card, const BonusAbilitySettingId& taken, bool& isOffered)
    {
        constexpr double PreparedAfter = 20; // seconds: whatever goes on by itself has then come equally far
        const double start = eng::sinceStart();
        EquipWeaponOf(card);
        eng::sharedRandom().seed(m_Seed);
        const CastleSettingId castle = m_Field.Service<CastleService>().GetMainCastleId();
        constexpr size_t Stage = 6; // of those that everybody reaches
        m_Field.Begin({.Castle = castle, .Stage = castle->Stages[Stage]});
        {
            const eng::Subscription pause = m_Field.Service<GameService>().PauseGame();
            HurtWall(); // some cards are for that
            isOffered = isOffered && PrepareFor(card);
            if (isOffered && !taken.IsEmpty())
                TakeCard(taken);
            m_Field.Game.WaitUntil(
                [&] { return eng::sinceStart() > start + PreparedAfter; }, "the end of the preparation");
            eng::sharedRandom().seed(m_Seed);
            SendCrowd();
        }
        Aimer player(Hand::Steady, m_Field.Context(), m_Seed);
        for (int frame = 0; frame < BattleFrames && isOffered; ++frame) {
            player.OnFrame();
            m_Field.Game.Advance();
        }
        const TrialFigures figures = Measure();
        m_Field.End();
        return figures;
    }

    void EquipWeaponOf(const BonusAbilitySettingId& card)
    {
        UnitSettingId unit = card->GetUnit();
        if (unit.IsEmpty() || unit->m_CardType != UnitCardType::Weapon)
            unit.setText("Items/Units/Ballista");
        auto& cards = m_Field.Service<CardService>();
        cards.Equip(cards.GetCard(unit)->ItemUID());
    }

    // --- until the card is offered

    void TakeCard(const BonusAbilitySettingId& card)
    {
        m_Field.Game.WaitFor(m_Field.Service<BonusAbilityService>().TakeCard(card));
    }

    /// Takes whatever it asks for. False when no choice would hold it then.
    bool PrepareFor(const BonusAbilitySettingId& card)
    {
        constexpr int Most = 12; // cards before it
        for (int taken = 0; taken <= Most; ++taken) {
            const BonusAbilities offered
                = m_Field.Service<BonusAbilityService>().GetRollBehaviour()->OfferableCards();
            if (std::ranges::find(offered, card) != offered.end())
                return true;
            const BonusAbilitySettingId next = NextStepTo(card, offered);
            if (next.IsEmpty())
                return false;
            TakeCard(next);
        }
        return false;
    }

    BonusAbilitySettingId NextStepTo(const BonusAbilitySettingId& card, const BonusAbilities& offered) const
    {
        BonusAbilities wanted;
        AddNeeds(card->ActivationCondition.get(), wanted);
        for (size_t i = 0; i < wanted.size() && i < 100; ++i) // what they need, too
            AddNeeds(wanted[i]->ActivationCondition.get(), wanted);
        for (const BonusAbilitySettingId& other : offered)
            if (std::ranges::find(wanted, other) != wanted.end()
                && !m_Field.Service<BonusAbilityService>().IsBonusAbilityActive(other))
                return other;
        const UnitSettingId unit = card->GetUnit();
        for (const BonusAbilitySettingId& other : offered) // brings its unit on
            if (!unit.IsEmpty() && other->GetUnit() == unit)
                return other;
        return {};
    }

    static void AddNeeds(const Condition* condition, BonusAbilities& needs)
    {
        if (const auto* all = dynamic_cast<const ANDCondition*>(condition))
            for (const auto& operand : all->m_Operands)
                AddNeeds(operand.get(), needs);
        const auto* other = dynamic_cast<const ConditionHasBonusAbilityActive*>(condition);
        if (other && other->m_Active && std::ranges::find(needs, other->m_BonusAbility) == needs.end())
            needs.push_back(other->m_BonusAbility);
    }

    // --- the battle

    /// All over the field, so that each weapon and trap finds somebody, and some reach the wall.
    void SendCrowd()
    {
        struct Group {
            const char* Kind;
            int Count;
            float Nearest; // world units before the wall; the others stand behind
        };
        constexpr Group Groups[] = {{"Grunt", 5, 5}, {"Grunt", 14, 12}, {"Brute", 3, 15},
            {"Shield Bearer", 4, 20}, {"Archer", 3, 24}, {"Runner", 4, 30}};
        auto& agents = m_Field.Service<AgentService>();
        for (const Group& group : Groups) {
            EnemySettingId kind;
            kind.setText(std::string("Enemies setting/Classes/") + group.Kind);
            m_Field.Game.WaitFor(agents.AllocateEnemy(kind));
            for (int i = 0; i < group.Count; ++i)
                agents.SpawnEnemy(kind,
                    {-7 + 14 * (i + 0.5f) / static_cast<float>(group.Count), 0,
                        group.Nearest + 2 * static_cast<float>(i % 4)});
        }
    }

    /// Thick enough to stand until the end, but it has a hole.
    void HurtWall()
    {
        auto& wall = m_Field.Service<WallDefendedBase>();
        AttributeSettingId health;
        health.setText("AttributeSystem/Attributes/Max Health");
        wall.AttackActionAgent().GetAttributeAgent().RegisterAttribute(*health.operator->(), 20000);
        wall.AttackActionAgent().ResetAgent();
        wall.AttackActionAgent().DirectResourceEffect(
            m_Field.Context().Settings().Require<GameplayCommonSetting>()->HealthResourceGroupId,
            -0.7 * static_cast<double>(wall.GetMaxHealth()));
    }

    TrialFigures Measure() const
    {
        const BattleCombatTotals totals = m_Field.Service<BattleInformationService>().GetCombatTotals();
        TrialFigures figures{.Damage = totals.DamageDealt,
            .WallHealth = m_Field.Service<WallDefendedBase>().GetCurrentHealth(),
            .EnemyHealth = 0,
            .Kills = totals.EnemiesDefeated,
            .Way = 0};
        for (const eng::Handle<EnemyBase>& enemy : m_Field.Service<AgentService>().ActiveEnemies())
            if (enemy && !enemy->IsDeadOrInCache()) {
                figures.EnemyHealth += enemy->GetCurrentHealth();
                figures.Way += static_cast<double>(enemy->GetPosition().z);
            }
        for (const eng::Handle<UnitBase>& unit : m_Field.Service<AgentService>().SpawnedUnits())
            if (unit && unit->IsActive())
                figures.WallHealth += unit->GetCurrentHealth();
        return figures;
    }

    uint32_t m_Seed;
    OpenField m_Field;
};

void Add(TrialFigures& sum, const TrialFigures& figures)
{
    sum.Damage += figures.Damage;
    sum.WallHealth += figures.WallHealth;
    sum.EnemyHealth += figures.EnemyHealth;
    sum.Kills += figures.Kills;
    sum.Way += figures.Way;
}

std::string Line(const std::string& name, const CardTrial& trial)
{
    if (!trial.IsOffered)
        return name + ": never offered\n";
    if (!trial.ChangesSomething())
        return name + ": changes nothing\n";
    const auto change = [](auto before, auto after) {
        const auto from = static_cast<double>(before), to = static_cast<double>(after);
        return from > 0 ? 100 * (to - from) / from : 0.;
    };
    char text[200];
    std::snprintf(text, sizeof text, "%-22s %7lld %+6.0f%% %+6d %+6.0f%% %+6.0f%% %+6.0f%%\n", name.c_str(),
        static_cast<long long>(trial.Without.Damage), change(trial.Without.Damage, trial.With.Damage),
        trial.With.Kills - trial.Without.Kills, change(trial.Without.EnemyHealth, trial.With.EnemyHealth),
        change(trial.Without.WallHealth, trial.With.WallHealth), change(trial.Without.Way, trial.With.Way));
    return text;
}

} // namespace

std::vector<CardTrial> TryCards(TrialShare share, uint32_t seed)
{
    Trials trials(seed);
    trials.CheckField();
    std::vector<CardTrial> results;
    int index = 0;
    for (const BonusAbilitySettingId& card :
        SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds()) {
        if (card->ItemEnabled && index % share.Of == share.Rest)
            results.push_back(trials.Try(index, card));
        ++index;
    }
    return results;
}

std::string DescribeTrials(const std::vector<CardTrial>& trials, const std::vector<std::string>& cardNames)
{
    std::map<int, CardTrial> sums;
    for (const CardTrial& trial : trials) {
        const auto [sum, isNew] = sums.try_emplace(trial.Card, trial);
        if (isNew)
            continue;
        sum->second.IsOffered = sum->second.IsOffered && trial.IsOffered;
        Add(sum->second.Without, trial.Without);
        Add(sum->second.With, trial.With);
    }
    std::vector<CardTrial> rows;
    for (const auto& [card, sum] : sums)
        rows.push_back(sum);
    std::ranges::sort(rows, std::ranges::greater(), [](const CardTrial& trial) {
        return static_cast<double>(trial.With.Damage)
            / static_cast<double>(std::max<int64_t>(trial.Without.Damage, 1));
    });
    std::string text = "card                    before  damage  kills enemies    wall     way\n";
    for (const CardTrial& trial : rows)
        text += Line(cardNames[static_cast<size_t>(trial.Card)], trial);
    return text;
}

} // namespace Corvane
