#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include <filesystem>
#include <fmt/format.h>
#include <openssl/evp.h>

namespace qd {

std::string DigestOf(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_sha256(), nullptr);
    std::string name;
    for (int i = 0; i < 16; ++i) name += fmt::format("{:02x}", digest[i]);
    return name;
}

// Addresses and versions come from servers. They are never used as file names, since they could lead to other folders.
std::string DownloadCache::FolderOf(std::string_view address) const { return mFolder + "/" + DigestOf(address); }

std::string DownloadCache::FileOf(std::string_view address, std::string_view version) const {
    return FolderOf(address) + "/" + DigestOf(version);
}

bool DownloadCache::Has(std::string_view address, std::string_view version) const {
    std::error_code error;
    return std::filesystem::is_regular_file(FileOf(address, version), error);
}

bool DownloadCache::Read(
    std::string_view address, std::string_view version, std::string& bytes, std::string* problem) const {
    return ReadFile(FileOf(address, version), bytes, problem);
}

bool DownloadCache::Write(
    std::string_view address, std::string_view version, std::string_view bytes, std::string* problem) {
    const std::string file = FileOf(address, version);
    if (!WriteFile(file, bytes, problem)) return false;
    std::error_code error;  // if an old version can't be removed, it does no harm
    for (std::filesystem::directory_iterator old(FolderOf(address), error), end; !error && old != end;
        old.increment(error))
        if (old->path() != file) std::filesystem::remove(old->path(), error);
    return true;
}

void DownloadCache::Clear() {
    std::error_code error;
    std::filesystem::remove_all(mFolder, error);
}

}  // namespace qd
