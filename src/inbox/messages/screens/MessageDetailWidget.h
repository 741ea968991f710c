#pragma once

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
        return LoadSprite(m_Picture, picture);
    }
};

} // namespace Corvane
