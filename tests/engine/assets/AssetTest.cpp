/*
 * Loads small text files as pages, each naming the next page that it needs, to test chains,
 * circles and missing needs. SetUp writes the files and sets the count of reads back to zero, and
 * the loader raises that count with each file it reads. load starts a request which
 * engine->advance brings to its end, while what get returns is used without a frame in between.
 * The last test reads with threads instead.
 */
#include "engine/AssetFixture.h"
#include "engine/assets/AssetLoader.h"
#include "engine/text/Font.h"

#include <atomic>

namespace {

using namespace eng;

// Atomic because the loader may run on several threads at once when assets are read by threads.
std::atomic<int> s_Reads = 0;

/// A page names the next one in its text, and can't be without it.
struct Page {
    AssetRef<Page> next;
};

const AssetLoader<Page> Loader({{"pages/", ".txt"}}, [](AssetFile& file) {
    ++s_Reads;
    auto page = std::make_shared<Page>();
    // An empty file makes an empty reference. Needing that is no failure, which is how pages/last
    // ends a chain.
    page->next = AssetRef<Page>(file.text());
    file.need(page->next);
    return page;
});

struct AssetTest : AssetFixture {
    void SetUp() override
    {
        AssetFixture::SetUp();
        s_Reads = 0;
        write("pages/last.txt", "");
        write("pages/first one.txt", "pages/last");
        write("pages/lost.txt", "pages/nowhere");
        write("pages/chicken.txt", "pages/egg");
        write("pages/egg.txt", "pages/chicken");
    }
};

ErrorKind failureOf(const Asset<Page>& page)
{
    // Using an asset that failed throws its error. If nothing is thrown the helper throws
    // something else, so that a loaded page can't pass for a failed one.
    try {
        static_cast<void>(*page);
    } catch (const Error& error) {
        return error.kind();
    }
    throw std::logic_error("it was loaded");
}

TEST_F(AssetTest, EndsInTheNextStepWithAllThatItNeeds)
{
    const auto page = load<Page>("pages/first one");
    EXPECT_EQ(page.state(), AssetState::Running);
    engine->advance(0.02);
    ASSERT_EQ(page.state(), AssetState::Loaded);
    EXPECT_TRUE(page->next);
    // One for the page and one for pages/last, both within the same step.
    EXPECT_EQ(s_Reads, 2);
    EXPECT_EQ(load<Page>("pages/last").state(), AssetState::Loaded) << "what is there costs no frame";
}

TEST_F(AssetTest, IsReadOnceForAllWhoWantIt)
{
    const CancelSource impatient;
    int served = 0;
    // The coroutine captures nothing and gets all it needs as parameters, which live as long as
    // its frame. `count` refers to `served`, which outlives the tasks.
    const auto wait = [](int& count, CancelToken token) -> Task<> {
        const auto page = co_await load<Page>("pages/last", token);
        count += page ? 1 : 0;
    };
    const Task<> first = wait(served, {}), second = wait(served, impatient.token()), third = wait(served, {});
    impatient.cancel();
    EXPECT_FALSE(second.pending()) << "who leaves doesn't wait for the file";
    // Called directly, as the task is already done, to bring out the exception that it ended with.
    EXPECT_THROW(second.operator co_await().await_resume(), Error);
    engine->advance(0.02);
    EXPECT_EQ(served, 2);
    // Three asked for it, and the one that left neither stopped the read for the others nor caused
    // a second.
    EXPECT_EQ(s_Reads, 1);
    // A token that is already cancelled fails the load at once, with no step in between.
    EXPECT_EQ(failureOf(load<Page>("pages/last", impatient.token())), ErrorKind::Cancelled);
}

TEST_F(AssetTest, StaysUntilTheLastUserOrViewerHasGone)
{
    auto mine = get<Page>("pages/last"), yours = get<Page>("pages/last");
    AssetRef<Page> shown = mine.reference();
    const std::weak_ptr<Page> page = shown.share();
    mine.release();
    // A second release must not use up the share of `yours`, which is still checked after the next
    // step.
    mine.release();
    EXPECT_EQ(mine.state(), AssetState::Empty);
    engine->advance(0.02);
    EXPECT_TRUE(yours);
    yours.release();
    engine->advance(0.02);
    EXPECT_TRUE(shown) << "a release takes nothing from what is shown";
    shown = {};
    EXPECT_TRUE(page.expired());

    auto again = get<Page>("pages/last");
    const std::weak_ptr<Page> reread = again.reference().share();
    again.release();
    EXPECT_FALSE(reread.expired()) << "others may still use it in this frame";
    engine->advance(0.02);
    EXPECT_TRUE(reread.expired());
    // One read served `mine` and `yours` together. The second was needed because the page had gone
    // by then.
    EXPECT_EQ(s_Reads, 2);
}

TEST_F(AssetTest, TellsWhatIsMissing)
{
    struct Case {
        const char *why, *address, *reason;
    };
    const Case cases[] = {
        {"nothing assigned", "", "no such file"},
        {"no file", "pages/nowhere", "no such file"},
        {"of another kind", "templates/last", "no such file"},
        {"outside of the folder", "pages/../../secret", "leads out"},
        {"its own need is missing", "pages/lost", "pages/nowhere"},
        {"two that need each other", "pages/chicken", "which needs it"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        // A new log for each case, as several wait for the same words and would otherwise find
        // those of the case before.
        log.emplace();
        // Both requests for one address have to fail, not just the one that started the read.
        const auto page = load<Page>(c.address), same = load<Page>(c.address);
        engine->advance(0.02);
        EXPECT_EQ(failureOf(page), ErrorKind::MissingAsset);
        EXPECT_EQ(failureOf(same), ErrorKind::MissingAsset);
        EXPECT_TRUE(log->tell(c.reason)) << log->text();
    }
    // With the missing file in place pages/lost can be loaded, so its earlier failure isn't
    // remembered.
    write("pages/nowhere.txt", "");
    EXPECT_TRUE(get<Page>("pages/lost")) << "each load tries anew";
}

TEST_F(AssetTest, TellsWhichFontIsDamaged)
{
    write("fonts/title.json", R"({"file": "Title.ttf"})");
    write("fonts/Title.ttf", "half of a download");
    get<Font>("fonts/title");
    EXPECT_TRUE(log->tell("fonts/Title.ttf is no font file")) << log->text();
}

TEST_F(AssetTest, ComesFromThreadsInRealTime)
{
    engine.reset();
    engine.emplace(EngineOptions{.files = {.assetFolder = folder}, .assetReading = AssetReading::OnThreads});
    std::vector<Asset<Page>> pages;
    for (int i = 0; i < 50; ++i) {
        const std::string address = "pages/" + std::to_string(i);
        write(address + ".txt", i % 2 ? "pages/last" : "");
        pages.push_back(load<Page>(address));
    }
    const auto isRunning = [](const Asset<Page>& page) { return page.state() == AssetState::Running; };
    while (std::any_of(pages.begin(), pages.end(), isRunning))
        engine->advance(0.02);
    for (const Asset<Page>& page : pages)
        EXPECT_TRUE(page);
    // The 50 numbered pages and pages/last, which the 25 odd ones need but which is read once.
    EXPECT_EQ(s_Reads, 51);
    pages.push_back(load<Page>("pages/first one"));
    engine.reset(); // while it is on its way
    // The asset outlives the engine and has to report an end instead of running for ever.
    EXPECT_EQ(failureOf(pages.back()), ErrorKind::Cancelled);
}

} // namespace
