#pragma once

namespace Corvane {

struct ShopVisit;

/// A screen that sells, and can be led to one of its goods while it is open.
class IShopScreen {
public:
    virtual void ShowShopSetup(const ShopVisit& visit) = 0;

protected:
    ~IShopScreen() = default;
};

} // namespace Corvane
