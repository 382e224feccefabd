#pragma once
#include "Platform/Base/MonotonicDate.h"
#include "Platform/Device/ChildProgram.h"

namespace qd {

// The local server as a program of its own, for as long as this object lives. The client trusts its certificate besides
// those of the system.
class LocalWorld {
public:
    // Starts the server, which keeps all that players do in `folder`. Null when it can't start; `problem` says why.
    static std::unique_ptr<LocalWorld> Start(const std::string& folder, std::string& problem);

    // Call this once a frame. It restarts a server that has ended, at the same address. If that fails, it returns false
    // once, and later calls go on trying.
    [[nodiscard]] bool Follow(std::string& problem);

    std::string WebAddress, PageAddress, ClientConfiguration;
    // A new token for the guest, if the old one was lost. Mostly empty.
    std::string GuestToken;
private:
    [[nodiscard]] bool Begin(std::string& problem, const std::vector<std::string>& once = {});
    std::vector<std::string> mArguments;
    std::unique_ptr<ChildProgram> mProgram;
    double mBegun = 0;
    bool mHasFailed = false;
    // Lets the client have the same date as the server.
    std::optional<MonotonicDate> mDate;
};

}  // namespace qd
