#include "offers/OfferBackdrop.h"

#include "core/ui/ImageExtensions.h"
#include "engine/assets/Asset.h"
#include "engine/tasks/Cancel.h"

namespace Corvane {

eng::Task<> OfferBackdrop::Show(eng::AssetAddress stage, eng::AssetAddress picture)
{
    for (const eng::Handle<eng::Object>& part : m_Ground)
        part->setActive(stage.isEmpty());
    OnCleanUp(false);
    if (!stage.isEmpty())
        m_Stage = &eng::copy(*co_await eng::load<eng::Object>(stage, eng::life(*this)));
    else
        co_await LoadSprite(m_Picture, picture);
}

void OfferBackdrop::OnCleanUp(bool)
{
    eng::destroy(std::exchange(m_Stage, nullptr));
}

} // namespace Corvane
