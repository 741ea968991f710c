/*
 * Pins down what the packing helpers give for UTF-8 and UTF-16, Base64, gzip, GUIDs, digests, RSA
 * signatures and DES. The tests share no state and may run in any order. Where a function has a
 * counterpart, fixed values stand beside the round trip, because a mistake made alike in both
 * directions would cancel itself out. Wrong input is tried too, and the answer differs by
 * function: some throw Error, the conversions of text put in U+FFFD, and parsing an id or
 * verifying a signature just fails.
 */
#include "engine/base/Error.h"
#include "engine/data/Crypto.h"
#include "engine/data/Guid.h"
#include "engine/data/Gzip.h"
#include "engine/data/Text.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

TEST(Packing, ConvertsBetweenUtf8AndUtf16)
{
    EXPECT_EQ(toUtf16("aä€😀"), u"aä€😀");
    EXPECT_EQ(fromUtf16(u"aä€😀"), "aä€😀");
    // The low byte comes first and no byte order mark is added: U+20AC becomes AC 20.
    EXPECT_EQ(toUtf16Bytes("a€"), (Bytes{0x61, 0, 0xAC, 0x20}));
    EXPECT_EQ(fromUtf16Bytes(toUtf16Bytes("a😀")), "a😀");
    // Counts 16-bit units, not characters: one for the umlaut and a pair for the emoji.
    EXPECT_EQ(utf16Length("ä😀"), 3u);
    // Only the half pair turns into U+FFFD, which is EF BF BD in UTF-8; the y behind it must not
    // be swallowed.
    const char16_t lone[] = {u'x', 0xD83D, u'y', 0};
    EXPECT_EQ(fromUtf16(lone), "x\xEF\xBF\xBDy");
    // Too long a form, half a pair, beyond the last character, cut off.
    for (const std::string wrong : {"\xC0\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xE2\x82"})
        EXPECT_EQ(toUtf16(wrong), std::u16string(wrong.size(), u'\xFFFD'));
    // The emoji begins with the unit D83D, which is below FF01, though its first UTF-8 byte F0 is
    // above EF.
    EXPECT_TRUE(compareUtf16("\U0001F600", "\uFF01") < 0); // the other way round than in UTF-8
    EXPECT_TRUE(compareUtf16("a", "ab") < 0 && compareUtf16("ä", "ä") == 0);
    EXPECT_TRUE(equalIgnoringCase("Löschen ДА", "LÖSCHEN да"));
    EXPECT_FALSE(equalIgnoringCase("ja", "j") || equalIgnoringCase("o", "ö"));
}

TEST(Packing, ReadsAndWritesBase64)
{
    const std::pair<const char*, const char*> cases[]
        = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"~~~?", "fn5+Pw=="}};
    for (const auto& [text, packed] : cases) {
        EXPECT_EQ(toBase64(bytesOf(text)), packed);
        EXPECT_EQ(textOf(fromBase64(packed)), text);
        // The URL-safe form comes without padding, so reading has to accept both alphabets and a
        // missing tail.
        EXPECT_EQ(textOf(fromBase64(toBase64(bytesOf(text), Base64::UrlSafe))), text);
    }
    // The bits of FB FF fall into the sixes 62, 63 and 60, which give "-", "_" and "8".
    EXPECT_EQ(toBase64(Bytes{0xFB, 0xFF}, Base64::UrlSafe), "-_8");
    // Padding may be whole or absent, but not partial, surplus or in the middle.
    for (const char* wrong : {"Z", "Zg=", "Zg==Zg==", "Z!==", "Zg===", "="})
        EXPECT_THROW(fromBase64(wrong), Error) << wrong;
}

TEST(Packing, PacksAndRefusesDamage)
{
    // Made by another program: "abc" as UTF-16.
    EXPECT_EQ(fromUtf16Bytes(gunzip(fromBase64("H4sIAAAAAAACA0tkSGJIZgAAsHqVrQYAAAA="))), "abc");
    const std::string text(100'000, 'x');
    Bytes packed = gzip(bytesOf(text));
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(textOf(gunzip(packed)), text);
    EXPECT_EQ(gunzip(gzip({})), Bytes());
    // The second argument limits the unpacked size; the text is one byte longer than allowed here.
    EXPECT_THROW(gunzip(packed, 99'999), Error);
    EXPECT_THROW(gunzip(ByteView(packed).first(packed.size() - 1)), Error);
    packed[packed.size() - 6] ^= 1; // in the check sum
    EXPECT_THROW(gunzip(packed), Error);
    // No bytes at all are not a valid archive, unlike the archive of an empty text above.
    EXPECT_THROW(gunzip({}), Error);
}

TEST(Packing, KnowsTheFormsOfIds)
{
    const Guid guid = *Guid::parse("00112233-4455-6677-8899-aabbccddeeff");
    // The first three groups are stored low byte first, so the bytes begin 33 22 11 00 and give
    // "MyIR". Sixteen bytes need 22 characters without padding.
    EXPECT_EQ(guid.toShortText(), "MyIRAFVEd2aImaq7zN3u_w");
    EXPECT_EQ(Guid::parse("MyIRAFVEd2aImaq7zN3u_w"), guid);
    EXPECT_EQ(Guid::parse("{00112233-4455-6677-8899-AABBCCDDEEFF}"), guid);
    EXPECT_EQ(Guid::parse("00112233445566778899aabbccddeeff"), guid);
    EXPECT_EQ(guid.toText(), "00112233-4455-6677-8899-aabbccddeeff");
    EXPECT_EQ(guid.bytes()[0], 0x33);
    // The hash is the XOR of the four 32-bit words as they lie in memory, low byte first.
    EXPECT_EQ(guid.hash(), 0x00112233u ^ 0x66774455u ^ 0xBBAA9988u ^ 0xFFEEDDCCu);
    EXPECT_EQ(Guid().toShortText(), std::string(22, 'A'));
    // The fourth has the right length and number of dashes, but in the wrong places.
    for (const char* wrong : {"", "x", "00112233-4455-6677-8899-aabbccddeefg",
             "001122334455-6677-8899-aabb-ccddeeff", "MyIRAFVEd2aImaq7zN3u!w"})
        EXPECT_FALSE(Guid::parse(wrong)) << wrong;
    EXPECT_NE(Guid::random(), Guid::random());
}

TEST(Packing, ChecksSumsAndSignatures)
{
    EXPECT_EQ(toHex(md5(bytesOf("abc"))), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(toHex(sha1(bytesOf("abc"))), "a9993e364706816aba3e25717850c26c9cd0d89d");

    const RsaKey key(
        "3Lt7gdmnNN7SW1/Ki8cGpmeR7pp11d2wkzfn2f1owgvYGDq4o69FQRJuCI3CzFAYsmFv1WfY3kY+lIdgnlywIauvYIUmDkf"
        "kiAGbyLWceBH0Q0gDUNkZXjgplYM/elaq+pFBnKDNSo+8m51QLDJWjY1EPSeZsOU7gSf9ZDHxjK0=",
        "AQAB");
    Bytes signature = fromBase64(
        "FTZI/QuWWpzkJLAzlT4kd5qFvaTV2iGCT+gePPTOKw7wp5hZv64T2bPb/W/yPrxJ2/UWaIsaRF3/Cm794DIG1lrN"
        "ndPoIntPEKIaXRdQPZnel4jTfraov9IRDpKpIpzaeDiohMnWC2C4G8UL7xji5WU6N50uJtbAdQv9Gjx6H+0=");
    EXPECT_EQ(key.bits(), 1024);
    EXPECT_TRUE(key.verifies(bytesOf("Mend the wall"), signature));
    EXPECT_FALSE(key.verifies(bytesOf("Mend the gate"), signature));
    // A damaged or empty signature gives false instead of throwing; only a key that cannot be
    // built throws.
    signature[5] ^= 1;
    EXPECT_FALSE(key.verifies(bytesOf("Mend the wall"), signature));
    EXPECT_FALSE(key.verifies(bytesOf("Mend the wall"), {}));
    EXPECT_THROW(RsaKey("", "AQAB"), Error);
}

TEST(Packing, HidesWithDes)
{
    const ByteView key = bytesOf("rampart7"), vector = bytesOf("evening9");
    // The 14 bytes are padded to two blocks of 8, hence 32 hex digits.
    const Bytes hidden = encryptDes(bytesOf("a coming event"), key, vector);
    EXPECT_EQ(toHex(hidden), "d060129aa4aadb98c59819f3a4c2a51b"); // as another program has it
    EXPECT_EQ(textOf(decryptDes(hidden, key, vector)), "a coming event");
    EXPECT_THROW(decryptDes(hidden, vector, vector), Error);
    // Twelve bytes are no whole number of blocks.
    EXPECT_THROW(decryptDes(bytesOf("half a block"), key, vector), Error);
    EXPECT_THROW(encryptDes({}, bytesOf("short"), vector), Error);
}

} // namespace
