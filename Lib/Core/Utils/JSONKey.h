#pragma once
#include "Platform/Base/Describe.h"

// A described field that the services call by another name: `JSON_FIELD("i", std::string, shipType);`
#define JSON_FIELD(key, type, name)                                                    \
    template <class Make> static constexpr auto MemberAt(qd::AtLine<__LINE__>, Make) { \
        return Make::template Field<&Self::name>(key);                                 \
    }                                                                                  \
    type name
