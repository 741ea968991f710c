#include "designer/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <fstream>
#include <string>

// What ./run and ./test do before the game is built, with stand-ins for the machine around them.

namespace {

namespace fs = std::filesystem;

/// A folder with a `PATH` of its own: of the real programs it has only harmless ones.
class Machine {
public:
    Machine()
    {
        fs::create_directory(m_Folder.Path() + "/bin");
        Call("for name in bash sed grep env true mkdir rm rmdir cat tail flock sleep; do "
             "ln -s $(PATH=/usr/bin:/bin command -v $name) bin/$name; done",
            "/usr/bin:/bin");
        Install("id", "echo 1000");
    }

    void Install(const std::string& name, const std::string& script)
    {
        const fs::path file = m_Folder.Path() + "/bin/" + name;
        std::ofstream(file) << "#!" << m_Folder.Path() << "/bin/bash\n" << script << '\n';
        fs::permissions(file, fs::perms::owner_all);
    }

    /// What it prints when ./run would do this: the first failure ends it.
    std::string Do(const std::string& script)
    {
        return Call("set -euo pipefail; . " + fs::absolute("tools/house.sh").string() + "; " + script,
            m_Folder.Path() + "/bin");
    }

private:
    std::string Call(const std::string& script, const std::string& path)
    {
        const std::string file = m_Folder.Path() + "/script";
        std::ofstream(file) << "cd " << m_Folder.Path() << "; export PATH=" << path << "; " << script << '\n';
        FILE* output = popen(("/bin/bash " + file + " 2>&1").c_str(), "r");
        std::string text;
        for (int letter; (letter = std::fgetc(output)) != EOF;)
            text += static_cast<char>(letter);
        pclose(output);
        return text;
    }

    TemporaryFolder m_Folder;
};

} // namespace

TEST(Script, InstallsWhatIsMissingOrTellsWhyItCannot)
{
    const std::string knowsNone = "exit 1", knowsAll = "shift 2; printf 'installed %s\\n' $*",
                      asksRoot = "\"$@\"", works = "echo \"$*\" >>calls",
                      hasNoNet = "echo \"E: Could not resolve 'deb.debian.org'\" >&2; exit 100";
    const struct {
        const char* Why;
        std::string Query, Sudo, Apt;
        const char *Says, *Calls;
        bool GoesOn;
    } cases[] = {
        {"a new machine, whose dpkg-query fails", knowsNone, asksRoot, works, "are installed first",
            " cmake ", true},
        {"all is there", knowsAll, "exit 1", "exit 1", "", "", true},
        {"nobody may install", knowsNone, "exit 1", works, "Only root or somebody with sudo", "", false},
        {"there is no sudo", knowsNone, "", works, "Only root or somebody with sudo", "", false},
        {"there is no network", knowsNone, asksRoot, hasNoNet, "Is there a network?", "", false},
        {"a package isn't known", knowsNone, asksRoot, "echo 'E: Unable to locate it' >&2; exit 100",
            "Unable to locate it", "", false},
    };
    for (const auto& c : cases) {
        // As ./run calls it, and as ./test does, where a failure within it ends nothing.
        for (const char* call : {"install_missing_packages", "install_missing_packages || exit 1"}) {
            SCOPED_TRACE(std::string(c.Why) + ": " + call);
            Machine machine;
            machine.Install("dpkg-query", c.Query);
            machine.Install("apt-get", c.Apt);
            if (!c.Sudo.empty())
                machine.Install("sudo", c.Sudo);

            const std::string said = machine.Do(std::string(call) + "; echo builds");

            EXPECT_EQ(said.ends_with("builds\n"), c.GoesOn) << said;
            EXPECT_NE(said.find(c.Says), said.npos) << said;
            EXPECT_NE(machine.Do("cat calls || true").find(c.Calls), std::string::npos);
        }
    }
}

TEST(Script, BuildsOnceAtATimeInAFolder)
{
    Machine machine;
    machine.Install("cmake", "mkdir -p build/release; sleep 0.1; : >build/release/build.ninja");
    machine.Install("ninja", "mkdir busy && sleep 0.3 && rmdir busy && echo built $3");

    const std::string said = machine.Do(": >CMakePresets.json; build release one & build release two; wait");

    EXPECT_NE(said.find("built one"), said.npos) << said;
    EXPECT_NE(said.find("built two"), said.npos) << said;
    EXPECT_NE(said.find("this one waits"), said.npos) << said;
}
