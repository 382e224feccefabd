#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"

namespace qd {

// Points a path component at the first element of a list for which all conditions hold, and shows whether there is one.
class ContextConditionalListSetPath : public ContextKeysComponent {
    DESCRIBED(ContextConditionalListSetPath, ContextKeysComponent)
public:
    FIELD(std::vector<std::string>, m_CompiledConditions);              // by name, seen from an element
    FIELD(WeakRef<ContextPathComponent>, m_TargetPath);
    FIELD(bool, m_SetFullPath) = false;                 // from the root; else the index alone, below the target's own path
    FIELD(std::string, m_DefaultPath);                  // for none; empty: the target stays
    FIELD(std::vector<WeakRef<ZelObject>>, m_EnableWhenFound);
    FIELD(std::vector<WeakRef<ZelObject>>, m_DisableWhenFound);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ContextConditionalListSetPath>();
    std::string mBindString;
    bool mCurrentlyUpdating = false;
};

}  // namespace qd
