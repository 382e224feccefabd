#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// While the player looks at a sector for which alliances are at war, shows the score of this war. There is one object
// for each session.
class WarScoreDisplay : public Disposable {
public:
    WarScoreDisplay();
private:
    void Show();
};

}  // namespace qd
