#pragma once
#include "Lib/Core/Process/SubsystemList.h"

namespace qd {

class BaseGatewayConnection;
class GameState;

// Owns the subsystems of one session, such as `BaseController` for the player's base. `RootViewSubsystems.cpp` lists
// them all. Other parts of the game call them through the functions in `Game/Doors`.
//
// This object is created once the connection and the definitions are ready, and disposed with the session. Main thread.
class RootView : public Disposable {
public:
    RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState);
    ~RootView() override;
    void Update(float dt) { mSubsystems.Update(dt); }
    void Dispose() override;

    // Returns the subsystem of the given class. Only for `Game/Session`; other folders use `Game/Doors`.
    template <class T> T& Get() const { return mSubsystems.Get<T>(); }
private:
    void AddJobs(const Ref<BaseGatewayConnection>& baseComms, const Ref<GameState>& gameState);
    template <class T, class... A> void Add(A&&... arguments) { mSubsystems.Add<T>(std::forward<A>(arguments)...); }
    SubsystemList mSubsystems;
};

}  // namespace qd
