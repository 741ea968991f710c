#include "ui/loading/GameplayLoadingService.h"

#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/loading/LoadingOverlay.h"
#include "ui/loading/LoadingOverlaySetting.h"

namespace Corvane {

namespace {

const RegisterService<GameplayLoadingService> Registered;

} // namespace

eng::Task<> GameplayLoadingService::OnStartAsync(IContext& context)
{
    const eng::AssetAddress& overlay = context.Settings().Require<LoadingOverlaySetting>()->Overlay;
    if (overlay.isEmpty())
        co_return;
    const auto loaded = co_await eng::load<LoadingOverlay>(overlay);
    m_OverlayCanvas = &eng::copy(*loaded, nullptr, eng::KeepPlace::Local, eng::CopyStart::SwitchedOff);
    eng::keep(m_OverlayCanvas->object());
    std::vector<UsesContext*> widgets; // no screen gives them theirs
    m_OverlayCanvas->object().below(widgets, eng::Inactive::Include);
    for (UsesContext* widget : widgets)
        widget->SetContext(context);
}

eng::Task<> GameplayLoadingService::Show()
{
    return m_OverlayCanvas ? m_OverlayCanvas->Show() : eng::finished();
}

eng::Task<> GameplayLoadingService::Hide()
{
    return m_OverlayCanvas ? m_OverlayCanvas->Hide() : eng::finished();
}

} // namespace Corvane
