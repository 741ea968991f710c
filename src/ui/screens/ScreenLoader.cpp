/*
 * Loads a screen's template, keeps the asset under its setting's id and returns a copy that starts
 * switched off.
 */
#include "ui/screens/ScreenLoader.h"

#include "ui/screens/ScreenSetting.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {

eng::Task<ScreenView*> ScreenLoader::LoadScreen(ScreenSettingID id, eng::Handle<eng::Object> parent)
{
    const eng::Asset<ScreenView> loaded
        = co_await eng::load<ScreenView>(id->ScreenTemplate, eng::life(*parent));
    m_Templates[id] = loaded;
    co_return &eng::copy(*loaded, parent.get(), eng::KeepPlace::Local, eng::CopyStart::SwitchedOff);
}

void ScreenLoader::UnloadScreen(const ScreenSettingID& id)
{
    // Without this flag the entry stays in the map when the screen goes.
    if (id->m_UnloadOnDeinit)
        m_Templates.erase(id);
}

} // namespace Corvane
