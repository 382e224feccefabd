#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

class GameController;
class ObjectMember;

// For classes whose objects the server must not create twice. If it does, an error is reported.
class IErrorOnRecreate {
protected:
    virtual ~IErrorOnRecreate() = default;
};

// Mirrors one object of a server in a node of the data tree, where views and dialogs find its values. A
// `GameController` creates it, finds it by its id, and removes it once it is disposed. Main thread; any callback may
// dispose it.
class ObjectController : public Disposable, public IAudioPropertyProvider {
public:
    enum class MessageForView {
        Selected,
        WeaponFire,
        WeaponWarmup,
        WeaponAfter,
        OnShieldDeathWeaponWarmup,
        OnHealthWeaponWarmup,
        OnDeath,
        OnDamaged,
        MoveStart,
        MoveTurn,
        MoveStop,
        CollectCargo,
        CargoFull,
        AsteroidDisposed,
        ShieldDestroyed,
        ShieldRecharged,
        StasisDebuff
    };
    using ContextCall = CallWith<Context&>;

    const std::string& Id() const { return mId; }
    const std::string& Kind() const { return mKind; }
    // the `GameController` that has created this object; null once that is disposed
    GameController* Scope() const { return mScope.Hold().Get(); }

    // ---- The object's node in the data tree; it exists from `Init` to the end of `Dispose` ----

    // Throws if the object has no node. This only ends the handling of the current line or click. `CurrentContext`
    // returns null instead.
    Context& Node() const { return *mContext; }
    Context* CurrentContext() const { return mContext.Get(); }
    // Writes several values: `Write({{"cur", 0}, {"max", 5}})`. Stops if an event handler disposes the object.
    void Write(std::initializer_list<std::pair<std::string_view, ContextValue>> values) const;
    const std::string& FullContextStr() const { return mContextStr; }
    // the path of the object's node, as dialogs and texts need it
    std::string Path() const { return "/" + mContextStr; }

    // ---- Called by `GameController` ----

    // Called when the object has its node, with "type" in it. Subclasses call the base class's `Init` first, and then
    // write the object's first values.
    virtual void Init() {}
    // Whether the server has only announced the object, and will confirm it later.
    virtual bool IsPlacement() const { return mIsPlacement; }
    virtual void OnPlacementComplete() { mIsPlacement = false; }
    // Handles a line from the server for this object. Returns false if the class doesn't know the line. Throws
    // `BadLine` if the line can't be read.
    virtual bool Dispatch(Tokens /*line*/) { return false; }
    virtual bool DispatchEvent(Tokens /*line*/) { return false; }
    // Called when the server has set a value. The node already has the new value.
    virtual void OnPropertySet(std::string_view /*name*/, const Value& /*value*/) {}

    // ---- Events ----

    virtual bool ShouldClearContextOnDispose() const { return true; }
    virtual std::string GetContextMenuTag() const;
    virtual std::string_view GetCurrentContextMenuState() const { return "normal"; }
    virtual void TriggerContextMenuStateChange() { OnContextMenuStateChange.Raise(); }
    bool HasAudioProperty(std::string_view key, std::string_view value) const override;
    virtual void GetInfo(std::string& text) const;  // adds values for developers to `text`
    void OnMessageForViewRecieved(MessageForView message) { OnMessageForView.Raise(message, *this); }

    // Calls `callback` when one of the values in `bindString` changes. `bindString` has a placeholder for each value,
    // such as "[cur]". `relativePath` leads from the object's node to the node with the values; empty: they are in the
    // object's node. `callback` gets the node with the values. A second call with the same path and `bindString`
    // replaces the callback.
    void RegisterContextBind(std::string_view relativePath, std::string_view bindString, Ref<ContextCall> callback);
    void ClearContextBind(std::string_view relativePath, std::string_view bindString);
    void ClearAllContextBinds();

    void Dispose() override;

    Event<> OnDisposed;
    Event<ObjectController&> OnDisposing;  // raised while the object still has its node
    Event<> OnContextMenuStateChange;
    Event<MessageForView, ObjectController&> OnMessageForView;

protected:
    void SetContext(std::string_view path);  // only needed for an object that no `GameController` has created
private:
    friend class GameController;
    friend class ObjectMember;
    class ContextBoundCallback;
    static constexpr Logger log = Log::GetLoggerForClass<ObjectController>();
    std::string mId, mKind, mContextStr;
    WeakRef<GameController> mScope;
    Ref<Context> mContext;
    std::vector<Ref<ContextBoundCallback>> mContextBinds;
    ObjectMember* mMembers = nullptr;  // all `ObjectMember`s of this object as a linked list, the last one first
    bool mIsDisposing = false, mIsPlacement = false;
};

// A member of a controller that needs the object's node, such as `Mirrored` or `Countdown`.
class ObjectMember {
public:
    ObjectMember(const ObjectMember&) = delete;
protected:
    explicit ObjectMember(ObjectController& owner) : mOwner(owner), mNext(std::exchange(owner.mMembers, this)) {}
    ~ObjectMember() = default;
    virtual void OnNode() {}
    virtual void OnDisposing() {}  // called before the object loses its node
    bool IsEnding() const { return mOwner.mIsDisposing; }
    ObjectController& mOwner;
private:
    friend class ObjectController;
    ObjectMember* const mNext;
};

}  // namespace qd
