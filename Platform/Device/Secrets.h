#pragma once
#include <string>
#include <string_view>

namespace qd {

// A few texts that nobody else may read, by name: the guest account's token among them. Main thread.
class Secrets {
public:
    enum class Keeper {
        KEYRING,  // the desktop's; without one they are lost with this run, and the log warns of that
        FILE,     // one that only the player may read, for machines without a keyring
    };
    static void Open(Keeper keeper, const std::string& path = {});  // the path of the file
    static void Close();

    static std::string Get(std::string_view key);  // empty when there is none
    // An empty text removes it. False when it isn't kept beyond this run.
    static bool Set(std::string_view key, const std::string& secret);
    static bool AreLost();  // the last one couldn't be kept, or read: the player should know
};

}  // namespace qd
