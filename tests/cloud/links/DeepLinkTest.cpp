/*
 * Checks that the parts of a link's path pick actions by id, and that a link leads to its feature.
 * The first test gives paths to the service and runs the queue by hand, with actions that write
 * down their names. The second plays on a whole device, opened by a link and then sent another.
 */
#include "cloud/links/DeepLinkActionSetting.h"
#include "cloud/links/IDeepLinkService.h"

#include "TestGame.h"
#include "cloud/Device.h"
#include "cloud/promotion/CrossPromoSetting.h"

namespace Corvane {
namespace {

/// Writes its name down.
class NoteAction final : public DeepLinkActionSetting {
    DESCRIBED(NoteAction, DeepLinkActionSetting)
public:
    // Belongs to the test and has to be set before the action runs, as Execute doesn't check it.
    std::string* Notes = nullptr;

private:
    eng::Task<> Execute(IContext&) const override
    {
        *Notes += GetName();
        return eng::finished();
    }
};

TEST(DeepLink, QueuesTheActionsThatItsPartsName)
{
    TestGame game;
    std::string notes;
    auto& collection = game.Settings<DeepLinkActionSettingCollection>();
    std::string a, b;
    // The ids are known only once the actions are added, so the paths below are built from them.
    for (const auto& [name, id] : {std::pair("a", &a), std::pair("b", &b)}) {
        auto& action = game.Add<NoteAction>(name, collection);
        action.Notes = &notes;
        *id = action.GetId();
    }
    auto& links = game.Service<IDeepLinkService>();
    struct Case {
        const char* Why;
        std::string Path, Expected;
    };
    // Action a was added before b, so it runs first even when the path names b first.
    const Case cases[] = {
        {"one part", "/" + a, "a"},
        {"twice the same", a + "/" + a, "a"},
        {"in the order of the settings", "/open/" + b + "/" + a, "ab"},
        {"only a piece of an id", "/" + a.substr(1), ""},
        {"nothing", "", ""},
    };
    for (const Case& c : cases) {
        notes.clear();
        links.AddAction(c.Path);
        // Emptied in each case, so that nothing is left over for the next.
        while (links.IsDeepLinkReady())
            game.Run(links.ExecuteCurrentActionAsync());
        EXPECT_EQ(notes, c.Expected) << c.Why;
    }
}

TEST(DeepLink, OpensTheGameAtAFeature)
{
    const TemporaryFolder folder;
    std::string id;
    {
        // This device only looks up the id and is closed before the next one opens the same
        // folder.
        const Device device(folder);
        id = Named<DeepLinkActionSettingId>("General/DeepLinks/Quests")->GetId();
    }
    // Set before the device exists, so that the game finds it at its start.
    IDeepLinkService::OpenedWith = {"bastionfall://open/" + id};
    Device device(folder);
    device.ComeTo("Quests");
    device.Tap("Back");
    device.ComeTo("Hub");
    // What follows the question mark must not keep the id from being found.
    IDeepLinkService::OpenedWith = {"bastionfall://open/" + id + "?source=mail"}; // once more, while it runs
    device.ComeTo("Quests");
    EXPECT_EQ(device.Errors, "");
}

} // namespace
} // namespace Corvane
