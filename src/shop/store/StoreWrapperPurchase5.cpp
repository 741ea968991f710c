#include "shop/store/StoreWrapperPurchase5.h"

#include "core/Clockwork.h"
#include "core/During.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopCommonSetting.h"
#include "shop/store/IIAPVerificationService.h"
#include "userdata/IUser.h"

namespace Corvane {

namespace {

const RegisterService<StoreWrapperPurchase5> Registered;

/// Everything that is sold for money, or given by stores.
std::vector<StoreProductDefinition> CreateProductDefinitions(const DependencyLocator& settings)
{
    std::vector<StoreProductDefinition> definitions;
    for (const ShopSettingCollection* collection : settings.GetAll<ShopSettingCollection>())
        for (const ShopProductSettingsId& product : collection->GetAllSettingIds())
            for (const ShopProductPriceTier& tier : product->m_PriceTiers)
                if (product->ProductEnabled && tier.PriceType() == PriceType::InAppPurchase
                    && !tier.GetProductId().empty())
                    definitions.push_back(
                        {tier.GetProductId(), tier.ProductType(), static_cast<double>(tier.EditorPriceUSD)});
    return definitions;
}

} // namespace

void StoreWrapperPurchase5::Initialize(IContext& context)
{
    m_Context = &context;
    m_Billing = context.Services().Require<IBillingService>();
    m_Verification = context.Services().Require<IIAPVerificationService>();
    m_PurchaseInfo = context.Services().Require<IPurchaseInfo>();
    m_Billing->OrderChanged.add({this, &StoreWrapperPurchase5::OnOrderChanged});
    Messages::Subscribe(ONLINE_STATUS_CHANGED, {this, &StoreWrapperPurchase5::OnConnection});
}

void StoreWrapperPurchase5::OnStart(IContext& context)
{
    m_Session = eng::CancelSource();
    m_Patience = m_UntilNextTry = 0;
    m_IsEnabled = context.Settings().Require<ShopCommonSetting>()->m_PurchasingEnabled;
}

void StoreWrapperPurchase5::OnFinish(IContext&)
{
    m_Session.cancel();
    m_IsEnabled = m_IsReady = m_IsSomethingLeft = false;
    m_Attempts.clear();
    m_Orders.clear(); // they are still at the store
}

// --- what it sells

void StoreWrapperPurchase5::OnSlowUpdate(float time)
{
    if (!m_IsEnabled)
        return;
    m_UntilNextTry -= time;
    if (!IsStoreReady() && !m_IsConnecting && m_UntilNextTry <= 0)
        eng::detach(Connect(m_Session.token()), [](const std::exception_ptr& error) {
            eng::logWarning("the store can't be reached: " + eng::describe(error));
        });
    LookForAnswer(time);
}

void StoreWrapperPurchase5::OnAppGamePause(bool isPaused)
{
    if (isPaused)
        return;
    m_Patience = m_UntilNextTry = 0;
    RefreshPurchases();
}

/// The pauses are meant for a store that doesn't answer, not for a net that was missing.
void StoreWrapperPurchase5::OnConnection(OnlineStatus status)
{
    if (status != OnlineStatus::Online)
        return;
    m_Patience = m_UntilNextTry = 0;
    m_NextLook = FirstLook;
}

eng::Task<> StoreWrapperPurchase5::Connect(eng::CancelToken session)
{
    constexpr float LongestPause = 300;
    const eng::Subscription atEnd = During(m_IsConnecting, *this);
    m_UntilNextTry = m_Patience = std::clamp(2 * m_Patience, 1.f, LongestPause);
    if (!m_Billing->IsConnected())
        co_await InTime(m_Billing->Connect(), session);
    session.throwIfCancelled();
    if (m_Catalogue.empty())
        m_Catalogue = co_await InTime(
            m_Billing->FetchProducts(CreateProductDefinitions(m_Context->Settings())), session);
    session.throwIfCancelled();
    if (m_Catalogue.empty())
        co_return;
    m_Patience = m_UntilNextTry = 0;
    if (m_IsReady)
        co_return RefreshPurchases(); // it was away for a while
    m_WantsToFetch = true;
    co_await FetchPurchases(session); // before it sells: what waits there ends no new purchase
    m_IsReady = true;
    m_Context->Service<IPurchaseService>().TellChange();
    for (const StoreProductDefinition& product : CreateProductDefinitions(m_Context->Settings()))
        if (!Find(product.Id))
            eng::logError("PS: the store doesn't know " + product.Id + ": add it on all platforms");
}

const StoreProduct* StoreWrapperPurchase5::Find(std::string_view storeProductId) const
{
    const auto found = std::ranges::find(m_Catalogue, storeProductId, &StoreProduct::Id);
    return found == m_Catalogue.end() ? nullptr : &*found;
}

bool StoreWrapperPurchase5::CanBuyProduct(std::string_view storeProductId) const
{
    const StoreProduct* product = Find(storeProductId);
    return m_IsEnabled && IsStoreReady() && product && product->IsAvailable
        && m_Context->Service<IUser>().IsKept();
}

std::string StoreWrapperPurchase5::GetStorePrice(std::string_view storeProductId) const
{
    const StoreProduct* product = Find(storeProductId);
    return product ? m_Billing->GetPriceText(*product) : "";
}

// --- what the player has

void StoreWrapperPurchase5::RefreshPurchases()
{
    m_WantsToFetch = true;
    if (m_IsEnabled && IsStoreReady() && !m_IsFetching)
        eng::detach(FetchPurchases(m_Session.token()));
}

bool StoreWrapperPurchase5::CanRestoreTransactionsManually() const
{
    return m_Billing->Store() == PurchaseStore::AppleAppStore;
}

void StoreWrapperPurchase5::RestoreTransactions()
{
    m_Billing->RestoreTransactions();
    RefreshPurchases();
}

eng::Task<> StoreWrapperPurchase5::FetchPurchases(eng::CancelToken session)
{
    const eng::Subscription atEnd = During(m_IsFetching, *this);
    while (std::exchange(m_WantsToFetch, false)) {
        m_HasSoldMeanwhile = false;
        const std::vector<StoreOrder> orders = co_await InTime(m_Billing->FetchPurchases(), session);
        session.throwIfCancelled();
        if (m_HasSoldMeanwhile) { // the answer may be older: what was just bought would count as given back
            m_WantsToFetch = true;
            continue;
        }
        m_IsSomethingLeft = false; // it is among them
        std::vector<std::string> owned;
        std::set<std::string, std::less<>> open;
        for (const StoreOrder& order : orders) {
            open.insert(order.Product.Id);
            const bool isForGood = order.Product.Type == StoreProductType::NonConsumable;
            if (EndsAttempt(order) && order.State == StoreOrderState::Deferred)
                TellEnd(order, PurchaseStatus::Deferred);
            if (order.State != StoreOrderState::Deferred) // its type isn't known once it's no longer sold
                owned.push_back(order.Product.StoreId);
            if (order.State == StoreOrderState::Pending
                || (isForGood && order.State == StoreOrderState::Confirmed))
                Enqueue(order);
        }
        for (const Attempt& attempt : m_Attempts)
            open.insert(attempt.ProductId);
        for (const StoreOrder& order : m_Orders)
            open.insert(order.Product.Id);
        const Clockwork change; // the game asks at every start, too
        m_PurchaseInfo->OnOrdersFetched(open);
        m_PurchaseInfo->OnNonConsumablesFetched(m_Billing->Store(), owned);
    }
}

// --- one purchase

StoreWrapperPurchase5::Attempt* StoreWrapperPurchase5::FindAttempt(std::string_view productId)
{
    const auto found = std::ranges::find(m_Attempts, productId, &Attempt::ProductId);
    return found == m_Attempts.end() ? nullptr : &*found;
}

void StoreWrapperPurchase5::EndAttempt(std::string_view productId)
{
    std::erase_if(m_Attempts, [&](const Attempt& attempt) { return attempt.ProductId == productId; });
}

/// Whether the player's purchase is over with it. An older order of the same product doesn't end it: one that
/// still waits for somebody's consent, or is told again.
bool StoreWrapperPurchase5::EndsAttempt(const StoreOrder& order)
{
    const bool isNew = order.TransactionId.empty() || m_KnownOrders.insert(order.TransactionId).second;
    if (!isNew || !OwesAnswer(order.Product.Id)
        || m_PurchaseInfo->ContainsTransaction(order.Store, order.GetCanonicalTransactionId()))
        return false;
    EndAttempt(order.Product.Id);
    return true;
}

/// Who is buying the same product anew waits for another answer.
void StoreWrapperPurchase5::TellEnd(const StoreOrder& order, PurchaseStatus status) const
{
    if (!OwesAnswer(order.Product.Id))
        m_PurchaseInfo->OnPurchaseEnded(order.Product.Id, status);
}

/// Answers get lost, and deliveries fail: the store still knows what was paid. It is asked less and less
/// often.
void StoreWrapperPurchase5::LookForAnswer(float time)
{
    constexpr float LongestPause = 300, AtMost = 120; // seconds
    const bool isSomethingMissing = !m_Attempts.empty() || m_IsSomethingLeft;
    if (!isSomethingMissing || m_Billing->IsPageOpen() || !IsStoreReady() || m_IsFetching)
        return;
    for (Attempt& attempt : m_Attempts)
        attempt.Waited += time;
    m_Silence += time;
    if (m_Silence >= m_NextLook) {
        m_Silence = 0;
        m_NextLook = std::min(2 * m_NextLook, LongestPause);
        RefreshPurchases();
    } else if (!m_Attempts.empty() && m_Attempts.front().Waited >= AtMost) { // it knows of no payment
        const std::string productId = m_Attempts.front().ProductId;
        EndAttempt(productId);
        m_PurchaseInfo->OnPurchaseEnded(productId, PurchaseStatus::None);
    }
}

void StoreWrapperPurchase5::PurchaseProduct(std::string storeProductId)
{
    if (OwesAnswer(storeProductId))
        return;
    if (!CanBuyProduct(storeProductId))
        return m_PurchaseInfo->OnPurchaseEnded(storeProductId, PurchaseStatus::Failed);
    m_Attempts.push_back({storeProductId});
    m_Silence = 0;
    m_NextLook = FirstLook;
    try {
        m_Billing->Purchase(storeProductId);
    } catch (...) {
        EndAttempt(storeProductId);
        m_PurchaseInfo->OnPurchaseEnded(storeProductId, PurchaseStatus::Failed);
        throw;
    }
}

void StoreWrapperPurchase5::OnOrderChanged(const StoreOrder& order)
{
    if (!m_IsEnabled)
        return; // the store tells it again
    m_HasSoldMeanwhile = true;
    if (order.State == StoreOrderState::Failed && IsDetailsExpired(order)) {
        FindAttempt(order.Product.Id)->HasNewDetails = true;
        eng::detach(TryAgainWithNewDetails(order.Product.Id, m_Session.token()));
        return;
    }
    EndsAttempt(order);
    switch (order.State) {
    case StoreOrderState::Pending:
        Enqueue(order);
        break;
    case StoreOrderState::Deferred:
        TellEnd(order, PurchaseStatus::Deferred);
        break;
    case StoreOrderState::Failed:
        eng::logWarning("the store refuses " + order.Product.Id + ": "
            + std::string(eng::nameOf(order.Failure)) + " " + order.Details);
        TellEnd(order,
            order.Failure == StoreFailure::UserCancelled ? PurchaseStatus::None : PurchaseStatus::Failed);
        if (order.Failure == StoreFailure::DuplicateTransaction) // the player has it already
            RefreshPurchases();
        break;
    case StoreOrderState::Confirmed:
        break;
    }
}

/// Google's store forgets what it has told of a product, and then refuses to sell it.
bool StoreWrapperPurchase5::IsDetailsExpired(const StoreOrder& order)
{
    const Attempt* attempt = FindAttempt(order.Product.Id);
    const auto lower = [](char letter) { return std::tolower(static_cast<unsigned char>(letter)); };
    return attempt && !attempt->HasNewDetails && order.TransactionId.empty()
        && (order.Failure == StoreFailure::Unavailable || order.Failure == StoreFailure::Unknown)
        && !std::ranges::search(order.Details, std::string_view("expired product details"), {}, lower)
                .empty();
}

eng::Task<> StoreWrapperPurchase5::TryAgainWithNewDetails(
    std::string storeProductId, eng::CancelToken session)
{
    const StoreProduct* known = Find(storeProductId);
    const StoreProductDefinition definition{storeProductId, known->Type, known->Price};
    try {
        const std::vector<StoreProduct> fresh = co_await InTime(
            m_Billing->FetchProducts({definition}), session, 10); // its buyer waits for 15 in all
        session.throwIfCancelled();
        if (!OwesAnswer(storeProductId))
            co_return; // it is over
        if (!fresh.empty() && fresh.front().IsAvailable)
            co_return m_Billing->Purchase(storeProductId);
    } catch (...) {
        session.throwIfCancelled();
        eng::logWarning(
            "no new details of " + storeProductId + ": " + eng::describe(std::current_exception()));
    }
    EndAttempt(storeProductId);
    m_PurchaseInfo->OnPurchaseEnded(storeProductId, PurchaseStatus::Failed);
}

} // namespace Corvane
