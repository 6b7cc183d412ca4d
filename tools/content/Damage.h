#pragma once
#include <cstdint>

/// Damages files of content/ one at a time, in a copy: a word is misspelt, the end is missing, or the whole file.
/// Prints each damage of which the content check says nothing, and answers how many there were.
int DamageContent(int count, std::uint32_t seed);
