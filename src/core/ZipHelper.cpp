/*
 * Each direction undoes the other's steps in reverse order, so a step changed on one side alone
 * makes packed texts unreadable.
 */
#include "core/ZipHelper.h"

#include "engine/data/Gzip.h"
#include "engine/data/Text.h"

namespace Corvane {

std::string ZipHelper::Compress(std::string_view text)
{
    return eng::toBase64(eng::gzip(eng::toUtf16Bytes(text)));
}

std::string ZipHelper::Decompress(std::string_view packed)
{
    return eng::fromUtf16Bytes(eng::gunzip(eng::fromBase64(packed)));
}

} // namespace Corvane
