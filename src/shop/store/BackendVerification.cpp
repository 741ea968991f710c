#include "cloud/backend/BackendSetting.h"
#include "cloud/backend/WebRequestRunner.h"
#include "engine/data/Json.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "shop/store/IIAPVerificationService.h"

namespace Corvane {
namespace {

eng::Json RequestOf(const std::string& userId, const StoreOrder& order)
{
    eng::Json request
        = eng::Json::object({{"userId", userId}, {"transactionId", order.GetCanonicalTransactionId()}});
    switch (order.Store) {
    case PurchaseStore::AppleAppStore:
        request["appleAppStore"]
            = eng::Json::object({{"jwsRepresentation", order.SignedTransaction}, {"receipt", order.Receipt}});
        break;
    case PurchaseStore::GooglePlay:
        request["googlePlay"] = eng::Json::object({{"receipt", order.Receipt},
            {"obfuscatedAccountId", order.AccountId}, {"obfuscatedProfileId", order.ProfileId}});
        break;
    case PurchaseStore::Mock:
        request["mock"] = eng::Json::object({{"productId", order.Product.Id}});
        break;
    default:
        throw eng::Error(eng::ErrorKind::InvalidState,
            "no store tells of transaction " + order.GetCanonicalTransactionId());
    }
    return request;
}

IAPVerifyStatus StatusOf(const std::string& text)
{
    constexpr std::pair<std::string_view, IAPVerifyStatus> known[] = {
        {"VERIFICATION_STATUS_VALID", IAPVerifyStatus::Valid},
        {"VERIFICATION_STATUS_INVALID", IAPVerifyStatus::Invalid},
        {"VERIFICATION_STATUS_DUPLICATE_SAME_USER", IAPVerifyStatus::DuplicateSameUser},
        {"VERIFICATION_STATUS_DUPLICATE_OTHER_USER", IAPVerifyStatus::DuplicateOtherUser},
    };
    for (const auto& [name, status] : known)
        if (name == text)
            return status;
    throw eng::Error(eng::ErrorKind::InvalidData, "the backend gave an unknown status: " + text);
}

std::string TextIn(const eng::Json& json, std::string_view name)
{
    const eng::Json* text = json.find(name);
    return text && text->isText() ? text->asText() : "";
}

/// Asks the maker's backend. Without one it believes the simulated store; what others have sold waits.
class BackendVerification final : public IIAPVerificationService, public UsesContext {
    eng::Task<IAPVerifyResult> VerifyPurchase(std::string userId, StoreOrder order) override
    {
        const auto& backend = Settings<BackendSetting>();
        if (!backend.HasServer() || backend.m_ApiKey.empty()) {
            if (order.Store == PurchaseStore::Mock)
                co_return IAPVerifyResult{IAPVerifyStatus::Valid, true, {}};
            throw eng::Error(eng::ErrorKind::InvalidState, "there is no backend to verify purchases");
        }
        const WebRequestRunner runner = Service<WebRequestRunnerFactory>().GetDefaultRunner();
        const eng::WebAnswer answer
            = co_await runner.Send({.url = backend.ProjectUrl() + "/iap/purchases:verify",
                                       .method = "POST",
                                       .headers = {{"Content-Type", "application/json"}},
                                       .body = RequestOf(userId, order).toText()},
                eng::life(lifeMark()));
        const eng::Json json = eng::Json::parse(answer.body, "the backend's answer");
        const eng::Json* isSandbox = json.find("isSandbox");
        co_return IAPVerifyResult{StatusOf(TextIn(json, "status")),
            isSandbox && isSandbox->kind() == eng::Json::Kind::Bool && isSandbox->asBool(),
            TextIn(json, "originalUserId")};
    }
};

const RegisterService<BackendVerification> Registered;

} // namespace
} // namespace Corvane
