#include "play/RandomPlayer.h"

#include "engine/ui/Button.h"
#include "inventory/IInventoryController.h"
#include "inventory/IItemSettings.h"
#include "play/Player.h"
#include "quests/UserLevelSettings.h"

#include <deque>
#include <random>

namespace Corvane {
namespace {

class RandomPlayer {
public:
    explicit RandomPlayer(uint32_t seed)
        : m_Random(seed)
    {
        m_Player.HasWon(Chance(0, 25));
        ItemList purse; // enough for most things, now and then
        for (const char* item :
            {"Items/Currencies/Coins", "Items/Currencies/Gems", "Items/Currencies/Energy"})
            purse.push_back({Named<ItemSettingsID>(item), Chance(0, 3) * 500});
        const ItemSettingsID& experience = SettingsManager::Get<UserLevelSettings>()->m_XpItem;
        purse.push_back({experience, Chance(0, 12) * 500}); // levels open more of the game
        m_Player.Service<IInventoryController>().ClaimReward(purse);
        m_Player.Errors.clear();
    }

    void DoSomething()
    {
        const int what = Chance(0, 40);
        if (what == 0) {
            Note("restart");
            m_Player.CloseGame();
            m_Player.OpenGame();
            m_Player.WaitForFirstScenery();
        } else if (what <= 3) {
            Note("Escape");
            eng::Input::current().feedKey(eng::Key::Escape, true);
            m_Player.Advance();
            eng::Input::current().feedKey(eng::Key::Escape, false);
        } else {
            TapSomething();
        }
        m_Player.Wait(std::uniform_real_distribution(0., 1.5)(m_Random));
        if (!m_Player.Errors.empty())
            Report();
    }

private:
    int Chance(int from, int to) { return std::uniform_int_distribution(from, to)(m_Random); }

    void TapSomething()
    {
        const auto free = m_Player.FreeButtons();
        if (free.empty()) { // a battle, or somebody waits for a tap anywhere
            const eng::Vec2 pixel(Chance(100, 980), Chance(100, 1800));
            Note("the field");
            m_Player.Drag(pixel, pixel + eng::Vec2(Chance(-300, 300), Chance(-300, 300)));
            return;
        }
        const auto& [button, pixel] = free[static_cast<size_t>(Chance(0, static_cast<int>(free.size()) - 1))];
        Note(eng::path(button));
        m_Player.Tap(pixel);
    }

    void Note(const std::string& what)
    {
        m_Taps.push_back(m_Player.Scenery() + ": " + what);
        if (m_Taps.size() > 8)
            m_Taps.pop_front();
    }
    void Report()
    {
        std::string way;
        for (const std::string& tap : m_Taps)
            way += "  " + tap + "\n";
        ADD_FAILURE() << m_Player.Errors << "after\n" << way;
        m_Player.Errors.clear();
    }

    std::mt19937 m_Random;
    Player m_Player;
    std::deque<std::string> m_Taps; // the last ones
};

} // namespace

void TapAtRandom(int taps, uint32_t seed)
{
    RandomPlayer player(seed);
    for (int i = 0; i < taps; ++i)
        player.DoSomething();
}

} // namespace Corvane
