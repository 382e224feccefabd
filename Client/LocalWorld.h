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

    void Follow();  // once a frame: a server that has ended begins anew at the same place

    std::string WebAddress, ClientConfiguration;
private:
    [[nodiscard]] bool Begin(std::string& problem);
    std::vector<std::string> mArguments;
    std::unique_ptr<ChildProgram> mProgram;
    double mBegun = 0;
    std::optional<LastingDate> mDate;  // the server's
};

}  // namespace qd
