#include "userdata/LocalSave.h"

#include "core/LocalDataUtility.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Time.h"

namespace Corvane {

namespace {

constexpr std::string_view FailuresKey = "UserData.Unreadable"; // so many starts in a row
constexpr int MostFailures = 3; // a disk may stumble once

std::string FileOf(std::string_view key)
{
    return std::string(key) + ".json";
}

} // namespace

bool LocalSave::Exists() const
{
    return LocalDataUtility::DataExists(UserDataKey);
}

std::optional<std::string> LocalSave::Read() const
{
    if (!Exists())
        return "";
    auto& preferences = eng::Preferences::current();
    std::optional<std::string> text = LocalDataUtility::LoadText(UserDataKey);
    const auto failures = text ? 0 : preferences.integer(FailuresKey, 0) + 1;
    if (failures != preferences.integer(FailuresKey, 0)) {
        preferences.set(FailuresKey, failures);
        preferences.save();
    }
    return failures < MostFailures ? text : "";
}

std::string LocalSave::ReadLastGood() const
{
    return LocalDataUtility::LoadText(LastGoodKey).value_or("");
}

eng::Task<> LocalSave::Write(std::string json) const
{
    return eng::dataFiles().writeLater(FileOf(UserDataKey), std::move(json));
}

void LocalSave::WriteNow(std::string_view json) const
{
    eng::dataFiles().write(FileOf(UserDataKey), json);
    eng::dataFiles().write(FileOf(LastGoodKey), json);
}

eng::Task<> LocalSave::WriteLastGood(std::string json) const
{
    return eng::dataFiles().writeLater(FileOf(LastGoodKey), std::move(json));
}

void LocalSave::SetAside(std::string_view reason) const
{
    const std::string file
        = std::string(UserDataKey) + "-" + std::to_string(eng::Time::current().utcTicks()) + ".json";
    std::string name = "damaged/" + file;
    try { // a copy: until the next save, a start that is killed must find it again, and so the last good one
        eng::dataFiles().makeFolder("damaged");
        eng::dataFiles().write(name, eng::textOf(eng::dataFiles().readBytes(FileOf(UserDataKey))));
    } catch (const eng::Error&) { // the disk is full, or doesn't give it out
        name = file; // a folder takes room, too
        eng::dataFiles().rename(FileOf(UserDataKey), name);
        if (LocalDataUtility::DataExists(LastGoodKey)) // it counts only in a save's place
            eng::dataFiles().rename(FileOf(LastGoodKey), FileOf(UserDataKey));
    }
    eng::logError("The saved game is kept as " + name + ": " + std::string(reason));
}

} // namespace Corvane
