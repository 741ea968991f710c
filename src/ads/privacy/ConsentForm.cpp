#include "ads/privacy/ConsentForm.h"

#include "core/Deadline.h"
#include "engine/data/Clock.h"
#include "engine/data/Preferences.h"
#include "platform/Permissions.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

namespace {

constexpr std::string_view AnswerKey = "Consent.Answer"; // the digits of ConsentSnapshot::ConsentMode
constexpr std::string_view GrownKey = "Consent.IsGrown";
constexpr std::string_view ChildKey = "Consent.ChildSince"; // in ticks, by the device's clock
const eng::TimeSpan Rest = eng::TimeSpan::ofDays(30); // or the next answer would be another one at once

} // namespace

ConsentSnapshot ConsentForm::GetAnswer()
{
    ConsentSnapshot answer;
    answer.ConsentMode = eng::Preferences::current().text(AnswerKey);
    answer.Status = HasAnswer() ? 3 : 1;
    answer.CanRequestAds = answer.Status == 3; // those that know nothing of the player need no consent
    answer.PrivacyOptionsRequired = true;
    answer.GdprApplies = 1; // everybody is asked as if it did
    if (answer.Status != 3)
        return answer;
    const bool allowsAds = !answer.DeniesPurpose(0);
    answer.PurposeConsents = std::string(10, allowsAds ? '1' : '0');
    answer.AdditionalConsent = allowsAds ? Permissions::AllPartners() : "2~";
    return answer;
}

eng::Task<> ConsentForm::Ask(IContext& context)
{
    co_await context.Service<ISceneryService>().Show(context.Settings<GoogleUmpSetting>().Form).WaitForHide();
}

void ConsentForm::Keep(const Answer& answer)
{
    const char ads = answer.AllowsPersonalAds ? '1' : '2', analytics = answer.AllowsAnalytics ? '1' : '2';
    eng::Preferences::current().set(AnswerKey, std::string{ads, ads, ads, analytics});
    eng::Preferences::current().save();
}

bool ConsentForm::HasAnswer()
{
    return eng::Preferences::current().text(AnswerKey).size() == 4;
}

void ConsentForm::KeepGrown()
{
    eng::Preferences::current().set(GrownKey, 1);
    eng::Preferences::current().remove(ChildKey);
    eng::Preferences::current().save();
}

void ConsentForm::KeepChild()
{
    eng::Preferences::current().set(ChildKey, eng::now().ticks());
    eng::Preferences::current().save();
}

bool ConsentForm::IsChild()
{
    return eng::Preferences::current().has(ChildKey);
}

bool ConsentForm::MayAsk()
{
    const eng::DateTime since(eng::Preferences::current().integer(ChildKey));
    const eng::DateTime now = eng::now();
    return !IsChild() || Deadline(since + Rest).IsOver(now, now + Rest);
}

bool ConsentForm::IsGrown()
{
    return eng::Preferences::current().has(GrownKey);
}

} // namespace Corvane
