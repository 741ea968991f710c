#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/ui/Image.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// What stands above the panel of an offer: a stage of its own, or else a picture on the common ground.
class OfferBackdrop final : public ScreenWidget {
    DESCRIBED(OfferBackdrop, ScreenWidget)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Ground);
    FIELD(eng::Handle<eng::Image>, m_Picture);

public:
    eng::Task<> Show(eng::AssetAddress stage, eng::AssetAddress picture);

private:
    void OnCleanUp(bool destroyed) override;

    eng::Handle<eng::Object> m_Stage;
};

} // namespace Corvane
