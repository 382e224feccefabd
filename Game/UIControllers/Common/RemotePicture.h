#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class Texture;

// Shows a picture from the web, such as a player's portrait, in the `TextureWidget` of the same object. Until it is
// loaded, the template's picture is shown. Only https addresses are used, and pictures that are too large are refused.
class RemotePicture : public ContextBindComponent {
    DESCRIBED(RemotePicture, ContextBindComponent)
public:
    // where the data tree has the address, such as "[image_link]"; empty if code calls `Show`
    FIELD(std::string, m_Address);
    DESCRIBED_END
    void Show(std::string_view address);  // if the address is empty, shows the template's picture again
    Event<bool> OnShown;                  // passes true when the picture is visible, and false if it doesn't exist
protected:
    std::string_view GetBindString() override { return m_Address; }
    void UpdateValue(Context& context) override;
private:
    void ResponseOnLoaded(Ref<Texture> picture, std::string_view address);
    void SetTexture(Ref<Texture> picture);
    std::string mAddress;
    Ref<Texture> mOwn;  // the template's picture
    bool mIsShown = false;
};

}  // namespace qd
