#pragma once
#include <string>
#include <string_view>

namespace qd {

// Stores texts that no other user may read, such as the key of a guest's account. Main thread only.
class Secrets {
public:
    enum class Storage {
        // Stores secrets in the desktop's keyring. Without a keyring, secrets are lost when the program ends, and the
        // log warns of that.
        KEYRING,
        FILE,  // a file that only the player may read, for machines without a keyring
    };
    static void Open(Storage storage, const std::string& path = {});  // `path` is only for `Storage::FILE`
    static void Close();

    static std::string Get(std::string_view key);  // empty if there is none
    // An empty text removes the secret. Returns false if the secret will be lost when the program ends.
    static bool Set(std::string_view key, const std::string& secret);
    static bool WillBeLost();  // whether a secret couldn't be saved or read, so that the player has to be warned
};

}  // namespace qd
