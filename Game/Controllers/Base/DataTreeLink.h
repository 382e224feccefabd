#pragma once
#include "Game/Controllers/ObjectController.h"

namespace qd {

// Keeps a link to its owner in the data tree until another object replaces the link, or until the owner is disposed.
class DataTreeLink : ObjectMember {
public:
    DataTreeLink(ObjectController& owner, std::string_view otherwise) : ObjectMember(owner), mOtherwise(otherwise) {}
    void Set(std::string path) {  // `path` begins at the owner's node; "/objects.X" begins at the root
        mPath = std::move(path);
        mOwner.Node().SetItem(mPath, Self());
    }
    bool Release() {  // returns true if the link still led to the owner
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
