/*
 * Takes pictures of the shop, its questions and what a purchase hands over. Most moments start a
 * Customer, a player who has waited for the store and been given gems and coins, then open the
 * shop or begin a purchase and take the picture while it is under way. Purchases are left pending
 * on purpose, as the dialog to be drawn is what they wait for. The table at the end gives each
 * picture its name and binds the products.
 */
#include "Pictures.h"
#include "designer/GameData.h"
#include "desktop/SimulatedStore.h"
#include "engine/text/Texts.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "shop/IPurchaseService.h"
#include "shop/IShopService.h"
#include "shop/ShopUserData.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct Customer : Player {
    Customer()
    {
        Wait(5); // until the platform's store is open
        // The gifts come on top of what a new player owns, so pictures don't depend on the
        // starting amounts being enough.
        Service<IInventoryController>().ClaimReward({{Named<ItemSettingsID>("Items/Currencies/Gems"), 320},
            {Named<ItemSettingsID>("Items/Currencies/Coins"), 200}});
    }
    void GoShopping()
    {
        WaitFor(Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Shop")).WaitForShow());
        Wait(0.5);
    }
    eng::Task<PurchaseStatus> Buy(const std::string& product)
    {
        // Hands the task back unawaited: a caller that waited for its end could never draw the
        // question in between.
        return Service<IPurchaseService>().BuyShopProduct(Named<ShopProductSettingsId>("Shop/" + product));
    }
    void Visit(const char* item)
    {
        // OpenShop is only followed by a fixed wait, so the shop has a second to appear and move
        // to the item.
        Service<IShopService>().OpenShop(ShopVisit::For(Named<ItemSettingsID>(item)));
        Wait(1);
    }
};

void DrawShop(const std::filesystem::path& file)
{
    Customer customer;
    customer.GoShopping();
    customer.TakePicture(file);
}

/// After a long day of shopping.
void DrawSoldOut(const std::filesystem::path& file)
{
    Customer customer;
    auto& products = customer.Service<IPurchaseService>();
    // Goes through ProcessPurchase, with no taps on the way. The price is read anew in each round,
    // so the second Stardust is bought at the price that holds after the first.
    for (const char* product : {"Daily Gift", "Wooden Chest", "Royal Chest", "Stardust", "Stardust"}) {
        const auto id = Named<ShopProductSettingsId>(std::string("Shop/Goods/") + product);
        customer.WaitFor(products.ProcessPurchase(id, products.GetPriceInfo(id)));
    }
    customer.Visit("Items/Currencies/Gems");
    customer.TakePicture(file);
    customer.Visit("Items/Currencies/Stardust");
    // One moment yields two pictures: for "shop-sold-out.png" the second is
    // "shop-sold-out-below.png" in the same folder.
    customer.TakePicture(file.parent_path() / (file.stem().string() + "-below.png"));
}

void DrawGoods(const std::filesystem::path& file)
{
    Customer customer;
    const eng::Task<PurchaseStatus> purchase = customer.Buy("Goods/Scroll Bundle"); // the most kinds at once
    customer.ComeTo("Goods");
    customer.Wait(1);
    customer.TakePicture(file);
}

void DrawQuestion(const std::filesystem::path& file, const char* product, int coinsOnTop = 0)
{
    Customer customer;
    // Coins join the first price tier before the question is opened, so it has to show a price of
    // several parts. With the default of 0 the product stays as it is.
    if (coinsOnTop > 0)
        Change(Named<ShopProductSettingsId>(std::string("Shop/") + product))
            .m_PriceTiers.front()
            .PriceItems.emplace_back(Named<ItemSettingsID>("Items/Currencies/Coins"), coinsOnTop);
    // Switches the confirmation on, so that Buy stops at the question, which the picture needs.
    customer.Root->GetContext().UserData().Require<ShopUserData>()->SetConfirmation(true);
    customer.Visit("Items/Currencies/Coins");
    const eng::Task<PurchaseStatus> purchase = customer.Buy(product);
    customer.Wait(1);
    customer.TakePicture(file);
}

void DrawHeroQuestion(const std::filesystem::path& file)
{
    Customer customer;
    // No confirmation is switched on here; the purchase is expected to come to BuyProduct
    // regardless.
    const auto purchase = customer.Service<IPurchaseService>().BuyShopProduct(
        Named<ShopProductSettingsId>("Shop/FeaturedShop/Sister in Need"));
    customer.ComeTo("BuyProduct");
    customer.Wait(0.5);
    customer.TakePicture(file);
}

/// Of a price that belongs to no product.
void DrawFinishQuestion(const std::filesystem::path& file)
{
    Customer customer;
    // Confirm takes the price and the text directly: 40 gems and the translated term, with no
    // product behind them.
    const auto asked
        = customer.Service<IPurchaseService>().Confirm({{Named<ItemSettingsID>("Items/Currencies/Gems"), 40}},
            eng::translate("PAY_FINISH"), Question::AsChosen);
    customer.ComeTo("Confirm");
    customer.Wait(0.5);
    customer.TakePicture(file);
}

void DrawStoreQuestion(const std::filesystem::path& file)
{
    Customer customer;
    // The shop is opened first, so that it stands behind the store's own question.
    customer.GoShopping();
    const eng::Task<PurchaseStatus> purchase = customer.Buy("Goods/Handful of Gems");
    customer.Wait(2);
    customer.TakePicture(file);
}

void DrawLackingCoins(const std::filesystem::path& file)
{
    Customer customer;
    // Takes 400 coins although the constructor gave only 200, so part of the starting coins goes
    // too and the castle's price can't be paid.
    customer.Service<IInventoryController>().Consume(
        {{Named<ItemSettingsID>("Items/Currencies/Coins"), 400}});
    customer.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Castle"));
    customer.Wait(1);
    customer.TakePicture(file);
}

void DrawDeal(const std::filesystem::path& file)
{
    Customer customer;
    const auto purchase = customer.Service<IPurchaseService>().BuyShopProduct(
        Named<ShopProductSettingsId>("Shop/FeaturedShop/Sister in Need"));
    customer.ComeTo("BuyProduct");
    // Unlike the picture of the question alone, this one agrees to it and goes on to the goods.
    customer.Tap("Pay");
    customer.ComeTo("Goods");
    customer.TakePicture(file);
}

/// Something that is no item: the question shows what it is all the same.
void DrawBlessing(const std::filesystem::path& file)
{
    // A plain Player will do, as nothing is paid: the picture is taken at the question.
    Player player;
    // A fixed clock, so the temple is met at the same time in each run.
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
    player.HasWon(14);
    player.Wait(4); // the temple opens
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Temple"));
    player.ComeTo("Temple");
    player.Wait(1);
    // Buttons are found by their text; here it is the price.
    player.Tap("40");
    player.ComeTo("BuyProduct");
    player.TakePicture(file);
}

void DrawTreasure(const std::filesystem::path& file, const char* product)
{
    Customer customer;
    // Without the store's question the purchase runs through to the treasure by itself. The cast
    // to a reference throws if the billing service is another one.
    dynamic_cast<SimulatedStore&>(customer.Service<IBillingService>()).Mood.AsksPlayer = false;
    const eng::Task<PurchaseStatus> purchase
        = customer.Service<IPurchaseService>().BuyShopProduct(Named<ShopProductSettingsId>(product));
    customer.ComeTo("Treasure");
    customer.Wait(1);
    customer.TakePicture(file);
}

// Functions that need more than the path are wrapped in lambdas. DrawQuestion is wrapped even
// where its last argument is left out, since a default argument is no part of a function's type.
const pictures::Moments All{
    {"shop-question-blessing", DrawBlessing},
    {"shop-treasure-pass", [](const auto& file) { DrawTreasure(file, "Shop/Offers/Treasurer Pass"); }},
    {"shop-treasure-offer", [](const auto& file) { DrawTreasure(file, "Shop/Offers/Log Days"); }},
    {"shop-deal", DrawDeal},
    {"shop-goods", DrawGoods},
    {"shop-open", DrawShop},
    {"shop-sold-out", DrawSoldOut},
    {"shop-question-hero", DrawHeroQuestion},
    {"shop-question-finish", DrawFinishQuestion},
    {"shop-question", [](const auto& file) { DrawQuestion(file, "Goods/Golden Chest"); }},
    {"shop-question-dearer", [](const auto& file) { DrawQuestion(file, "Products/New Cards"); }},
    {"shop-question-week", [](const auto& file) { DrawQuestion(file, "Offers/Golden Week"); }},
    {"shop-question-long", [](const auto& file) { DrawQuestion(file, "Goods/Scroll Bundle"); }},
    {"shop-question-parts", [](const auto& file) { DrawQuestion(file, "Goods/Golden Chest", 100); }},
    {"shop-money", DrawStoreQuestion},
    {"shop-lacking-coins", DrawLackingCoins},
};

} // namespace
} // namespace Corvane
