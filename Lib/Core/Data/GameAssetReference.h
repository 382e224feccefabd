#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Base/Object.h"
#include <string>

namespace qd {

// A record that stands for another file of the built-in set: "Old/Chat.moldex.asset" says where "Old/Chat.moldex" is
// now.
struct GameAssetReference : ZelObject {
    DESCRIBED(GameAssetReference, ZelObject)
public:
    FIELD(std::string, Asset);
    DESCRIBED_END
};

}  // namespace qd
