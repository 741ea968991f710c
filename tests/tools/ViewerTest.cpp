/*
 * Writes small templates into a folder of its own and shows them through one viewer, over and
 * over. What it finds on the screen tells whether the viewer has read the files again.
 */
#include "designer/Viewer.h"

#include "engine/AssetFixture.h"

namespace {

using namespace eng;

struct ViewerTest : AssetFixture {
    void SetUp() override
    {
        AssetFixture::SetUp();
        std::filesystem::create_directories(folder);
        std::filesystem::copy("data/scenes", folder / "scenes", std::filesystem::copy_options::recursive);
        std::filesystem::copy("data/fonts", folder / "fonts", std::filesystem::copy_options::recursive);
    }
    std::string show(Corvane::Viewer& viewer)
    {
        // The test drives the frames itself, 0.02 s each, until the page is there. The newest root
        // is the last one, and its first child bears the name from the template.
        const Task<> showing = viewer.Show();
        while (showing.pending())
            engine->advance(0.02);
        return Scenes::current().active().roots().back()->child(0)->name();
    }
};

TEST_F(ViewerTest, ReadsChangedFilesAnew)
{
    write("templates/Part.xml", "<object><object name='Old'/></object>");
    write("templates/Whole.xml", "<use template='templates/Part'/>");
    Corvane::Viewer viewer("data/templates/Whole.xml");
    EXPECT_EQ(show(viewer), "Old");
    write("templates/Part.xml", "<object><object name='New'/></object>");
    EXPECT_EQ(show(viewer), "New");
    // A misspelt attribute makes the reading fail. The same viewer must recover from that with the
    // next good file.
    write("templates/Part.xml", "<object nam='New'/>");
    show(viewer);
    EXPECT_TRUE(viewer.HasFailed());
    write("templates/Part.xml", "<object><object name='Mended'/></object>");
    EXPECT_EQ(show(viewer), "Mended");
    EXPECT_FALSE(viewer.HasFailed());
}

} // namespace
