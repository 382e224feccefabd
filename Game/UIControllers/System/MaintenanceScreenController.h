#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

// The page that is shown during a maintenance. It says how long the maintenance will last, and where to read more.
class MaintenanceScreenController : public ZelBehaviour {
    DESCRIBED(MaintenanceScreenController, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Label>, m_MainTitleLabel);
    REQUIRED_FIELD(WeakRef<Label>, m_StartTimeLabel);
    REQUIRED_FIELD(WeakRef<Label>, m_EndTimeLabel);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_MoreInformationSceneObject);
    FIELD(WeakRef<SceneObject>, m_ClickForMoreLabel_Mouse);
    FIELD(WeakRef<SceneObject>, m_ClickForMoreLabel_Touch);
    FIELD(WeakRef<TextureWidget>, m_BackgroundTexture);
    FIELD(WeakRef<SceneObject>, m_FacebookButton);
    FIELD(WeakRef<SceneObject>, m_TwitterButton);
    FIELD(WeakRef<SceneObject>, m_ZelmoraButton);
    METHOD(OnMoreInformationClicked);
    METHOD(OnFacebookClicked);
    METHOD(OnTwitterClicked);
    METHOD(OnZelmoraClicked);
    DESCRIBED_END

    void Init(std::string_view type, std::string_view start, std::string_view end, std::string_view moreInformationUrl);
    static std::string ParseIntoUrl(std::string_view link);  // adds "https://" if the link doesn't begin with it

    void OnMoreInformationClicked();
    void OnFacebookClicked();
    void OnTwitterClicked();
    void OnZelmoraClicked();
protected:
    void OnCreated() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MaintenanceScreenController>();
    std::string mMoreInformationUrl;
};

}  // namespace qd
