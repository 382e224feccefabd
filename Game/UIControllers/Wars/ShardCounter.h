#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// Shows how an alliance war stands while the player looks at a sector that it is fought for. One for each session.
class ShardCounter : public Disposable {
public:
    ShardCounter();
private:
    void Show();
};

}  // namespace qd
