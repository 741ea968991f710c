/*
 * Exercises the data folder on a real temporary folder: names that lead out, text encodings,
 * listing by pattern, writing in the background, failed writes and the preferences kept on top of
 * it. Background writes hand back tasks, and these go on when the folder delivers or the engine
 * moves on a frame. Several tests end the writer in an inner block and then read the disk afresh,
 * so that they see what really arrived there.
 */
#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"
#include "engine/data/Preferences.h"

#include <gtest/gtest.h>

#include <csignal>
#include <sys/resource.h>

namespace {

using namespace eng;
using namespace std::string_view_literals;

struct FilesTest : testing::Test {
    const TemporaryFolder home;
    // Refers into home, which must therefore be declared first.
    const std::string& root = home.Path();
};

TEST_F(FilesTest, RefusesNamesThatLeadOut)
{
    // The folder under test lies one level inside the temporary one, so a name such as "../x"
    // would still land in there if it got through.
    DataFolder files(root + "/in");
    // The sv suffix keeps the full length of the last name, which has a zero byte inside; a plain
    // C string would end at "a".
    for (const std::string_view name : {"../x"sv, "/x"sv, "a/../../x"sv, ".."sv, "a/.."sv, "a\0b"sv}) {
        EXPECT_THROW(files.write(name, ""), Error) << name;
        EXPECT_THROW(files.readText(name), Error) << name;
        EXPECT_THROW(files.list(name), Error) << name;
    }
    // These all mean the folder itself, which must not be removed.
    for (const char* name : {"", ".", "./"})
        EXPECT_THROW(files.remove(name), Error) << name;
    files.write("a..b", "fine");
    EXPECT_EQ(files.readText("a..b"), "fine");
}

TEST_F(FilesTest, ReadsTextWithAnyMark)
{
    DataFolder files(root);
    files.write("a", "\xEF\xBB\xBFwäll");
    // The length is given because UTF-16 text has zero bytes. This file has the little-endian
    // mark, the next the big-endian one.
    files.write("b", std::string_view("\xFF\xFEw\0\xE4\0", 6));
    files.write("c", std::string_view("\xFE\xFF\0w\0\xE4", 6));
    EXPECT_EQ(files.readText("a") + files.readText("b") + files.readText("c"), "wällwäwä");
    // Reading bytes leaves the mark and the encoding as they are.
    EXPECT_EQ(files.readBytes("b").size(), 6u);
    try {
        files.readText("missing");
        FAIL();
    } catch (const Error& error) {
        EXPECT_EQ(error.kind(), ErrorKind::InputOutput);
        EXPECT_NE(std::string(error.what()).find(root + "/missing"), std::string::npos);
    }
}

TEST_F(FilesTest, ListsByPattern)
{
    DataFolder files(root);
    files.makeFolder("s/deep/er");
    for (const char* name : {"s/b.json", "s/a.json", "s/deep/er/c.json", "s/deep/d.txt", "e.json"})
        files.write(name, "");
    using Names = std::vector<std::string>;
    EXPECT_EQ(files.list("*.json"), Names{"e.json"});
    EXPECT_EQ(files.list("s/*.json"), (Names{"s/a.json", "s/b.json"}));
    EXPECT_EQ(files.list("s/**/*.json"), (Names{"s/a.json", "s/b.json", "s/deep/er/c.json"}));
    EXPECT_EQ(files.list("*/d*/*"), Names{"s/deep/d.txt"});
    EXPECT_EQ(files.list("none/*"), Names{});
    EXPECT_TRUE(files.remove("s"));
    EXPECT_FALSE(files.remove("s"));
    EXPECT_EQ(files.list("**/*"), Names{"e.json"});
}

TEST_F(FilesTest, WritesLaterInOrderAndBeforeItEnds)
{
    {
        DataFolder files(root);
        std::vector<Task<>> tasks;
        for (int i = 0; i < 20; ++i)
            tasks.push_back(files.writeLater("save", std::to_string(i)));
        EXPECT_EQ(files.readText("save"), "19"); // whoever reads sees what was given before
        EXPECT_TRUE(tasks[0].pending()); // tasks only go on where the frame lets them
        files.deliver(DataFolder::Finish::All);
        EXPECT_FALSE(tasks[19].pending());

        std::string failure;
        // Nobody awaits this task, so its failure reaches the callback; the write fails because
        // the folder "missing" doesn't exist.
        detach(files.writeLater("missing/save", "x"),
            [&](const std::exception_ptr& error) { failure = describe(error); });
        files.deliver(DataFolder::Finish::All);
        EXPECT_NE(failure.find("missing/save"), std::string::npos);
        // Nothing is delivered after this, so the write has to be finished by the end of the
        // DataFolder.
        const Task<> last = files.writeLater("save", "last");
    }
    EXPECT_EQ(Folder(root).readText("save"), "last");
    EXPECT_EQ(Folder(root).list("*"), std::vector<std::string>{"save"}); // nothing half-written stays
}

TEST_F(FilesTest, LeavesNothingOfWhatHadNoRoom)
{
    // By default this signal ends the process when a file grows past the limit; ignored, the write
    // fails with an error instead.
    signal(SIGXFSZ, SIG_IGN);
    const rlimit little{1000, RLIM_INFINITY};
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &little), 0); // as a disk that is nearly full
    DataFolder files(root);
    files.write("save", "small");
    // 5000 bytes don't fit under the limit of 1000, and the old content must survive the attempt.
    EXPECT_THROW(files.write("save", std::string(5000, 'x')), Error);
    EXPECT_EQ(files.readText("save"), "small");
    EXPECT_EQ(files.list("*"), std::vector<std::string>{"save"});
}

TEST_F(FilesTest, LetsTasksGoOnInTheFrameAndNoneWaitBeyondTheEnd)
{
    // Static, so that the lambda needs no capture: the lambda object is gone after the call to
    // detach, while its coroutine still runs.
    static int s_Written;
    s_Written = 0;
    {
        Engine engine({.files = {.dataFolder = root, .exactWrites = true}});
        detach([]() -> Task<> {
            for (int i = 0; i < 3; ++i) {
                co_await dataFiles().writeLater("save", std::to_string(i));
                ++s_Written;
            }
        }());
        EXPECT_EQ(s_Written, 0);
        // One frame lets the task go on once; it counts the first write and asks for the second.
        engine.advance(0.1);
        EXPECT_EQ(s_Written, 1);
    }
    EXPECT_EQ(s_Written, 2); // the third write is asked for while the engine ends
    // The third write reached the disk although the task that waited for it didn't go on to count
    // it.
    EXPECT_EQ(Folder(root).readText("save"), "2");
}

TEST_F(FilesTest, KeepsPreferencesAndSetsDamagedOnesAside)
{
    DataFolder files(root);
    {
        // Saving isn't asked for in this block, yet the next Preferences must read the values
        // back.
        Preferences preferences(files);
        EXPECT_EQ(preferences.integer("Volume", 5), 5);
        preferences.set("Volume", 0);
        preferences.set("Name", "Ada");
    }
    {
        Preferences preferences(files);
        // A stored 0 must win over the fallback of 5.
        EXPECT_EQ(preferences.integer("Volume", 5), 0);
        EXPECT_EQ(preferences.text("Name"), "Ada");
        // The value is there but is a text, so the fallback applies.
        EXPECT_EQ(preferences.integer("Name", 3), 3);
        preferences.remove("Name");
        EXPECT_FALSE(preferences.has("Name"));
    }
    // Cut off in the middle, as JSON it can't be parsed. Preferences then start empty, and the
    // damaged text moves to another name.
    files.write("preferences.json", "{\"Volume\":");
    Preferences preferences(files);
    EXPECT_FALSE(preferences.has("Volume"));
    EXPECT_EQ(files.readText("preferences.damaged.json"), "{\"Volume\":");
}

TEST_F(FilesTest, GoesOnWithPreferencesThatCantBeWritten)
{
    DataFolder files(root);
    Preferences preferences(files);
    // A folder that isn't empty takes the place of the file, so the write can't replace it.
    files.makeFolder("preferences.json/in the way"); // as a full disk would be
    preferences.set("Volume", 3);
    preferences.save();
    files.deliver(DataFolder::Finish::All);
    EXPECT_EQ(preferences.integer("Volume"), 3);
    files.remove("preferences.json");
    preferences.save(); // nothing has changed since, but it wasn't written
    EXPECT_EQ(Preferences(files).integer("Volume"), 3);
}

} // namespace
