#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Vector.h"

namespace qd {

class FXTestManager;

// Base class of components that show one object or effect in a scene for developers, at the position and with the
// rotation of the scene object. It can be started, stopped and loaded again at any time. Main thread.
class FXTestComponent : public ZelBehaviour {
    DESCRIBED(FXTestComponent, ZelBehaviour)
    DESCRIBED_END
public:
    void Startup();   // does nothing if the component is shown or is loading
    void Shutdown();  // removes the object or effect at once, also while it is loading
    void Reload();
    virtual void Run(float /*dt*/) {}  // called once a frame while the component is shown
    bool IsReady() const { return mState == State::READY; }
    bool IsLoading() const { return mState == State::LOADING; }

    Vector2 GetPosition() const;
    // The middle of what this component shows. For a beam, this is halfway between its ends.
    virtual Vector2 SeenAt() const { return GetPosition(); }
    float GetRotation() const;  // in degrees; at 0 it faces to the right
    Vector2 GetForward() const;
protected:
    enum class Loaded { NOT_YET, YES, NEVER };  // `NEVER` is logged as an error
    virtual void BeginLoading() = 0;
    virtual Loaded HasLoaded() { return Loaded::YES; }
    virtual void Cleanup() = 0;  // also cancels what is still loading
    void OnZelDestroy() override;
    static FXTestManager* GetManager();
    // Creates a definition that stores `look` under the name `key`. Returns the definition's id, which begins with
    // `before`.
    static std::string Define(std::string_view before, const std::string& look, std::string_view key);
private:
    friend class FXTestManager;
    enum class State { STOPPED, LOADING, READY } mState = State::STOPPED;
    void Update(float dt);
    float mWaited = 0;
};

}  // namespace qd
