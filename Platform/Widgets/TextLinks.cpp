#include "Platform/Widgets/TextLinks.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(TextLinks)

void TextLinks::OnClick() {
    auto* label = Object().Get<Label>();
    if (!label) return;
    // A copy, since a handler may change the text.
    const std::string name(label->SpanAt(Pointer::Shared().LastHit().Point));
    if (name.empty()) return;
    OnLinkClicked.Raise(name);
    m_OnLink.Raise(name);
}

}  // namespace qd
