#include "castle/hub/CastleShowcase.h"

#include "battle/agents/units/IWeaponCharacter.h"
#include "battle/agents/units/UnitBase.h"
#include "cards/ICardService.h"
#include "cards/ICharacterService.h"
#include "engine/assets/Asset.h"
#include "engine/tasks/Cancel.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

eng::Task<> CastleShowcase::ShowWeapon(const IContext& game)
{
    const ItemPointer weapon
        = game.Service<IInventoryController>().GetItem(game.Service<ICardService>().GetEquipped());
    if (!weapon)
        co_return;
    const CharacterSettingId character = game.Service<ICharacterService>().GetEquippedCharacter();
    const eng::CancelToken life = eng::life(*this);
    co_await Show(m_SelectedUnitContent, weapon->GetSettings<BaseUnitSetting>()->VisualTemplate);
    life.throwIfCancelled();
    if (!m_SelectedUnitContent)
        co_return; // the scene leaves with this frame
    const auto& shown = m_SelectedUnitContent->children(); // the old one may still be leaving
    if (auto* holder = shown.empty() ? nullptr : shown.back()->get<IWeaponCharacter>())
        co_await holder->LoadCharacter(character);
}

eng::Task<> CastleShowcase::Show(eng::Handle<eng::Object> root, eng::AssetAddress wanted)
{
    const eng::CancelToken life = eng::life(*this);
    eng::AssetAddress& shown = m_Shown[root.get()];
    if (shown == wanted)
        co_return;
    shown = wanted;
    const auto clear = [&] {
        for (eng::Object* old : std::vector(root->children().begin(), root->children().end()))
            eng::destroy(old);
    };
    if (wanted.isEmpty())
        co_return clear();
    try {
        const auto model = co_await eng::load<eng::Object>(wanted, life);
        if (!root || !(shown == wanted))
            co_return; // the scene leaves with this frame, or the player has changed it again
        clear();
        eng::copy(*model, root.get());
    } catch (...) {
        life.throwIfCancelled();
        if (shown == wanted)
            shown = {}; // the next time may succeed
        throw;
    }
}

} // namespace Corvane
