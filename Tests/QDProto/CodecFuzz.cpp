#include "QDProto/Framing.h"
#include "Tests/QDProto/AnyMessage.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

// The first byte chooses the type of message. A message that can be read must give the same bytes when it is written,
// read and written again.
FUZZ(ReadMessage) {
    const std::string_view input(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    const auto types = wire::MessageType::KnownTypes();
    AnyMessage first(types[input.empty() ? 0 : bytes[0] % types.size()]()),
        second(types[input.empty() ? 0 : bytes[0] % types.size()]());
    std::string once, twice;
    if (input.empty() || !first.Read(input.substr(1))) return;
    (void)first.Text();
    if (!first.Write(once) || !second.Read(once) || !second.Write(twice) || once != twice) std::abort();
}

// The first byte says how the others are cut into pieces. The result must be the same as for the whole input.
FUZZ(ReadFrames) {
    const std::string_view input(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    if (input.empty()) return;
    const auto read = [&](size_t piece) {
        FrameReader reader({1000, 5000});
        std::string all;
        for (size_t at = 1; at < input.size(); at += piece) {
            reader.Add(input.substr(at, piece));
            std::string_view message;
            for (FrameResult result; (result = reader.Next(bytes[0] & 1 ? Packing::FLAGGED : Packing::PLAIN, message))
                != FrameResult::INCOMPLETE;) {
                if (result == FrameResult::BROKEN) return all + "!";
                all.append(result == FrameResult::MESSAGE ? message : "dropped").append("|");
            }
        }
        return all;
    };
    if (read(1 + bytes[0] / 2) != read(input.size())) std::abort();
}

}  // namespace qd
