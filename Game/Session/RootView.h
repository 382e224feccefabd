#pragma once
#include "Lib/Core/Process/JobList.h"

namespace qd {

class BaseGatewayConnection;
class GameState;

// Owns the jobs of one session. Each job is an object with a single task, such as `BaseController` for the player's
// base or `FleetManager` for the fleets. `RootViewJobs.cpp` lists all jobs. Other parts of the game call them through
// the functions in `Game/Doors`.
//
// This object is created once the connection and the definitions are ready, and disposed with the session. Main thread.
class RootView : public Disposable {
public:
    RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState);
    ~RootView() override;
    void Update(float dt) { mJobs.Update(dt); }
    void Dispose() override;

    // Returns the job of the given class, such as `Get<ViewSwitcher>()`. Only for `Game/Session`; other folders use
    // `Game/Doors`.
    template <class T> T& Get() const { return mJobs.Get<T>(); }
private:
    void AddJobs(const Ref<BaseGatewayConnection>& baseComms, const Ref<GameState>& gameState);
    template <class T, class... A> void Add(A&&... arguments) { mJobs.Add<T>(std::forward<A>(arguments)...); }
    JobList mJobs;
};

}  // namespace qd
