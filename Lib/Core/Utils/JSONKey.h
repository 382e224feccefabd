#pragma once
#include "Platform/Base/Describe.h"

// Declares a field that has another name in JSON texts: `JSON_FIELD("i", std::string, shipType);`
#define JSON_FIELD(key, type, name)                                                    \
    template <class Make> static constexpr auto MemberAt(qd::AtLine<__LINE__>, Make) { \
        return Make::template Field<&Self::name>(key);                                 \
    }                                                                                  \
    type name
