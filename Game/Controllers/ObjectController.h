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

// Marks a class whose objects the server must not create twice: that is reported.
class IErrorOnRecreate {
protected:
    virtual ~IErrorOnRecreate() = default;
};

// Mirrors one object of a server into its node of the data tree, where views and dialogs find it. Its scope makes it,
// knows it by its id, and forgets it once it is disposed. Main thread; any callback may dispose it.
class ObjectController : public Disposable, public IAudioPropertyProvider {
public:
    // Events for the views that show the object.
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
    GameController* Scope() const { return mScope.Hold().Get(); }  // null once the scope has ended

    // ---- Its node of the data tree: there from `Init` to the end of `Dispose` ----

    // Throws when there is no node, which ends the work on the line or click that asked. `CurrentContext` is for those
    // who can go on without one.
    Context& Node() const { return *mContext; }
    Context* CurrentContext() const { return mContext.Get(); }
    // Writes several values: `Write({{"cur", 0}, {"max", 5}})`. Stops when a listener to one of them disposes the
    // object.
    void Write(std::initializer_list<std::pair<std::string_view, ContextValue>> values) const;
    const std::string& FullContextStr() const { return mContextStr; }
    std::string Path() const { return "/" + mContextStr; }  // the same from the root, for dialogs and texts

    // ---- What its scope tells it ----

    // Called once the object has its node, where "type" is set. Subclasses call the base class first, then write the
    // values of a new object.
    virtual void Init() {}
    // Whether it is only announced, and not confirmed by the server yet.
    virtual bool IsPlacement() const { return mIsPlacement; }
    virtual void OnPlacementComplete() { mIsPlacement = false; }
    // Handles a line of the server to this object. True when it was taken. Throws `BadLine` for one that can't be read.
    virtual bool Dispatch(Tokens /*line*/) { return false; }
    virtual bool DispatchEvent(Tokens /*line*/) { return false; }  // the same for lines such as "v,ID,EVENT,..."
    // Called when the server has set a value, which is in the node already.
    virtual void OnPropertySet(std::string_view /*name*/, const Value& /*value*/) {}

    // ---- What it tells ----

    virtual bool ShouldClearContextOnDispose() const { return true; }
    virtual std::string GetContextMenuTag() const;
    virtual std::string_view GetCurrentContextMenuState() const { return "normal"; }
    virtual void TriggerContextMenuStateChange() { OnContextMenuStateChange.Raise(); }
    bool HasAudioProperty(std::string_view key, std::string_view value) const override;
    virtual void GetInfo(std::string& text) const;  // what developers want to know of the object
    void OnMessageForViewRecieved(MessageForView message) { OnMessageForView.Raise(message, *this); }

    // Calls when a value changes that `bindString` names, such as "[cur]". `relativePath` leads from the object's node
    // to the one where these names are looked up, which the callback gets. An equal bind is replaced.
    void RegisterContextBind(std::string_view relativePath, std::string_view bindString, Ref<ContextCall> callback);
    void ClearContextBind(std::string_view relativePath, std::string_view bindString);
    void ClearAllContextBinds();

    void Dispose() override;

    Event<> OnDisposed;
    Event<ObjectController&> OnDisposing;  // raised while its node is still there
    Event<> OnContextMenuStateChange;
    Event<MessageForView, ObjectController&> OnMessageForView;

protected:
    void SetContext(std::string_view path);  // called by the scope; an object that has none must call it first
private:
    friend class GameController;
    friend class ObjectMember;
    class ContextBoundCallback;
    static constexpr Logger log = Log::GetLoggerForClass<ObjectController>();
    std::string mId, mKind, mContextStr;
    WeakRef<GameController> mScope;
    Ref<Context> mContext;
    std::vector<Ref<ContextBoundCallback>> mContextBinds;
    ObjectMember* mMembers = nullptr;  // the object's members as a linked list, the last one first
    bool mIsDisposing = false, mIsPlacement = false;
};

// A field of a controller that comes and goes with the object's node: `Mirrored`, `Countdown`.
class ObjectMember {
public:
    ObjectMember(const ObjectMember&) = delete;
protected:
    explicit ObjectMember(ObjectController& owner) : mOwner(owner), mNext(std::exchange(owner.mMembers, this)) {}
    ~ObjectMember() = default;
    virtual void OnNode() {}       // called when the object has its node
    virtual void OnDisposing() {}  // called before the object loses its node
    bool IsEnding() const { return mOwner.mIsDisposing; }
    ObjectController& mOwner;
private:
    friend class ObjectController;
    ObjectMember* const mNext;
};

}  // namespace qd
