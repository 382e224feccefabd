#pragma once
#include "Platform/Device/ChildProgram.h"

namespace qd {

// The local server as a program of its own, for as long as this object lives. The client trusts its certificate besides
// those of the system.
class LocalWorld {
public:
    // What players do is kept in the folder. Null when the server can't start; `problem` says why.
    static std::unique_ptr<LocalWorld> Start(const std::string& folder, std::string& problem);

    std::string WebAddress, ClientConfiguration;
private:
    std::unique_ptr<ChildProgram> mProgram;
};

}  // namespace qd
