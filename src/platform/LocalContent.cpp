#include "framework/RegisterService.h"
#include "platform/IContentDeliveryService.h"

namespace Corvane {
namespace {

/// Stands in for the store's content packs: all of the game lies in its data folder.
class LocalContent final : public IContentDeliveryService {
    eng::Task<> EnsureContentAsync() override { return eng::finished(); }
    bool IsComplete() const override { return true; }
    bool HasDeterminateProgress() const override { return true; }
    float Progress() const override { return 1; }
    std::optional<uint64_t> DownloadedBytes() const override { return {}; }
    std::optional<uint64_t> TotalBytes() const override { return {}; }
    std::optional<ContentDeliveryFailure> LastFailure() const override { return {}; }
    void RequestMobileData() override { }
    void RetryNow() override { }
};

const RegisterService<LocalContent> Registered("ContentDeliveryService");

} // namespace
} // namespace Corvane
