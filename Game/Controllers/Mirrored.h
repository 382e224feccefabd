#pragma once
#include "Game/Controllers/ObjectController.h"

namespace qd {

// A value of an object that the data tree has under a key of the object's node. Setting what it is already tells nobody.
//
//     Mirrored<int> Level{*this, "level"};     // in Init: Level.Write();
//     Level.Set(3);
template <class T> class Mirrored {
public:
    Mirrored(ObjectController& owner, std::string_view key, T value = T()) : mOwner(owner), mKey(key), mValue(std::move(value)) {}
    Mirrored(const Mirrored&) = delete;
    const T& Get() const { return mValue; }
    bool Set(T value) {                                 // true when it changed
        if (value == mValue) return false;
        mValue = std::move(value);
        Write();
        OnChanged.Raise(mValue);
        return true;
    }
    void Write() const {                                // the first value, once the object has its node
        Context* node = mOwner.CurrentContext();
        if (!node) return;
        if constexpr (std::same_as<T, std::string>) node->SetPlainText(mKey, mValue);
        else if constexpr (std::same_as<T, bool>) node->SetItem(mKey, mValue ? 1 : 0);
        else node->SetItem(mKey, mValue);
    }
    Event<const T&> OnChanged;
private:
    ObjectController& mOwner;
    const ContextPath mKey;
    T mValue;
};

}  // namespace qd
