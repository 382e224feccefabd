#pragma once
#include "Platform/Base/LastingDate.h"
#include "Platform/Device/ChildProgram.h"

namespace qd {

// The local server as a program of its own, for as long as this object lives. The client trusts its certificate besides
// those of the system.
class LocalWorld {
public:
    // What players do is kept in the folder. Null when the server can't start; `problem` says why.
    static std::unique_ptr<LocalWorld> Start(const std::string& folder, std::string& problem);

    // Call this once a frame. It restarts a server that has ended, at the same address. If that fails, it answers false
    // once and goes on trying.
    [[nodiscard]] bool Follow(std::string& problem);

    std::string WebAddress, PageAddress, ClientConfiguration;
    std::string GuestToken;  // a new one, for the guest whose secrets are gone; mostly empty
private:
    [[nodiscard]] bool Begin(std::string& problem, const std::vector<std::string>& once = {});
    std::vector<std::string> mArguments;
    std::unique_ptr<ChildProgram> mProgram;
    double mBegun = 0;
    bool mHasFailed = false;
    std::optional<LastingDate> mDate;  // the server's
};

}  // namespace qd
