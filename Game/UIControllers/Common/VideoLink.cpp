#include "Lib/Core/WebService.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Opens the video about an event, a war or another activity. Its address is the value "video" at this
// component's path in the data tree.
class VideoLink : public ContextComponent {
    DESCRIBED(VideoLink, ContextComponent)
    METHOD(OnVideoClicked);
    DESCRIBED_END
public:
    void OnVideoClicked() {
        const std::string address = Context::Root().GetValueOrElse(FullContextPath() + ".video", "");
        if (!address.empty()) WebService::SpawnExternalUrl(address);
    }
};
DESCRIBE(VideoLink)

}  // namespace qd
