// Keeps files that take seconds to make and are the same for everybody: drawn pictures and rendered sounds. The name of
// each is the digest of its sources. They lie in the project (`Content/BuildCache`) or beside this machine's compiler
// cache.
#pragma once
#include "Platform/Images/Image.h"
#include <string>
#include <string_view>

namespace qd::buildcache {

// Without a project folder only this machine's cache is used. Call it before the first build.
void SetProjectFolder(const std::string& sourceFolder);

// Finds a file in the project or on this machine. Any thread may call it.
[[nodiscard]] bool Find(const std::string& name, std::string& bytes);
// Looks in this machine's cache alone: for large files that are made quickly, which the project doesn't keep.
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
[[nodiscard]] std::string SaveInProject();

}  // namespace qd::buildcache
