#include "cloud/CloudServer.h"
#include "cloud/Device.h"
#include "designer/LetterWriter.h"
#include "engine/data/DescribedJson.h"
#include "inbox/delivery/InboxUserData.h"
#include "inventory/IInventoryController.h"
#include "userdata/ICloud.h"
#include "userdata/IUser.h"

#include <fstream>

namespace Corvane {
namespace {

constexpr const char* Own = "uid:user0";

struct LettersTest : testing::Test {
    CloudServer server;
    const InboxSigner signer = InboxSigner::Create();

    void SetUp() override
    {
        server.SetBootstrap(R"({"featureFlags": {"inbox": true}})");
        server.InboxKey = eng::toJson(signer.PublicKey());
    }
    void Send(Device& device, const std::string& inbox, const std::string& text, int gems) const
    {
        const LetterWriter writer(
            FirebaseRestClient({.ServiceUri = server.Url(), .AccessToken = CloudServer::MakersToken}), "test",
            signer);
        device.WaitFor(writer.Publish(inbox, MakeLetter(text, {{"Items/Currencies/Gems", gems}})));
    }
    static void JoinCloud(Device& device)
    {
        device.Service<IUserDatabaseProvider>().SetupUser(true, false);
        device.Service<IUserSave>().SaveNow();
        device.Wait(1);
    }
    static int Gems(Device& device)
    {
        return device.Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>("Items/Currencies/Gems"));
    }
    static bool HasRead(Device& device)
    {
        const InboxReadState* state = device.Context().UserData<InboxUserData>().Find(Own);
        return state && state->ExaminedThrough > 0;
    }
};

TEST_F(LettersTest, AreReadWithThePlayersOwnEyesAndThenForgotten)
{
    const TemporaryFolder phone;
    server.Join(phone.Path(), "anna-of-the-wall");
    Device device(phone);
    JoinCloud(device);
    const int before = Gems(device);
    Send(device, Own, "Sorry for the storm!", 20);
    Send(device, "everybody", "Happy harvest!", 5);
    device.ComeTo("Letter");
    EXPECT_TRUE(device.Sees("Sorry for the storm!"));
    EXPECT_EQ(Gems(device), before + 25);
    device.Tap("Take");
    device.WaitUntil([&] { return device.Sees("Happy harvest!"); }, "the second one");
    device.ComeTo("Letter");
    device.Tap("Take");
    device.ComeTo("Hub");
    device.WaitUntil([&] { return server.Get("inboxes/uid:user0/messages").size() == 0; }, "the clean-up");
    EXPECT_EQ(server.Get("inboxes/everybody/messages").size(), 1u);
    EXPECT_EQ(Gems(device), before + 25);
    EXPECT_EQ(device.Errors, "");
}

TEST_F(LettersTest, AServerThatCantForgetThemIsLeftInPeace)
{
    const TemporaryFolder phone;
    server.Join(phone.Path(), "anna-of-the-wall");
    Device device(phone);
    JoinCloud(device);
    Send(device, Own, "Hello!", 20);
    device.WaitUntil([&] { return HasRead(device); }, "the letter");
    server.RefuseData(503, "inboxes");
    device.Service<IUserSave>().SaveNow();
    device.Wait(10);
    const size_t before = server.Requests().size();
    device.Wait(40);
    EXPECT_LT(server.Requests().size() - before, 20u);
    server.RefuseData(0);
    device.Service<IUserSave>().SaveNow();
    device.Wait(200);
    EXPECT_EQ(server.Get("inboxes/uid:user0/messages").size(), 0u);
}

/// The phone's battery may be empty at any moment: what the disk and the cloud hold then is all that is left.
TEST_F(LettersTest, GiveTheSameWheneverTheGameIsKilled)
{
    struct Moment {
        std::string Save;
        eng::Json Cloud;
    };
    const auto read = [](const std::string& file) {
        std::ifstream stream(file);
        return std::string(std::istreambuf_iterator<char>(stream), {});
    };
    std::vector<Moment> moments;
    int before = 0;
    {
        const TemporaryFolder phone;
        server.Join(phone.Path(), "anna-of-the-wall");
        Device device(phone);
        JoinCloud(device);
        before = Gems(device);
        Send(device, Own, "Hello!", 20);
        const auto hasEnded = [&] { return server.Get("inboxes/uid:user0/messages").size() == 0; };
        for (int frame = 0; frame < 3000 && !(hasEnded() && HasRead(device)); ++frame) {
            Moment now{read(phone.Path() + "/UserDataV2.json"), server.Get("")};
            if (moments.empty() || moments.back().Save != now.Save || moments.back().Cloud != now.Cloud)
                moments.push_back(std::move(now));
            device.Wait(0.02);
        }
        EXPECT_TRUE(hasEnded());
        moments.push_back({read(phone.Path() + "/UserDataV2.json"), server.Get("")});
    }
    EXPECT_GE(moments.size(), 4u) << "read, saved, uploaded, forgotten";
    for (size_t i = 0; i < moments.size(); ++i) {
        server.Set("", moments[i].Cloud);
        const TemporaryFolder phone;
        server.Join(phone.Path(), "anna-of-the-wall");
        std::ofstream(phone.Path() + "/UserDataV2.json") << moments[i].Save;
        Device device(phone);
        JoinCloud(device);
        device.WaitUntil([&] { return HasRead(device); }, "the inbox");
        device.Wait(3);
        EXPECT_EQ(Gems(device), before + 20) << "killed at moment " << i << " of " << moments.size();
    }
}

} // namespace
} // namespace Corvane
