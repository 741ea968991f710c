#include "designer/EmpireBalance.h"

#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/ICardChooser.h"
#include "battle/BattleMessages.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "designer/Aimer.h"
#include "designer/OpenField.h"
#include "designer/Steward.h"
#include "designer/Workers.h"
#include "engine/data/Random.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventeryService.h"
#include "settings/SettingsManager.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

#include <cstdio>
#include <map>

namespace Corvane {

namespace {

/// What one player has done at one place.
struct Expedition {
    Corvane::Hand Hand;
    int StagesBehind; // of the campaign
    int Place;
    int64_t Power;
    int Wins, Battles, FirstWins; // on how many stages the first try was enough
    int Seconds; // of all battles
};

constexpr int TriesAtAStage = 3; // then the player leaves it

std::vector<const EmpireEventSetting*> Places()
{
    std::vector<const EmpireEventSetting*> places;
    const auto& events = *SettingsManager::Get<EventeryEventSettingCollection>();
    for (size_t i = 0; i < events.GetChildCount(); ++i)
        if (const auto* place = dynamic_cast<const EmpireEventSetting*>(&events[i]))
            places.push_back(place);
    return places;
}

class Traveller final : public ICardChooser {
public:
    Traveller(Hand hand, uint32_t seed)
        : m_Field(seed)
        , m_Aimer(hand, m_Field.Context(), seed)
        , m_Steward(m_Field.Game.Context())
    {
        constexpr int All = 1000;
        Service<IPurchaseService>().SetProductPriceTier(
            m_Field.Context().Settings<EmpireEventsCommonSetting>().m_ReviveShopProduct, All,
            eng::DateTime::max()); // nobody is there to be asked for a second chance
        m_Field.Context().Services().Register(*this);
        Messages::Subscribe(BattleMessages::GameplayBattleCompleted, {this, &Traveller::OnCompleted});
    }
    ~Traveller() override
    {
        Messages::Unsubscribe(BattleMessages::GameplayBattleCompleted, {this, &Traveller::OnCompleted});
        m_Field.Context().Services().Unregister(*this);
    }

    /// Wins that many stages of the campaign without fighting, and spends what they bring.
    void Grow(int stages)
    {
        auto& castle = Service<CastleService>();
        const std::vector<StageSettingId>& all = castle.GetMainCastleId()->Stages;
        for (; m_StagesBehind < std::min(stages, static_cast<int>(all.size())); ++m_StagesBehind) {
            const StageSettingId& stage = all[static_cast<size_t>(m_StagesBehind)];
            castle.UpdateStageData(stage, 1, 60, StageDifficulty::Common);
            Service<StageRewards>().ClaimStageReward(stage, StageDifficulty::Common, 1);
            m_Steward.OpenChestsOf(stage);
            m_Steward.ClaimQuests();
            m_Steward.OpenChests();
            m_Steward.Spend();
        }
    }

    Expedition Visit(const EmpireEventSetting& place)
    {
        const EventeryEventSettingId id(place);
        auto& events = Service<EventeryService>();
        events.SaveEventAsCompleted(id); // whatever was won there before
        events.StartEvent(id, Service<ITimeService>().GetTime(place.TimeType) + eng::TimeSpan::ofDays(1));
        auto& event = *events.GetBehaviour<EmpireEventBehaviour>(id);
        Expedition way{};
        way.StagesBehind = m_StagesBehind;
        way.Power = Service<IGameAttributeProviderService>().GetPlayerCharacterPower();
        for (int tries = 0; tries < TriesAtAStage && way.Wins < place.GetStageCount(); ++tries) {
            const bool isWon = Fight(event);
            ++way.Battles;
            way.Seconds += m_Field.Gameplay().GetGameDuration();
            if (!isWon)
                continue;
            way.FirstWins += tries == 0;
            ++way.Wins;
            tries = -1;
        }
        return way;
    }

private:
    template <class T> T& Service() const { return m_Field.Service<T>(); }

    bool Fight(EmpireEventBehaviour& event)
    {
        m_Result.reset();
        const CastleSettingId& location = event.Setting().m_LocationId;
        m_Field.Begin({.Castle = location,
            .Stage = location->Stages.front(),
            .Event = event.EventId(),
            .Host = &event});
        constexpr int Hour = 3600; // seconds: some battles are long
        m_Field.Game.WaitUntil(
            [&] {
                m_Aimer.OnFrame();
                return m_Result.has_value();
            },
            "the end of the battle", Hour);
        m_Field.End();
        return *m_Result;
    }

    void Choose(BonusAbilityRollData& roll) override
    {
        BonusAbilities cards = roll.RolledItems;
        eng::sharedRandom().shuffle(cards);
        cards.resize(std::min(cards.size(), static_cast<size_t>(roll.Picks)));
        roll.SelectItems(std::move(cards));
    }
    void OnCompleted(const MatchData&, bool win, const BattleCombatTotals&) { m_Result = win; }

    OpenField m_Field;
    Aimer m_Aimer;
    const Steward m_Steward;
    int m_StagesBehind = 0;
    std::optional<bool> m_Result; // of the last battle; none while it goes on
};

struct Kind {
    Corvane::Hand Hand;
    const char* Name;
};
constexpr Kind Kinds[]
    = {{Hand::Still, "the crew aims"}, {Hand::Clumsy, "aims badly"}, {Hand::Steady, "aims well"}};
constexpr int Grown[] = {14, 30}; // stages behind them

std::vector<Expedition> Travel(int job)
{
    const Hand hand = Kinds[static_cast<size_t>(job) % std::size(Kinds)].Hand;
    Traveller player(hand, static_cast<uint32_t>(job));
    std::vector<Expedition> ways;
    for (const int stages : Grown) {
        player.Grow(stages);
        const auto places = Places();
        for (size_t i = 0; i < places.size(); ++i) {
            ways.push_back(player.Visit(*places[i]));
            ways.back().Hand = hand;
            ways.back().Place = static_cast<int>(i);
        }
    }
    return ways;
}

std::string Describe(const std::vector<Expedition>& ways, const EmpireEventSetting& place)
{
    char line[200];
    const auto count = static_cast<double>(ways.size());
    double wins = 0, battles = 0, first = 0, seconds = 0, power = 0;
    int done = 0;
    for (const Expedition& way : ways) {
        wins += way.Wins / count;
        battles += way.Battles;
        first += way.FirstWins;
        seconds += way.Seconds;
        power += static_cast<double>(way.Power) / count;
        done += way.Wins == place.GetStageCount();
    }
    std::snprintf(line, sizeof line, "%6.0f %6.1f of %d %6.0f%% %8.0f%% %7.0f s\n", power, wins,
        place.GetStageCount(), 100 * done / count, 100 * first / std::max(count * wins, 1.),
        seconds / battles);
    return line;
}

} // namespace

std::string DescribeEmpire(int players)
{
    const auto ways = RecordsOfAllCores<Expedition>(players * static_cast<int>(std::size(Kinds)), &Travel);
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    const auto places = Places();
    std::string text
        = "                                      power   stages won  to the end first try   battle\n";
    for (const int stages : Grown)
        for (size_t i = 0; i < places.size(); ++i)
            for (const Kind& kind : Kinds) {
                std::vector<Expedition> these = ways;
                std::erase_if(these, [&](const Expedition& way) {
                    return way.Place != static_cast<int>(i) || way.StagesBehind != stages
                        || way.Hand != kind.Hand;
                });
                char name[100];
                std::snprintf(name, sizeof name, "%-14s stage %d, %-14s", places[i]->GetName().c_str(),
                    stages, kind.Name);
                text += name + Describe(these, *places[i]);
            }
    SettingsManager::Unload();
    return text;
}

} // namespace Corvane
