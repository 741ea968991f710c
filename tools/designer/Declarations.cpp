#include "designer/Declarations.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <sstream>

namespace Corvane {

namespace {

/// Code without comments, with single spaces.
std::string ReadCode(const std::filesystem::path& path)
{
    std::ifstream file(path);
    std::string code, word;
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line.substr(0, line.find("//")));
        while (words >> word)
            code += (code.empty() ? "" : " ") + word;
    }
    return code;
}

/// What stands between the parentheses from there on: "std::map<A, B>" is one argument.
std::vector<std::string> ReadArguments(const std::string& code, size_t at)
{
    std::vector<std::string> arguments(1);
    for (int depth = 0; at < code.size(); ++at) {
        const char letter = code[at];
        if (letter == ')' && depth == 0)
            break;
        depth += std::string_view("(<{").find(letter) != std::string_view::npos;
        depth -= std::string_view(")>}").find(letter) != std::string_view::npos;
        if (letter == ',' && depth == 0)
            arguments.emplace_back();
        else if (letter != ' ' || !arguments.back().empty())
            arguments.back() += letter;
    }
    return arguments;
}

std::set<std::string> WordsIn(std::string text)
{
    std::ranges::replace_if(
        text, [](unsigned char letter) { return !std::isalnum(letter) && letter != '_'; }, ' ');
    std::istringstream words(text);
    return {std::istream_iterator<std::string>(words), {}};
}

} // namespace

Declarations Declarations::Read(const std::filesystem::path& sources)
{
    Declarations all;
    if (std::filesystem::exists(sources))
        for (const auto& entry : std::filesystem::recursive_directory_iterator(sources))
            if (entry.path().extension() == ".h" || entry.path().extension() == ".cpp")
                all.AddFile(ReadCode(entry.path()));
    return all;
}

void Declarations::AddFile(const std::string& code)
{
    Class* current = nullptr;
    for (size_t at = code.find('('); at != std::string::npos; at = code.find('(', at + 1)) {
        const size_t start = code.find_last_of(" ;{}", at) + 1;
        const std::string_view word = std::string_view(code).substr(start, at - start);
        if (word == "DESCRIBED" || word == "DESCRIBED_TEMPLATE") {
            const std::vector<std::string> names = ReadArguments(code, at + 1);
            current = &m_Classes[names[0]];
            current->Bases = WordsIn(names.back());
        } else if (word == "ENUMERATION") {
            const std::string name = ReadArguments(code, at + 1)[0];
            m_Classes[name].Fields[name] = code.substr(start, code.find(')', at) + 1 - start);
        } else if (word == "FIELD" && current) {
            const std::vector<std::string> arguments = ReadArguments(code, at + 1);
            const size_t stored = arguments.back().find('"');
            const std::string name = stored == std::string::npos
                ? arguments.at(1)
                : arguments.back().substr(stored + 1, arguments.back().rfind('"') - stored - 1);
            current->Parts.merge(WordsIn(arguments[0]));
            current->Fields[name] = code.substr(start, code.find(';', at) - start);
        }
    }
}

std::set<std::string> Declarations::FindClassesOfSettings() const
{
    std::set<std::string> found;
    std::vector<std::string> open{"SettingObject"};
    while (!open.empty()) {
        const std::string name = std::move(open.back());
        open.pop_back();
        const auto known = m_Classes.find(name);
        if (known == m_Classes.end() || !found.insert(name).second)
            continue;
        open.insert(open.end(), known->second.Parts.begin(), known->second.Parts.end());
        for (const auto& [heir, description] : m_Classes)
            if (description.Bases.contains(name))
                open.push_back(heir);
    }
    return found;
}

std::vector<std::string> Declarations::NewsSince(
    const Declarations& older, const std::set<std::string>& used) const
{
    std::vector<std::string> news;
    if (m_Classes.empty() || older.m_Classes.empty())
        return news;
    for (const std::string& name : FindClassesOfSettings()) {
        const auto old = older.m_Classes.find(name);
        if (old == older.m_Classes.end()) {
            if (used.contains(name))
                news.push_back("the class " + name + " is new");
            continue;
        }
        for (const auto& [field, declaration] : m_Classes.at(name).Fields) {
            const auto before = old->second.Fields.find(field);
            const bool isNew = before == old->second.Fields.end();
            if (isNew ? used.contains(field) : before->second != declaration)
                news.push_back(name + " has " + (isNew ? "a new " : "another ") + declaration);
        }
    }
    return news;
}

} // namespace Corvane
