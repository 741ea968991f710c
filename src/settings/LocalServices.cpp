#include "settings/LocalServices.h"

#include "engine/base/Log.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "settings/SettingObject.h"

namespace Corvane {

eng::Json ReadLocalService(std::string_view name)
{
    const eng::DataFolder& files = eng::dataFiles();
    if (files.path().empty() || !files.exists(LocalServicesFile))
        return {};
    try {
        const eng::Json all = eng::Json::parse(files.readText(LocalServicesFile), LocalServicesFile);
        return all[name];
    } catch (const eng::Error&) { // its message may quote a key
        eng::logError(std::string(LocalServicesFile) + " can't be read: the game plays on without it");
        return {};
    }
}

void ApplyLocalService(std::string_view path, SettingObject& settings)
{
    constexpr std::string_view Folder = "Services/";
    if (!path.starts_with(Folder))
        return;
    const eng::Json local = ReadLocalService(path.substr(Folder.size()));
    if (!local.isObject())
        return;
    std::vector<eng::JsonProblem> problems;
    eng::fromJson(local, settings, {.source = LocalServicesFile, .problems = &problems});
    for (const eng::JsonProblem& problem : problems) // without the value, which may be a key
        eng::logError(
            std::string(LocalServicesFile) + ": " + std::string(path) + "." + problem.path + " doesn't fit");
    eng::logInfo(std::string(LocalServicesFile) + " sets " + std::string(path));
}

} // namespace Corvane
