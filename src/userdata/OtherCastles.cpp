#include "userdata/OtherCastles.h"

#include "core/LocalDataUtility.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/tasks/Time.h"
#include "userdata/LocalSave.h"
#include "userdata/UserDocument.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr std::string_view FileEnd = ".json";

/// Also saves that the disk didn't give out once, and does now.
std::vector<std::pair<std::string, std::string>> AllFiles() // with their texts
{
    std::vector<std::pair<std::string, std::string>> files;
    for (const std::string& file : eng::dataFiles().list(std::string(LocalSave::UserDataKey) + "-*.json")) {
        const std::string key = file.substr(0, file.size() - FileEnd.size());
        if (key != LocalSave::LastGoodKey)
            files.emplace_back(file, LocalDataUtility::LoadText(key).value_or(""));
    }
    return files;
}

bool CanBePlayed(const std::string& text)
{
    try {
        UserDocument document;
        document.Read(text);
        document.Load(nullptr);
        return true;
    } catch (const eng::Error&) { // it is damaged, or waits for a newer version of the game
        return false;
    }
}

} // namespace

void OtherCastles::Keep(const std::string& text)
{
    const auto files = AllFiles();
    if (std::ranges::any_of(files, [&](const auto& file) { return file.second == text; }))
        return; // a start that was killed has put it there
    int64_t now = eng::Time::current().utcTicks();
    const auto name
        = [&] { return std::string(LocalSave::UserDataKey) + "-" + std::to_string(now) + ".json"; };
    while (eng::dataFiles().exists(name()))
        ++now;
    eng::dataFiles().write(name(), text);
    eng::logInfo("a castle that was played on its own is put aside as " + name());
}

void OtherCastles::Look(const SaveCopy& played, const std::string& userId)
{
    m_Offered.clear();
    m_Settled.clear();
    for (const auto& [file, text] : AllFiles()) {
        const SaveCopy castle(text);
        if (castle.IsOf(userId) && CanBePlayed(text))
            (castle.IsPartOf(played) ? m_Settled : m_Offered).push_back(text);
    }
}

void OtherCastles::Replace(const std::string& text, const std::string& settled)
{
    for (const auto& [file, known] : AllFiles())
        if (known == text)
            eng::dataFiles().write(file, settled);
    std::erase(m_Offered, text);
}

void OtherCastles::Remove(const std::string& text)
{
    for (const auto& [file, known] : AllFiles())
        if (known == text)
            eng::dataFiles().remove(file);
}

} // namespace Corvane
