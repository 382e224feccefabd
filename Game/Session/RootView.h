#pragma once
#include "Lib/Core/Process/JobList.h"

namespace qd {

class BaseGatewayConnection;
class GameState;

// Owns what one session shows of the game: the player's scopes, and one object for each other job. Updates them in a
// fixed order and ends them. Each fills its doors in its constructor. `RootViewJobs.cpp` lists them all. Made once the
// connection and the definitions are there, disposed with the session. Main thread.
class RootView : public Disposable {
public:
    RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState);
    ~RootView() override;
    void Update(float dt) { mJobs.Update(dt); }  // once a frame
    void Dispose() override;

    // The job of this class, such as `Get<ViewSwitcher>()`. For `Game/Session` alone: other folders use the doors.
    template <class T> T& Get() const { return mJobs.Get<T>(); }
private:
    void AddJobs(const Ref<BaseGatewayConnection>& baseComms, const Ref<GameState>& gameState);
    template <class T, class... A> void Add(A&&... arguments) { mJobs.Add<T>(std::forward<A>(arguments)...); }
    JobList mJobs;
};

}  // namespace qd
