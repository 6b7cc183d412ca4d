#pragma once
#include <string>
#include <vector>

namespace view {

/// What was heard, left and right in turn, at platform::Wave::kRate.
using Recording = std::vector<float>;

/// As a sound file that any player opens.
void SaveWav(const Recording& sound, const std::string& path);
/// Reads what SaveWav has written.
Recording ReadWav(const std::string& path);

}   // namespace view
