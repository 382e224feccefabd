#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A part below that widget, as large as it unless the part has anchors of its own.
SceneObject& AddFilling(SceneObject& place, const Template& content);

// Fills its widget when that is shown for the first time, so that what is heavy waits until then. Derive from it to set
// up what was made.
class WidgetTemplateLoader : public ZelBehaviour {
    DESCRIBED(WidgetTemplateLoader, ZelBehaviour)
public:
    FIELD(TemplateRef, m_Template);
    DESCRIBED_END
    Event<SceneObject&> OnTemplateLoaded;
protected:
    void OnCreated() override;
    virtual void OnTemplateInstantiated(SceneObject& made) { OnTemplateLoaded.Raise(made); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<WidgetTemplateLoader>();
};

}  // namespace qd
