#include "cloud/TwoDevices.h"

#include "cloud/CloudServer.h"
#include "cloud/OwnDevice.h"
#include "engine/data/Files.h"
#include "inventory/IInventoryController.h"
#include "userdata/UserDocument.h"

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
using Battles = std::set<int>;

/// Of a saved castle; none of a damaged one.
Battles Read(const std::string& save)
{
    try {
        UserDocument document;
        document.Read(save);
        document.Load(nullptr);
        const std::vector<int>& battles = document.GetLocator().Require<DiaryData>()->Battles;
        return {battles.begin(), battles.end()};
    } catch (const eng::Error&) {
        return {};
    }
}

class Owner {
public:
    explicit Owner(uint32_t seed)
        : m_Random(seed)
    {
        for (const TemporaryFolder& folder : m_Devices)
            m_Server.Join(folder.Path(), "anna-of-the-wall");
        OwnDevice device(m_Devices[0]);
        device.SaveInCloud(); // the other one finds it there
        m_Gems = Gems(device);
    }

    void Start()
    {
        const TemporaryFolder& folder = m_Devices[Below(2)];
        const bool isOnline = Below(2) == 0;
        Note(&folder == m_Devices.data() ? "phone" : "tablet");
        Note(isOnline ? "online" : "offline");
        if (Below(6) == 0)
            Damage(folder);
        m_Server.SetMood(isOnline ? TestServer::Mood::Fine : TestServer::Mood::HangsUp);
        const TemporaryFolder asKilled;
        const bool isKilled = Below(3) == 0;
        {
            OwnDevice device(folder);
            for (int deeds = Below(4); deeds > 0; --deeds)
                DoSomething(device);
            if (isKilled && eng::dataFiles().exists("preferences.json")) // nothing is being written then
                fs::copy(folder.Path(), asKilled.Path(), fs::copy_options::recursive);
        }
        if (isKilled) {
            Note("killed");
            fs::remove_all(folder.Path());
            fs::copy(asKilled.Path(), folder.Path(), fs::copy_options::recursive);
        }
        const Battles there = Everywhere();
        for (const int battle : m_Saved)
            EXPECT_TRUE(there.contains(battle)) << "battle " << battle << " is lost:\n" << m_Story;
    }

    void Meet()
    {
        m_Server.SetMood(TestServer::Mood::Fine);
        for (int round = 0; round < 2; ++round) // the first may have to put a castle aside
            for (const TemporaryFolder& folder : m_Devices)
                OwnDevice(folder).SaveInCloud();
        std::vector<Battles> castles;
        for (const TemporaryFolder& folder : m_Devices) {
            OwnDevice device(folder);
            device.Wait(3); // what is owed is given at the castle
            castles.push_back(Read(eng::dataFiles().readText("UserDataV2.json")));
            for (int purchase = 1; purchase <= m_Purchases; ++purchase)
                EXPECT_TRUE(device.Owns(std::to_string(purchase))) << purchase << m_Story;
            EXPECT_EQ(Gems(device), m_Gems + 80 * m_Purchases) << m_Story;
        }
        EXPECT_EQ(castles[0], castles[1]) << m_Story;
    }

private:
    int Below(int end) { return std::uniform_int_distribution(0, end - 1)(m_Random); }
    void Note(const std::string& what) { m_Story += " " + what; }
    static int Gems(OwnDevice& device)
    {
        return device.Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>("Items/Currencies/Gems"));
    }

    void DoSomething(OwnDevice& device)
    {
        switch (Below(5)) {
        case 0:
            Note("buys");
            return device.Buy(std::to_string(++m_Purchases));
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
            diary.MarkAsDirty();
            device.FightAndSave(1);
            m_Saved.insert(m_LastBattle);
        }
    }
    void Damage(const TemporaryFolder& folder)
    {
        if (!fs::exists(folder.Path() + "/UserDataV2.json"))
            return;
        Note("damaged");
        std::ofstream(folder.Path() + "/UserDataV2.json") << "damaged";
        const Battles left = Everywhere(""); // its last good save is played now
        std::erase_if(m_Saved, [&](int battle) { return !left.contains(battle); });
    }

    Battles Everywhere(const std::string& butIn = "UserDataV2-good.json") const
    {
        Battles battles = Read(m_Server.Get("users/user0").toText());
        for (const TemporaryFolder& folder : m_Devices)
            for (const std::string& file : eng::Folder(folder.Path()).list("UserDataV2*.json"))
                if (file != butIn)
                    battles.merge(Read(eng::Folder(folder.Path()).readText(file)));
        return battles;
    }

    CloudServer m_Server;
    const std::array<TemporaryFolder, 2> m_Devices;
    std::mt19937 m_Random;
    std::string m_Story;
    Battles m_Saved;
    int m_LastBattle = 0, m_Purchases = 0, m_Gems = 0;
};

} // namespace

void PlayOnTwoDevices(int starts, uint32_t seed)
{
    Owner owner(seed);
    for (int start = 0; start < starts && !testing::Test::HasFailure(); ++start)
        owner.Start();
    if (!testing::Test::HasFailure())
        owner.Meet();
}

} // namespace Corvane
