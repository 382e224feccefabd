// Describes the fields and methods of a class that content can set and call. The class's header includes this file. Its
// source file includes `TypeInfo.h` and adds `DESCRIBE(ScoreRow)`, or `DESCRIBE_RECORD` for a simple struct.
//
//     DESCRIBED(ScoreRow, Component)
//     FIELD(float, m_FadeTime) = 0.5f;         declares a field and describes it
//     REQUIRED_FIELD(WeakRef<Label>, mLabel);  content must set this reference
//     METHOD(OnRowClicked);                    describes a method that is declared below; it mustn't be overloaded
//     DESCRIBED_END
#pragma once

namespace qd {
struct TypeInfo;
template <class Class> struct MembersOf;
template <int LINE> struct AtLine {};
template <class Class, class Base> struct RootOf {
    using Type = typename Base::TypeRoot;
};
template <class Class> struct RootOf<Class, void> {
    using Type = Class;
};
}  // namespace qd

// Each described member declares a function `MemberAt`, whose first parameter stands for the member's line. To find all
// members, `MembersOf` tries every line of the class.
#define DESCRIBED_PART(Class, BaseClass)                          \
    using Self = Class;                                           \
    using TypeBase = BaseClass;                                   \
    using TypeRoot = typename qd::RootOf<Class, BaseClass>::Type; \
    static const qd::TypeInfo& StaticType();                      \
    template <class> friend struct qd::MembersOf;                 \
    static constexpr int FIRST_LINE = __LINE__;                   \
    static void MemberAt();
#define DESCRIBED(Class, BaseClass)                                           \
public:                                                                       \
    DESCRIBED_PART(Class, BaseClass)                                          \
    const qd::TypeInfo& GetTypeInfo() const override { return StaticType(); } \
private:
#define DESCRIBED_RECORD(Class) DESCRIBED_PART(Class, void)
#define DESCRIBED_END static constexpr int LAST_LINE = __LINE__;
#define FIELD(type, name)                                                              \
    template <class Make> static constexpr auto MemberAt(qd::AtLine<__LINE__>, Make) { \
        return Make::template Field<&Self::name>(#name);                               \
    }                                                                                  \
    type name
#define REQUIRED_FIELD(type, name)                                                     \
    template <class Make> static constexpr auto MemberAt(qd::AtLine<__LINE__>, Make) { \
        return Make::template Field<&Self::name>(#name, true);                         \
    }                                                                                  \
    type name
#define METHOD(name)                                                                   \
    template <class Make> static constexpr auto MemberAt(qd::AtLine<__LINE__>, Make) { \
        return Make::template Method<&Self::name>(#name);                              \
    }                                                                                  \
    static_assert(true)
