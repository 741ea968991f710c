#pragma once

#include "engine/data/Crypto.h"
#include "engine/data/Json.h"
#include "engine/types/Described.h"

namespace Corvane {

/// Where a message stands. Its signature holds nowhere else, so that nobody can send it a second time.
struct InboxPlace {
    std::string InboxId, Generation;
    int64_t Sequence = 0;
};

/// The maker's public key: the member "InboxKey" of the device's services.json.
struct InboxKey {
    DESCRIBED(InboxKey)
    FIELD(std::string, Id);
    FIELD(std::string, Modulus); // Base64
    FIELD(std::string, Exponent);
};

enum class InboxSignature {
    Valid,
    Invalid,
    UnknownKey, // a later version of the game may know it
};

/// `projectId`: of the cloud. Throws without one, and for a message that isn't signed at all.
InboxSignature CheckSignature(
    const InboxKey& known, const std::string& projectId, const InboxPlace& place, const eng::Json& message);
/// What is signed: the project, the place and all of the message but "signature". The order of members and
/// the form of numbers don't count. Throws for numbers that databases don't keep exactly.
eng::Bytes SignedBytes(const std::string& projectId, const InboxPlace& place, const std::string& keyId,
    const eng::Json& message);

} // namespace Corvane
