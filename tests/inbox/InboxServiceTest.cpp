#include "inbox/delivery/InboxService.h"

#include "TestGame.h"
#include "designer/LetterWriter.h"
#include "inbox/delivery/InboxUserData.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettings.h"
#include "userdata/time/ITimeService.h"

#include <map>

namespace Corvane {
namespace {

const InboxSigner& Signer()
{
    static const InboxSigner signer = InboxSigner::Create();
    return signer;
}

/// Two inboxes in memory: Anna's own, and the one for all.
class PostOffice final : public IInboxTransport {
public:
    struct Inbox {
        InboxPage Page{.Generation = "g"};
        std::map<int64_t, eng::Json> Messages;
    };
    std::map<std::string, Inbox> Inboxes;
    std::string Account = "anna";
    size_t Deleted = 0;

    /// Signed for its place, unless somebody has tampered with it.
    void Post(const std::string& inboxId, eng::Json message)
    {
        Inbox& inbox = Inboxes[inboxId];
        inbox.Page.Kind = inboxId.starts_with("uid:") ? InboxKind::Personal : InboxKind::Shared;
        const int64_t number = ++inbox.Page.PublishedThrough;
        if (message["signature"].isNull())
            Signer().Sign("game", {inboxId, inbox.Page.Generation, number}, message);
        inbox.Messages[number] = std::move(message);
    }

private:
    std::string GetAccountId() const override { return Account; }
    InboxSignature Verify(const InboxPlace& place, const eng::Json& message) const override
    {
        return CheckSignature(Signer().PublicKey(), "game", place, message);
    }
    eng::Task<std::optional<InboxPage>> FetchAsync(InboxRange range, int limit) override
    {
        co_await eng::nextFrame();
        const auto found = Inboxes.find(range.InboxId);
        if (found == Inboxes.end())
            co_return std::nullopt;
        InboxPage page = found->second.Page;
        for (const auto& [number, json] : found->second.Messages) {
            if (number < range.First || number > range.Last
                || page.Messages.size() == static_cast<size_t>(limit))
                continue;
            InboxMessage& message = page.Messages.emplace_back();
            message.Sequence = number;
            message.MessageId = json["id"].isText() ? json["id"].asText() : "";
            message.EnvelopeJson = json.toText();
            message.Retired = json["retired"] == eng::Json(true);
        }
        co_return page;
    }
    eng::Task<bool> IsEmptyAsync(InboxRange range, std::string) override
    {
        const auto& messages = Inboxes[range.InboxId].Messages;
        const auto next = messages.lower_bound(range.First);
        co_return next == messages.end() || next->first > range.Last;
    }
    eng::Task<> DeletePersonalAsync(InboxPlace place, std::string) override
    {
        Deleted += Inboxes[place.InboxId].Messages.erase(place.Sequence);
        co_return;
    }
};

class Pearl final : public ItemSettings {
    DESCRIBED(Pearl, ItemSettings)
    int Category() const override { return ItemCategory::Currency; }
    bool IsStackable() const override { return true; }
};

struct Inbox : testing::Test {
    TestGame Game;
    PostOffice Post;
    DependencyLocator Services;
    Context Around;
    InboxService Service;
    const ItemSettingsID Item{Game.Add<Pearl>("Pearl")};

    Inbox()
    {
        Game.Settings<InboxSettings>().Enabled = true;
        Game.Settings<InboxSettings>().GlobalInbox = "all";
        Services.Register(Post);
        Game.Start();
        for (Locatable* service : Game.Context.Services().GetAllBase())
            Services.Register(*service);
        Around.SetServices(&Services);
        Around.SetSettings(&Game.Context.Settings());
        Around.SetUserData(&Game.Context.UserData());
        Service.SetContext(Around);
        Service.OnStart(Around);
    }
    eng::Json Letter(int count = 20) const
    {
        eng::Json letter = eng::Json::parse(R"({"id": "x", "type": "inventory.reward", "version": 1})");
        letter["payload"]["items"]
            = eng::Json::list({eng::Json::object({{"itemId", Item.GetGuid().toText()}, {"count", count}})});
        return letter;
    }
    void Look(double seconds = 2)
    {
        Service.OnAppGameFocus(true);
        for (; seconds > 0; seconds -= 1) {
            dynamic_cast<ISlowUpdate&>(Service).OnSlowUpdate(1);
            Game.Advance(1);
        }
    }
    void Wait(eng::TimeSpan time)
    {
        auto& clock = Game.Service<ITimeService>();
        clock.SetServerTimeUtc(clock.UtcNow() + time);
    }
    int Count() { return Game.Service<IInventoryController>().GetItemsCountByID(Item); }
};

TEST_F(Inbox, GivesEachLetterOnce)
{
    Post.Post("uid:anna", Letter(1));
    Post.Post("uid:anna", Letter(10));
    Post.Post("all", Letter(100));
    Look();
    EXPECT_EQ(Count(), 111);
    Look();
    EXPECT_EQ(Count(), 111);
    Post.Post("all", Letter(1000));
    Look();
    EXPECT_EQ(Count(), 1111);
    Post.Account = "bert";
    Post.Post("uid:bert", Letter(1));
    Look();
    EXPECT_EQ(Count(), 1111) << "his letters are for his castle";
}

TEST_F(Inbox, LetsNoBadLetterDoAnything)
{
    const auto tampered = [&](auto&& change) {
        eng::Json letter = Letter();
        Signer().Sign("game", {"uid:anna", "g", 1}, letter);
        change(letter);
        return letter;
    };
    const auto changed = [&](const char* member, eng::Json value) {
        eng::Json letter = Letter();
        letter[member] = std::move(value);
        return letter;
    };
    const std::pair<const char*, eng::Json> cases[] = {
        {"forged",
            tampered([](eng::Json& letter) { letter["payload"]["items"].items()[0]["count"] = 9999; })},
        {"not signed", tampered([](eng::Json& letter) { letter["signature"] = "trust me"; })},
        {"half", changed("payload", {})},
        {"oversized", changed("padding", std::string(20'000, 'x'))},
        {"old",
            changed("retention",
                eng::Json::parse(R"([{"version": 1, "kind": "time", "expiresAt": "2000-01-01"}])"))},
        {"for older builds",
            changed("retention",
                eng::Json::parse(
                    R"([{"version": 1, "kind": "gameVersion", "expiresFromVersion": "0.1.0.1"}])"))},
        {"taken back", changed("retired", true)},
        {"of a kind to come", changed("version", 2)},
        {"without a name", changed("id", "")},
        {"too much", Letter(0)},
    };
    for (const auto& [why, letter] : cases) {
        Post.Inboxes.clear();
        Game.UserData<InboxUserData>().m_Inboxes.clear();
        Post.Post("uid:anna", letter);
        Look();
        EXPECT_EQ(Count(), 0) << why;
    }
}

TEST_F(Inbox, OneThatIsCopiedGivesNothingMore)
{
    Post.Post("uid:anna", Letter());
    Post.Post("uid:anna", Post.Inboxes["uid:anna"].Messages[1]);
    Post.Post("all", Post.Inboxes["uid:anna"].Messages[1]);
    Look();
    EXPECT_EQ(Count(), 20);
    EXPECT_EQ(Game.UserData<InboxUserData>().Find("uid:anna")->ExaminedThrough, 2);
}

TEST_F(Inbox, ALetterThatHasToWaitComesWhenItCan)
{
    eng::Json later = Letter(1);
    later["readyAt"]
        = (Game.Service<ITimeService>().UtcNow() + eng::TimeSpan::ofHours(1)).unixSeconds() * 1000;
    Post.Post("uid:anna", later);
    Post.Post("uid:anna", Letter(10));
    Look();
    EXPECT_EQ(Count(), 10) << "the next one doesn't wait for it";
    Wait(eng::TimeSpan::ofHours(1));
    Look();
    EXPECT_EQ(Count(), 11);

    Game.Service<IInventoryController>().ClaimReward({{Item, INT32_MAX - 20}});
    Post.Post("uid:anna", Letter(100));
    Post.Post("uid:anna", Letter(1));
    Look();
    EXPECT_EQ(Count(), INT32_MAX - 8) << "the full one is put aside, and the next one comes";
    ASSERT_EQ(Game.UserData<InboxUserData>().Find("uid:anna")->Pending.size(), 1u);
    Game.Service<IInventoryController>().Consume({{Item, 1000}});
    Look();
    EXPECT_EQ(Count(), INT32_MAX - 1008) << "it isn't tried every second";
    Wait(eng::TimeSpan::ofMinutes(1));
    Look();
    EXPECT_EQ(Count(), INT32_MAX - 908);
    EXPECT_TRUE(Game.UserData<InboxUserData>().Find("uid:anna")->Pending.empty());
}

TEST_F(Inbox, StopsWhereTheServerHasLostLetters)
{
    for (const char* inbox : {"uid:anna", "all"}) {
        Post.Post(inbox, Letter(1));
        Post.Post(inbox, Letter(1));
        Post.Post(inbox, Letter(1));
        Post.Inboxes[inbox].Messages.erase(2);
    }
    Look();
    EXPECT_EQ(Count(), 3) << "in her own inbox another device may have read it";
}

TEST_F(Inbox, ReadsALongRowInTurns)
{
    for (int i = 0; i < 45; ++i)
        Post.Post("all", Letter(1));
    Look();
    EXPECT_EQ(Count(), 40);
    Look();
    EXPECT_EQ(Count(), 45);
}

} // namespace
} // namespace Corvane
