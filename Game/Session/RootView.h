#pragma once
#include "Lib/Core/Process/JobList.h"

namespace qd {

class BaseGatewayConnection;
class GameState;

// Owns the objects of one session that the player sees or controls: the base, the fleets and other data of the player,
// and a job object for each further task. `RootViewJobs.cpp` lists them all. Each job provides its functions in
// `Game/Doors` when it is created. This class updates the jobs in a fixed order. It is created once the connection and
// the definitions are ready, and disposed with the session. Main thread.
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
