#include "framework/RegisterService.h"
#include "platform/IPrivacyService.h"

namespace Corvane {
namespace {

/// Stands in for the consent platform: nothing is asked, and nothing is collected.
class LocalPrivacy final : public IPrivacyService {
    void DisableFirebaseCollection() override { }
    eng::Task<> ResolveStartupAsync(IContext&) override { return eng::finished(); }
    bool CanShowPrivacyOptions() const override { return false; }
    eng::Task<> ShowPrivacyOptionsAsync() override { return eng::finished(); }
    bool RestartRequired() const override { return false; }
};

const RegisterService<LocalPrivacy> Registered("GamePrivacyService");

} // namespace
} // namespace Corvane
