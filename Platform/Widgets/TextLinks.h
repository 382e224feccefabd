#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

// Reports when the player clicks a link in its object's label. Links are written as [url=name]…[/url].
class TextLinks : public Component {
    DESCRIBED(TextLinks, Component)
    FIELD(TemplateEvent, m_OnLink);  // its parameter is the link's name
    METHOD(OnClick);
    DESCRIBED_END
public:
    void OnClick();
    Event<std::string_view> OnLinkClicked;
};

}  // namespace qd
