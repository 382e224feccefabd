#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <mutex>
#include <span>
#include <string>
#include <vector>

struct zip;

namespace qd {

struct PackedFile {
    std::string Name;  // with its folders: "assets/data/ship.png"
    std::string Bytes;
};

// Several asset files in one ZIP file. Any thread may use a bundle.
class Bundle : public ZelObject {
public:
    static constexpr size_t MAX_FILE_SIZE = 256 << 20;
    // Returns null if the bytes aren't a ZIP file, and the reason in `problem`.
    static Ref<Bundle> Open(std::string bytes, std::string* problem = nullptr);
    // The same files in the same order give the same bytes.
    static std::string Pack(std::span<const PackedFile> files);
    ~Bundle() override;

    const std::vector<std::string>& Names() const { return mNames; }
    // Returns the whole name of a file, or null if there is none. `name` can lack the folder and the ending, and can
    // have any letter case.
    const std::string* Find(std::string_view name) const;
    [[nodiscard]] bool Read(std::string_view name, std::string& bytes, std::string* problem = nullptr) const;

private:
    template <class T, class... A> friend Ref<T> New(A&&... arguments);
    explicit Bundle(std::string bytes) : mBytes(std::move(bytes)) {}
    std::string Open();
    std::string Unpack(size_t index, std::string& bytes) const;

    const std::string mBytes;
    zip* mFile = nullptr;
    mutable std::mutex mLock;  // the ZIP library can't read in two threads at once
    std::vector<std::string> mNames;
    std::map<std::string, size_t, std::less<>> mPlaces;  // by each name that `Find` accepts
};

}  // namespace qd
