/*
 * Checks the download of content packs through every kind of trouble that the simulated store can
 * make. A test starts EnsureContentAsync, lets game time pass, switches the store's fault on or
 * off, and reads which failure the player would be told and how many bytes have come. After most
 * faults the service rests and tries again by itself; RetryNow can cut a rest short, and mobile
 * data needs the player's consent. A pack that doesn't exist ends the task with an error.
 */
#include "TestGame.h"
#include "desktop/SimulatedPackStore.h"
#include "engine/app/App.h"
#include "platform/IContentDeliveryService.h"

namespace Corvane {
namespace {

using Failure = ContentDeliveryFailure;

struct Phone {
    Phone()
    {
        auto& settings = game.Settings<SimulatedPacksSetting>();
        settings.Packs.resize(2);
        settings.Packs[0].Name = "castles";
        settings.Packs[1].Name = "songs"; // 10 MB each, 5 a second
        // The cast to a reference throws if the game has another kind of store, so no test runs on
        // with a wrong pointer.
        store = &dynamic_cast<SimulatedPackStore&>(game.Service<IPackStore>());
        content = &game.Service<IContentDeliveryService>();
    }
    TestGame game;
    SimulatedPackStore* store;
    IContentDeliveryService* content;
};

TEST(ContentDelivery, FetchesWhatIsMissingAndNothingTwice)
{
    Phone phone;
    const eng::Task<> download = phone.content->EnsureContentAsync();
    // At 5 MB a second, 1.95 seconds bring 9.75 of the 20 MB, just under half. All of it takes
    // four seconds, which the next step goes beyond.
    phone.game.Advance(1.95);
    EXPECT_NEAR(phone.content->Progress(), 0.5, 0.05);
    EXPECT_EQ(phone.content->TotalBytes(), 20'000'000u);
    phone.game.Advance(2.5);
    phone.game.Run(download);
    EXPECT_TRUE(phone.content->IsComplete());
    EXPECT_TRUE(phone.store->MissingPacks().empty());
    // With nothing missing, a second call has to come to its end as well.
    phone.game.Run(phone.content->EnsureContentAsync());
}

/// Whatever happens halfway, the player is told what it is, and the download goes on where it was.
TEST(ContentDelivery, GoesOnAfterEveryTrouble)
{
    struct Case {
        PackFault Fault;
        Failure Told;
        double Until; // seconds, after which it's told at the latest
    };
    // A fault that the store reports is told within a second. When it just stops sending, the
    // service has to notice the silence by itself, and that may take up to 31 seconds.
    const Case cases[] = {{PackFault::NoNetwork, Failure::Network, 1},
        {PackFault::FallsSilent, Failure::Network, 31}, {PackFault::Stands, Failure::Network, 31},
        {PackFault::DiskIsFull, Failure::Storage, 1}, {PackFault::Denies, Failure::Unknown, 1}};
    for (const Case& c : cases) {
        SCOPED_TRACE(eng::nameOf(c.Fault));
        Phone phone;
        const eng::Task<> download = phone.content->EnsureContentAsync();
        // Some bytes come before the fault, so the test can tell going on from starting.
        phone.game.Advance(1);
        phone.store->Fault = c.Fault;
        phone.game.Advance(c.Until);
        EXPECT_EQ(phone.content->LastFailure(), c.Told);
        const auto there = phone.content->DownloadedBytes();
        phone.store->Fault = PackFault::None;
        // Long enough to outlast the rest after the failure, so it goes on without RetryNow.
        phone.game.Advance(16);
        EXPECT_GT(phone.content->DownloadedBytes(), there);
        EXPECT_EQ(phone.content->LastFailure(), std::nullopt);
        phone.game.Run(download);
    }
}

TEST(ContentDelivery, RestsLongerAndLongerUnlessThePlayerIsImpatient)
{
    Phone phone;
    phone.store->Fault = PackFault::NoNetwork;
    const eng::Task<> download = phone.content->EnsureContentAsync();
    // It fails at 0, 2 and 6 seconds, so the next try would be at 14. The network is back at 7,
    // but at 12 the old failure is still told, until RetryNow ends the rest.
    phone.game.Advance(2 + 4 + 1); // it rests for 8 seconds now
    phone.store->Fault = PackFault::None;
    phone.game.Advance(5);
    EXPECT_EQ(phone.content->LastFailure(), Failure::Network);
    phone.content->RetryNow();
    phone.game.Advance(0.5);
    EXPECT_GT(phone.content->Progress(), 0);
    phone.game.Run(download);
}

TEST(ContentDelivery, TriesAtOnceWhenThereIsRoomAgain)
{
    Phone phone;
    // One megabyte, far too little for the packs.
    phone.store->Room = 1 << 20;
    const eng::Task<> download = phone.content->EnsureContentAsync();
    phone.game.Advance(0.5);
    phone.store->Fault = PackFault::Stands;
    phone.game.Advance(31);
    EXPECT_EQ(phone.content->LastFailure(), Failure::Storage) << "the store doesn't say why nothing comes";
    phone.store->Fault = PackFault::Denies;
    phone.game.Advance(3); // 15 seconds now
    phone.store->Fault = PackFault::None;
    // Asking again doesn't shorten this rest as long as the room is the same. Once there is more
    // of it, the same call starts the download at once.
    phone.content->RetryNow();
    phone.game.Advance(3);
    EXPECT_EQ(phone.content->LastFailure(), Failure::Storage) << "the store wants to be left alone";
    phone.store->Room += 100 << 20;
    phone.content->RetryNow();
    phone.game.Advance(0.5);
    EXPECT_EQ(phone.content->LastFailure(), std::nullopt);
    phone.game.Run(download);
}

TEST(ContentDelivery, AsksBeforeItUsesMobileData)
{
    // The two times let the answer come early, soon after the question, and late, when the service
    // has waited for a long while.
    constexpr double InTheRest = 6, WhileItWaits = 60; // seconds, after which the player says yes
    for (const auto& [answer, fault] : {std::pair(InTheRest, PackFault::None),
             std::pair(WhileItWaits, PackFault::None), std::pair(InTheRest, PackFault::CantAsk)}) {
        SCOPED_TRACE(std::to_string(answer) + eng::nameOf(fault));
        Phone phone;
        phone.store->Fault = fault;
        phone.game.Settings<SimulatedPacksSetting>().IsMobile = true;
        const eng::Task<> download = phone.content->EnsureContentAsync();
        phone.game.Advance(1);
        eng::App::current().focused.tell(true); // the store's own question has gone
        phone.game.Advance(answer - 1);
        EXPECT_EQ(phone.content->LastFailure(), Failure::NeedsMobileData);
        EXPECT_EQ(phone.store->Questions, 1) << "once";
        // Before the player agrees not a single byte may come. The count may also be unknown,
        // which is as good as 0 here.
        EXPECT_EQ(phone.content->DownloadedBytes().value_or(0), 0u);
        phone.store->Questions = 0; // he says yes to the game, but no to the store
        phone.content->RequestMobileData();
        phone.content->RetryNow();
        phone.game.Advance(9);
        EXPECT_EQ(phone.content->LastFailure(), Failure::NeedsMobileData) << "he may still change his mind";
        // Consent has to be given again after the store's refusal. This time three seconds and
        // four more are enough for the whole download.
        phone.content->RequestMobileData();
        phone.content->RetryNow();
        phone.game.Advance(3);
        EXPECT_EQ(phone.content->LastFailure(), std::nullopt) << "he has just allowed it";
        phone.game.Advance(4);
        EXPECT_TRUE(phone.content->IsComplete());
        phone.game.Run(download);
    }
}

TEST(ContentDelivery, GivesUpOnWhatDoesNotExist)
{
    Phone phone;
    const eng::Task<> download = phone.content->EnsureContentAsync();
    phone.game.Advance(1); // some bytes come
    phone.store->Fault = PackFault::HasNoSuchPack;
    // Trying again can't help here, so unlike the other faults this one reaches whoever waits for
    // the task.
    EXPECT_THROW(phone.game.Run(download), eng::Error);
    EXPECT_EQ(phone.content->LastFailure(), Failure::Fatal);
}

} // namespace
} // namespace Corvane
