#pragma once

#include "core/ui/AnimationHandler.h"
#include "core/ui/TextHandler.h"

namespace Corvane {

/// A text that moves by a clip and is gone.
class FlyOverObject final : public eng::Component {
    DESCRIBED(FlyOverObject, eng::Component)
    FIELD(eng::Handle<TextHandler>, m_TextHandler);
    FIELD(eng::Handle<AnimationHandler>, m_AnimationHandler);
    FIELD(eng::AssetRef<eng::Clip>, m_Normal);
    FIELD(eng::AssetRef<eng::Clip>, m_Critical);
    FIELD(eng::AssetRef<eng::Clip>, m_Leaving); // once the text could be read; none: those two end it
    FIELD(float, m_LeastSeconds) = 1.5f; // to read it in, before that
    FIELD(float, m_SecondsACharacter) = 0.05f; // more
    FIELD(float, m_MostSeconds) = 6;
    FIELD(eng::Colour, m_NormalColor);
    FIELD(eng::Colour, m_CriticalColor) = eng::Colour { 1, 0, 0, 1 };
    FIELD(bool, m_ShowBehindUI) = false;
    FIELD(bool, m_UseUnscaledTime) = false; // it also moves while the game stands

public:
    bool ShowBehindUI() const { return m_ShowBehindUI; }
    eng::Task<> Play(std::string_view value, bool critical); // until it has finished or is back in its pool

private:
    void created() override;
    float GetReadingTime() const;
    eng::Task<> PlayForReaders(eng::AssetRef<eng::Clip> coming, eng::Clock clock);
};

} // namespace Corvane
