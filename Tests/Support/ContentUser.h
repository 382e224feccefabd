#pragma once
#include "Lib/Core/Data/DataManager.h"

namespace qd {

// Requests content and records the answers: the content of a text, "asset", or "no" with the address.
struct ContentUser : Disposable {
    void OnLoaded(Ref<ZelObject> asset) {
        const auto* bytes = dynamic_cast<BytesAsset*>(asset.Get());
        const char* other = asset ? "asset " : "nothing ";
        Heard += bytes ? bytes->Bytes + " " : other;
        Last = asset;
        if (!AsksAgain.empty()) Ask(std::exchange(AsksAgain, {}));
        if (Throws) throw std::runtime_error("a fault in a dialog");
    }
    void OnError(std::string_view url) {
        Heard += "no " + std::string(url) + " ";
        ++Errors;
        if (!AsksAgain.empty()) Ask(std::exchange(AsksAgain, {}));
    }
    void Ask(const std::string& url) {
        DataManager::Inst().Load(url, DataManager::LoadedCall::Make<&ContentUser::OnLoaded>(this),
            DataManager::ErrorCall::Make<&ContentUser::OnError>(this));
    }
    std::string Heard, AsksAgain;  // `AsksAgain` is requested while the next answer is handled
    Ref<ZelObject> Last;
    bool Throws = false;
    int Errors = 0;
};

}  // namespace qd
