#include "castle/IWallService.h"
#include "castle/WallSkinSetting.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

/// Every player has the first wall, at level 1: none can be bought or raised yet.
class WallSkinService final : public IWallService, public IStarteableWithContext {
public:
    void OnStart(IContext& context) override
    {
        const auto& skins = *context.Settings().Require<WallSkinSettingCollection>();
        for (size_t i = 0; i < skins.GetChildCount(); ++i)
            if (skins[i].m_DefaultEquip)
                m_Equipped = &skins[i];
        if (!m_Equipped)
            eng::logError("There is no wall that new players have");
    }

    WallSetup GetWallSetup() const override { return {m_Equipped->AttributeData, m_Equipped->GetGuid()}; }

private:
    const WallSkinSetting* m_Equipped = nullptr;
};

const RegisterService<WallSkinService> Registered;

} // namespace

} // namespace Corvane
