#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Base/Object.h"
#include <string>

namespace qd {

// A file that refers to another one: "Old/Chat.moldex.asset" says where "Old/Chat.moldex" is now.
struct GameAssetReference : ZelObject {
    DESCRIBED(GameAssetReference, ZelObject)
public:
    FIELD(std::string, Asset);
    DESCRIBED_END
};

}  // namespace qd
