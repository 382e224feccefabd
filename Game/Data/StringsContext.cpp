#include "Game/Data/StringsContext.h"
#include "Game/Data/DefinitionPack.h"
#include "Lib/Core/Data/SerializbleTypes.h"

namespace qd {

static const RecordRegistration<StringsContext> STRINGS_RECORD;

bool StringsContext::WriteKey(const ContextKey& key, ContextValue value) {
    return ContextMap::WriteKey(key, value.IsText() ? value : ContextValue());
}

void StringsContext::Serialize(Serializer& serializer) { DefinitionPack::SerializeTexts(*this, serializer); }

}  // namespace qd
