#include "Game/Controllers/ObjectController.h"

namespace qd {

class ObjectController::ContextBoundCallback : public Disposable, public IBindable {
public:
    ContextBoundCallback(
        ObjectController& owner, std::string_view path, std::string_view text, Ref<ContextCall> callback)
        : BindPath(path), BindString(text), mOwner(&owner), mCallback(std::move(callback)) {}

    void CreateBind();

    void UpdateBind() override {
        if (mOriginalBoundContext) mCallback->Process(*mOriginalBoundContext);
    }

    void RecreateBinds() override {
        CreateBind();
        UpdateBind();
    }

    void Dispose() override {
        Disposable::Dispose();
        Context::RemoveContextBinds(mBinds, *this);
        mOriginalBoundContext = nullptr;
    }

    const std::string BindPath, BindString;
private:
    WeakRef<ObjectController> mOwner;
    Ref<ContextCall> mCallback;
    Ref<Context> mOriginalBoundContext;
    BoundNodes mBinds;
};

void ObjectController::ContextBoundCallback::CreateBind() {
    Context::RemoveContextBinds(mBinds, *this);
    Context* parent = mOwner->CurrentContext();
    mOriginalBoundContext = parent && !BindPath.empty() ? parent->Exists(BindPath) : parent;
    if (mOriginalBoundContext) Context::SetContextBinds(mBinds, *this, parent, BindPath, BindString);
    else
        log.Error("Unable to bind as context path does not exist '", BindPath,
            "' (Owner Path: ", mOwner->FullContextStr(), ", Bind String: ", BindString, ", Callback: ", mCallback, ")");
}

void ObjectController::SetContext(std::string_view path) {
    mContextStr = path;
    mContext = Context::Root().Get(path);
    for (ObjectMember* member = mMembers; member; member = member->mNext) member->OnNode();
}

void ObjectController::Write(std::initializer_list<std::pair<std::string_view, ContextValue>> values) const {
    const Ref<Context> node = &Node();
    for (const auto& [key, value] : values)
        if (mContext) node->SetItem(key, value);
}

std::string ObjectController::GetContextMenuTag() const {
    return mContext ? mContext->GetValueOrElse("type.tag", "") : std::string();
}

bool ObjectController::HasAudioProperty(std::string_view key, std::string_view value) const {
    return mContext && mContext->Item(key).IsText() && mContext->Item(key).Text() == value;
}

void ObjectController::GetInfo(std::string& text) const {
    text += (mContext ? mContext->GetValueOrElse("type.type", "") : std::string()) + ":" + mId + "\n";
    text += "InternalBinds: " + ToText(mContextBinds.size()) + "\n";
}

void ObjectController::RegisterContextBind(
    std::string_view relativePath, std::string_view bindString, Ref<ContextCall> callback) {
    constexpr std::string_view KEY = "ERROR.ObjectController.RegisterContextBind";
    if (bindString.empty()) return log.Remote(KEY, "Requested to register a context bind for an empty string.");
    if (!callback || !mContext) {
        log.Error(TypeName(typeid(*this)), " unable to bind to relative path '", relativePath, "' for bind string '",
            bindString, "' as ", callback ? "current context" : "callback", " is null");
        return log.Remote(KEY, "Unable to create bind as ",
            callback ? "current context is null (Possibly this bind created before base.Init or after Dispose)."
                     : "callback is null");
    }
    ClearContextBind(relativePath, bindString);
    mContextBinds.push_back(New<ContextBoundCallback>(*this, relativePath, bindString, std::move(callback)));
    Ref(mContextBinds.back())->CreateBind();
}

void ObjectController::ClearContextBind(std::string_view relativePath, std::string_view bindString) {
    const auto found = std::ranges::find_if(mContextBinds,
        [&](const auto& bind) { return bind->BindPath == relativePath && bind->BindString == bindString; });
    if (found == mContextBinds.end()) return;
    (*found)->Dispose();
    mContextBinds.erase(found);
}

void ObjectController::ClearAllContextBinds() { SafeDispose(mContextBinds); }

void ObjectController::Dispose() {
    if (std::exchange(mIsDisposing, true)) return;  // an event handler may call this function again
    for (ObjectMember* member = mMembers; member; member = member->mNext) member->OnDisposing();
    OnDisposing.Raise(*this);
    ClearAllContextBinds();
    if (ShouldClearContextOnDispose() && mContext) Context::Root().ClearData(mContextStr);
    mContext = nullptr;
    mContextStr.clear();
    Disposable::Dispose();
    OnDisposed.Raise();
}

}  // namespace qd
