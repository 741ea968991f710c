/*
 * Plays a story of random starts on two device folders that share one account on a local server,
 * and checks that no battle, purchase or gift gets lost. PlayOnTwoDevices calls Owner::Start again
 * and again, then Owner::Meet once if nothing has failed. What has to survive is kept in m_Saved:
 * deeds add to it, while damage and deletion cut it down to what the remaining copies hold. All
 * choices come from one seeded generator, and m_Story names them when a check fails.
 */
#include "cloud/TwoDevices.h"

#include "cloud/CloudServer.h"
#include "cloud/OwnDevice.h"
#include "designer/LetterWriter.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "userdata/UserDocument.h"
#include "userdata/time/ITimeService.h"

#include <array>
#include <fstream>
#include <random>
#include <set>

namespace Corvane {

/// A module of the tests: it tells which battles a castle has seen.
class DiaryData final : public DataModule {
    DESCRIBED(DiaryData, DataModule)
public:
    FIELD(std::vector<int>, Battles);
    SavedSlot Slot() const override { return {"TestDiary", 1}; }
};

namespace {

namespace fs = std::filesystem;

/// What a player must not lose.
struct Deeds {
    std::set<int> Battles, Purchases;

    void Add(Deeds others)
    {
        // The nodes move out of others, which is a copy, so the caller's sets stay whole.
        Battles.merge(others.Battles);
        Purchases.merge(others.Purchases);
    }
    void KeepOnly(const Deeds& others)
    {
        // An intersection: {1, 2, 3} kept against {2, 3, 4} leaves {2, 3}.
        std::erase_if(Battles, [&](int battle) { return !others.Battles.contains(battle); });
        std::erase_if(Purchases, [&](int purchase) { return !others.Purchases.contains(purchase); });
    }
};

/// Of a saved castle; none of a damaged one.
Deeds Read(const std::string& save)
{
    // An engine error while the text is read or loaded ends in the catch below and leaves this
    // empty.
    Deeds deeds;
    try {
        UserDocument document;
        document.Read(save);
        document.Load(nullptr);
        const DependencyLocator& modules = document.GetLocator();
        const std::vector<int>& battles = modules.Require<DiaryData>()->Battles;
        deeds.Battles = {battles.begin(), battles.end()};
        // The ids can be read as numbers because DoSomething buys under a running count.
        for (const ProductRecord& record : modules.Require<PurchasesRecordData>()->GetRecords())
            deeds.Purchases.insert(std::stoi(record.m_TransId));
    } catch (const eng::Error&) {
    }
    return deeds;
}

class Owner {
public:
    explicit Owner(uint32_t seed)
        : m_Random(seed)
    {
        m_Server.SetBootstrap(R"({"featureFlags": {"inbox": true}})");
        // SendLetter signs with the same pair of keys, so the game can check its letters.
        m_Server.InboxKey = eng::toJson(m_Makers.PublicKey());
        for (const TemporaryFolder& folder : m_Devices)
            m_Server.Join(folder.Path(), "anna-of-the-wall");
        // Both devices start from this one castle, and its gems are the base for the sum in Meet.
        OwnDevice device(m_Devices[0]);
        device.SaveInCloud(); // the other one finds it there
        m_Gems = device.Gems();
    }

    void Start()
    {
        const TemporaryFolder& folder = m_Devices[Below(2)];
        const bool isOnline = Below(2) == 0;
        Note(&folder == m_Devices.data() ? "phone" : "tablet");
        Note(isOnline ? "online" : "offline");
        // This comes before the device opens the folder, so that the game meets the damage as it
        // starts.
        if (Below(6) == 0)
            Damage(folder);
        m_Server.SetMood(isOnline ? TestServer::Mood::Fine : TestServer::Mood::HangsUp);
        const TemporaryFolder asKilled;
        // Online, one start in eight deletes everything and 7/8 * 1/3, about 29 percent, are
        // killed. Offline nothing is deleted, and one in three is killed.
        const bool isDeleted = isOnline && Below(8) == 0, isKilled = !isDeleted && Below(3) == 0;
        {
            OwnDevice device(folder);
            for (int deeds = Below(4); deeds > 0; --deeds)
                DoSomething(device);
            if (isOnline && Below(3) == 0)
                SendLetter(device);
            if (isDeleted)
                DeleteEverything(device);
            // The copy is taken while the game is still open. Whatever it writes as it closes is
            // thrown away below, just as if it had been killed at this moment.
            if (isKilled && eng::dataFiles().exists("preferences.json")) // nothing is being written then
                fs::copy(folder.Path(), asKilled.Path(), fs::copy_options::recursive);
        }
        if (isKilled) {
            Note("killed");
            // Emptied first, or files written after the copy would outlive the kill.
            fs::remove_all(folder.Path());
            fs::copy(asKilled.Path(), folder.Path(), fs::copy_options::recursive);
        }
        // Read after the device is closed and a killed folder is put back. Only battles are
        // checked here; purchases are checked in Meet.
        const Deeds there = Everywhere();
        for (const int battle : m_Saved.Battles)
            EXPECT_TRUE(there.Battles.contains(battle)) << "battle " << battle << " is lost:\n" << m_Story;
    }

    void Meet()
    {
        m_Server.SetMood(TestServer::Mood::Fine);
        for (int round = 0; round < 2; ++round) // the first may have to put a castle aside
            for (const TemporaryFolder& folder : m_Devices)
                OwnDevice(folder).SaveInCloud();
        std::vector<std::set<int>> castles;
        for (const TemporaryFolder& folder : m_Devices) {
            OwnDevice device(folder);
            device.Wait(3); // what is owed is given at the castle
            // Read while the device is open, since dataFiles() belongs to the running game.
            castles.push_back(Read(eng::dataFiles().readText("UserDataV2.json")).Battles);
            for (const int purchase : m_Saved.Purchases)
                EXPECT_TRUE(device.Owns(std::to_string(purchase))) << purchase << m_Story;
            const auto purchases = static_cast<int>(m_Saved.Purchases.size());
            // Equality finds a gift given twice as well as a lost one. Three purchases and two
            // letters make 240 + 10 = 250 gems more than at the start.
            EXPECT_EQ(device.Gems(), m_Gems + 80 * purchases + LetterGems * m_Letters) << m_Story;
        }
        EXPECT_EQ(castles[0], castles[1]) << m_Story;
    }

private:
    // The distribution includes both its ends, hence the minus one. Below(2) gives 0 or 1, and end
    // must be at least 1.
    int Below(int end) { return std::uniform_int_distribution(0, end - 1)(m_Random); }
    void Note(const std::string& what) { m_Story += " " + what; }

    void DoSomething(OwnDevice& device)
    {
        // The default takes both 3 and 4, so two deeds in five are fights.
        switch (Below(5)) {
        case 0:
            Note("buys");
            m_Saved.Purchases.insert(++m_LastPurchase);
            return device.Buy(std::to_string(m_LastPurchase));
        case 1:
            Note("waits");
            return device.Wait(130); // clocks go on, and the cloud hears of it
        case 2:
            Note("looks away and back");
            for (int i = 0; i < 10; ++i)
                device.LookAway();
            return;
        default:
            Note("fights");
            auto& diary = device.Context().UserData<DiaryData>();
            diary.Battles.push_back(++m_LastBattle);
            // The list was changed in place, so the module has to be told that it has something to
            // save.
            diary.MarkAsDirty();
            device.FightAndSave(1);
            // Noted after the save, for until then the battle may still be lost by right.
            m_Saved.Battles.insert(m_LastBattle);
        }
    }
    void SendLetter(OwnDevice& device) // to everybody
    {
        Note("gets a letter");
        const LetterWriter writer(
            FirebaseRestClient({.ServiceUri = m_Server.Url(), .AccessToken = CloudServer::MakersToken}),
            "test", m_Makers);
        // It goes to both devices, so one count serves for the gems of each. Its time comes from
        // the device's own clock.
        device.WaitFor(writer.Publish("everybody",
            MakeLetter({"Hello!", "Items/Currencies/Gems", std::to_string(LetterGems)},
                device.Service<ITimeService>().UtcNow())));
        device.LookAway(); // it asks for letters then
        device.Wait(1);
        ++m_Letters;
    }
    void DeleteEverything(OwnDevice& device)
    {
        Note("deletes everything");
        device.DeleteEverything();
        m_Saved.KeepOnly(Everywhere("")); // what only the other device has still comes back
    }
    void Damage(const TemporaryFolder& folder)
    {
        // A device that was never started has nothing to damage.
        if (!fs::exists(folder.Path() + "/UserDataV2.json"))
            return;
        Note("damaged");
        // The stream closes at the end of this statement, so Everywhere already finds the damaged
        // text and counts nothing from it.
        std::ofstream(folder.Path() + "/UserDataV2.json") << "damaged";
        m_Saved.KeepOnly(Everywhere("")); // its last good save is played now
    }

    // Joins what the server and both folders hold, except for the file named butIn. By default
    // that is the last good copy, so a battle found only there counts as lost.
    Deeds Everywhere(const std::string& butIn = "UserDataV2-good.json") const
    {
        Deeds deeds = Read(m_Server.Get("users/user0").toText());
        for (const TemporaryFolder& folder : m_Devices)
            for (const std::string& file : eng::Folder(folder.Path()).list("UserDataV2*.json"))
                if (file != butIn)
                    deeds.Add(Read(eng::Folder(folder.Path()).readText(file)));
        return deeds;
    }

    static constexpr int LetterGems = 5;

    CloudServer m_Server;
    const InboxSigner m_Makers = InboxSigner::Create();
    const std::array<TemporaryFolder, 2> m_Devices;
    std::mt19937 m_Random;
    std::string m_Story;
    Deeds m_Saved;
    // The counts only grow, even after a deletion, so no battle or purchase shares its number with
    // an earlier one.
    int m_LastBattle = 0, m_LastPurchase = 0, m_Letters = 0, m_Gems = 0;
};

} // namespace

void PlayOnTwoDevices(int starts, uint32_t seed)
{
    Owner owner(seed);
    // Stops at the first failure, so that the story ends with the start that broke something.
    for (int start = 0; start < starts && !testing::Test::HasFailure(); ++start)
        owner.Start();
    if (!testing::Test::HasFailure())
        owner.Meet();
}

} // namespace Corvane
