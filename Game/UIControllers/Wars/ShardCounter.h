#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// Shows the score of an alliance war while the player looks at a sector that the war is about. There is one object for
// each session.
class ShardCounter : public Disposable {
public:
    ShardCounter();
private:
    void Show();
};

}  // namespace qd
