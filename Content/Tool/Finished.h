// Keeps files that take seconds to make and are the same for everybody: drawn pictures and played sounds. Each is found
// by the digest of its sources, in the project (`Content/Finished`) or beside this machine's compiler cache.
#pragma once
#include "Platform/Images/Image.h"
#include <string>
#include <string_view>

namespace qd::finished {

// Where the project keeps finished files. Without it, only this machine keeps them. Call it before the first build.
void SetProjectFolder(const std::string& sourceFolder);

// Finds a file in the project or on this machine. Any thread may call it.
[[nodiscard]] bool Find(const std::string& name, std::string& bytes);
// Finds a file on this machine alone: for large files that are made quickly, which the project never stores.
[[nodiscard]] bool FindOnMachine(const std::string& name, std::string& bytes);
void Keep(const std::string& name, const std::string& bytes);

// The same for pictures. To keep them small, colours lose a little quality, transparency nothing. `KeepPicture` gives
// `image` the same loss, so that whoever has drawn it sees what all others will find.
[[nodiscard]] bool FindPicture(const std::string& digest, Image& image);
void KeepPicture(const std::string& digest, Image& image);

// A picture in the form in which it is kept. Transparent pixels lose their colour, unless the fourth channel may be
// something else than opacity.
std::string PackPicture(const Image& image, FourthChannel fourth = FourthChannel::OPACITY);

// How many of the files that were asked for since the start aren't in the project.
int CountMissing();
// Copies those files into the project, and removes those from it that nobody has asked for. Returns what went wrong.
[[nodiscard]] std::string StoreInProject();

// The folder in which this machine keeps finished files.
std::string KeptFolder();

}  // namespace qd::finished
