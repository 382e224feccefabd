#pragma once
#include "Lib/Core/Process/JobList.h"

namespace qd {

class BaseGatewayConnection;
class GameState;

// What one session shows of the game: it owns the player's scopes and one object for each of its other jobs, updates
// them in their order and ends them. Each opens its own doors in its constructor; `RootViewJobs.cpp` lists them. Made
// once the connection's channels and the definitions are there, disposed with the session. Main thread.
class RootView : public Disposable {
public:
    RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState);
    ~RootView() override;
    void Update(float dt) { mJobs.Update(dt); }  // once a frame
    void Dispose() override;

    // The job of this class, for the session's own rooms: `Get<ViewSwitcher>()`. All others use the doors.
    template <class T> T& Get() const { return mJobs.Get<T>(); }
private:
    void AddJobs(const Ref<BaseGatewayConnection>& baseComms, const Ref<GameState>& gameState);
    template <class T, class... A> void Add(A&&... arguments) { mJobs.Add<T>(std::forward<A>(arguments)...); }
    JobList mJobs;
};

}  // namespace qd
