#include <gtest/gtest.h>

#include <cctype>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

// What the README and the pages in docs/ name has to exist, or they lead their readers astray.

namespace {

namespace fs = std::filesystem;

std::string Read(const fs::path& file)
{
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

/// Every word of the sources that could be the name of something.
const std::set<std::string>& Names()
{
    static const std::set<std::string> names = [] {
        std::set<std::string> found;
        for (const char* folder : {"src", "tests", "tools"}) {
            for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
                if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp")
                    continue;
                std::string word;
                for (const char letter : Read(entry.path()) + " ") {
                    if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '_')
                        word += letter;
                    else if (!word.empty())
                        found.insert(std::exchange(word, ""));
                }
            }
        }
        return found;
    }();
    return names;
}

/// Small ones stand in their collection's file.
bool IsSetting(const std::string& path)
{
    const fs::path file = "data/settings/" + path + ".json";
    return fs::exists(file)
        || Read(file.parent_path().string() + ".json").find('"' + file.stem().string() + "\":")
        != std::string::npos;
}

} // namespace

TEST(Pages, NameOnlyWhatExists)
{
    std::vector<fs::path> pages = {"README.md"};
    for (const fs::directory_entry& entry : fs::directory_iterator("docs")) {
        if (entry.path().extension() == ".md")
            pages.push_back(entry.path());
    }
    const std::regex quoted("`([^`\n]+)`"), file("(src|data|tests|tools|bench|docs|cmake)/[A-Za-z0-9_./ -]*"),
        setting("[A-Z][A-Za-z ]+(/[A-Za-z0-9 ]+)+"),
        name("(?:eng::)?((?:m_)?[A-Z][A-Za-z0-9]+)(?:(?:::|\\.)([A-Za-z]+))?(?:<T>)?(?:\\(.*\\))?");
    for (const fs::path& page : pages) {
        std::string text = Read(page);
        text = std::regex_replace(text, std::regex("```[^`]*```"), "");
        size_t checked = 0;
        for (std::sregex_iterator it(text.begin(), text.end(), quoted), end; it != end; ++it) {
            std::string word = (*it)[1];
            if (word.starts_with("tools/"))
                word.resize(std::min(word.find(' '), word.size())); // a command with its arguments
            std::smatch parts;
            if (std::regex_match(word, file)) {
                EXPECT_TRUE(fs::exists(word)) << page << " names " << word;
                ++checked;
            } else if (std::regex_match(word, setting)) {
                EXPECT_TRUE(IsSetting(word)) << page << " names " << word;
                ++checked;
            } else if (page != "README.md" && std::regex_match(word, parts, name)) {
                EXPECT_TRUE(Names().contains(parts[1])) << page << " names " << word;
                EXPECT_TRUE(!parts[2].matched || Names().contains(parts[2])) << page << " names " << word;
                ++checked;
            }
        }
        EXPECT_GT(checked, 5u) << page << " names nothing that could be looked up";
    }
}

TEST(Pages, TryTestsThatExist)
{
    const std::string readme = Read("README.md");
    std::smatch command;
    ASSERT_TRUE(std::regex_search(readme, command, std::regex("`\\./test ([A-Z][A-Za-z]+)`")));
    const testing::UnitTest& tests = *testing::UnitTest::GetInstance();
    bool isThere = false;
    for (int i = 0; i < tests.total_test_suite_count(); ++i)
        isThere
            |= std::string_view(tests.GetTestSuite(i)->name()).find(command.str(1)) != std::string_view::npos;
    EXPECT_TRUE(isThere) << command.str();
}
