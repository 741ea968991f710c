#include "userdata/SaveCopies.h"

#include "engine/base/Error.h"
#include "engine/data/Json.h"

#include <algorithm>

namespace Corvane {

SaveCopy::SaveCopy(std::string text)
    : Text(std::move(text))
{
    try {
        const eng::Json json = eng::Json::parse(Text, "the saved game");
        const int64_t version = json["m_Ver"].asInteger();
        Time = json["LAT"].asFloat();
        UserId = json["UID"].asText();
        PlayerId = json["ANUID"].asText();
        Version = version;
        IsDocument = true;
    } catch (const eng::Error&) { // whoever loads it will tell
    }
}

SaveCopies::SaveCopies(std::string cloud, std::string device, std::string lastGood, std::string userId)
    : Cloud(std::move(cloud))
    , Device(std::move(device))
    , LastGood(std::move(lastGood))
    , m_UserId(std::move(userId))
{
}

/// The local save of another account has no business in this one. Nor does a castle that was begun here while
/// the cloud couldn't be reached, however often it was saved: the old one would be lost.
bool SaveCopies::IsOurs(const SaveCopy& local) const
{
    if (Cloud.Text.empty())
        return m_UserId.empty() || !local.IsDocument || local.IsOf(m_UserId);
    return local.IsDocument && local.IsOf(m_UserId)
        && (!Cloud.IsDocument || Cloud.PlayerId == local.PlayerId);
}

std::vector<const SaveCopy*> SaveCopies::InLoadOrder() const
{
    std::vector<const SaveCopy*> copies;
    for (const SaveCopy* copy : {&Cloud, &Device, &LastGood})
        if (!copy->Text.empty() && (copy == &Cloud || IsOurs(*copy)))
            copies.push_back(copy);
    const auto rank = [this](const SaveCopy* copy) { // whoever has put an older save there wants that one
        return copy == &LastGood && Device.IsDocument ? std::min(copy->Version, Device.Version)
                                                      : copy->Version;
    };
    std::ranges::sort(copies, [&](const SaveCopy* a, const SaveCopy* b) {
        return rank(a) != rank(b) ? rank(a) > rank(b) : a < b; // of equal ones the first above
    });
    return copies;
}

bool SaveCopies::IsDeviceOutdated() const
{
    return Device.IsDocument && IsOurs(Device) && Cloud.IsDocument && Device.Version <= Cloud.Version;
}

std::vector<std::string> SaveCopies::DifferentFrom(const SaveCopy& played) const
{
    std::vector<std::string> others;
    for (const SaveCopy* copy : {&Cloud, &Device, &LastGood}) {
        if (copy == &LastGood && Device.IsDocument)
            break; // it holds nothing more
        const bool isOwn = copy->IsDocument && (copy->IsOf(played.UserId) || played.UserId.empty());
        if (isOwn && std::pair(copy->Version, copy->Time) != std::pair(played.Version, played.Time))
            others.push_back(copy->Text);
    }
    return others;
}

} // namespace Corvane
