#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

static constexpr Logger registrationLog = Log::GetLoggerForClass<DialogRegistration>();

void DialogRegistration::Add(Ref<DialogPropertyLoader> loader) {
    const bool isNew = !Find(loader->RecordType());
    DebugUtils::Assert(isNew, "Two dialogs for one kind of record: ", loader->Tag);
    if (isNew) mRegisteredLoaders.push_back(std::move(loader));
}

DialogPropertyLoader* DialogRegistration::Find(std::type_index type) const {
    const auto found = std::ranges::find(
        mRegisteredLoaders, type, [](const Ref<DialogPropertyLoader>& loader) { return loader->RecordType(); });
    return found == mRegisteredLoaders.end() ? nullptr : found->Get();
}

DialogPropertyLoader* DialogRegistration::GetLoader(const DialogInitProperties& record) const {
    if (DialogPropertyLoader* exact = Find(typeid(record))) return exact;
    for (const Ref<DialogPropertyLoader>& loader : mRegisteredLoaders)
        if (loader->Takes(record)) return loader.Get();
    return nullptr;
}

// If anything fails, closes the dialog and passes null to `record`, so the caller doesn't wait forever.
void DialogPropertyLoader::OnDialogLoaded(SceneObject* object, Ref<DialogInitProperties> record) const {
    const Ref<DialogController> dialog = object ? Find(*object) : nullptr;
    bool isReady = false;
    try {
        if (dialog && record->TemplateReadyShouldContinueLoad()) {
            Init(*dialog, *record);
            isReady = !dialog->IsDisposed();
        }
    } catch (const std::exception& error) {
        registrationLog.Error("The dialog ", Tag, " can't be opened. ", error);
    }
    if (object && !dialog)
        registrationLog.Remote(
            "ERROR.DialogRegistration.OnDialogLoaded", "Unable to find the dialog's controller on its template: ", Tag);
    if (object && !isReady) object->Get<DialogController>()->Close();
    record->OnDialogLoaded(isReady ? dialog.Get() : nullptr);
}

}  // namespace qd
