#include "Platform/Device/Secrets.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <fcntl.h>
#include <filesystem>
#include <libsecret/secret.h>
#include <map>
#include <optional>
#include <sys/stat.h>

namespace qd {
namespace {

struct SecretsState {
    std::optional<Secrets::Storage> Storage;  // empty: secrets are kept only in memory
    std::string Path;
    std::map<std::string, std::string, std::less<>> Values;
    bool HasWarned = false, WillBeLost = false;
} sSecrets;

const SecretSchema* KeyringSchema() {
    static const SecretSchema* const schema = secret_schema_new(
        "com.zelmora.ivrawar", SECRET_SCHEMA_NONE, "key", SECRET_SCHEMA_ATTRIBUTE_STRING, nullptr);
    return schema;
}

// Logs, only once, why the secrets will be lost when the program ends.
bool WarnOfLoss(std::string_view why) {
    sSecrets.WillBeLost = true;
    if (!std::exchange(sSecrets.HasWarned, true))
        Console::Warning(
            "Secrets are kept for this run only, and a guest account will be lost with it: " + std::string(why));
    return false;
}

bool HasFailed(GError* error) {
    if (!error) return false;
    WarnOfLoss(error->message);
    g_error_free(error);
    return true;
}

// The secrets are written to two files, each with a checksum that detects damage. If both were lost, the player would
// lose the account.
constexpr std::string_view SUM = "sum";

std::string CopyOf(const std::string& path) { return path + ".copy"; }

std::string SumOf(const Json& secrets) {
    uint64_t sum = 14695981039346656037u;  // the algorithm FNV-1a
    for (const char byte : WriteJson(secrets)) sum = (sum ^ static_cast<uint8_t>(byte)) * 1099511628211u;
    return ToText(sum);
}

bool WriteSecretsFile() {
    std::string problem;
    Json json(sSecrets.Values);
    json[SUM] = SumOf(json);
    const std::string text = WriteJson(json);
    // other users mustn't be able to read the file, not even while it is being written
    const mode_t before = umask(0077);
    const bool isWritten = WriteFile(CopyOf(sSecrets.Path), text, &problem) && WriteFile(sSecrets.Path, text, &problem);
    umask(before);
    return isWritten || WarnOfLoss(problem);
}

enum class Found { NONE, DAMAGED, CLOSED, SECRETS };

Found ReadSecretsFile(const std::string& path) {
    std::string bytes, problem;
    Json json;
    std::error_code error;
    if (!std::filesystem::exists(path, error) && !error) return Found::NONE;
    if (!ReadFile(path, bytes, &problem)) return WarnOfLoss(problem), Found::CLOSED;
    if (!ParseJson(bytes, json) || !json.is_object()) return Found::DAMAGED;
    const Json sum = json.value(SUM, Json());  // files of older versions of the game have no checksum
    json.erase(SUM);
    if (!sum.is_null() && sum != SumOf(json)) return Found::DAMAGED;
    for (const auto& [key, value] : json.items())
        if (value.is_string()) sSecrets.Values[key] = value;
    return Found::SECRETS;
}

}  // namespace

void Secrets::Open(Storage storage, const std::string& path) {
    Close();
    sSecrets.Storage = storage;
    sSecrets.Path = path;
    if (storage == Storage::KEYRING) return;
    const Found found = ReadSecretsFile(path);
    if (found == Found::SECRETS) return;
    const bool hasCopy = ReadSecretsFile(CopyOf(path)) == Found::SECRETS;
    // The file exists but can't be read now. Secrets are kept only in memory, so that new ones don't replace it.
    if (found == Found::CLOSED) return sSecrets.Storage.reset();
    if (hasCopy) return void(WriteSecretsFile());
    if (found == Found::NONE) return;
    std::error_code ignored;
    std::filesystem::rename(path, path + ".broken", ignored);
    Console::Warning("The secrets can't be read and start anew: " + path);
}

void Secrets::Close() { sSecrets = {}; }

std::string Secrets::Get(std::string_view key) {
    if (const auto found = sSecrets.Values.find(key); found != sSecrets.Values.end()) return found->second;
    if (sSecrets.Storage != Storage::KEYRING) return {};
    GError* error = nullptr;
    char* held = secret_password_lookup_sync(
        KeyringSchema(), nullptr, &error, "key", std::string(key).c_str(), nullptr);
    // The keyring is asked only once in each run.
    std::string& secret = sSecrets.Values[std::string(key)];
    // After an error, the keyring may still have the secret. New secrets stay in memory, so that they don't replace it.
    if (HasFailed(error)) sSecrets.Storage.reset();
    else if (held) secret = held;
    secret_password_free(held);
    return secret;
}

bool Secrets::Set(std::string_view key, const std::string& secret) {
    sSecrets.Values[std::string(key)] = secret;
    if (!sSecrets.Storage) return false;  // the secret is kept only in memory
    sSecrets.WillBeLost = false;
    if (sSecrets.Storage == Storage::FILE) {
        std::erase_if(sSecrets.Values, [](const auto& one) { return one.second.empty(); });
        return WriteSecretsFile();
    }
    GError* error = nullptr;
    const std::string name(key);
    if (secret.empty()) secret_password_clear_sync(KeyringSchema(), nullptr, &error, "key", name.c_str(), nullptr);
    else
        secret_password_store_sync(KeyringSchema(), SECRET_COLLECTION_DEFAULT, ("Ivra War: " + name).c_str(),
            secret.c_str(), nullptr, &error, "key", name.c_str(), nullptr);
    return !HasFailed(error);
}

bool Secrets::WillBeLost() { return sSecrets.WillBeLost; }

}  // namespace qd
