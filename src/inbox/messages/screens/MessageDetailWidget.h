#pragma once

#include "cloud/links/DeepLinkActionSetting.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// What a letter's paper says. A message may name a template of its own with one on its root.
class MessageDetailWidget final : public ScreenWidget {
    DESCRIBED(MessageDetailWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Picture);
    FIELD(eng::Handle<TextHandler>, m_MessageTitle);
    FIELD(eng::Handle<TextHandler>, m_MessageDescription);

public:
    eng::Task<> Show(std::string_view title, std::string_view text, const eng::AssetAddress& picture)
    {
        m_MessageTitle->SetText(title);
        m_MessageDescription->SetText(text);
        LeadToPlaces(text);
        return LoadSprite(m_Picture, picture);
    }

private:
    /// <link="Arena"> is a place that links from outside can lead to, by its name.
    void LeadToPlaces(std::string_view text) const
    {
        for (const auto& place : Settings<DeepLinkActionSettingCollection>().GetAllSettingIds())
            if (text.find("<link=\"" + place->GetName() + "\">") != text.npos)
                m_MessageDescription->SetLinkAction(
                    place->GetName(), [this, place] { eng::detach(place->Execute(Context())); });
    }
};

} // namespace Corvane
