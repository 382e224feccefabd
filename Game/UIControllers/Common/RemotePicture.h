#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class Texture;

// Shows a picture from the web, such as a player's portrait, on the `TextureWidget` beside it. The template's picture
// is shown until the other one is loaded. Only https addresses are used, and large files and pictures are refused. A
// picture that is shown somewhere is requested only once.
class RemotePicture : public ContextBindComponent {
    DESCRIBED(RemotePicture, ContextBindComponent)
public:
    FIELD(std::string, m_Address);  // such as "[image_link]"; empty if code calls `Show`
    DESCRIBED_END
    void Show(std::string_view address);  // an empty address shows the template's picture again
    Event<bool> OnShown;  // raised with true when the picture is shown, and with false if it doesn't exist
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
