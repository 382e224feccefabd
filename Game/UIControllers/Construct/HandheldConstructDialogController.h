#pragma once
#include "Game/UIControllers/Common/Cards/ScrollingCardDialogController.h"

namespace qd {

class Context;

// What the player can build, a card for each: what is being built now comes first.
class HandheldConstructDialogController : public ScrollingCardDialogController {
    DESCRIBED(HandheldConstructDialogController, ScrollingCardDialogController)
    DESCRIBED_END
public:
    static void Open();
    static std::vector<std::string> ModuleList();       // "/objects.TYPE"
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void ResponseOnCombat(bool isAttacked) { if (isAttacked) CloseAll(); }
    void ResponseOnConstruction() { mHasChanged = true; }
    bool mHasChanged = true;
};

class HandheldConstructItemCard : public ScrollingCardController {
    DESCRIBED(HandheldConstructItemCard, ScrollingCardController)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ConstructItem);              // what it costs, and the button
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ConstructProcess);           // in its place while one is being built
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Build);
    METHOD(OnConstructModuleClick);
    DESCRIBED_END
public:
    void OnConstructModuleClick();
protected:
    void Init() override;
    void OnFrame() override;
private:
    const Context* Definition() const;
    void Refresh();
    std::string Type() const;
};

}  // namespace qd
