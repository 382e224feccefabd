#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

static constexpr Logger registrationLog = Log::GetLoggerForClass<DialogRegistration>();

void DialogRegistration::Add(Ref<DialogPropertyLoader> loader) {
    const bool isNew = !Find(loader->RecordType());
    DebugUtils::Assert(isNew, "Two dialogs for one kind of record: ", loader->Tag);
    if (isNew) mRegisteredLoaders.push_back(std::move(loader));
}
DialogPropertyLoader* DialogRegistration::Find(std::type_index type) const {
    const auto found = std::ranges::find(mRegisteredLoaders, type, [](const Ref<DialogPropertyLoader>& loader) { return loader->RecordType(); });
    return found == mRegisteredLoaders.end() ? nullptr : found->Get();
}
DialogPropertyLoader* DialogRegistration::GetLoader(const DialogInitProperties& record) const {
    if (DialogPropertyLoader* exact = Find(typeid(record))) return exact;
    for (const Ref<DialogPropertyLoader>& loader : mRegisteredLoaders)
        if (loader->Takes(record)) return loader.Get();
    return nullptr;
}
void DialogRegistration::ReportMissing(std::string_view dialogType, const std::string& path) {
    registrationLog.Remote("ERROR.DialogRegistration.OnDialogLoaded", "Unable to find dialog controller of type ", dialogType, " on template: ", path);
}

}  // namespace qd
