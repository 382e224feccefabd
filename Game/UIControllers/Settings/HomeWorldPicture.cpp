#include "Game/Doors/Maps.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/Component.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

// Shows a picture of the planet on which the player's base is, or the template's picture if there is none for this kind
// of planet.
class HomeWorldPicture : public Component {
    DESCRIBED(HomeWorldPicture, Component)
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    FIELD(std::string, m_Names);  // the first part of the pictures' paths; the second part is the kind of planet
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
