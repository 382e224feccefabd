/*
 * Reads and writes a pack of text documents held in one block of bytes. The head has three numbers
 * (magic, version, count) and then an address and a place for each document; the documents follow
 * it. `Read` parses only the head and keeps the bytes, and `Find` cuts a document out of them when
 * asked. `Write` must stay in step with both.
 */
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Logger.h"

namespace qd {

Ref<BinaryDescriptorPack> BinaryDescriptorPack::Read(std::string bytes, std::string* problem) {
    const auto fail = [&](std::string why) {
        if (problem) *problem = std::move(why);
        return nullptr;
    };
    auto pack = New<BinaryDescriptorPack>();
    // The bytes are moved to their final home before the reader is made, since it reads from
    // `mBytes`.
    pack->mBytes = std::move(bytes);
    ByteReader reader(pack->mBytes);
    const auto magic = reader.Read<int32_t>(), version = reader.Read<int32_t>(), count = reader.Read<int32_t>();
    if (magic != PACK_HEADER_MAGIC) {
        DebugUtils::Assert(false, "invalid descriptor data, please run contentbuild!, got magic: ", magic,
            "  expected: ", PACK_HEADER_MAGIC);
        return fail("it begins with " + ToText(magic) + ", not " + ToText(PACK_HEADER_MAGIC));
    }
    DebugUtils::Assert(version == PACK_VERSION_NUMBER,
        "invalid descriptor version, please run contentbuild!, got version: ", version,
        "  expected: ", PACK_VERSION_NUMBER);
    for (int i = 0; i < count && !reader.HasFailed(); ++i) {
        const std::string_view url = ReadSizedText(reader);
        // the first of several documents with the same address is used
        pack->mPlaces.emplace(url, reader.Read<int32_t>());
    }
    // A negative count skips the loop without a failed read, so it needs its own test.
    if (reader.HasFailed() || count < 0) return fail("it ends within the list of its " + ToText(count) + " documents");
    // The places in the list count from here, the first byte after the head.
    pack->mData = reader.Place();
    return pack;
}

bool BinaryDescriptorPack::Find(std::string_view url, std::string& document) const {
    const auto place = mPlaces.find(url);
    if (place == mPlaces.end()) return false;
    // The places come from the file and `Read` doesn't check them. `substr` would throw for one
    // beyond the end.
    if (place->second < 0 || place->second > static_cast<int64_t>(mBytes.size() - mData)) return false;
    ByteReader reader(std::string_view(mBytes).substr(mData + static_cast<size_t>(place->second)));
    const bool isOldForm = reader.Read<uint8_t>() != 0;
    DebugUtils::Assert(!isOldForm, "no longer supported");
    const auto length = reader.Read<int32_t>();
    // A negative length would become a huge number in the cast, so it counts as an empty document,
    // which makes `Find` return false.
    const std::string_view found = isOldForm || length < 0 ? std::string_view()
                                                           : reader.Take(static_cast<uint64_t>(length));
    document = found;
    return !found.empty();
}

std::string BinaryDescriptorPack::Write(const std::map<std::string, std::string>& documents) {
    // Each number takes four bytes in the machine's own byte order, as `ByteReader::Read<int32_t>`
    // expects.
    const auto append = [](std::string& bytes, size_t number) {
        const auto value = static_cast<int32_t>(number);
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    };
    std::string head, data;
    append(head, PACK_HEADER_MAGIC);
    append(head, PACK_VERSION_NUMBER);
    append(head, documents.size());
    for (const auto& [url, document] : documents) {
        AppendSizedText(head, url);
        // The place is the size of the data so far. A first document "abc" takes 1 + 4 + 3 = 8
        // bytes, so the second one gets place 8.
        append(head, data.size());
        data += '\0';  // marks the present form of documents; the old form has a 1 here
        append(data, document.size());
        data += document;
    }
    return head + data;
}

}  // namespace qd
