#pragma once
#include "Platform/Scene/Component.h"

namespace qd {

// Sets the label on its object to the text for a key, as `Label::FindText` returns it at that moment.
class LocalizedText : public Component {
    DESCRIBED(LocalizedText, Component)
    FIELD(std::string, m_Key);
    METHOD(Localize);
    DESCRIBED_END
public:
    void SetKey(std::string_view value);
    void Localize();
private:
    void OnEnabled() override { Localize(); }
};

}  // namespace qd
