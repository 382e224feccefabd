#pragma once
#include "Platform/Scene/Component.h"

namespace qd {

// Sets the text of its object's label to the text that `Label::FindText` returns for the key.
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
