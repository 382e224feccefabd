/*
 * Refreshes the label of its own object whenever the key is set or the component is enabled.
 */
#include "Platform/Widgets/LocalizedText.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Label.h"

namespace qd {

DESCRIBE(LocalizedText)

void LocalizedText::SetKey(std::string_view value) {
    m_Key = value;
    Localize();
}

// Without a `FindText` handler, the label shows the key itself.
void LocalizedText::Localize() {
    if (auto* label = Object().Get<Label>()) label->SetText(Label::FindText ? Label::FindText(m_Key) : m_Key);
}

}  // namespace qd
