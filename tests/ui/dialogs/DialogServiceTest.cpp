/*
 * Checks that the dialog service holds back a second action until the first has ended, even when
 * it ends in failure.
 */
#include "ui/dialogs/IDialogService.h"

#include "TestGame.h"
#include "engine/tasks/Promise.h"

namespace Corvane {
namespace {

TEST(DialogService, ShowsOnePromptAfterTheOther)
{
    TestGame game;
    auto& dialogs = game.Service<IDialogService>();
    std::string told;
    // The test keeps both promises, so each action stays unfinished until the test settles it.
    const eng::Promise<> first, second;
    const eng::Task<> consent = dialogs.StartAction("Consent", [&] {
        told += "consent ";
        return first.task();
    });
    const eng::Task<> age = dialogs.StartAction("Age", [&] {
        told += "age ";
        return second.task();
    });
    game.Advance(0.1);
    EXPECT_EQ(told, "consent ");

    first.fail(std::make_exception_ptr(eng::Error(eng::ErrorKind::InvalidState, "no network")));
    game.Advance(0.1);
    EXPECT_EQ(told, "consent age ") << "a failure holds nobody up";
    // The failure still reaches whoever waits for the first action.
    EXPECT_THROW(game.Run(consent), eng::Error);
    second.succeed();
    game.Run(age);
}

} // namespace
} // namespace Corvane
