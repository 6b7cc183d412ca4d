/*
 * Writes a path as text: a summary line, then one line per step, counted from 0.
 */
#include "rules/map/Path.h"

#include <fmt/format.h>

namespace battle {

std::string Path::ToString() const {
    std::string text = fmt::format("Exist:{} Achived:{} Length:{}", Exist(), Achieved, Points.size());
    for (std::size_t i = 0; i < Points.size(); ++i) text += fmt::format("\n{}:{}", i, Points[i].ToString());
    return text;
}

}   // namespace battle
