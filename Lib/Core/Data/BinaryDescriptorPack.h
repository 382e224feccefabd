#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <string>
#include <string_view>

namespace qd {

// Many text documents in one file, found by their exact address. Main thread.
class BinaryDescriptorPack : public ZelObject {
public:
    static constexpr int PACK_HEADER_MAGIC = 721077, PACK_VERSION_NUMBER = 528;
    // Null when the bytes aren't such a file. If only the version differs, this is reported and the file is read.
    static Ref<BinaryDescriptorPack> Read(std::string bytes, std::string* problem = nullptr);
    static std::string Write(const std::map<std::string, std::string>& documents);

    // False when there is no such document or it has no bytes.
    [[nodiscard]] bool Find(std::string_view url, std::string& document) const;

    double LastAccessedTime = -1;  // in seconds of the frame's clock
private:
    std::string mBytes;
    size_t mData = 0;                                     // where the documents begin in `mBytes`
    std::map<std::string, int32_t, std::less<>> mPlaces;  // where each document begins, counted from `mData`
};

}  // namespace qd
