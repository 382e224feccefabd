#pragma once
#include <string>
#include <string_view>

namespace qd {

// A digest of 32 hexadecimal digits. It is used as the version of a file.
std::string DigestOf(std::string_view bytes);

// Downloaded files on the disk: the last version of each address. Any thread.
class DownloadCache {
public:
    explicit DownloadCache(std::string folder) : mFolder(std::move(folder)) {}
    bool Has(std::string_view address, std::string_view version) const;
    [[nodiscard]] bool Read(
        std::string_view address, std::string_view version, std::string& bytes, std::string* problem = nullptr) const;
    [[nodiscard]] bool Write(
        std::string_view address, std::string_view version, std::string_view bytes, std::string* problem = nullptr);
    void Clear();

private:
    std::string FolderOf(std::string_view address) const;
    std::string FileOf(std::string_view address, std::string_view version) const;
    const std::string mFolder;
};

}  // namespace qd
