#pragma once

#include "cloud/database/FirebaseRestClient.h"
#include "engine/data/DateTime.h"
#include "inbox/delivery/InboxSignature.h"

struct evp_pkey_st;

namespace Corvane {

/// The maker's secret half of an InboxKey.
class InboxSigner {
public:
    static InboxSigner Create(); // a new key
    static InboxSigner Read(const std::string& pem);
    void Write(const std::string& path) const; // for its owner's eyes only

    InboxKey PublicKey() const; // its id follows from the key
    /// Adds the member "signature", which holds in that place alone.
    void Sign(const std::string& projectId, const InboxPlace& place, eng::Json& message) const;

private:
    explicit InboxSigner(evp_pkey_st* key);
    std::shared_ptr<evp_pkey_st> m_Key;
};

/// A letter from words as people type them: its text, then pairs. "Items/Currencies/Gems" "20" is a gift,
/// also "Items/Gems/Ruby:Rare" "1"; "from" and "until" name its first and last day, in UTC. Without a last
/// day it comes for 30 days. Throws for what no game would take.
eng::Json MakeLetter(const std::vector<std::string>& words, eng::DateTime now);

/// Sends letters to players. An inbox is made when its first one comes.
class LetterWriter {
public:
    LetterWriter(FirebaseRestClient cloud, std::string projectId, InboxSigner signer);

    /// `inboxId`: "uid:" and a player's cloud id, or the one that all share. Answers the letter's number.
    eng::Task<int64_t> Publish(std::string inboxId, eng::Json message) const;
    /// Nobody gets that letter any more. Who has it keeps it.
    eng::Task<> Retire(std::string inboxId, int64_t number) const;

private:
    /// Answers the inbox's generation, which begins with its first letter.
    eng::Task<std::string> Open(std::string inboxId) const;

    FirebaseRestClient m_Cloud;
    std::string m_ProjectId;
    InboxSigner m_Signer;
};

} // namespace Corvane
