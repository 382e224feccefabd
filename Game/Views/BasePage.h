#pragma once
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

class BaseController;
class BaseObjectController;
class ObjectController;

// What the player has in their base, until there is a scene of it: resources, and each module with what it does.
class BasePage : public ZelBehaviour {
    DESCRIBED(BasePage, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Modules);
    DESCRIBED_END
    void SetBase(BaseController& base);
protected:
    void OnFrame() override;
private:
    void ResponseOnNewBaseObject(BaseObjectController&) { mHasChanged = true; }
    void ResponseOnObjectRemoved(ObjectController&) { mHasChanged = true; }
    void ListModules();
    WeakRef<BaseController> mBase;
    bool mHasChanged = false;                           // a whole base arrives in one frame
};

class BasePageModuleRow : public DynamicZelTableContextOnlyItem {
    DESCRIBED(BasePageModuleRow, DynamicZelTableContextOnlyItem)
    METHOD(OnUpgradeClick);
    METHOD(OnCancelClick);                              // what it is busy with
    DESCRIBED_END
public:
    void OnUpgradeClick();
    void OnCancelClick();
};

}  // namespace qd
