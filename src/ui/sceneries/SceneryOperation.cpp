#include "ui/sceneries/SceneryOperation.h"

#include "core/ICrashService.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

SceneryOperation::SceneryOperation(const SceneryTools& tools, SceneryData data)
    : Scenes(tools.Scenes)
    , Stack(tools.Stack)
    , m_CrashService(tools.CrashService)
    , m_LowLevelDevice(tools.LowLevelDevice)
    , m_Records(std::move(data))
{
    for (const auto& record : m_Records.Records())
        Data.Register(*record);
}

void SceneryOperation::Fail()
{
    Shown.cancel();
    Finished.succeed(); // the failure was reported; whoever waits goes on
}

ScreenHolder& SceneryOperation::RequireHolder(const SceneSettingId& sceneId) const
{
    if (ScreenHolder* holder = Scenes.GetScreenHolder(sceneId))
        return *holder;
    throw eng::Error(eng::ErrorKind::InvalidState, "The scene has no screens: " + sceneId.ToString());
}

SceneRequest SceneryOperation::RequestFor(const ScenerySetting& setting, const SceneSettingId& sceneId) const
{
    return {sceneId, setting.GetAdditiveScenes(m_LowLevelDevice), setting.GetScheme(m_LowLevelDevice), &Data};
}

void SceneryOperation::Report(const std::string& what) const
{
    m_CrashService.LogException(FailureOf(what), ExceptionBehaviour::ThrowExceptionInEditorOthersJustSendLog);
}

} // namespace Corvane
