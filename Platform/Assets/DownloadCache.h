#pragma once
#include <string>
#include <string_view>

namespace qd {

// Returns 32 hexadecimal digits that identify the bytes. They are used as the version of a file.
std::string DigestOf(std::string_view bytes);

// Downloaded files on the disk. For each address, the last version is kept. Any thread may use it.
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
