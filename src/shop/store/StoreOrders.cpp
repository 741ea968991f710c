#include "core/During.h"
#include "core/ICrashService.h"
#include "core/Retry.h"
#include "framework/IContext.h"
#include "shop/store/IIAPVerificationService.h"
#include "shop/store/StoreWrapperPurchase5.h"
#include "userdata/DataModule.h"
#include "userdata/ICloud.h"
#include "userdata/IUser.h"
#include "userdata/time/ITimeService.h"

// How an order becomes something that the player has.
namespace Corvane {

void StoreWrapperPurchase5::Enqueue(const StoreOrder& order)
{
    m_Orders.push_back(order);
    if (!m_IsProcessing)
        eng::detach(ProcessOrders(m_Session.token()));
}

eng::Task<> StoreWrapperPurchase5::ProcessOrders(eng::CancelToken session)
{
    const eng::Subscription atEnd = During(m_IsProcessing, *this);
    co_await eng::nextFrame(session);
    while (!m_Orders.empty()) {
        const StoreOrder order = m_Orders.front();
        try {
            co_await Process(order, session);
            m_NextLook = FirstLook; // whoever answers now may know of the others, too
        } catch (...) { // the others go on, and this one comes back
            session.throwIfCancelled();
            m_Context->Service<ICrashService>().LogException(
                std::current_exception(), "delivering " + order.TransactionId);
            m_IsSomethingLeft = true;
            if (order.State == StoreOrderState::Pending
                && !m_PurchaseInfo->ContainsTransaction(order.Store, order.GetCanonicalTransactionId()))
                TellEnd(order, PurchaseStatus::TimedOut);
        }
        m_Orders.pop_front();
    }
}

eng::Task<> StoreWrapperPurchase5::Process(StoreOrder order, eng::CancelToken session)
{
    // Once verified for this player, it would be refused to the one whom the next start knows.
    if (!m_Context->Service<IUser>().IsKept())
        throw eng::Error(eng::ErrorKind::InvalidState, "nothing is kept now; the order waits");
    const std::string& id = order.GetCanonicalTransactionId();
    const auto& users = m_Context->Service<IUserDatabaseProvider>();
    const auto& ids = m_Context->Service<IUserIds>();
    // Without an account players are known by their castle: no two may pass for the same buyer.
    const bool wasSigned = users.IsSigned();
    const std::string userId = wasSigned ? users.GetUserId() : ids.GetAnalyticsUserId();
    const auto isKnown = [&] { return m_PurchaseInfo->ContainsTransaction(order.Store, id); };
    IAPVerifyResult result;
    if (!isKnown()) {
        const RetryStrategy patience = RetryStrategy::Exponential(3, 2000, 30000);
        result = co_await RunWithRetries<IAPVerifyResult>(
            [&] { return m_Verification->VerifyPurchase(userId, order); }, patience, session);
        session.throwIfCancelled();
        if (wasSigned && users.GetUserId() != userId)
            throw eng::Error(eng::ErrorKind::InvalidState, "somebody else has signed in; the order waits");
    }
    if (isKnown()) // perhaps since this very moment
        co_return co_await Finish(order, session);

    const bool isForGood = order.Product.Type == StoreProductType::NonConsumable;
    const bool isOthers = result.Status == IAPVerifyStatus::DuplicateOtherUser
        && result.OriginalUserId != ids.GetAnalyticsUserId() // they have signed in since, or out
        && result.OriginalUserId != ids.GetUserDataId();
    if (result.Status == IAPVerifyStatus::Invalid || (isOthers && !isForGood)) {
        eng::logError("purchase " + id + " is refused: " + std::string(eng::nameOf(result.Status)));
        if (order.State == StoreOrderState::Pending)
            TellEnd(order, PurchaseStatus::Failed);
        co_return co_await Finish(order, session); // or it would come back for ever
    }
    ProductRecord record;
    record.m_ProductId = order.Product.Id;
    record.m_StoreId = order.Product.StoreId;
    record.m_Type = order.Product.Type;
    record.m_TransId = id;
    record.m_Store = order.Store;
    record.m_IsoCurCode = order.Product.CurrencyCode;
    record.m_LocalPrice = order.Product.Price;
    record.Time = m_Context->Service<ITimeService>().Now();
    const bool isDuplicate = isOthers || order.State != StoreOrderState::Pending;
    if (m_PurchaseInfo->OnProductPurchased(std::move(record), isDuplicate) == PurchaseKind::Paid)
        PurchaseReported.tell({order.Product.Id, order.Product.StoreId, order.Store, order.Quantity,
            order.Product.Price, order.Product.CurrencyCode, result.IsSandbox});
    co_await Finish(order, session);
}

/// Only what has reached the disk may leave the store; what another player's save holds doesn't count.
eng::Task<> StoreWrapperPurchase5::Finish(StoreOrder order, eng::CancelToken session)
{
    if (order.State != StoreOrderState::Pending)
        co_return;
    const bool isSaved = co_await m_Context->Service<IUserSave>().Saved();
    session.throwIfCancelled();
    if (isSaved)
        eng::detach(Thank(std::move(order), session)); // others don't wait for the answer
    else
        m_IsSomethingLeft = true;
}

eng::Task<> StoreWrapperPurchase5::Thank(StoreOrder order, eng::CancelToken session)
{
    try {
        co_await InTime(m_Billing->Confirm(order), session);
    } catch (...) {
        session.throwIfCancelled();
        m_Context->Service<ICrashService>().LogException(
            std::current_exception(), "confirming " + order.TransactionId);
        m_IsSomethingLeft = true; // it comes back, and is known
    }
}

} // namespace Corvane
