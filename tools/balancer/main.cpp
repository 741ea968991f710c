#include "cards/BaseUnitSetting.h"
#include "castle/campaign/CastleSetting.h"
#include "designer/BalanceReport.h"
#include "designer/CardReport.h"
#include "designer/DungeonBalance.h"
#include "designer/EmpireBalance.h"
#include "designer/GamesBalance.h"
#include "designer/MonthBalance.h"
#include "designer/PromiseReport.h"
#include "designer/Resident.h"
#include "designer/SoundReport.h"
#include "designer/Workers.h"
#include "engine/app/Engine.h"
#include "settings/SettingsManager.h"

#include <cstdio>
#include <cstdlib>
#include <optional>

using namespace Corvane;

namespace {

constexpr const char* Help
    = R"(tools/balance [STAGE] [--aims badly|well] [--players N] [--hard] [--without-upgrades]
  Simulated players go through the campaign up to that stage, or all of it: chance picks the cards, all rewards
  go into upgrades. Who loses tries again, five times at most.
  --aims badly|well|never  how they hold their finger on the field; badly unless told, as most people do
  --players N         how many; 100 unless told
  --tries N           how often they try a stage before they go on without it
  --hard              then they do it again, at the hard difficulty
  --without-upgrades  they keep what they win
tools/balance weapons ...
  The same players try each new weapon in three battles, and then play these with the first one.
tools/balance means [STAGE] [--aims badly|well|never] [--players N]
  As many players each put all into the weapon, the heroes, the traps or the wall first, or into everything
  alike. They live as those of a month do, events and all, until they have won the campaign: how many battles
  that takes them, and who does the damage.
tools/balance cards [BATTLES]
  Fights the same battles without and with each card: by how much it changes what its text promises, and how
  often it is the best of its offers. A ! marks those that keep too little of their promise.
  Then the first, an early, a middle and a late stage, with so many battles for each card, or four: what its
  line had told players there, what it did, and how far that may be off by chance. A ! marks what was a third
  off.
tools/balance promises [BATTLES]
  Only these stages, for who changes how the game estimates that.
tools/balance games [ROUNDS]
  What a ticket of each minigame is worth, from a million rounds unless told.
tools/balance dungeon [STAGE] [PLAYERS]
  How far players of three skills come in a week, once they have won the campaign up to that stage: the 14th,
  and ten players of each skill, unless told.
tools/balance empire [PLAYERS]
  How far players come at each place of the empire, three tries a stage. Ten of each kind unless told.
tools/balance sounds
  Listens to six players, two of each skill, until they have won the campaign. Tells how loud everything is
  beside what most of their battles are like, on headphones and on a phone, and what is too loud or too quiet.
  tools/sounds makes them.
tools/balance month [DAYS] [PLAYERS]
  The first 30 days of players of three skills: three visits a day, a quarter of an hour of battles each, in the
  campaign and all events. They follow the game's advice, and spend gems on chests and coins. How many battles
  they win each week, how near defeats are, how each stage's first try goes, how many tries it takes, and what
  piles up. Five of each skill unless told.
)";

struct Wish {
    CareerRules Rules;
    int Players = 100;
    bool ComparesMeans = false;
};

std::optional<Hand> ReadHand(const std::string& word)
{
    if (word == "badly")
        return Hand::Clumsy;
    if (word == "never")
        return Hand::Still;
    return word == "well" ? std::optional(Hand::Steady) : std::nullopt;
}

std::optional<Wish> Read(const std::vector<std::string>& words)
{
    Wish wish;
    int tries = 0;
    for (size_t i = 0; i < words.size(); ++i) {
        const bool hasValue = i + 1 < words.size();
        if (words[i] == "--without-upgrades") {
            wish.Rules.SpendsRewards = false;
        } else if (words[i] == "--hard") {
            wish.Rules.PlaysHard = true;
        } else if (words[i] == "weapons") {
            wish.Rules.TriesNewWeapons = true;
        } else if (words[i] == "means") {
            wish.ComparesMeans = true;
        } else if (words[i] == "--players" && hasValue) {
            wish.Players = std::atoi(words[++i].c_str());
        } else if (words[i] == "--tries" && hasValue) {
            tries = std::atoi(words[++i].c_str());
        } else if (words[i] == "--aims" && hasValue) {
            const std::optional<Hand> hand = ReadHand(words[++i]);
            if (!hand)
                return {};
            wish.Rules.Hand = *hand;
        } else if (wish.Rules.LastStage = std::atoi(words[i].c_str()); wish.Rules.LastStage < 1) {
            return {};
        }
    }
    if (tries > 0)
        wish.Rules.Tries = tries;
    return wish.Players > 0 ? std::optional(wish) : std::nullopt;
}

template <class Id> std::vector<std::string> NamesOf(std::vector<Id> (*list)())
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    std::vector<std::string> names;
    for (const Id& id : list())
        names.push_back(id->GetName());
    SettingsManager::Unload();
    return names;
}

/// In the order in which players get them.
std::vector<UnitSettingId> AllWeapons()
{
    std::vector<UnitSettingId> weapons = SettingsManager::Get<UnitsSettingCollection>()->GetAllSettingIds();
    std::erase_if(weapons, [](const UnitSettingId& unit) { return !unit->CanEquip(); });
    std::ranges::sort(weapons, {}, [](const UnitSettingId& unit) { return unit->m_UnlockLevel; });
    return weapons;
}

std::string TellBalance(const Wish& wish)
{
    if (wish.ComparesMeans)
        return DescribeMeans(PlayForEachMeans(wish.Rules.Hand,
            wish.Rules.LastStage > 0 ? wish.Rules.LastStage : static_cast<int>(StagesCount), wish.Players));
    const std::vector<CareerBattle> battles = PlayCareers(wish.Rules, wish.Players);
    if (wish.Rules.TriesNewWeapons)
        return DescribeNewWeapons(battles, NamesOf<UnitSettingId>(AllWeapons));
    return DescribeBalance(battles, NamesOf<StageSettingId>([] {
        return SettingsManager::Get<CastleSettingCollection>()->MainCastleId->Stages;
    }));
}

std::string TellPromises(int battles)
{
    constexpr int Stages[] = {1, 5, 15, 27}; // the first, an early, a middle and a late one
    constexpr int Count = std::size(Stages);
    return DescribePromises(RecordsOfAllCores<StageTrial>(battles * Count, [](int job) {
        return TryCardsInStage(Stages[job % Count], static_cast<uint32_t>(1 + (job - 1) / Count));
    }));
}

std::string TellCards()
{
    constexpr int Shares = 24, Battles = 12; // of each card
    const auto trials = RecordsOfAllCores<CardTrial>(
        Shares, [](int job) { return TryCards({.Of = Shares, .Rest = job - 1, .Battles = Battles}); });
    constexpr int Players = 24, OffersOfEach = 240;
    const auto offers = RecordsOfAllCores<OfferTrial>(
        Players, [](int job) { return TryOffers(OffersOfEach, static_cast<uint32_t>(job)); });
    return DescribeCards(trials, offers);
}

/// What is asked for by its first word alone, with numbers behind it.
struct Report {
    using Numbers = std::vector<int>;

    const char* Word;
    Numbers Defaults;
    std::string (*Tell)(const Numbers& numbers);
};
const Report Reports[] = {
    {"cards", {4},
        [](const Report::Numbers& numbers) { return TellCards() + "\n" + TellPromises(numbers[0]); }},
    {"promises", {4}, [](const Report::Numbers& numbers) { return TellPromises(numbers[0]); }},
    {"games", {1'000'000}, [](const Report::Numbers& numbers) { return DescribeGames(numbers[0]); }},
    {"dungeon", {14, 10},
        [](const Report::Numbers& numbers) { return DescribeDungeons(numbers[0], numbers[1]); }},
    {"empire", {10}, [](const Report::Numbers& numbers) { return DescribeEmpire(numbers[0]); }},
    {"sounds", {}, [](const Report::Numbers&) { return DescribeSounds(); }},
    {"month", {30, 5}, [](const Report::Numbers& numbers) { return DescribeMonth(numbers[0], numbers[1]); }},
};

/// None: these words ask for nothing that there is.
std::optional<std::string> Tell(const std::vector<std::string>& words)
{
    for (const Report& report : Reports) {
        if (words.empty() || words[0] != report.Word)
            continue;
        Report::Numbers numbers = report.Defaults;
        if (words.size() > 1 + numbers.size())
            return {};
        for (size_t i = 1; i < words.size(); ++i)
            if ((numbers[i - 1] = std::atoi(words[i].c_str())) < 1)
                return {};
        return report.Tell(numbers);
    }
    const std::optional<Wish> wish = Read(words);
    return wish ? std::optional(TellBalance(*wish)) : std::nullopt;
}

} // namespace

int main(int count, char** words)
{
    try {
        const std::optional<std::string> told = Tell({words + 1, words + count});
        std::fputs(told ? told->c_str() : Help, told ? stdout : stderr);
        return told ? EXIT_SUCCESS : EXIT_FAILURE;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
