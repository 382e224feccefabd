#pragma once
#include "Platform/Base/MonotonicDate.h"
#include "Platform/Device/ChildProgram.h"

namespace qd {

// Runs the local server as a separate program for as long as this object exists. The client trusts its certificate in
// addition to the system's certificates.
class LocalServerProcess {
public:
    // Starts the server. It saves the progress of all players in `folder`. Returns null if the server can't start;
    // `problem` says why.
    static std::unique_ptr<LocalServerProcess> Start(const std::string& folder, std::string& problem);

    // Call this once a frame. If the server has ended, this function starts it again at the same address. If that
    // fails, it returns false only once, so that the player gets a single message. Later calls try again.
    [[nodiscard]] bool RestartIfEnded(std::string& problem);

    std::string WebAddress, PageAddress, ClientConfiguration;
    // A new token for the guest, if the client has lost the old one; otherwise empty.
    std::string GuestToken;
private:
    [[nodiscard]] bool Begin(std::string& problem, const std::vector<std::string>& once = {});
    std::vector<std::string> mArguments;
    std::unique_ptr<ChildProgram> mProgram;
    double mBegun = 0;
    bool mHasFailed = false;
    // Gives the client the same date as the server.
    std::optional<MonotonicDate> mDate;
};

}  // namespace qd
