#pragma once
#include "Platform/Base/Disposable.h"
#include <string_view>

namespace qd {

// Whoever opens something that can't be loaded, as the content network is out of reach, reads why it stays away. One
// for each session.
class MissingDialogs : public Disposable {
public:
    MissingDialogs();
private:
    void ResponseOnMissing(std::string_view tag);
};

}  // namespace qd
