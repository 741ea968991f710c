#include "ads/IAdvertisementService.h"
#include "engine/base/Log.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

/// Stands in for the ad providers, which don't exist yet: there is never anything to watch.
class NoAdvertisements final : public IAdvertisementService {
    bool IsVideoAvailable(const AdvertisementActionSettingId&) override { return Tell(); }
    eng::Task<bool> Show(AdvertisementActionSettingId) override { co_return Tell(); }
    bool IsOfferWallAvailable(const OfferWallActionSettingId&) override { return Tell(); }
    eng::Task<bool> ShowOfferWall(OfferWallActionSettingId) override { co_return Tell(); }
    void SetNoAds(eng::TimeSpan) override { Tell(); }

    bool Tell()
    {
        if (!std::exchange(m_Told, true))
            eng::logInfo("GameAdvertisementService isn't built yet: there are no ads");
        return false;
    }
    bool m_Told = false;
};

const RegisterService<NoAdvertisements> Registered("GameAdvertisementService");

} // namespace
} // namespace Corvane
