#include "play/KilledPlayer.h"

#include "castle/campaign/CastleService.h"
#include "castle/campaign/CastleSetting.h"
#include "castle/campaign/StageRewards.h"
#include "designer/HeadlessGame.h"
#include "designer/Steward.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Random.h"
#include "engine/tasks/Wait.h"
#include "harness/Victim.h"
#include "inbox/messages/MessageCenterService.h"
#include "userdata/IUser.h"
#include "userdata/LocalSave.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace Corvane {
namespace {

/// What players would miss, as the modules keep it.
constexpr std::string_view Slots[]
    = {"CardUnit", "CharacterEquip", "CurrencyInv", "CardInv", "CharacterInv", "ChestInv", "TokenInv",
        "GemInv", "EqupInv", "StageData", "WallData", "Quest", "Shop", "PurchRec", "Achievs", "newsData"};

/// Times pass by themselves.
void RemoveTimes(eng::Json& json)
{
    constexpr int64_t AYearInTicks = 365 * 24 * 3600 * 10'000'000LL;
    const auto isTime = [](const eng::Json& value) {
        return value.kind() == eng::Json::Kind::Integer && std::abs(value.asInteger()) > AYearInTicks;
    };
    if (json.isList())
        for (eng::Json& item : json.items())
            RemoveTimes(item);
    if (!json.isObject())
        return;
    std::erase_if(json.members(), [&](const eng::Json::Member& member) {
        return isTime(member.value) || member.name.ends_with("Time"); // some begin at 0
    });
    for (eng::Json::Member& member : json.members())
        RemoveTimes(member.value);
}

std::string Possessions(const DependencyLocator& player)
{
    std::string text;
    for (const DataModule* module : player.GetAll<DataModule>()) {
        if (std::ranges::find(Slots, module->Slot().Key) == std::end(Slots))
            continue;
        eng::Json json = eng::toJson(*module, {.savedOnly = true});
        RemoveTimes(json);
        text += std::string(module->Slot().Key) + " " + json.toText(eng::JsonStyle::Indented) + "\n";
    }
    return text;
}

class Somebody {
public:
    explicit Somebody(IContext& game)
        : m_Castle(game.Service<CastleService>())
        , m_Messages(game.Service<MessageCenterService>())
        , m_Rewards(game.Service<StageRewards>())
        , m_Steward(game)
    {
    }

    void DoSomething()
    {
        eng::Generator& chance = eng::sharedRandom();
        switch (chance.range(0, 9)) {
        case 0:
            return Win();
        case 1:
            return m_Steward.OpenChests();
        case 2:
            return m_Steward.ClaimQuests();
        case 3:
            return m_Steward.RiseInLevel();
        case 4:
            for (const StageSettingId& stage : m_Castle.GetMainCastleId()->Stages)
                m_Steward.OpenChestsOf(stage);
            return;
        case 5:
            return ReadLetters();
        default:
            auto upgrades = m_Steward.Upgrades();
            chance.shuffle(upgrades);
            for (const auto& upgrade : upgrades)
                if (upgrade())
                    return;
        }
    }

private:
    void ReadLetters()
    {
        for (const MessageSettingId& letter : m_Messages.GetMessages())
            m_Messages.ClaimReward(letter);
    }
    void Win() const
    {
        const std::vector<StageSettingId>& stages = m_Castle.GetMainCastleId()->Stages;
        const auto locked = std::ranges::find_if(stages, [this](const StageSettingId& stage) {
            return !m_Castle.IsStageUnlocked(stage, StageDifficulty::Common);
        });
        const StageSettingId& stage = *std::prev(locked);
        m_Castle.UpdateStageData(stage, 1, 60, StageDifficulty::Common);
        m_Rewards.ClaimStageReward(stage, StageDifficulty::Common, 1);
    }

    CastleService& m_Castle;
    MessageCenterService& m_Messages;
    const StageRewards& m_Rewards;
    const Steward m_Steward;
};

std::string OnDisk()
{
    UserDocument player;
    if (const std::string save = LocalSave().Read().value_or(""); !save.empty())
        player.Read(save);
    player.Load(nullptr);
    return Possessions(player.GetLocator());
}

// Told between the states.
constexpr const char *HasStarted = "started", *AllIsSaved = "saved";

/// Tells each state before it can be written: a game that is killed in between would be found in one that
/// nobody knows.
class Diary {
public:
    Diary(const DependencyLocator& player, const harness::Victim::Tell& tell)
        : m_Player(player)
        , m_Tell(tell)
    {
        eng::detach(WriteInEveryFrame());
    }
    const std::string& Latest() const { return m_Latest; }

private:
    eng::Task<> WriteInEveryFrame()
    {
        for (;;) {
            co_await eng::next(eng::FramePoint::End); // ahead of the save: who waits longest comes first
            if (std::string now = Possessions(m_Player); now != m_Latest)
                m_Tell(m_Latest = std::move(now));
        }
    }

    const DependencyLocator& m_Player;
    const harness::Victim::Tell& m_Tell;
    std::string m_Latest;
};

void Live(const std::string& saves, uint32_t seed, const harness::Victim::Tell& tell)
{
    HeadlessGame game({.SaveFolder = saves, .IsExact = false});
    tell(OnDisk());
    const Diary diary(game.Service<IUser>().GetDataLocator(), tell);
    game.WaitUntil([&] { return game.Root->IsStarted(); }, "the services");
    tell(HasStarted);
    eng::sharedRandom().seed(seed);
    game.WaitForFirstScenery();
    game.Wait(1);
    for (Somebody player(game.Context());;) {
        player.DoSomething();
        game.Wait(0.2); // for what follows from it
        const std::string done = diary.Latest();
        game.Service<IUserSave>().Save(); // frames go by faster than disks write
        game.WaitFor(game.Service<IUserSave>().Saved());
        if (diary.Latest() == done)
            tell(AllIsSaved);
    }
}

std::string FirstDifference(const std::string& a, const std::string& b)
{
    const auto at = static_cast<size_t>(std::ranges::mismatch(a, b).in1 - a.begin());
    const size_t from = at < 200 ? 0 : at - 200;
    return a.substr(from, 400) + "\n--- and not ---\n" + b.substr(from, 400);
}

} // namespace

void KillPlayer(int kills, uint32_t seed)
{
    const TemporaryFolder saves;
    std::mt19937 random(seed);
    std::vector<std::string> states; // that the next start may find: the last on the disk, and all after it
    for (int i = 0; i < kills; ++i) {
        harness::Victim game([&](const harness::Victim::Tell& tell) {
            Live(saves.Path(), seed + static_cast<uint32_t>(i), tell);
        });
        const std::optional<std::string> found = game.next();
        ASSERT_TRUE(found) << "the save can't be read after " << i << " kills";
        ASSERT_TRUE(states.empty() || std::ranges::find(states, *found) != states.end())
            << "half of something is lost after " << i << " kills:\n"
            << FirstDifference(*found, states.back());
        states = {*found};
        const auto hear = [&](const std::string& told) {
            if (told == AllIsSaved)
                states.erase(states.begin(), std::prev(states.end()));
            else if (told != HasStarted)
                states.push_back(told);
        };
        for (std::optional<std::string> told; told != HasStarted; hear(*told)) {
            told = game.next();
            ASSERT_TRUE(told) << "the game doesn't start after " << i << " kills";
        }
        game.killAfter(std::exponential_distribution(4.)(random), hear);
    }
}

} // namespace Corvane
