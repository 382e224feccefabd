#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Vector.h"

namespace qd {

class FXTestManager;

// What a scene for developers shows at one place: it is started, stopped and loaded again at any time. What it asked
// for before a stop never arrives. Place and turn are those of its object, in units of the view. Main thread.
class FXTestComponent : public ZelBehaviour {
    DESCRIBED(FXTestComponent, ZelBehaviour)
    DESCRIBED_END
public:
    void Startup();                    // unless it is shown or loading
    void Shutdown();                   // at once, also while it loads
    void Reload();                     // shows it anew
    virtual void Run(float /*dt*/) {}  // once a frame while it is shown
    bool IsReady() const { return mState == State::READY; }
    bool IsLoading() const { return mState == State::LOADING; }

    Vector2 GetPosition() const;
    virtual Vector2 SeenAt() const { return GetPosition(); }  // in the view
    float GetRotation() const;                                // degrees; 0 looks to the right
    Vector2 GetForward() const;
protected:
    enum class Loaded { NOT_YET, YES, NEVER };  // `NEVER` is logged as an error
    virtual void BeginLoading() = 0;
    virtual Loaded HasLoaded() { return Loaded::YES; }  // asked once a frame
    virtual void Cleanup() = 0;                         // also of what has only begun to load
    void OnZelDestroy() override;
    static FXTestManager* GetManager();
    // Makes a definition that has nothing but a look, under `key`. Answers its name.
    static std::string Define(std::string_view before, const std::string& look, std::string_view key);
private:
    friend class FXTestManager;
    enum class State { STOPPED, LOADING, READY } mState = State::STOPPED;
    void Update(float dt);
    float mWaited = 0;  // seconds
};

}  // namespace qd
