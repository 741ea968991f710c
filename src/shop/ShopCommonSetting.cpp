#include "shop/ShopCommonSetting.h"

#include "settings/CheckedClass.h"

#include <algorithm>

namespace Corvane {

namespace {

template <class Row> void FindItemsNamedTwice(const std::vector<Row>& rows, Mistakes& mistakes)
{
    for (auto row = rows.begin(); row != rows.end(); ++row)
        if (std::ranges::find(rows.begin(), row, row->ItemId, &Row::ItemId) != row)
            mistakes.push_back("names " + row->ItemId.ToString() + " twice: only the first counts");
}

const CheckedClass<ShopCommonSetting> Checked([](const ShopCommonSetting& shop) {
    Mistakes mistakes;
    FindItemsNamedTwice(shop.m_ItemsToProduct, mistakes);
    FindItemsNamedTwice(shop.m_ItemToShopSceneries, mistakes);
    return mistakes;
});

} // namespace

} // namespace Corvane
