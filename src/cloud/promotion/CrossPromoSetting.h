#pragma once

#include "engine/assets/AssetRef.h"
#include "framework/Condition.h"
#include "settings/SettingObject.h"
#include "ui/LocalizedTermId.h"
#include "ui/UiIds.h"

namespace Corvane {

/// Another game of the makers'.
struct PromoGameSetup {
    DESCRIBED(PromoGameSetup)
    FIELD(bool, Enabled) = true;
    FIELD(eng::AssetAddress, Icon);
    FIELD(LocalizedTermId, Name);
    FIELD(eng::Colour, NameColor) { 1, 1, 1, 1 };
    FIELD(LocalizedTermId, Description);
    FIELD(eng::Colour, DescriptionColor) { 1, 1, 1, 1 };
    FIELD(std::string, AnalOpen); // the event that analytics hears when its page is opened
    FIELD(std::string, AndroidId); // in the store
};

class CrossPromoSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(CrossPromoSetting, SettingObject)
public:
    FIELD(std::unique_ptr<Condition>, m_ShowCondition); // none: always
    FIELD(std::vector<PromoGameSetup>, m_Games);
    FIELD(ScenerySettingId, CrossPromoScenery);

    std::vector<const PromoGameSetup*> GetAllPromoGames() const // those that are enabled
    {
        std::vector<const PromoGameSetup*> games;
        for (const PromoGameSetup& game : m_Games)
            if (game.Enabled)
                games.push_back(&game);
        return games;
    }
};

} // namespace Corvane
