#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <string>
#include <string_view>

namespace qd {

// A file that contains many text documents. Each is found by its exact address. Main thread.
class BinaryDescriptorPack : public ZelObject {
public:
    static constexpr int PACK_HEADER_MAGIC = 721077, PACK_VERSION_NUMBER = 528;
    // Null if the bytes aren't such a file. Another version is read, but reported as a problem.
    static Ref<BinaryDescriptorPack> Read(std::string bytes, std::string* problem = nullptr);
    static std::string Write(const std::map<std::string, std::string>& documents);

    // False if the document is missing or empty.
    [[nodiscard]] bool Find(std::string_view url, std::string& document) const;

    double LastAccessedTime = -1;
private:
    std::string mBytes;
    size_t mData = 0;                                     // where the first document begins in `mBytes`
    std::map<std::string, int32_t, std::less<>> mPlaces;  // where each document begins, counted from `mData`
};

}  // namespace qd
