/*
 * Plans which spare jewels should go into which sockets, and puts them there. Plan() keeps its
 * last answer and works it out anew only when the snapshot from GetBasis() has changed. MakePlan()
 * goes through the spare jewels with a working copy of each slot's sockets and asks PlanMove()
 * about each. FindMoves() offers candidates by rarity; where that doesn't settle the matter,
 * FindHarmless() measures the side's strength with the move supposed. Moves planned earlier are
 * supposed first, so that later ones are judged on top of them.
 */
#include "cards/estimates/BestGems.h"

#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/ICharacterService.h"
#include "cards/IGameAttributeProviderService.h"
#include "cards/estimates/SideStrength.h"
#include "cards/estimates/WhatIf.h"
#include "castle/IWallService.h"
#include "framework/RegisterService.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "inventory/items/UnitInventory.h"
#include "quests/IUserLevelService.h"

#include <algorithm>
#include <map>
#include <unordered_set>

namespace Corvane {

namespace {

const RegisterService<BestGems> Registered;

/// Its own bonus, and that of the gear that holds it, which grows with each.
void SupposeGem(WhatIf& whatIf, IContext& context, const GemInventoryItem& gem, double times)
{
    const GemRarityInfo& info = gem.GetGemRarityInfo();
    // With times 1 a gem is put in, with -1 it is taken out, so one and the same sum serves both
    // halves of a move.
    whatIf.Add({{info.GetAttrGroupId()}, info.ItemAttributeData},
        context.Service<IUserLevelService>().GetLevel(), times);
    const AttributeSettingId& score = context.Settings<EquipmentSettingCollection>().ScoreAttribute;
    const EquipmentInventoryItem* gear
        = context.Service<CharacterInventoryService>().GetEquipment(gem.GetEquipSlot());
    // Without gear in that slot, or without a score attribute in the settings, only the gem's own
    // bonus counts.
    if (gear && score.IsValid(Report::Silent))
        whatIf.Add({gear->GetSettings<EquipmentSetting>()->AttributeGroupId,
                       {{score, static_cast<double>(CharacterInventoryService::GetScore(gem))}}},
            gear->GetLevel(), times);
}

} // namespace

void Suppose(WhatIf& whatIf, IContext& context, const GemMove& move)
{
    const auto& gear = context.Service<CharacterInventoryService>();
    if (const GemInventoryItem* gem = gear.GetGem(move.Gem))
        SupposeGem(whatIf, context, *gem, 1);
    // Replaced is -1 for an empty socket: no gem is found then, and nothing is taken away.
    if (const GemInventoryItem* replaced = gear.GetGem(move.Replaced))
        SupposeGem(whatIf, context, *replaced, -1);
}

std::optional<int> BestGems::FindSocket(const GemInventoryItem& gem) const
{
    // No moves come before this one: it is judged against the sockets as they are now.
    const auto move
        = PlanMove(gem, Service<CharacterInventoryService>().GetEquippedGems(gem.GetEquipSlot()), {});
    return move ? std::optional(move->Replaced) : std::nullopt;
}

const std::vector<GemMove>& BestGems::Plan() const
{
    std::vector<int> basis = GetBasis();
    // A basis has at least its first seven entries, so the empty one at the start differs and the
    // first call makes a plan.
    if (basis != m_Basis) {
        m_Plan = MakePlan();
        m_Basis = std::move(basis);
    }
    // This refers to the cache, which a later call may overwrite: whoever keeps it while gear
    // changes needs a copy, as Equip() makes.
    return m_Plan;
}

void BestGems::Equip()
{
    const std::vector<GemMove> moves = Plan(); // who hears of the first may ask for a new one
    Service<CharacterInventoryService>().PutGems(moves);
}

std::vector<int> BestGems::GetBasis() const
{
    const auto& gear = Service<CharacterInventoryService>();
    const auto& cards = Service<CardService>();
    const auto& wall = Service<IWallService>();
    const int64_t power = Service<IGameAttributeProviderService>().GetPlayerCharacterPower();
    const auto idOf
        = [](const auto& setting) { return static_cast<int>(std::hash<eng::Guid>()(setting.GetGuid())); };
    // The power has 64 bits and goes in as two halves. With the lower one alone, 5 and 2^32 + 5
    // would look alike; so they give 5, 0 and 5, 1.
    std::vector<int> basis{Service<IUserLevelService>().GetLevel(), wall.GetWallLevel(),
        idOf(wall.GetEquipped()), idOf(Service<ICharacterService>().GetEquippedCharacter()),
        cards.GetEquipped(), static_cast<int>(power), static_cast<int>(power >> 32)};
    for (const EquipmentSlotType slot : AllEquipmentSlots) {
        basis.push_back(gear.GetEquipmentLevel(slot));
        std::ranges::copy(gear.GetEquippedGems(slot), std::back_inserter(basis));
    }
    // Each card goes in with its level, so that a new card as well as a better one leads to a new
    // plan.
    for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero})
        for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Only)) {
            basis.push_back(uid);
            basis.push_back(cards.GetCard(uid)->GetLevel());
        }
    for (const GemInventoryItem* gem : gear.GetSpareGems()) // another one may have got a melted one's id
        basis.insert(basis.end(),
            {gem->ItemUID(), idOf(gem->GetSettingsID()), static_cast<int>(gem->GetEquipSlot()),
                CharacterInventoryService::GetScore(*gem)});
    return basis;
}

/// The best come first, so that none makes way for a later one.
std::vector<GemMove> BestGems::MakePlan() const
{
    struct Slot {
        std::vector<int> Sockets;
        std::unordered_set<ItemSettingsID> Refused; // lesser ones of these kinds would be, too
    };
    std::map<EquipmentSlotType, Slot> slots;
    std::vector<GemMove> moves;
    const auto& gear = Service<CharacterInventoryService>();
    for (const GemInventoryItem* gem : gear.GetSpareGems()) {
        auto& [sockets, refused] = slots[gem->GetEquipSlot()];
        // Filled when the slot's first gem comes up; from then on this copy also holds what the
        // plan has put in.
        if (sockets.empty())
            sockets = gear.GetEquippedGems(gem->GetEquipSlot());
        if (refused.contains(gem->GetSettingsID()))
            continue;
        // Replaced was taken from these very sockets, so find() meets it. With {7, -1, -1} gem 12
        // gives {7, 12, -1}, and the next gem still finds an empty socket.
        if (const std::optional<GemMove> move = PlanMove(*gem, sockets, moves)) {
            *std::ranges::find(sockets, move->Replaced) = gem->ItemUID();
            moves.push_back(*move);
        } else
            refused.insert(gem->GetSettingsID());
    }
    return moves;
}

/// All that would add power, in place of the least rare first. A slot takes each kind only once.
std::vector<GemMove> BestGems::FindMoves(const GemInventoryItem& gem, const std::vector<int>& sockets) const
{
    std::vector<const GemInventoryItem*> lessRare;
    for (const int uid : sockets) {
        const GemInventoryItem* other = Service<CharacterInventoryService>().GetGem(uid);
        const bool isLessRare = other && !CharacterInventoryService::IsAtLeast(*other, gem);
        // One of the same kind decides at once, even beside an empty socket: the gem may take only
        // that place, and only from a less rare one.
        if (other && other->GetSettingsID() == gem.GetSettingsID())
            return isLessRare ? std::vector{GemMove(gem.ItemUID(), uid)} : std::vector<GemMove>();
        if (isLessRare)
            lessRare.push_back(other);
    }
    // Filling an empty socket takes nothing away, so no other move is offered.
    if (std::ranges::count(sockets, -1) > 0)
        return {{gem.ItemUID(), -1}};
    std::ranges::sort(lessRare, [](const auto* a, const auto* b) { return *a < *b; });
    std::vector<GemMove> moves;
    for (const GemInventoryItem* other : lessRare)
        moves.emplace_back(gem.ItemUID(), other->ItemUID());
    return moves;
}

/// Another kind may do less for the player than the one that it replaces, though it's rarer.
std::optional<GemMove> BestGems::PlanMove(
    const GemInventoryItem& gem, const std::vector<int>& sockets, const std::vector<GemMove>& before) const
{
    const std::vector<GemMove> moves = FindMoves(gem, sockets);
    if (moves.empty())
        return std::nullopt;
    const GemInventoryItem* replaced = Service<CharacterInventoryService>().GetGem(moves.front().Replaced);
    // Nothing is lost if the socket is empty or holds a lesser one of the same kind. Only a change
    // of kind needs the costlier measuring.
    const bool isSurelyBetter = !replaced || replaced->GetSettingsID() == gem.GetSettingsID();
    return isSurelyBetter ? moves.front() : FindHarmless(moves, before);
}

/// The first of these moves, after those before, that makes neither weapon nor heroes nor wall weaker.
std::optional<GemMove> BestGems::FindHarmless(
    const std::vector<GemMove>& choices, const std::vector<GemMove>& before) const
{
    // This lives until the method ends, so that both now and then are measured with the earlier
    // moves in place.
    WhatIf soFar(Context());
    for (const GemMove& move : before)
        Suppose(soFar, Context(), move);
    const SideStrength now = SideStrength::Measure(Context());
    for (const GemMove& move : choices) {
        // It lasts for one turn of the loop: each choice is tried by itself, not on top of those
        // refused before.
        WhatIf alsoThis(Context());
        Suppose(alsoThis, Context(), move);
        const SideStrength then = SideStrength::Measure(Context());
        // Sums of fractions may differ in their last digits. A figure of 1000 has to drop by more
        // than 0.000001 to count as fallen.
        constexpr double Rounding = 1e-9;
        const auto falls
            = [&](double SideStrength::* figure) { return then.*figure < now.*figure * (1 - Rounding); };
        // One falling figure rules a choice out, however much the others rise.
        if (!falls(&SideStrength::Weapon) && !falls(&SideStrength::Heroes) && !falls(&SideStrength::Wall)
            && !falls(&SideStrength::Shield))
            return move;
    }
    return std::nullopt;
}

} // namespace Corvane
