#include "userdata/KilledGame.h"

#include "userdata/PlayerFixture.h"

#include "userdata/CommonData.h"

#include <gtest/gtest.h>

#include <chrono>
#include <random>
#include <thread>

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

namespace Corvane {
namespace {

/// The game, winning and saving without end. It tells how many wins it found, and each one it has saved.
[[noreturn]] void PlayUntilKilled(const std::string& folder, int output)
{
    const auto tell = [output](int wins) {
        if (write(output, &wins, sizeof wins) < 0)
            _exit(EXIT_FAILURE);
    };
    Session session(folder);
    session.Load();
    auto& common = session.Data<CommonData>();
    tell(common.GetMatchCount());
    for (;;) {
        common.MatchFinished(true);
        session.user.SaveNow();
        session.engine.advance(0.02);
        tell(common.GetMatchCount());
    }
}

/// The process and the pipe through which it tells its wins.
class Game {
public:
    explicit Game(const std::string& folder)
    {
        int ends[2];
        if (pipe(ends) != 0)
            throw std::runtime_error("no pipe");
        m_Input = ends[0];
        m_Process = fork();
        if (m_Process == 0)
            PlayUntilKilled(folder, ends[1]);
        close(ends[1]);
    }
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;
    ~Game() { close(m_Input); }

    std::optional<int> NextWins() // none once it is dead and all is told
    {
        int wins = 0;
        return read(m_Input, &wins, sizeof wins) == ssize_t(sizeof wins) ? std::optional(wins) : std::nullopt;
    }
    void Kill()
    {
        kill(m_Process, SIGKILL);
        waitpid(m_Process, nullptr, 0);
    }

private:
    int m_Input;
    pid_t m_Process;
};

} // namespace

void KillGameWhileItSaves(int kills)
{
    using Clock = std::chrono::steady_clock;
    const TestFolder folder;
    std::mt19937 random(7);
    std::chrono::duration<double> saving(0.002); // how long a save takes here
    int saved = 0;
    for (int i = 0; i < kills; ++i) {
        Game game(folder.Path());
        const std::optional<int> found = game.NextWins();
        ASSERT_TRUE(found) << "the game didn't start";
        ASSERT_GE(*found, saved) << "a saved win is lost after " << i << " kills";
        ASSERT_LE(*found, saved + 1);
        saved = *found;
        if (i % 2 == 0) {
            const auto before = Clock::now();
            saved = game.NextWins().value();
            saving = Clock::now() - before;
        }
        std::this_thread::sleep_for(saving * std::uniform_real_distribution(0.0, 1.5)(random));
        game.Kill();
        while (const std::optional<int> wins = game.NextWins())
            saved = *wins;
    }
    EXPECT_GE(saved, kills / 2);
    EXPECT_TRUE(eng::Folder(folder.Path()).list("damaged/*").empty());
}

} // namespace Corvane
