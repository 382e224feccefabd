#include "Lib/Engine/Graphics/DisplayParams.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(AtlasParams)
DESCRIBE_RECORD(BitmapParams)
DESCRIBE_RECORD(ModuleDisplayOffset)
DESCRIBE_RECORD(FrameBitmapParams)
DESCRIBE_RECORD(DisplayParams)
DESCRIBE_RECORD(ContainerElementParams)
DESCRIBE_RECORD(ContainerParams)
DESCRIBE_RECORD(TextParamsData)

Vector2 FrameBitmapParams::GetModuleDisplayOffset(std::string_view parentEntityType) const {
    if (parentEntityType.empty()) return {};
    for (const ModuleDisplayOffset& entry : moduleDisplayOffsets) {
        const std::string_view kind = entry.moduleType;
        const bool isBeginning = kind.ends_with("_*");
        if (EqualIgnoringCase(kind, parentEntityType)) return entry.offset;
        if (isBeginning
            && EqualIgnoringCase(kind.substr(0, kind.size() - 2), parentEntityType.substr(0, kind.size() - 2)))
            return entry.offset;
    }
    return {};
}

}  // namespace qd
