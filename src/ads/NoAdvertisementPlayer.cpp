#include "ads/IAdvertisementPlayer.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

/// Stands in for the advertisements, which don't exist yet: there is never one to show.
class NoAdvertisementPlayer final : public IAdvertisementPlayer {
    eng::Task<bool> Show(AdvertisementActionSettingId) override
    {
        if (!std::exchange(m_Told, true))
            eng::logInfo("GameAdvertisementService isn't built yet: no advertisement is shown");
        return eng::finished(false);
    }
    bool m_Told = false;
};

const RegisterService<NoAdvertisementPlayer> Registered("GameAdvertisementService");

} // namespace
} // namespace Corvane
