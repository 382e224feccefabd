#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

// A class of objects of which the server must not name the same one twice.
class IErrorOnRecreate {
protected:
    virtual ~IErrorOnRecreate() = default;
};

// Mirrors one object of a server into its node of the data tree, where views and dialogs find it. Its scope makes it, knows it by
// its id, and forgets it once it is disposed. Main thread; any callback may dispose it.
class ObjectController : public Disposable {
public:
    // Told once, to the picture that shows the object.
    enum class MessageForView {
        Selected, WeaponFire, WeaponWarmup, WeaponAfter, OnShieldDeathWeaponWarmup, OnHealthWeaponWarmup, OnDeath, OnDamaged, MoveStart, MoveTurn,
        MoveStop, CollectCargo, CargoFull, AsteroidDisposed, ShieldDestroyed, ShieldRecharged, StasisDebuff
    };
    using ContextCall = CallWith<Context&>;

    const std::string& Id() const { return mId; }
    const std::string& Kind() const { return mKind; }
    Context* CurrentContext() const { return mContext.Get(); }          // none before `SetContext` and after `Dispose`
    const std::string& FullContextStr() const { return mContextStr; }

    virtual bool ShouldClearContextOnDispose() const { return true; }
    virtual std::string GetContextMenuTag() const;
    // A line of the server to this object: true when it was taken. Throws `BadLine` for one that can't be read.
    virtual bool Dispatch(Tokens /*line*/) { return false; }
    virtual std::string_view GetCurrentContextMenuState() const { return "normal"; }
    virtual void TriggerContextMenuStateChange() { OnContextMenuStateChange.Raise(); }
    virtual bool HasAudioProperty(std::string_view key, std::string_view value) const;
    virtual void GetInfo(std::string& text) const;      // for developers
    void OnMessageForViewRecieved(MessageForView message) { OnMessageForView.Raise(message, *this); }

    // Calls when a value changes that a place in `bindString` names, below `relativePath`, with the container there. An equal
    // bind is replaced.
    void RegisterContextBind(std::string_view relativePath, std::string_view bindString, Ref<ContextCall> callback);
    void ClearContextBind(std::string_view relativePath, std::string_view bindString);
    void ClearAllContextBinds();

    void Dispose() override;

    Event<> OnDisposed;
    Event<ObjectController&> OnDisposing;               // its node is still there
    Event<> OnContextMenuStateChange;
    Event<MessageForView, ObjectController&> OnMessageForView;

protected:
    void SetContext(std::string_view path);             // first of all
private:
    friend class GameController;
    class ContextBoundCallback;
    static constexpr Logger log = Log::GetLoggerForClass<ObjectController>();
    std::string mId, mKind, mContextStr;
    Ref<Context> mContext;
    std::vector<Ref<ContextBoundCallback>> mContextBinds;
    bool mIsDisposing = false;
};

}  // namespace qd
