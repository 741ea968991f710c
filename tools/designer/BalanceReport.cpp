#include "designer/BalanceReport.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"

#include <atomic>
#include <cstdio>
#include <map>
#include <memory>
#include <new>
#include <sys/mman.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace Corvane {

namespace {

struct CloseFile {
    void operator()(FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<FILE, CloseFile>;

/// What the processes that play have in common.
struct Shared {
    File Battles{std::tmpfile()}, Errors{std::tmpfile()};
    std::atomic<int>& LastSeed = *new (mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE,
        MAP_SHARED | MAP_ANONYMOUS, -1, 0)) std::atomic<int>(0);

    ~Shared() { munmap(&LastSeed, sizeof LastSeed); }
};

/// In one piece, behind what others have written.
void Append(const File& file, const void* data, size_t size)
{
    if (write(fileno(file.get()), data, size) != static_cast<ssize_t>(size))
        throw eng::Error(eng::ErrorKind::InputOutput, "the results of a career can't be written");
}

[[noreturn]] void Work(const CareerRules& rules, int players, const Shared& shared)
{
    if (!std::freopen("/dev/null", "w", stderr))
        std::_Exit(EXIT_FAILURE);
    eng::setLogListener([&shared](eng::LogLevel level, const std::string& text) {
        if (level >= eng::LogLevel::Error)
            Append(shared.Errors, (text + '\n').data(), text.size() + 1);
    });
    try {
        for (int seed; (seed = ++shared.LastSeed) <= players;) {
            const std::vector<CareerBattle> battles = PlayCareer(rules, static_cast<uint32_t>(seed));
            Append(shared.Battles, battles.data(), battles.size() * sizeof(CareerBattle));
        }
    } catch (const std::exception& error) {
        eng::logError(error.what());
        std::_Exit(EXIT_FAILURE);
    }
    std::_Exit(EXIT_SUCCESS);
}

void PrintErrors(FILE* errors)
{
    std::rewind(errors);
    std::map<std::string, int> counts;
    std::string line;
    for (int sign; (sign = std::fgetc(errors)) != EOF;) {
        if (sign != '\n')
            line += static_cast<char>(sign);
        else
            ++counts[std::exchange(line, "")];
    }
    for (const auto& [text, count] : counts)
        std::fprintf(stderr, "%d x %s\n", count, text.c_str());
}

/// Sums of battles, and what they come to.
class Row {
public:
    void Add(const CareerBattle& battle)
    {
        ++m_Battles;
        m_FirstTries += battle.Try == 1;
        m_FirstWins += battle.Try == 1 && battle.Win;
        m_Wins += battle.Win;
        m_Stars += battle.Stars;
        m_Seconds += battle.Seconds;
        m_Longest = std::max(m_Longest, battle.Seconds);
        m_Health += static_cast<double>(battle.WallHealth);
        m_Power += battle.Power;
    }
    std::string Text(const std::string& name) const
    {
        char text[200];
        const int seconds = m_Seconds / m_Battles;
        std::snprintf(text, sizeof text, "%-34s %6lld %7d %5d%% %9s %5d:%02d %6d:%02d %4.0f%% %5s\n",
            name.c_str(), static_cast<long long>(m_Power / m_Battles), m_Battles, 100 * m_Wins / m_Battles,
            Share(m_FirstWins, m_FirstTries).c_str(), seconds / 60, seconds % 60, m_Longest / 60,
            m_Longest % 60, 100 * m_Health / m_Battles, Mean(m_Stars, m_Wins).c_str());
        return text;
    }
    static constexpr const char* Head
        = "                                    power battles    won first try  length longest wall stars\n";

private:
    static std::string Share(int part, int all)
    {
        return all > 0 ? std::to_string(100 * part / all) + "%" : "-";
    }
    static std::string Mean(int sum, int count)
    {
        char text[20];
        std::snprintf(text, sizeof text, "%.1f", static_cast<double>(sum) / count);
        return count > 0 ? text : "-";
    }

    int m_Battles = 0, m_Wins = 0, m_FirstTries = 0, m_FirstWins = 0, m_Stars = 0, m_Seconds = 0,
        m_Longest = 0;
    double m_Health = 0;
    int64_t m_Power = 0;
};

} // namespace

std::vector<CareerBattle> PlayCareers(const CareerRules& rules, int players)
{
    const Shared shared;
    std::fflush(nullptr);
    std::vector<pid_t> workers;
    for (unsigned core = 0; core < std::max(1u, std::thread::hardware_concurrency()); ++core)
        if (const pid_t worker = fork(); worker != 0)
            workers.push_back(worker);
        else
            Work(rules, players, shared);
    bool isFine = true;
    for (const pid_t worker : workers) {
        int status = 0;
        isFine = waitpid(worker, &status, 0) == worker && status == 0 && isFine;
    }
    PrintErrors(shared.Errors.get());
    if (!isFine)
        throw eng::Error(eng::ErrorKind::InvalidState, "a career broke down");

    std::rewind(shared.Battles.get());
    std::vector<CareerBattle> battles;
    for (CareerBattle battle; std::fread(&battle, sizeof battle, 1, shared.Battles.get()) == 1;)
        battles.push_back(battle);
    return battles;
}

std::string DescribeBalance(std::span<const CareerBattle> battles, std::span<const std::string> stageNames)
{
    std::map<std::pair<bool, int>, std::map<int, Row>> levels; // of each stage, the normal ones first
    std::map<std::pair<bool, int>, Row> stages;
    for (const CareerBattle& battle : battles) {
        stages[{battle.IsHard, battle.Stage}].Add(battle);
        levels[{battle.IsHard, battle.Stage}][battle.Level].Add(battle);
    }
    std::string text = Row::Head;
    for (const auto& [stage, row] : stages) {
        const bool isOneLevel = levels[stage].size() == 1;
        text += row.Text(stageNames[static_cast<size_t>(stage.second - 1)] + (stage.first ? ", hard" : "")
            + (isOneLevel ? ", level " + std::to_string(levels[stage].begin()->first) : ""));
        for (const auto& [level, levelRow] : levels[stage])
            if (!isOneLevel)
                text += levelRow.Text("   level " + std::to_string(level));
    }
    return text;
}

} // namespace Corvane
