/*
 * Lets two claims compete for one folder, the first inside a Victim and the second in the test
 * itself. The Victim reports through tell what its claim does, and first.next() reads these
 * reports in order. Once the Victim has gone out of scope, the second claim takes the folder and
 * listens in its place.
 */
#include "engine/app/FolderClaim.h"

#include "designer/TemporaryFolder.h"
#include "harness/Victim.h"

#include <gtest/gtest.h>

#include <unistd.h>

namespace {

TEST(FolderClaim, IsHeldByOneCopyWhichHearsTheOthers)
{
    const TemporaryFolder home;
    // Nothing at this path exists yet, and its last name alone has 120 characters.
    const std::string folder = home.Path() + "/missing/" + std::string(120, 'x');
    eng::FolderClaim second(folder);
    {
        harness::Victim first([&](const harness::Victim::Tell& tell) {
            eng::FolderClaim claim(folder);
            tell(claim.take() ? "ours" : "taken");
            for (;; usleep(1000))
                for (const std::string& text : claim.heard())
                    tell("heard " + text);
        });
        ASSERT_EQ(first.next(), "ours");
        EXPECT_FALSE(second.take());
        ASSERT_TRUE(second.tell("a link") && second.tell(""));
        EXPECT_EQ(first.next(), "heard a link");
        EXPECT_EQ(first.next(), "heard ");
    }
    EXPECT_TRUE(second.take()) << "the first one was killed";
    // This claim tells without having taken the folder.
    EXPECT_TRUE(eng::FolderClaim(folder).tell("another link"));
    EXPECT_EQ(second.heard(), std::vector<std::string>{"another link"});
    second.stopListening();
    EXPECT_FALSE(eng::FolderClaim(folder).tell("a last link")) << "it would be lost";
}

} // namespace
