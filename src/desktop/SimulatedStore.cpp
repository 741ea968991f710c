/*
 * Sells without money and writes each sale into books, kept as JSON in the preferences. Purchase
 * only starts Sell, whose outcome comes later through OrderChanged; where Mood holds that answer
 * back, FetchPurchases still finds the sale. Confirm takes a consumable out of the books and
 * leaves a non-consumable in them as owned. Initialize has to come first, for it reads the books
 * and sets the context that every sale needs.
 */
#include "desktop/SimulatedStore.h"

#include "engine/assets/Asset.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Guid.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Wait.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "shop/ShopCommonSetting.h"

namespace Corvane {

namespace {

const RegisterService<SimulatedStore> Registered("BillingService");

constexpr std::string_view BooksKey = "SimulatedStore";

} // namespace

void SimulatedStore::Initialize(IContext& context)
{
    m_Context = &context;
    const std::string books = eng::Preferences::current().text(BooksKey);
    if (!books.empty())
        eng::fromJson(eng::Json::parse(books, BooksKey), m_Books);
}

void SimulatedStore::Save() const
{
    eng::Preferences::current().set(BooksKey, eng::toJson(m_Books).toText());
    eng::Preferences::current().save();
}

eng::Task<> SimulatedStore::Connect()
{
    co_await eng::delay(Mood.Delay, eng::Clock::Real, eng::life(lifeMark()));
    // Looked at after the delay, so a store that closes in the meantime turns the caller away too.
    if (Mood.IsClosed)
        throw eng::Error(eng::ErrorKind::InvalidState, "the simulated store is closed");
    m_IsConnected = true;
}

void SimulatedStore::Disconnect()
{
    m_IsConnected = false;
}

eng::Task<> SimulatedStore::Speak() const
{
    co_await eng::delay(Mood.Delay, eng::Clock::Real, eng::life(lifeMark()));
    // Waits as long as the silence lasts, and goes on by itself when Mood changes.
    co_await eng::until([this] { return !Mood.IsSilent; }, eng::life(lifeMark()));
}

eng::Task<std::vector<StoreProduct>> SimulatedStore::FetchProducts(
    std::vector<StoreProductDefinition> products)
{
    co_await Speak();
    m_Products.clear();
    for (const StoreProductDefinition& product : products)
        m_Products.push_back({product.Id, product.Id, product.Type, true,
            eng::format("US$ {0:0.00}", product.PriceUsd), "USD", product.PriceUsd});
    co_return m_Products;
}

/// In the language that the player has chosen by now.
std::string SimulatedStore::GetPriceText(const StoreProduct& product) const
{
    return eng::formatForPlayer("US$ {0:0.00}", product.Price);
}

StoreProduct SimulatedStore::Find(std::string_view productId) const
{
    const auto found = std::ranges::find(m_Products, productId, &StoreProduct::Id);
    if (found != m_Products.end())
        return *found;
    // Books outlive the list of products, so an entry may name one that is no longer offered. Only
    // its ids are filled in then.
    StoreProduct unknown; // that it sold when it had other goods
    unknown.Id = unknown.StoreId = productId;
    return unknown;
}

StoreOrder SimulatedStore::OrderOf(const Entry& entry) const
{
    StoreOrder order;
    order.State = entry.State;
    order.Product = Find(entry.ProductId);
    order.TransactionId = entry.TransactionId;
    return order;
}

// --- selling

void SimulatedStore::Purchase(std::string productId)
{
    eng::detach(Sell(std::move(productId)));
}

eng::Task<bool> SimulatedStore::IsWanted(StoreProduct product)
{
    m_IsPageOpen = true;
    // Lowers the flag whichever way the coroutine ends, also when a wait is cancelled or the
    // window fails to load.
    const eng::Subscription atEnd([this] { m_IsPageOpen = false; });
    if (Mood.Thinks > 0)
        co_await eng::delay(Mood.Thinks, eng::Clock::Real, eng::life(lifeMark()));
    const auto& settings = *m_Context->Settings().Require<ShopCommonSetting>();
    // Without a window to ask in, the player counts as willing.
    if (!Mood.AsksPlayer || settings.SimulatedStoreWindow.isEmpty())
        co_return true;
    const auto loaded = co_await eng::load<SimulatedStoreWindow>(settings.SimulatedStoreWindow);
    // One copy serves all questions. It is made after the load, which may suspend, so the check
    // has to stand here and not before it.
    if (!m_Window) {
        m_Window = &eng::copy(*loaded, nullptr, eng::KeepPlace::Local, eng::CopyStart::SwitchedOff);
        eng::keep(m_Window->object());
    }
    co_return co_await m_Window->Ask(
        settings.SimulatedStoreText.GetTranslationFormatted(GetPriceText(product)));
}

eng::Task<> SimulatedStore::Sell(std::string productId)
{
    const eng::CancelToken life = eng::life(lifeMark());
    co_await eng::delay(Mood.Delay, eng::Clock::Real, life);
    StoreOrder refused;
    refused.State = StoreOrderState::Failed;
    refused.Product = Find(productId);
    // The answer for a player who says no; the other refusals below change only the reason.
    refused.Failure = StoreFailure::UserCancelled;
    const bool isWanted = co_await IsWanted(refused.Product);
    // The window waits by its own life, not by the store's, so the store may have ended while the
    // question was open. Nothing of it may be touched before this check.
    life.throwIfCancelled();
    if (!isWanted)
        co_return OrderChanged.tell(refused);
    // Any entry counts, also a deferred or unconfirmed one: a non-consumable can't be bought twice
    // while the books have it.
    const bool isOwned = refused.Product.Type == StoreProductType::NonConsumable
        && std::ranges::find(m_Books.Entries, productId, &Entry::ProductId) != m_Books.Entries.end();
    if (isOwned || m_Random.share() < Mood.Refuses) {
        refused.Failure = isOwned ? StoreFailure::DuplicateTransaction : StoreFailure::Unavailable;
        co_return OrderChanged.tell(refused);
    }
    Entry& entry = m_Books.Entries.emplace_back();
    entry.ProductId = productId;
    entry.TransactionId = eng::Guid::random().toText();
    entry.State = m_Random.share() < Mood.Defers ? StoreOrderState::Deferred : StoreOrderState::Pending;
    // The sale is on record before any answer goes out. Whatever follows changes only what the
    // game hears of it.
    Save();
    // A copy, because the books may change during the wait below and leave the reference to the
    // entry dangling.
    const StoreOrder order = OrderOf(entry);
    if (m_Random.share() < Mood.Forgets)
        co_return;
    // The entry stays in the books although the game hears of a failure, so the next fetch brings
    // an order for it.
    if (m_Random.share() < Mood.Lies) {
        refused.Failure = StoreFailure::Unknown;
        co_return OrderChanged.tell(refused);
    }
    // Both answers carry the same transaction id, by which a listener can tell that it is one
    // purchase.
    const bool repeats = m_Random.share() < Mood.Repeats;
    if (Mood.IsSilent)
        co_await Speak();
    OrderChanged.tell(order);
    if (repeats)
        OrderChanged.tell(order);
}

// --- what was sold

std::vector<StoreOrder> SimulatedStore::GetOrders() const
{
    std::vector<StoreOrder> orders;
    std::ranges::transform(
        m_Books.Entries, std::back_inserter(orders), [this](const Entry& entry) { return OrderOf(entry); });
    return orders;
}

eng::Task<std::vector<StoreOrder>> SimulatedStore::FetchPurchases()
{
    co_await Speak();
    // Taken before the states change: a deferred order is reported as deferred once more, and as
    // pending from the following fetch on.
    const std::vector<StoreOrder> orders = GetOrders();
    for (Entry& entry : m_Books.Entries)
        if (entry.State == StoreOrderState::Deferred)
            entry.State = StoreOrderState::Pending; // by the next time
    Save();
    co_return orders;
}

eng::Task<> SimulatedStore::Confirm(StoreOrder order)
{
    // The copy fixes the mood at the time of the call. An ignored confirmation waits until the
    // store's life ends, even if the mood gets better, and its entry stays unconfirmed.
    const bool isIgnored = Mood.IgnoresThanks;
    co_await eng::until([isIgnored] { return !isIgnored; }, eng::life(lifeMark()));
    co_await Speak();
    const auto entry = std::ranges::find(m_Books.Entries, order.TransactionId, &Entry::TransactionId);
    // Already confirmed or refunded: nothing is left to do, and that is no error.
    if (entry == m_Books.Entries.end())
        co_return;
    if (order.Product.Type == StoreProductType::NonConsumable)
        entry->State = StoreOrderState::Confirmed;
    else
        m_Books.Entries.erase(entry);
    Save();
}

void SimulatedStore::Refund(std::string_view transactionId)
{
    // OrderChanged stays quiet about this; the order is simply absent from the next fetch.
    std::erase_if(m_Books.Entries, [&](const Entry& entry) { return entry.TransactionId == transactionId; });
    Save();
}

} // namespace Corvane
