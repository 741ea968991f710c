#include "Pictures.h"
#include "harness/Crew.h"
#include "harness/Tries.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fnmatch.h>
#include <iterator>
#include <string>
#include <vector>

// The exit code tells a program that broke down from one that counted failures.
extern "C" const char* __asan_default_options()
{
    return "external_symbolizer_path=" SYMBOLIZER ":exitcode=99:print_legend=0:dump_registers=0"
           ":quarantine_size_mb=32"; // with its usual 256 MB of freed memory, tests take a quarter longer
}
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libgallium\nleak:libEGL"; // the software driver keeps some memory to the end
}
extern "C" const char* __ubsan_default_options()
{
    return "print_stacktrace=1";
}

namespace {

using Words = std::vector<std::string>;

std::vector<pictures::Picture>& allPictures()
{
    static std::vector<pictures::Picture> all;
    return all;
}

std::vector<pictures::Picture>& allMoments()
{
    static std::vector<pictures::Picture> all;
    return all;
}

pictures::Wish theWish;
int complaints = 0;

bool matches(const std::string& name, const Words& words)
{
    for (const std::string& word : words) {
        if (fnmatch(("*" + word + "*").c_str(), name.c_str(), FNM_CASEFOLD) == 0)
            return true;
    }
    return words.empty();
}

/// Prints failures alone, with paths from the repository's root.
class FailurePrinter final : public testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult& result) override
    {
        if (result.passed())
            return;
        std::string place; // a stray exception has none
        if (const std::string file = result.file_name() ? result.file_name() : ""; !file.empty())
            place
                = file.substr(file.rfind("/tests/") + 1) + ":" + std::to_string(result.line_number()) + ": ";
        std::printf("%sFailure\n%s\n", place.c_str(), result.message());
    }
};

bool runTest(const std::string& name)
{
    testing::GTEST_FLAG(filter) = name;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
    delete listeners.Release(listeners.default_result_printer());
    listeners.Append(new FailurePrinter);
    return RUN_ALL_TESTS() == 0 && all.successful_test_count() == 1; // one that was skipped proves nothing
}

/// Tests in tests/long/ take minutes and run only when asked for.
std::vector<harness::Job> tests(bool areLong, const Words& words)
{
    std::vector<harness::Job> jobs;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s) {
        const testing::TestSuite& suite = *all.GetTestSuite(s);
        for (int t = 0; t < suite.total_test_count(); ++t) {
            const testing::TestInfo& test = *suite.GetTestInfo(t);
            const std::string name = std::string(suite.name()) + "." + test.name();
            const bool isLong = std::string(test.file()).find("tests/long/") != std::string::npos;
            if (isLong == areLong && matches(name, words))
                jobs.push_back({name, [name] { return runTest(name); }});
        }
    }
    return jobs;
}

std::vector<harness::Job> drawings(const std::filesystem::path& folder, const Words& words)
{
    std::filesystem::create_directories(folder);
    std::vector<harness::Job> jobs;
    const auto add = [&](const pictures::Picture& picture, const std::string& name, const char* language) {
        const std::filesystem::path file = folder / (name + ".png");
        const auto draw = [picture, file, language] {
            theWish = {language, true};
            std::filesystem::remove(file);
            picture.draw(file);
            return std::filesystem::exists(file) && complaints == 0;
        };
        if (matches(name, words))
            jobs.push_back({name, draw});
    };
    for (const pictures::Picture& picture : allPictures())
        add(picture, picture.name, "en");
    for (const pictures::Picture& moment : allMoments()) {
        add(moment, moment.name, "en");
        add(moment, std::string(moment.name) + "-de", "de");
    }
    return jobs;
}

/// Whether players can read all labels of the game's moments, in German: its words are the longer ones.
std::vector<harness::Job> readings(const Words& words)
{
    std::vector<harness::Job> jobs;
    for (const pictures::Picture& moment : allMoments()) {
        const std::string name = "Labels." + std::string(moment.name);
        const auto read = [moment] {
            theWish = {"de", false};
            moment.draw({});
            return complaints == 0;
        };
        if (matches(name, words))
            jobs.push_back({name, read});
    }
    return jobs;
}

[[noreturn]] void runJobs(const std::vector<harness::Job>& jobs, unsigned secondsPerJob)
{
    if (jobs.empty())
        std::printf("Nothing has such a name.\n");
    const harness::Tally tally = harness::runSideBySide(jobs, secondsPerJob);
    std::printf("%d passed, %d failed\n", tally.passed, tally.failed);
    std::fflush(nullptr);
    std::_Exit(
        tally.failed == 0 && tally.passed > 0 ? EXIT_SUCCESS : EXIT_FAILURE); // the jobs looked for leaks
}

[[noreturn]] void runAllCores(Words words)
{
    const std::string kind = words.empty() ? "" : words.front();
    if (kind == "pictures") {
        if (words.size() < 2) {
            std::printf("Which folder shall the pictures go to?\n");
            std::exit(EXIT_FAILURE);
        }
        runJobs(drawings(words[1], {words.begin() + 2, words.end()}), 300);
    }
    if (kind == "long") {
        std::printf("seed=%u\n", harness::firstSeed());
        runJobs(tests(true, {words.begin() + 1, words.end()}), 3600);
    }
    std::vector<harness::Job> jobs = tests(false, words);
    std::ranges::move(readings(words), std::back_inserter(jobs));
    runJobs(jobs, 300);
}

/// For a debugger: all in this process, by their full names.
void chooseTests(const Words& words)
{
    std::string names;
    for (const bool areLong : {false, true})
        for (const harness::Job& job : tests(areLong, words))
            names += job.name + ":";
    if (names.empty()) {
        std::printf("Nothing has such a name.\n");
        std::exit(EXIT_FAILURE);
    }
    testing::GTEST_FLAG(filter) = names;
}

} // namespace

pictures::Register::Register(std::initializer_list<Picture> pictures)
{
    allPictures().insert(allPictures().end(), pictures.begin(), pictures.end());
}

pictures::Moments::Moments(std::initializer_list<Picture> pictures)
{
    allMoments().insert(allMoments().end(), pictures.begin(), pictures.end());
}

const pictures::Wish& pictures::wish()
{
    return theWish;
}

void pictures::complain(const std::string& fault)
{
    ++complaints;
    std::printf("%s\n", fault.c_str());
}

/// A plain test program for debuggers; with --all-cores what ./test runs.
int main(int count, char** arguments)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    count = static_cast<int>(std::remove_if(arguments + 1, arguments + count, harness::takeWish) - arguments);
    testing::InitGoogleTest(&count, arguments);
    if (count > 1 && std::string(arguments[1]) == "--all-cores")
        runAllCores({arguments + 2, arguments + count});
    if (count > 1)
        chooseTests({arguments + 1, arguments + count});
    return RUN_ALL_TESTS();
}
