#include "userdata/OtherCastles.h"

#include "core/LocalDataUtility.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/tasks/Time.h"
#include "userdata/IUser.h"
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
        OtherCastles::Open(text);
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

void OtherCastles::Look(const SaveCopy& played, const CastleOwner& player)
{
    m_Offered.clear();
    m_Settled.clear();
    for (const auto& [file, text] : AllFiles()) {
        const SaveCopy castle(text);
        if (castle.IsOf(player) && CanBePlayed(text))
            (castle.IsPartOf(played) ? m_Settled : m_Offered).push_back(text);
    }
}

std::vector<std::string> OtherCastles::FilesOfOthers(const CastleOwner& player)
{
    std::vector<std::string> files;
    for (const auto& [file, text] : AllFiles())
        if (!SaveCopy(text).IsOf(player))
            files.push_back(file);
    return files;
}

SaveCopy OtherCastles::LastOf(const CastleOwner& player)
{
    SaveCopy last("");
    for (const auto& [file, text] : AllFiles()) {
        SaveCopy castle(text);
        // Clocks may err, histories don't.
        const bool isLater = last.IsPartOf(castle) || (!castle.IsPartOf(last) && castle.Time > last.Time);
        if (isLater && castle.HasOwner() && castle.IsOf(player) && CanBePlayed(text))
            last = std::move(castle);
    }
    return last;
}

void OtherCastles::TakeOver(IReplacedSaves& listeners)
{
    std::vector<std::string> castles = std::exchange(m_Replaced, {});
    for (const std::vector<std::string>* kept : {&m_Settled, &m_Offered})
        castles.insert(castles.end(), kept->begin(), kept->end());
    for (const std::string& castle : castles)
        eng::guard(
            nullptr, [&] { listeners.SaveReplaced.tell(*Open(castle)); }); // a damaged one gives nothing
}

void OtherCastles::RemoveSettled(const std::function<bool(const UserDocument&)>& hasAllPaid) const
{
    for (const std::string& castle : m_Settled)
        eng::guard(nullptr, [&] {
            if (hasAllPaid(*Open(castle)))
                Remove(castle);
        });
}

std::unique_ptr<UserDocument> OtherCastles::Open(const std::string& text)
{
    auto document = std::make_unique<UserDocument>();
    document->Read(text);
    document->Load(nullptr);
    return document;
}

void OtherCastles::PutInPlaceOf(
    UserDocument& played, UserDocument& chosen, const std::string& stretch, int pastVersion)
{
    played.History.GoOn(stretch, played.Version);
    Keep(played.Write()); // the next start takes over what was paid for there
    chosen.Version = std::max({chosen.Version, played.Version, pastVersion}) + 1;
    chosen.History.TakeIn(played.History);
    chosen.History.GoOn(stretch + "+", chosen.Version);
    chosen.AnalyticsUserId = played.AnalyticsUserId; // it is this account's castle now
    chosen.UserId = played.UserId;
    chosen.PlayerMark = played.PlayerMark;
}

void OtherCastles::LetGo(const std::string& text, UserDocument& played, const std::string& stretch)
{
    UserDocument other;
    other.Read(text);
    other.History.GoOn(stretch + "-", other.Version);
    other.AnalyticsUserId = played.AnalyticsUserId;
    played.Version = std::max(played.Version, other.Version) + 1;
    played.History.TakeIn(other.History);
    played.History.GoOn(stretch, played.Version);
    for (const auto& [file, known] : AllFiles())
        if (known == text)
            eng::dataFiles().write(file, other.Write()); // the next start finds that it may go
    std::erase(m_Offered, text);
}

void OtherCastles::Remove(const std::string& text)
{
    for (const auto& [file, known] : AllFiles())
        if (known == text)
            eng::dataFiles().remove(file);
}

} // namespace Corvane
