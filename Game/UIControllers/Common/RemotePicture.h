#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class Texture;

// Shows a picture from the web on the `TextureWidget` beside it: players' portraits, news, offers. What the template
// shows stays until it has come, and if it never does. Addresses are https; large files and pictures are refused. One
// that is shown somewhere is asked for once.
class RemotePicture : public ContextBindComponent {
    DESCRIBED(RemotePicture, ContextBindComponent)
public:
    FIELD(std::string, m_Address);  // "[image_link]"; empty where code calls `Show`
    DESCRIBED_END
    void Show(std::string_view address);  // empty: the template's own again
    Event<bool> OnShown;                  // false: there is none
protected:
    std::string_view GetBindString() override { return m_Address; }
    void UpdateValue(Context& context) override;
private:
    void ResponseOnLoaded(Ref<Texture> picture, std::string_view address);
    void SetTexture(Ref<Texture> picture);
    std::string mAddress;
    Ref<Texture> mOwn;  // the template's
    bool mIsShown = false;
};

}  // namespace qd
