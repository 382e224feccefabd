#pragma once
#include <string>
#include <string_view>

namespace qd {

// A few texts that nobody else may read, by name: the guest account's token among them. Main thread.
class Secrets {
public:
    enum class Keeper {
        // The desktop's keyring; where there is none, secrets are lost with this run, and the log warns of that.
        KEYRING,
        FILE,  // a file that only the player may read, for machines without a keyring
    };
    static void Open(Keeper keeper, const std::string& path = {});  // `path` is for `FILE`
    static void Close();

    static std::string Get(std::string_view key);  // empty when there is none
    // An empty text removes it. False when it isn't kept beyond this run.
    static bool Set(std::string_view key, const std::string& secret);
    static bool AreLost();  // a secret couldn't be saved or read, which the player should know
};

}  // namespace qd
