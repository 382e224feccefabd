/*
 * Hashes the bytes of a text with MD5 and spells the 16 bytes of the digest as 32 characters;
 * empty input is refused before any hashing.
 */
#include "Lib/Core/Encryption/MD5Hash.h"
#include "Lib/Core/Utils/StringBuilder.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Platform/Base/Console.h"

namespace qd {

std::string MD5Hash::Hash(std::string_view input) {
    std::string text;
    if (input.empty()) {
        Console::Problem("MD5Hash.Hash.Error. Empty or Null input string is not allowed");
        return text;
    }
    const auto digest = StringUtil::ToMd5(input);
    AppendByteArrayAsHex(text, {reinterpret_cast<const char*>(digest.data()), digest.size()});
    return text;
}

}  // namespace qd
