#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

// Reports which part of the label on its object was clicked, by the name in its [url=name]…[/url].
class TextLinks : public Component {
    DESCRIBED(TextLinks, Component)
    FIELD(TemplateEvent, m_OnLink);  // called with the name
    METHOD(OnClick);
    DESCRIBED_END
public:
    void OnClick();
    Event<std::string_view> OnLinkClicked;
};

}  // namespace qd
