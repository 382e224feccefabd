// What takes seconds to make and is the same for everybody: pictures that were drawn, sounds that were played. Each is
// found by the digest of its sources, in the project (`Content/Finished`) or beside this machine's compiler cache.
#pragma once
#include "Platform/Images/Image.h"
#include <string>
#include <string_view>

namespace qd::finished {

// Where the project keeps finished files. Without it, only this machine keeps them. Call it before the first build.
void SetProjectFolder(const std::string& sourceFolder);

// Any thread.
[[nodiscard]] bool Find(const std::string& name, std::string& bytes);
// For what is large and quickly made: the project never takes it.
[[nodiscard]] bool FindOnMachine(const std::string& name, std::string& bytes);
void Keep(const std::string& name, const std::string& bytes);

// The same for pictures, which are kept small: colours lose a little, transparency nothing. `KeepPicture` gives `image`
// the same loss, so that whoever has drawn it sees what all others will find.
[[nodiscard]] bool FindPicture(const std::string& digest, Image& image);
void KeepPicture(const std::string& digest, Image& image);

// A picture in the form in which it is kept. Transparent pixels lose their colour, unless the fourth channel may be
// something else than opacity.
std::string PackPicture(const Image& image, FourthChannel fourth = FourthChannel::OPACITY);

// How much of what was asked for since the start isn't in the project.
int CountMissing();
// Takes all of it into the project and removes what nobody has asked for. Answers what went wrong.
[[nodiscard]] std::string StoreInProject();

// The machine's own folder.
std::string KeptFolder();

}  // namespace qd::finished
