#include "Platform/Assets/Bundle.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(ReadBundle) {
    const Ref<Bundle> bundle = Bundle::Open(std::string(bytes.begin(), bytes.end()));
    if (!bundle) return;
    for (const std::string& name : bundle->Names()) {
        std::string file;
        const bool isRead = bundle->Read(name, file);
        EXPECT_TRUE(isRead || file.empty()) << "half of a file was given";
    }
}

}  // namespace qd
