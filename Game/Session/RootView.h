#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/TypeInfo.h"
#include <vector>

namespace qd {

class BaseGatewayConnection;
class GameState;

// What one session shows of the game: it owns the player's scopes and one object for each of its other jobs, updates them in their
// order and ends them. Each opens its own doors in its constructor; `RootViewJobs.cpp` lists them. Made once the connection's channels
// and the definitions are there, disposed with the session. Main thread.
class RootView : public Disposable {
public:
    RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState);
    ~RootView() override;
    void Update(float dt);                              // once a frame
    void Dispose() override;

    // The job of this class, for the session's own rooms: `Get<ViewSwitcher>()`. All others use the doors.
    template <class T> T& Get() const { return *static_cast<T*>(Find(typeid(T))); }
private:
    struct Job {
        Ref<ZelObject> Held;
        void* Object;
        const std::type_info* Type;
        void (*Update)(void* job, float dt);            // null when nothing is done each frame
        void (*Dispose)(void* job);
    };
    void AddJobs(const Ref<BaseGatewayConnection>& baseComms, const Ref<GameState>& gameState);
    void* Find(const std::type_info& type) const;
    template <class T, class... A> void Add(A&&... arguments) {
        const Ref<T> made = New<T>(std::forward<A>(arguments)...);
        Job job{made, made.Get(), &typeid(T), nullptr, nullptr};
        if constexpr (requires { made->Update(0.f); }) job.Update = [](void* object, float dt) { static_cast<T*>(object)->Update(dt); };
        if constexpr (requires { made->Dispose(); }) job.Dispose = [](void* object) { static_cast<T*>(object)->Dispose(); };
        mJobs.push_back(std::move(job));
    }
    std::vector<Job> mJobs;
};

}  // namespace qd
