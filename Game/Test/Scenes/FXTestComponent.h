#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Vector.h"

namespace qd {

class FXTestManager;

// One thing that a scene for developers shows, at the place and with the turn of its object, in units of the view. It
// can be started, stopped and loaded again at any time. What it asked for before a stop never arrives. Main thread.
class FXTestComponent : public ZelBehaviour {
    DESCRIBED(FXTestComponent, ZelBehaviour)
    DESCRIBED_END
public:
    void Startup();                    // does nothing if it is shown or loading
    void Shutdown();                   // ends it at once, also while it loads
    void Reload();                     // ends it and starts it again
    virtual void Run(float /*dt*/) {}  // once a frame while it is shown
    bool IsReady() const { return mState == State::READY; }
    bool IsLoading() const { return mState == State::LOADING; }

    Vector2 GetPosition() const;
    virtual Vector2 SeenAt() const { return GetPosition(); }  // the middle of what is seen, in the view
    float GetRotation() const;                                // degrees; 0 looks to the right
    Vector2 GetForward() const;
protected:
    enum class Loaded { NOT_YET, YES, NEVER };  // `NEVER` is logged as an error
    virtual void BeginLoading() = 0;
    virtual Loaded HasLoaded() { return Loaded::YES; }  // asked once a frame
    virtual void Cleanup() = 0;                         // also ends what has only begun to load
    void OnZelDestroy() override;
    static FXTestManager* GetManager();
    // Makes a definition that has nothing but a look, under `key`. Returns its id.
    static std::string Define(std::string_view before, const std::string& look, std::string_view key);
private:
    friend class FXTestManager;
    enum class State { STOPPED, LOADING, READY } mState = State::STOPPED;
    void Update(float dt);
    float mWaited = 0;  // seconds that loading has taken
};

}  // namespace qd
