#include "Pictures.h"
#include "battle/run/StagePlayer.h"
#include "cards/CardService.h"
#include "castle/wall/WallSkinService.h"
#include "designer/Album.h"
#include "engine/text/Texts.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "ui/sceneries/ISceneryService.h"

#include <gtest/gtest.h>

#include <iomanip>
#include <set>

namespace Corvane {
namespace {

struct Look {
    eng::Int2 Size{1080, 1920};
    const char* Language = "en";
};

/// A new player's way from the first start through the first ten stages, with nothing but taps. The field is
/// drawn only where the album gets a picture: never without a file.
class Journey : StagePlayer {
public:
    Journey(std::filesystem::path file, const Look& look)
        : StagePlayer(Phone{look.Size})
        , m_File(std::move(file))
        , m_Language(look.Language)
        , m_Album(look.Size)
    {
    }

    void Play(int stages = 10)
    {
        eng::Texts::current().setLanguage(m_Language);
        CloseGame();
        OpenGame(); // now as a new player sees it
        WaitUntil([this] { return Sees(eng::translate("LOADING_GAME")); }, "the loading picture");
        Wait(0.02);
        Keep("first-start");
        WaitUntil([this] { return Scenery() == "Hub"; }, "the hub");
        Settle();
        Keep("hub");
        for (int stage = 1, attempt = 1; stage <= stages && attempt <= 2 * stages; ++attempt) {
            const bool won = Fight(stage);
            RestAtTheHub();
            if (won && ++stage <= stages)
                WaitUntil(
                    [&] { return Sees(LocalizedTermId("CASTLE_STAGE").GetTranslationFormatted(stage)); },
                    "the next stage");
            LookAround(stage);
        }
        if (!m_File.empty())
            m_Album.SaveSheet(m_File, 7);
    }

private:
    void Keep(const std::string& what)
    {
        if (m_File.empty())
            return;
        std::ostringstream name;
        name << m_File.stem().string() << '-' << std::setw(2) << std::setfill('0') << ++m_Count << '-' << what
             << ".png";
        m_Album.Keep(m_File.parent_path() / name.str());
    }
    void KeepOnce(const std::string& what, bool when = true)
    {
        if (when && m_Kept.insert(what).second)
            Keep(what);
    }
    void Settle(double wait = 1)
    {
        Wait(0.1);
        WaitUntil([this] { return Service<ISceneryService>().IsTopSceneryReady(); }, "the screen");
        Wait(wait);
    }

    bool Fight(int stage) // true: won
    {
        const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
        Service<IInventoryController>().ClaimReward({{items.EnergyID, 10}}); // nobody wins all in one sitting
        Tap("Battle");
        WaitUntil([this] { return Scenery() == "Battle"; }, "the battle");
        Wait(1.5);
        KeepOnce("first-battle");
        const double begin = eng::gameTime();
        while (Scenery() != "Win" && Scenery() != "Lose") {
            if (IsChoosing()) {
                Settle();
                KeepOnce(Scenery() == "CardChoice" ? "choice" : "boss-choice");
                ChooseCard();
            } else if (stage == 1) {
                LookAtTheFirstWave(eng::gameTime() - begin);
            } else if (stage % 3 == 1 && Scenery() == "Battle" && IsCrowded(stage)) {
                KeepOnce("fight-" + std::to_string(stage));
            }
            Wait(0.1);
        }
        const bool won = Scenery() == "Win";
        Settle(4);
        KeepOnce(won ? "victory" : "defeat");
        KeepOnce("last-victory", won && stage == 10);
        LeaveResult();
        return won;
    }

    void LookAtTheFirstWave(double seconds)
    {
        KeepOnce("first-wave", seconds > 6);
        if (seconds < 7.5 || !m_Kept.insert("aim").second)
            return;
        Hold({620, 1450});
        Wait(0.3);
        Keep("aim");
        LetGo();
    }

    /// Some seconds into the fourth wave, or the boss's.
    bool IsCrowded(int stage)
    {
        const GameplayService* run = FindRun();
        if (!run || run->GetWaveNumber() < (stage == 10 ? 7 : 4))
            m_CrowdedAt = eng::gameTime() + (stage == 10 ? 17 : 9);
        return eng::gameTime() >= m_CrowdedAt;
    }

    void RestAtTheHub()
    {
        SeeWhatIsNew();
        SpendRewards();
        SeeWhatIsNew();
    }
    void SeeWhatIsNew()
    {
        Wait(2); // the hub shows what is new
        for (;;) {
            Settle();
            const std::string scenery = Scenery();
            if (scenery == "LevelUp") {
                KeepOnce("level-up");
                Tap("Close");
            } else if (scenery == "CardUnlocked") {
                KeepOnce("new-card");
                Tap("Go on");
            } else if (scenery == "ActUnlocked") {
                KeepOnce("new-act");
                Tap("Later");
            } else if (scenery == "Reward") {
                Tap("Go on");
                Wait(1.5);
            } else if (scenery == "Profile") {
                KeepOnce("who-are-you");
                Tap("Back");
            } else if (scenery != "Hub") {
                WaitUntil([&] { return Scenery() != scenery; }, "the end of this screen");
            } else if (Sees("Waiting chest")) {
                KeepOnce("chest-waits");
                Tap("Waiting chest");
                Settle(1.5);
                KeepOnce("chest");
            } else {
                break;
            }
        }
    }

    void Visit(const char* button, const std::string& what)
    {
        if (m_Kept.contains(what))
            return;
        Tap(button);
        Settle();
        KeepOnce(what);
        Tap(Sees("Back") ? "Back" : Sees("Close") ? "Close" : "Home");
        Settle();
    }
    void LookAround(int stage)
    {
        if (stage == 3)
            Visit("Map", "map");
        else if (stage == 5)
            Visit("Cards", "cards");
        else if (stage == 7)
            Visit("Castle", "castle");
        else if (stage == 11)
            Visit("Map", "map-of-a-won-act");
    }

    void SpendRewards()
    {
        Tap("Armoury");
        Settle();
        KeepOnce("armoury");
        if (Sees("Equip best")) // gone while no jewel is left over
            Tap("Equip best");
        Wait(0.3);
        if (Scenery() == "Tooltip") { // why there is nothing to equip
            Service<ISceneryService>().TryRequestBack();
            Settle();
        }
        if (Sees("Can rise")) {
            Tap("Upgrade");
            Settle();
            Tap("Yes");
            Settle();
        }
        Tap("Home");
        Settle();
        // The pages of cards and the wall have pictures of their own.
        auto& cards = Service<CardService>();
        for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero})
            for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Only))
                cards.LevelUp(uid);
        Service<WallSkinService>().UpgradeWall();
    }

    const std::filesystem::path m_File;
    const char* m_Language; // of the pictures
    Album m_Album;
    std::set<std::string> m_Kept;
    int m_Count = 0;
    double m_CrowdedAt = 0; // game time
};

const pictures::Register All{
    {"journey", [](const auto& file) { Journey(file, {}).Play(); }},
    {"journey-slim", [](const auto& file) { Journey(file, {{1080, 2520}, "de"}).Play(); }},
    {"journey-tablet", [](const auto& file) { Journey(file, {{1536, 1920}, "de"}).Play(); }},
};

TEST(Journey, LeadsThroughTheFirstStages)
{
    Journey({}, {}).Play(3);
}

} // namespace
} // namespace Corvane
