#include "ads/age/AgeAssurance.h"
#include "ads/age/AgeAssuranceSettings.h"
#include "core/ICrashService.h"
#include "core/Lifecycle.h"
#include "engine/base/Caught.h"
#include "engine/data/Clock.h"
#include "engine/data/Format.h"
#include "engine/data/Preferences.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Join.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/dialogs/IDialogService.h"

namespace Corvane {
namespace {

constexpr double Patience = 8; // real seconds: the game's start waits
constexpr std::string_view AskedAtKey = "AgeAssurance.AgeAskedAt",
                           DeclinedKey = "AgeAssurance.SharingDeclined";

/// Asks the platform for the player's age range at each start, before the services begin. Who declines is
/// never asked again.
class AgeAssuranceService final : public IAgeAssuranceService,
                                  public IBeforeServiceStartAsync,
                                  public UsesContext {
    const AgeAssuranceResult& LastResult() const override { return m_Result; }

    eng::Task<> OnBeforeStart(IContext&) override
    {
        if (eng::Preferences::current().integer(DeclinedKey) == 1) {
            m_Result = {AgeAssuranceStatus::Declined};
            co_return;
        }
        m_Result = co_await Ask();
        if (m_Result.Range && !m_Result.Range->IsSound())
            m_Result = {AgeAssuranceStatus::Unavailable, {}, "the platform's answer makes no sense"};
        Remember();
    }

    eng::Task<AgeAssuranceResult> Ask() const
    {
        const eng::CancelSource end;
        const eng::Subscription ending([end] { end.cancel(); }); // an open prompt would hold up all others
        const auto result = std::make_shared<AgeAssuranceResult>();
        try {
            co_await eng::within(Patience,
                Service<IDialogService>().StartAction(
                    "age range", [this, result, token = end.token()] { return Request(result, token); }));
        } catch (...) { // others' software may throw anything
            const std::exception_ptr failure = std::current_exception();
            const auto kind = eng::kindOf(failure);
            const auto status = kind == eng::ErrorKind::Cancelled ? AgeAssuranceStatus::Cancelled
                : kind == eng::ErrorKind::TimeOut                 ? AgeAssuranceStatus::TimedOut
                                                                  : AgeAssuranceStatus::Unavailable;
            if (status == AgeAssuranceStatus::Unavailable)
                Service<ICrashService>().LogException(failure, "asking the platform for the player's age");
            co_return AgeAssuranceResult{status, {}, eng::describe(failure)};
        }
        co_return *result;
    }
    eng::Task<> Request(std::shared_ptr<AgeAssuranceResult> result, eng::CancelToken end) const
    {
        end.throwIfCancelled(); // its turn came too late
        const std::vector<int>& gates = Settings<AgeAssuranceSettings>().m_DefaultAgeGates;
        *result = co_await eng::attach(Service<IAgeBridge>().RequestAgeRange(gates), end);
    }

    void Remember() const
    {
        const bool hasDeclined = m_Result.Status == AgeAssuranceStatus::Declined;
        if (!hasDeclined && !m_Result.Range)
            return;
        eng::Preferences& preferences = eng::Preferences::current();
        preferences.set(AskedAtKey, eng::format("{0:O}", eng::now()));
        if (hasDeclined)
            preferences.set(DeclinedKey, 1);
        else
            preferences.remove(DeclinedKey);
        preferences.save();
    }

    AgeAssuranceResult m_Result;
};

const RegisterService<AgeAssuranceService> Registered;

} // namespace
} // namespace Corvane
