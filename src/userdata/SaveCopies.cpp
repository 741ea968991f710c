#include "userdata/SaveCopies.h"

#include "core/ZipHelper.h"
#include "engine/base/Error.h"
#include "engine/data/Json.h"

#include <algorithm>
#include <optional>

namespace Corvane {

namespace {

/// None when nobody can tell. The account comes first: older builds hand on marks that they don't know.
std::optional<bool> AreSame(const CastleOwner& one, const CastleOwner& other)
{
    for (const auto part : {&CastleOwner::Account, &CastleOwner::Mark})
        if (!(one.*part).empty() && !(other.*part).empty())
            return one.*part == other.*part;
    return std::nullopt;
}

} // namespace

SaveCopy::SaveCopy(std::string text)
    : Text(std::move(text))
{
    try {
        const eng::Json json = eng::Json::parse(Text, "the saved game");
        const int64_t version = json["m_Ver"].asInteger();
        Time = json["LAT"].asFloat();
        const eng::Json& mark = json["Player"]; // older builds write none
        Owner = {json["UID"].asText(), mark.isText() ? mark.asText() : ""};
        PlayerId = json["ANUID"].asText();
        History = SaveHistory(json["Past"].isText() ? json["Past"].asText() : "", version);
        Version = version;
        IsDocument = true;
        const eng::Json common = eng::Json::parse(ZipHelper::Decompress(json["Common"]["D"].asText()));
        Battles = common["m_MatchCount"].asInteger();
    } catch (const eng::Error&) { // whoever loads it will tell
    }
}

bool SaveCopy::IsPartOf(const SaveCopy& later) const
{
    const bool isForgotten = History.IsForgottenBy(later.History);
    if (PlayerId != later.PlayerId || !(isForgotten || History.IsPartOf(later.History)))
        return false;
    // Who has fought more is certainly no earlier one, though builds without histories counted otherwise.
    return (History.IsNamed() && !isForgotten) || Battles <= later.Battles;
}

bool SaveCopy::MayBeOf(const CastleOwner& player) const
{
    return AreSame(Owner, player).value_or(true);
}

bool SaveCopy::IsOf(const CastleOwner& player) const
{
    return AreSame(Owner, player).value_or(!HasOwner());
}

SaveCopies::SaveCopies(SaveCopy cloud, SaveCopy device, SaveCopy lastGood, CastleOwner player)
    : Cloud(std::move(cloud))
    , Device(std::move(device))
    , LastGood(std::move(lastGood))
    , m_Player(std::move(player))
{
}

/// The local save of another account has no business in this one. Nor does a castle that was begun here while
/// the cloud couldn't be reached, however long it was played: the old one would be lost.
bool SaveCopies::IsOurs(const SaveCopy& local) const
{
    if (Cloud.Text.empty())
        return local.MayBeOf(m_Player);
    return local.IsDocument && local.MayBeOf(m_Player)
        && (!Cloud.IsDocument || Cloud.PlayerId == local.PlayerId);
}

/// Whoever goes on from another one has the higher version; so has the better one when both have gone on.
std::vector<const SaveCopy*> SaveCopies::Ordered() const
{
    std::vector<const SaveCopy*> copies;
    for (const SaveCopy* copy : {&Cloud, &Device, &LastGood})
        if (!copy->Text.empty() && (copy == &Cloud || IsOurs(*copy)))
            copies.push_back(copy);
    const bool hasDeviceWaited // since the cloud's copy: clocks have gone on
        = Device.Time > Cloud.Time && Device.IsPartOf(Cloud) && Cloud.IsPartOf(Device);
    const bool isDeviceOurs = Device.IsDocument && IsOurs(Device);
    const auto rank = [&](const SaveCopy* copy) { // whoever has put an older save there wants that one
        return copy == &LastGood && isDeviceOurs
            ? std::pair(std::min(copy->Version, Device.Version), false)
            : std::pair(copy->Version, copy == &Device && hasDeviceWaited);
    };
    std::ranges::sort(copies, [&](const SaveCopy* a, const SaveCopy* b) {
        return rank(a) != rank(b) ? rank(a) > rank(b) : a < b; // of equal ones the first above
    });
    return copies;
}

std::vector<SaveCopies::Choice> SaveCopies::InLoadOrder() const
{
    std::vector<Choice> choices;
    for (const SaveCopy* copy : Ordered()) {
        const bool isAhead = !Cloud.Text.empty() && copy->Version > Cloud.Version;
        choices.push_back({copy, {copy->Text}});
        if (isAhead) // what only the cloud's knows is kept
            choices.back().Texts.insert(choices.back().Texts.begin(), Cloud.Text);
    }
    return choices;
}

SaveCopies::Outcome SaveCopies::After(const SaveCopy* played) const
{
    Outcome outcome;
    const std::vector<const SaveCopy*> ordered = Ordered();
    const auto hasFailed = [&](const SaveCopy& copy) { // the better ones were tried
        const auto place = std::ranges::find(ordered, &copy);
        return place < std::ranges::find(ordered, played);
    };
    const bool isDeviceDamaged = !Device.IsDocument || hasFailed(Device);
    for (const SaveCopy* copy : {&Cloud, &Device, &LastGood}) {
        if (copy == played || !copy->IsDocument || (copy == &LastGood && !isDeviceDamaged))
            continue; // it holds nothing more than a whole save, or lies aside already
        const bool isOwn = played && copy->MayBeOf(m_Player);
        if (isOwn && std::pair(copy->Version, copy->Time) != std::pair(played->Version, played->Time))
            outcome.Replaced.push_back(copy);
        // The device's own are set aside as damaged. The cloud's will soon be replaced, and perhaps only this
        // version can't read it.
        if ((copy == &Cloud || !hasFailed(*copy)) && !(played && copy->IsPartOf(*played)))
            outcome.Castles.push_back(copy);
    }
    outcome.Device = played == &Device ? LocalSaveFate::Played
        : isDeviceDamaged              ? (played ? LocalSaveFate::Restored : LocalSaveFate::Lost)
        : !IsOurs(Device)              ? LocalSaveFate::GaveWay
                                       : LocalSaveFate::Played;
    return outcome;
}

} // namespace Corvane
