#include "Game/Doors/Maps.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/Component.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

// The world over which the player's base stands, as maps show it. The template's own picture stays for a kind that has
// none.
class HomeWorldPicture : public Component {
    DESCRIBED(HomeWorldPicture, Component)
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    FIELD(std::string, m_Names);  // the path of the pictures, up to the kind of world
    DESCRIBED_END
protected:
    void OnCreated() override {
        const Context* world = doors::Maps::HomePlanetType();
        const std::string kind = world ? world->GetValueOrElse("meshPlanet", "") : "", file = m_Names + kind + ".png";
        if (!kind.empty() && Assets::Has(file, TEXTURE_KIND))
            m_Picture->SetTexture(Ref(dynamic_cast<Texture*>(Assets::LoadNow(file, TEXTURE_KIND).Get())));
    }
};
DESCRIBE(HomeWorldPicture)

}  // namespace qd
