// The servers send text lines such as "pr,Ore,25". The tokens are separated by commas, and one token is a code, here
// "pr". A `LineTable` calls a method for each code. The tokens after the code become the method's parameters:
//     using Lines = LineTable<Shop>;
//     const Lines Shop::LINES{
//         {Lines::On<&Shop::SetPrice>("pr")},                  // "pr,Ore,25": void SetPrice(std::string_view resource, int price);
//         {Lines::On<&Shop::Close>("cl")},                     // "cl": bool Close(), whose result `Dispatch` returns
//     };
//     bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || Base::Dispatch(line); }
//
// `On<&Shop::SetOwner>("ow", 4)` ignores lines with fewer than four tokens. Without the 4, such lines throw `BadLine`.
//
// A parameter can be a text, a number, a bool, an enumeration, or any type with a `FromText`. A `std::optional` stays
// empty if its token is missing or invalid. A parameter of type `Tokens` receives the whole line. The types below have
// special meanings.
#pragma once
#include "Platform/Base/Text.h"
#include "Platform/Base/Value.h"
#include <optional>

namespace qd {

using Tokens = std::span<const std::string_view>;

// Receives all remaining tokens, with the commas between them.
struct RestOfLine {
    std::string Text;
};
struct SkippedToken {};
// Receives the second token of the line: the id of the object that the line is about.
struct LineSubject {
    std::string_view Id;
};

// Thrown if a line doesn't fit the parameters of its method. The code that receives the lines logs this and continues
// with the next line.
class BadLine : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

std::string JoinTokens(Tokens line, size_t first = 0);

class TokenReader {
public:
    TokenReader(Tokens line, size_t first) : mLine(line), mNext(first) {}
    template <class T> void Read(T& value) {
        if (mNext >= mLine.size()) Fail<T>("is missing");
        if (!FromText(mLine[mNext], value)) Fail<T>("can't be read");
        ++mNext;
    }
    template <class T> void Read(std::optional<T>& value) {
        T read{};
        if (mNext < mLine.size() && FromText(mLine[mNext], read)) value = std::move(read);
        ++mNext;
    }
    void Read(Tokens& line) { line = mLine; }
    void Read(RestOfLine& rest) { rest.Text = JoinTokens(mLine, std::exchange(mNext, mLine.size())); }
    void Read(SkippedToken&) { ++mNext; }
    void Read(LineSubject& subject) {
        if (mLine.size() < 2) Fail<LineSubject>("is missing");
        subject.Id = mLine[1];
        mNext = std::max<size_t>(mNext, 2);
    }
private:
    template <class T> [[noreturn]] void Fail(std::string_view problem) const { Fail(TypeName<T>(), problem); }
    [[noreturn]] void Fail(std::string_view expected, std::string_view problem) const;
    Tokens mLine;
    size_t mNext;
};

template <class T> class LineTable {
public:
    struct Row {
        std::string_view Code;
        bool (*Call)(T& target, TokenReader& line);
        size_t Least = 0;  // lines with fewer tokens are ignored
    };
    // `codeAt` is the index of the code among the line's tokens.
    LineTable(std::initializer_list<Row> rows, size_t codeAt = 0) : mRows(rows), mCodeAt(codeAt) {}

    template <auto M> static constexpr Row On(std::string_view code, size_t least = 0) {
        return {code, &Call<M>, least};
    }

    // True if there is a method for the line. Throws `BadLine`, without calling the method, if a token is invalid.
    bool Dispatch(T& target, Tokens line) const {
        if (line.size() <= mCodeAt) return false;
        const std::string_view code = line[mCodeAt];
        // Comparing the length and the first letter first is fast and excludes most rows.
        const auto row = std::ranges::find_if(mRows, [code](const Row& row) {
            return row.Code.size() == code.size() && row.Code[0] == code[0] && row.Code == code;
        });
        if (row == mRows.end() || line.size() < row->Least) return false;
        TokenReader reader(line, mCodeAt + 1);
        return row->Call(target, reader);
    }
private:
    template <auto M> static bool Call(T& target, TokenReader& line) {
        constexpr auto called = M;  // with `M` itself in the lambda, g++ 12 reports an error for private methods
        return [&]<class... P>(std::tuple<P...>*) {
            std::tuple<std::decay_t<P>...> values;
            std::apply([&](auto&... value) { (line.Read(value), ...); }, values);
            return std::apply(
                [&](auto&... value) {
                    if constexpr (std::is_void_v<decltype((target.*called)(value...))>)
                        return (target.*called)(value...), true;
                    else return (target.*called)(value...);
                },
                values);
        }(static_cast<ParametersOf<M>*>(nullptr));
    }
    std::vector<Row> mRows;
    size_t mCodeAt;
};

// Calls a method for each property that a server sets: `On<&Ship::SetHealth>("health")` calls `void SetHealth(float
// value)`. "slot*" stands for all names that begin with "slot", and "*_level" for all that end with "_level". In these
// two cases the method receives the name as its first parameter.
template <class T> class PropertyTable {
public:
    struct Row {
        std::string_view Name;
        bool (*Call)(T& target, std::string_view name, const Value& value);
    };
    PropertyTable(std::initializer_list<Row> rows) : mRows(rows) {}

    template <auto M> static constexpr Row On(std::string_view name) { return {name, &Call<M>}; }

    // True if there is a method for the property. If there are several, all are called. Throws `BadLine` if the value
    // has the wrong type.
    bool Dispatch(T& target, std::string_view name, const Value& value) const {
        bool isTaken = false;
        for (const Row& row : mRows) {
            if (!Fits(row.Name, name)) continue;
            isTaken = true;
            if (!row.Call(target, name, value))
                throw BadLine("the value of \"" + std::string(name) + "\" can't be read: " + ToText(value));
        }
        return isTaken;
    }
private:
    static bool Fits(std::string_view pattern, std::string_view name) {
        if (pattern.ends_with('*')) return name.starts_with(pattern.substr(0, pattern.size() - 1));
        if (pattern.starts_with('*')) return name.ends_with(pattern.substr(1));
        return pattern == name;
    }
    template <auto M> static bool Call(T& target, std::string_view name, const Value& value) {
        constexpr auto called = M;
        using Parameters = ParametersOf<M>;
        constexpr size_t COUNT = std::tuple_size_v<Parameters>;
        static_assert(COUNT <= 2, "a property's method takes nothing, the value, or name and value");
        if constexpr (COUNT == 0) return (target.*called)(), true;
        else {
            std::decay_t<std::tuple_element_t<COUNT - 1, Parameters>> read{};
            if constexpr (std::same_as<decltype(read), Value>) read = value;
            else if (!value.Read(read)) return false;
            if constexpr (COUNT == 1) (target.*called)(read);
            else (target.*called)(name, read);
            return true;
        }
    }
    std::vector<Row> mRows;
};

}  // namespace qd
