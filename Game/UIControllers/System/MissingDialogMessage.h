#pragma once
#include "Platform/Base/Disposable.h"
#include <string_view>

namespace qd {

// Shows a message if a dialog can't be opened because its content couldn't be loaded from the network. There is one
// object for each session.
class MissingDialogMessage : public Disposable {
public:
    MissingDialogMessage();
private:
    void ResponseOnMissing(std::string_view tag);
};

}  // namespace qd
