#include "device/content/PackDownload.h"
#include "engine/app/App.h"
#include "engine/base/Caught.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"

namespace Corvane {
namespace {

// Real seconds between two attempts.
constexpr double ShortestRest = 2, LongestRest = 15;

/// Tries for as long as it takes, and rests longer and longer in between.
class ContentDeliveryService final : public IContentDeliveryService, public UsesContext {
public:
    eng::Task<> EnsureContentAsync() override
    {
        if (!m_Download)
            m_Download = Run();
        return *m_Download;
    }
    bool IsComplete() const override { return m_IsComplete; }
    bool HasDeterminateProgress() const override { return true; }
    float Progress() const override
    {
        const auto all = TotalBytes();
        return m_IsComplete ? 1
            : !all || *all == 0
            ? 0
            : static_cast<float>(static_cast<double>(*DownloadedBytes()) / static_cast<double>(*all));
    }
    std::optional<uint64_t> DownloadedBytes() const override { return m_Packs.DownloadedBytes(); }
    std::optional<uint64_t> TotalBytes() const override { return m_Packs.TotalBytes(); }

    /// Forgotten as soon as more comes than before, unless it has ended the download.
    std::optional<ContentDeliveryFailure> LastFailure() const override
    {
        const bool isOver
            = m_Failure != ContentDeliveryFailure::Fatal && DownloadedBytes().value_or(0) > m_BytesAtFailure;
        return isOver ? std::nullopt : m_Failure;
    }
    void RequestMobileData() override { m_Packs.RequestMobileData(); }
    void RetryNow() override
    {
        m_IsRetryWanted = true;
        if (!m_MustRest)
            m_Failure.reset();
        LookForRoom();
    }

private:
    IPackStore& Store() const { return Service<IPackStore>(); }

    eng::Task<> Run()
    {
        const eng::CancelToken life = eng::life(lifeMark());
        const eng::Subscription focus
            = eng::App::current().focused.subscribe({this, &ContentDeliveryService::OnFocus});
        double rest = ShortestRest;
        for (int attempt = 1; !co_await Try(attempt, life); ++attempt) {
            co_await Rest(std::exchange(rest, std::min(rest * 2, LongestRest)), life);
            // Only an answer ends the question about mobile data: else the packs would wait in silence.
            const bool isAsking = m_Failure == ContentDeliveryFailure::NeedsMobileData;
            if (!isAsking && (m_IsRetryWanted || m_HasRoomAgain))
                m_Failure.reset();
        }
        m_Failure.reset();
        m_IsComplete = true;
    }

    /// Throws what no other attempt can mend.
    eng::Task<bool> Try(int attempt, eng::CancelToken life)
    {
        m_IsRetryWanted = m_HasRoomAgain = false;
        m_WantedRest = 0;
        std::string why;
        try {
            co_await m_Packs.Run(Store(), life);
            co_return true;
        } catch (const ContentError& error) {
            m_Failure = error.Failure;
            m_WantedRest = error.Rest;
            why = error.what();
            if (error.Failure == ContentDeliveryFailure::Fatal)
                throw;
        } catch (...) {
            why = eng::describe(eng::caughtFailure());
            m_Failure = ContentDeliveryFailure::Unknown;
        }
        m_BytesAtFailure = std::max(m_BytesAtFailure, DownloadedBytes().value_or(0));
        eng::logWarning("fetching the content, attempt " + std::to_string(attempt) + ": " + why);
        co_return false;
    }

    /// The player can cut the longer part short, but not what the store wants.
    eng::Task<> Rest(double seconds, eng::CancelToken life)
    {
        m_IsBack = false;
        const double start = eng::sinceStart();
        const double least = std::max(m_WantedRest, ShortestRest);
        m_MustRest = least > ShortestRest;
        co_await eng::until(
            [&] {
                const double passed = eng::sinceStart() - start;
                m_MustRest &= passed < least;
                const bool isImpatient = m_IsRetryWanted || m_IsBack;
                return passed >= ShortestRest
                    && (m_HasRoomAgain || passed >= (isImpatient ? least : std::max(least, seconds)));
            },
            life);
        m_MustRest = false;
    }
    void OnFocus(bool hasFocus)
    {
        if (!hasFocus)
            return;
        m_IsBack = true; // from the device's settings, perhaps
        LookForRoom();
    }
    void LookForRoom() { m_HasRoomAgain |= m_Packs.EndShortage(Store()); }

    PackDownload m_Packs;
    std::optional<eng::Task<>> m_Download;
    std::optional<ContentDeliveryFailure> m_Failure;
    uint64_t m_BytesAtFailure = 0;
    double m_WantedRest = 0;
    bool m_IsComplete = false, m_IsRetryWanted = false, m_HasRoomAgain = false;
    bool m_MustRest = false; // the store wants it
    bool m_IsBack = false; // the player, while it rests: what went wrong stays told
};

const RegisterService<ContentDeliveryService> Registered;

} // namespace
} // namespace Corvane
