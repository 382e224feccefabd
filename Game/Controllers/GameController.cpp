#include "Game/Controllers/GameController.h"

namespace qd {

ObjectController* GameController::Create(std::string_view id, std::string_view kind) {
    DebugUtils::Assert(!id.empty(), "Unable to create an object controller for a null id");
    const auto registered = mKinds.find(kind);
    const Creator& creator = registered == mKinds.end() ? mDefaultKind : registered->second;
    if (!creator.Make) {
        log.Error(ControllerTypeName(), ": nothing mirrors objects of kind ", kind);
        return nullptr;
    }
    const Ref<ObjectController> object = creator.Make();
    if (Ref<ObjectController> present = FindObj(id)) {
        log.Warn(ControllerTypeName(), ": Instance ID already exists: ", id);
        if (dynamic_cast<IErrorOnRecreate*>(present.Get()))
            log.Remote("ERROR.GameController.Create", "Unexpected re-creation of instance. Kind: ", kind, ", Type: ", TypeName(typeid(*present)));
        Replace(std::move(present));
    }
    if (creator.Has == Instances::ONE)
        for (const auto& present : std::vector(mAllObjects.rbegin(), mAllObjects.rend()))
            if (typeid(*present) == *creator.Type) Replace(present);
    object->mId = id;
    object->mKind = kind;
    mObjects.insert_or_assign(object->mId, object);
    mAllObjects.push_back(object);
    object->OnDisposing.Add<&GameController::OnObjectDisposing>(this);
    return object.Get();
}

void GameController::Forget(ObjectController& object) {
    if (const auto found = mObjects.find(object.Id()); found != mObjects.end() && found->second.Get() == &object) mObjects.erase(found);
    std::erase_if(mAllObjects, [&](const auto& held) { return held.Get() == &object; });
}
void GameController::Replace(Ref<ObjectController> object) {
    object->OnDisposing.Remove<&GameController::OnObjectDisposing>(this);
    object->Dispose();
    Forget(*object);
}
void GameController::OnObjectDisposing(ObjectController& object) {
    const Ref<ObjectController> held = &object;
    Forget(object);
    OnObjectRemoved.Raise(object);
}

bool GameController::DispatchToObject(std::string_view id, Tokens line) {
    ObjectController* object = FindObj(id);
    return object && object->Dispatch(line);
}

void GameController::DisposeObjects() {
    const std::vector<Ref<ObjectController>> objects = mAllObjects;
    for (const auto& object : objects) object->OnDisposing.Remove<&GameController::OnObjectDisposing>(this);
    for (const auto& object : objects) object->Dispose();
    std::erase_if(mObjects, [](const auto& held) { return held.second->IsDisposed(); });        // what a handler made meanwhile stays
    std::erase_if(mAllObjects, [](const auto& held) { return held->IsDisposed(); });
}
void GameController::Clear() {
    OnClear.Raise();
    DisposeObjects();
}
void GameController::Dispose() {
    if (std::exchange(mIsDisposing, true)) return;
    OnDisposed.Raise();
    DisposeObjects();
    Disposable::Dispose();
}

}  // namespace qd
