#pragma once
#include "Game/Controllers/ObjectController.h"

namespace qd {

// A place of the data tree that leads to an object, such as "type.instance" for its definition, until another object
// takes it or this one ends.
class LinkToSelf : ObjectMember {
public:
    LinkToSelf(ObjectController& owner, std::string_view otherwise) : ObjectMember(owner), mOtherwise(otherwise) {}
    void Set(std::string path) {  // from the object's node, or "/objects.X" from the root
        mPath = std::move(path);
        mOwner.Node().SetItem(mPath, Self());
    }
    bool Release() {  // true when it was still its own
        const std::string path = std::exchange(mPath, {});
        Context* node = mOwner.CurrentContext();
        if (path.empty() || !node || node->GetRawValue(path).Text() != Self()) return false;
        node->SetItem(path, mOtherwise);
        return true;
    }
private:
    void OnDisposing() override { Release(); }
    std::string Self() const { return ">!/" + mOwner.FullContextStr(); }
    const std::string_view mOtherwise;
    std::string mPath;
};

}  // namespace qd
