#pragma once
#include "Game/Controllers/ObjectController.h"

namespace qd {

// A value of an object that is also written to the data tree, to a key of the object's node. Setting the old value
// again raises no event.
//
//     Mirrored<int> Level{*this, "level"};
//     Level.Set(3);
template <class T> class Mirrored : ObjectMember {
public:
    Mirrored(ObjectController& owner, std::string_view key, T value = T())
        : ObjectMember(owner), mKey(key), mValue(std::move(value)) {}
    const T& Get() const { return mValue; }
    bool Set(T value) {  // returns whether the value has changed
        if (value == mValue) return false;
        mValue = std::move(value);
        OnNode();
        OnChanged.Raise(mValue);
        return true;
    }
    Event<const T&> OnChanged;
private:
    void OnNode() override {
        Context* node = mOwner.CurrentContext();
        if (!node) return;
        if constexpr (std::same_as<T, std::string>) node->SetPlainText(mKey, mValue);
        else if constexpr (std::same_as<T, bool>) node->SetItem(mKey, mValue ? 1 : 0);
        else node->SetItem(mKey, mValue);
    }
    const ContextPath mKey;
    T mValue;
};

}  // namespace qd
