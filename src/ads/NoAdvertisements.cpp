#include "ads/IAdvertisementService.h"
#include "core/LogOnce.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

/// Stands in for the ad providers, which don't exist yet: there is never anything to watch.
class NoAdvertisements final : public IAdvertisementService {
    bool IsVideoAvailable(const AdvertisementActionSettingId&) override { return Refuse(); }
    eng::Task<bool> Show(AdvertisementActionSettingId) override { co_return Refuse(); }
    bool IsOfferWallAvailable(const OfferWallActionSettingId&) override { return Refuse(); }
    eng::Task<bool> ShowOfferWall(OfferWallActionSettingId) override { co_return Refuse(); }
    void SetNoAds(eng::TimeSpan) override { m_Tell(); }
    void ReduceNoAds(eng::TimeSpan) override { m_Tell(); }

    bool Refuse() const
    {
        m_Tell();
        return false;
    }

    LogOnce m_Tell{"GameAdvertisementService isn't built yet: there are no ads"};
};

const RegisterService<NoAdvertisements> Registered("GameAdvertisementService");

} // namespace
} // namespace Corvane
