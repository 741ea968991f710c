#include "cloud/CloudApp.h"
#include "cloud/account/ICloudAccount.h"
#include "core/FeatureFlag.h"
#include "core/Lifecycle.h"
#include "engine/data/DescribedJson.h"
#include "engine/tasks/Join.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inbox/delivery/IInboxTransport.h"
#include "settings/LocalServices.h"
#include "userdata/ICloud.h"

#include <algorithm>
#include <charconv>

namespace Corvane {
namespace {

constexpr std::string_view Flag = "inbox"; // of the backend

[[noreturn]] void Fail(const std::string& message)
{
    throw eng::Error(eng::ErrorKind::InvalidData, message);
}

/// A positive number without anything around it, or two keys could name one place.
int64_t ReadSequence(const std::string& key)
{
    int32_t sequence = 0;
    std::from_chars(key.data(), key.data() + key.size(), sequence);
    if (sequence < 1 || std::to_string(sequence) != key)
        Fail("Inbox message keys must be positive 32-bit integers; migrate older padded keys before "
             "publishing.");
    return sequence;
}

InboxMessage ReadMessage(const std::string& key, const eng::Json& json)
{
    InboxMessage message;
    message.Sequence = ReadSequence(key);
    message.EnvelopeJson = json.toText();
    if (json.isObject() && json["id"].isText())
        message.MessageId = json["id"].asText();
    message.Retired = json.isObject() && json["retired"] == eng::Json(true);
    return message;
}

/// The database hands out keys that are close to each other as a list.
std::vector<InboxMessage> ReadMessages(const eng::Json& json)
{
    std::vector<InboxMessage> messages;
    if (json.isList()) {
        for (size_t i = 0; i < json.size(); ++i)
            if (!json.at(i).isNull())
                messages.push_back(ReadMessage(std::to_string(i), json.at(i)));
    } else if (!json.isNull()) {
        for (const auto& [key, value] : json.members())
            messages.push_back(ReadMessage(key, value));
    }
    std::ranges::sort(messages, {}, &InboxMessage::Sequence);
    return messages;
}

InboxKind ReadKind(const eng::Json& kind)
{
    if (kind != eng::Json("personal") && kind != eng::Json("shared"))
        Fail("Unknown inbox kind.");
    return kind == eng::Json("personal") ? InboxKind::Personal : InboxKind::Shared;
}

/// What has to stay the same for a message to be the same: it may be signed anew for another time.
eng::Json ContentOf(eng::Json message)
{
    message.remove("readyAt");
    message.remove("signature");
    return message;
}

/// The inboxes below "inboxes" in the cloud's database.
class CloudInbox final : public IInboxTransport,
                         public ICloudBelongings,
                         public IInitializeWithContext,
                         public UsesContext {
    void Initialize(IContext&) override
    {
        m_ProjectId = CloudApp::Load().ProjectId;
        if (const eng::Json key = ReadLocalService("InboxKey"); key.isObject())
            eng::fromJson(key, m_Key);
    }

    std::string GetAccountId() const override
    {
        const auto& database = Service<IUserDatabaseProvider>();
        const bool isOpen = FeatureFlag::IsOn(Flag) && database.IsSigned() && database.CanSave()
            && database.CanUpload() && database.GetUserId() != ICloudAccount::NoUserId;
        return isOpen ? database.GetUserId() : "";
    }
    InboxSignature Verify(const InboxPlace& place, const eng::Json& message) const override
    {
        return CheckSignature(m_Key, m_ProjectId, place, message);
    }

    eng::Task<std::optional<InboxPage>> FetchAsync(InboxRange range, int limit) override
    {
        const FirebaseRestClient database = co_await Service<ICloudAccount>().OpenDatabase();
        const std::string root = "inboxes/" + range.InboxId + "/";
        std::vector<eng::Task<std::string>> reads;
        for (const char* name : {"gen", "kind", "publishedThrough", "retiredThrough"})
            reads.push_back(database.GetStringAsync(root + name));
        std::vector<eng::Json> head;
        for (const std::string& text : co_await eng::all(std::move(reads)))
            head.push_back(eng::Json::parse(text));
        if (head[0].isNull())
            co_return std::nullopt;
        const auto numberOf = [](const eng::Json& json) { return json.isNull() ? 0 : json.asInteger(); };
        InboxPage page{.Generation = head[0].asText(),
            .Kind = ReadKind(head[1]),
            .PublishedThrough = numberOf(head[2]),
            .RetiredThrough = numberOf(head[3])};
        range.Last = std::min(range.Last, page.PublishedThrough);
        if (range.First > range.Last)
            co_return page;
        const std::string messages = co_await database.GetStringAsync(root + "messages", Query(range, limit));
        page.Messages = ReadMessages(eng::Json::parse(messages));
        if (eng::Json::parse(co_await database.GetStringAsync(root + "gen")) != head[0])
            throw eng::Error(eng::ErrorKind::Network, "Inbox was recreated while fetching.");
        co_return page;
    }

    eng::Task<bool> IsEmptyAsync(InboxRange range, std::string generation) override
    {
        const FirebaseRestClient database = co_await Service<ICloudAccount>().OpenDatabase();
        const std::string root = "inboxes/" + range.InboxId + "/";
        const std::string messages = co_await database.GetStringAsync(root + "messages", Query(range, 1));
        const eng::Json now = eng::Json::parse(co_await database.GetStringAsync(root + "gen"));
        co_return ReadMessages(eng::Json::parse(messages)).empty() && now == eng::Json(generation);
    }

    eng::Task<> DeletePersonalAsync(InboxPlace place, std::string envelopeJson) override
    {
        const FirebaseRestClient database = co_await Service<ICloudAccount>().OpenDatabase();
        const std::string path = "inboxes/" + place.InboxId + "/messages/" + std::to_string(place.Sequence);
        const eng::Json seen = eng::Json::parse(envelopeJson);
        const bool isValid = Verify(place, seen) == InboxSignature::Valid;
        std::optional<CloudValue> there = co_await database.GetStringWithETagAsync(path);
        while (there) {
            const eng::Json now = eng::Json::parse(there->Json);
            const bool isSame = isValid ? now.isObject() && Verify(place, now) == InboxSignature::Valid
                    && ContentOf(now) == ContentOf(seen)
                                        : now == seen;
            if (!isSame)
                co_return; // it has changed, or is gone
            there = co_await database.PutStringIfMatchAsync(path, "null", there->ETag);
        }
    }

    eng::Task<> DeleteInCloud() override
    {
        try {
            co_await DeleteLetters(); // also while none are delivered: they would outlive the player
        } catch (const VersionedDataTransientException&) {
            throw;
        } catch (const eng::Error& error) {
            if (FeatureFlag::IsOn(Flag))
                throw;
            eng::logWarning(std::string("the cloud has no letters that could be deleted: ") + error.what());
        }
    }
    eng::Task<> DeleteLetters() const
    {
        const FirebaseRestClient database = co_await Service<ICloudAccount>().OpenDatabase();
        const std::string place = "inboxes/uid:" + Service<ICloudAccount>().GetUserId() + "/messages";
        const eng::Json letters = eng::Json::parse(co_await database.GetStringAsync(place, "shallow=true"));
        eng::Json nothing;
        if (letters.isObject())
            for (const auto& [name, isThere] : letters.members())
                nothing[name] = nullptr;
        if (nothing.size() > 0)
            co_await database.PatchStringAsync(place, nothing.toText());
    }

    static std::string Query(const InboxRange& range, int limit)
    {
        return "orderBy=%22%24key%22&startAt=%22" + std::to_string(range.First) + "%22&endAt=%22"
            + std::to_string(range.Last) + "%22&limitToFirst=" + std::to_string(limit);
    }

    std::string m_ProjectId;
    InboxKey m_Key;
};

const RegisterService<CloudInbox> Registered;

} // namespace
} // namespace Corvane
