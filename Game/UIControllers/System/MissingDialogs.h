#pragma once
#include "Platform/Base/Disposable.h"
#include <string_view>

namespace qd {

// Tells the player when a dialog doesn't open because its content can't be loaded from the network. One for each
// session.
class MissingDialogs : public Disposable {
public:
    MissingDialogs();
private:
    void ResponseOnMissing(std::string_view tag);
};

}  // namespace qd
