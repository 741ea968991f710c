#include "userdata/LocalSave.h"

#include "core/LocalDataUtility.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/tasks/Time.h"

namespace Corvane {

bool LocalSave::Exists() const
{
    return LocalDataUtility::DataExists(UserDataKey);
}

std::optional<std::string> LocalSave::Read() const
{
    return LocalDataUtility::LoadText(UserDataKey);
}

eng::Task<> LocalSave::Write(std::string json) const
{
    return eng::dataFiles().writeLater(std::string(UserDataKey) + ".json", std::move(json));
}

void LocalSave::SetAside(std::string_view reason) const
{
    const std::string name = "damaged/" + std::string(UserDataKey) + "-"
        + std::to_string(eng::Time::current().utcTicks()) + ".json";
    eng::dataFiles().makeFolder("damaged");
    eng::dataFiles().rename(std::string(UserDataKey) + ".json", name);
    eng::logError("The saved game is kept as " + name + ": " + std::string(reason));
}

} // namespace Corvane
