#include "ads/age/AgeAssurance.h"
#include "ads/privacy/ConsentForm.h"
#include "core/During.h"
#include "core/Lifecycle.h"
#include "framework/Condition.h"
#include "framework/RegisterService.h"
#include "framework/commands/CommandSetting.h"
#include "platform/IPrivacyService.h"

namespace Corvane {
namespace {

/// The one gate that everything passes which wants to know something of the player.
class GamePrivacyService final : public IPrivacyService, public IStarteableWithContext {
public:
    const Permissions& Allows() const override { return m_Permissions; }

private:
    void DisableFirebaseCollection() override { m_Permissions = {}; }
    eng::Task<> ResolveStartupAsync(IContext& context) override
    {
        m_Context = &context;
        m_Permissions = Permissions(m_Form.GetAnswer());
        return eng::finished();
    }

    /// Whom the platform calls a child isn't asked: for him it's no, whatever was said before him.
    void OnStart(IContext&) override
    {
        if (!m_Context || !IsChild())
            return;
        ConsentForm::Keep({});
        m_Permissions = Permissions(m_Form.GetAnswer());
        Changed.tell();
    }

    bool CanShowPrivacyOptions() const override { return m_Context && !m_IsAsking && !IsChild(); }
    eng::Task<> ShowPrivacyOptionsAsync() override
    {
        if (!CanShowPrivacyOptions())
            co_return;
        const eng::CancelToken life = eng::life(lifeMark());
        const eng::Subscription asking = During(m_IsAsking, *this);
        co_await m_Form.Ask(*m_Context);
        life.throwIfCancelled();
        m_Permissions = Permissions(m_Form.GetAnswer());
        Changed.tell();
    }
    bool IsChild() const
    {
        const auto& age = m_Context->Service<IAgeAssuranceService>().LastResult().Range;
        return age && age->IsBelow(ConsentForm::LeastAge);
    }
    bool RestartRequired() const override { return false; } // all who ask do so each time

    const ConsentForm m_Form;
    Permissions m_Permissions;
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
