/*
 * Picks a free path from the name and the local time, then writes the text there.
 */
#include "core/LogFile.h"

#include "engine/data/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Format.h"

namespace Corvane {

std::string WriteLogFile(const std::string& name, const std::string& content)
{
    eng::DataFolder& files = eng::dataFiles();
    const std::string base
        = std::string(LogFolder) + "/" + name + "_" + eng::format("{0:dd.MM.yyyy-HH.mm}", eng::localNow());
    std::string file = base + ".txt";
    // The time stops at minutes, so a second log of one name within a minute gets "~2", the next
    // "~3".
    for (int number = 2; files.exists(file); ++number)
        file = base + "~" + std::to_string(number) + ".txt";
    files.makeFolder(LogFolder);
    files.write(file, content);
    return file;
}

} // namespace Corvane
