#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"

namespace qd {

class HUDNotificationItem;

// Tells that the player's base or fleet is in a battle, and how long that lasts at most. One for each session.
class BattleNotice : public Disposable {
public:
    void Update(float dt);
    void Dispose() override;
private:
    void End();
    Ref<HUDNotificationItem> mNotice;
};

}  // namespace qd
