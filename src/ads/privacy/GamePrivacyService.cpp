#include "ads/IAdsProvider.h"
#include "ads/IAdvertisementService.h"
#include "ads/age/AgeAssurance.h"
#include "ads/privacy/ConsentForm.h"
#include "cloud/connectivity/IConnectivity.h"
#include "core/During.h"
#include "core/ICrashService.h"
#include "core/Lifecycle.h"
#include "engine/app/App.h"
#include "engine/base/Caught.h"
#include "engine/tasks/Join.h"
#include "framework/Condition.h"
#include "framework/IGameState.h"
#include "framework/RegisterService.h"
#include "framework/commands/CommandSetting.h"
#include "platform/IConsentPlatform.h"
#include "platform/IPrivacyService.h"
#include "ui/dialogs/IDialogService.h"

namespace Corvane {
namespace {

/// The one gate that everything passes which wants to know something of the player. A platform that fails
/// takes nothing back of what the player has said before.
class GamePrivacyService final : public IPrivacyService, public IStarteableWithContext, public IGameState {
public:
    const Permissions& Allows() const override { return m_Permissions; }
    bool IsChild() const override { return IsPlatformsChild() || ConsentForm::IsChild(); }

private:
    void DisableFirebaseCollection() override { m_Permissions = {}; }
    eng::Task<> ResolveStartupAsync(IContext& context) override
    {
        m_Context = &context;
        return Request(ConsentRequest::AtStart);
    }

    /// Whom the platform calls a child isn't asked: for him it's no, whatever was said before him.
    void OnStart(IContext&) override
    {
        if (!m_Context || !IsPlatformsChild())
            return;
        ConsentForm::Keep({});
        Accept(ConsentForm::GetAnswer());
        Changed.tell();
    }
    void OnAppGameFocus(bool hasFocus) override // perhaps it was in the way of the form
    {
        if (hasFocus && m_Consent.HasFailedToAsk() && CanShowPrivacyOptions())
            eng::detach(AskAndTell(ConsentRequest::AtStart));
    }

    bool CanShowPrivacyOptions() const override
    {
        return m_Context && !m_IsAsking && !IsPlatformsChild() && ConsentForm::MayAsk() && !IsAdOnScreen();
    }
    eng::Task<> ShowPrivacyOptionsAsync() override
    {
        if (CanShowPrivacyOptions())
            co_await AskAndTell(ConsentRequest::Change);
    }
    eng::Task<> AskAndTell(ConsentRequest request)
    {
        const eng::Subscription asking = During(m_IsAsking, *this);
        co_await Request(request);
        Changed.tell();
    }

    /// A form that can't be shown is tried again. Who wants to change an answer then gets that of the ads'
    /// provider, if it has one.
    eng::Task<> Request(ConsentRequest request)
    {
        constexpr int MostTries = 3;
        constexpr double Rest = 1; // real seconds
        const eng::CancelToken life = eng::life(lifeMark());
        for (int tries = 1;; ++tries) {
            Accept(co_await AnswerOf(
                [this, request] { return m_Context->Service<IConsentPlatform>().Request(request); }, life));
            if (!m_Consent.HasFailedToAsk() || tries == MostTries)
                break;
            co_await eng::delay(Rest, eng::Clock::Real, life);
            co_await eng::until([] { return eng::App::current().hasFocus(); }, life); // nobody would see it
        }
        ReportFailure();
        if (!m_Consent.HasFailedToAsk() || request != ConsentRequest::Change)
            co_return;
        Accept(co_await AnswerOf([this] { return m_Context->Service<IAdsProvider>().AskConsent(); }, life));
        ReportFailure();
    }
    using Asking = std::function<eng::Task<ConsentSnapshot>()>;
    /// When no other prompt is open. Others' software may throw; the game starts all the same.
    eng::Task<ConsentSnapshot> AnswerOf(Asking ask, eng::CancelToken life) const
    {
        const auto answer = std::make_shared<ConsentSnapshot>();
        try {
            co_await eng::attach(m_Context->Service<IDialogService>().StartAction(
                                     "Consent", [ask, answer] { return Ask(ask, answer); }),
                life);
            co_return *answer;
        } catch (...) {
            const std::exception_ptr exception = eng::caughtFailure();
            ConsentSnapshot failure = m_Consent;
            failure.ErrorStage = eng::describe(exception);
            failure.ErrorCode = -1;
            co_return failure;
        }
    }
    static eng::Task<> Ask(Asking ask, std::shared_ptr<ConsentSnapshot> answer) { *answer = co_await ask(); }
    void Accept(ConsentSnapshot answer)
    {
        if (answer.HasFailed())
            answer.KeepFrom(m_Consent);
        m_Consent = std::move(answer);
        m_Permissions = Permissions(m_Consent);
    }
    void ReportFailure() const
    {
        const auto* net = m_Context->Services().Get<IConnectivity>();
        if (m_Consent.HasFailed() && (!net || net->Status() != OnlineStatus::Offline))
            m_Context->Service<ICrashService>().LogException(FailureOf("asking for consent failed at "
                + m_Consent.ErrorStage + ", code " + std::to_string(m_Consent.ErrorCode)));
    }
    bool IsAdOnScreen() const // the form would come below it
    {
        const auto* ads = m_Context->Services().Get<IAdvertisementService>();
        return ads && ads->GetAdOnScreen().Type != AdsImpressionType::None;
    }
    bool IsPlatformsChild() const
    {
        const auto& age = m_Context->Service<IAgeAssuranceService>().LastResult().Range;
        return age && age->IsBelow(ConsentForm::LeastAge);
    }
    bool RestartRequired() const override { return false; } // all who ask do so each time

    ConsentSnapshot m_Consent;
    Permissions m_Permissions; // that follow from it
    IContext* m_Context = nullptr; // none until the answer of an earlier time is known
    bool m_IsAsking = false;
};

const RegisterService<GamePrivacyService> Registered;

/// Asks what the player allows.
class AskConsentCommand final : public Command {
public:
    using Command::Command;

private:
    eng::Task<> OnExecuteAsync() override { return Service<IPrivacyService>().ShowPrivacyOptionsAsync(); }
};

class AskConsentCommandSetting final : public CommandSettingOf<AskConsentCommand> {
    DESCRIBED(AskConsentCommandSetting, CommandSetting)
};

/// Whether the player has said yes or no.
class ConditionConsentAnswered final : public Condition {
    DESCRIBED(ConditionConsentAnswered, Condition)
    FIELD(bool, m_IsAnswered) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<IPrivacyService>().Allows().IsAnswered() == m_IsAnswered;
    }
};

} // namespace
} // namespace Corvane
