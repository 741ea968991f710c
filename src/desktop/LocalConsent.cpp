#include "ads/privacy/ConsentForm.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "platform/IConsentPlatform.h"

namespace Corvane {
namespace {

/// Stands in for the platform's consent software, which a desktop hasn't: a form of the game's own asks.
class LocalConsent final : public IConsentPlatform, public UsesContext {
    eng::Task<ConsentSnapshot> Request(ConsentRequest request) override
    {
        if (request == ConsentRequest::Change)
            co_await ConsentForm::Ask(Context());
        co_return ConsentForm::GetAnswer();
    }
};

const RegisterService<LocalConsent> Registered("ConsentPlatform");

} // namespace
} // namespace Corvane
