#include "framework/RegisterService.h"
#include "platform/IPlatformUtilities.h"

namespace Corvane {
namespace {

/// A computer without a store of its own.
class LocalUtilities final : public IPlatformUtilities {
    bool CanAskForReview() const override { return false; }
    void AskForReviewNow() override { eng::logInfo("nobody takes reviews here"); }
};

const RegisterService<LocalUtilities> Registered("PlatformUtilities");

} // namespace
} // namespace Corvane
