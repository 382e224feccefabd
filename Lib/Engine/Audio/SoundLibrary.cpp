#include "Lib/Engine/Audio/SoundLibrary.h"

namespace qd {

Ref<const AudioBankParams> SoundLibrary::GetBank(std::string_view name) {
    const bool isNew = !mBanks.contains(name);
    const AudioBankParams* bank = Get(mBanks, name, "Banks/");
    if (!isNew) return bank;
    if (!bank) return log.Error("Bank not found - ", name), nullptr;
    if (!bank->Category.empty()) bank->CategoryObject = GetCategory(bank->Category);
    if (!bank->Pool.empty()) bank->PoolObject = GetPool(bank->Pool);
    for (const AudioLookupParams& lookup : bank->Lookups) {
        lookup.EventObject = GetEvent(lookup.Event);
        if (lookup.EventObject) lookup.EventObject->BankObject = bank;
    }
    return bank;
}

bool SoundLibrary::HasEvent(std::string_view name) const {
    const auto found = mEvents.find(name);
    return found != mEvents.end() && found->second.Data();
}

}  // namespace qd
