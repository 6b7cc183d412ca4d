#pragma once

namespace app {

/// For the `catch` around a program that could not begin, whose own crash reporter is gone or was never made. It leaves
/// a report in the same folder, and tells the player in a box what is wrong, if there is a display for one.
void ReportFailedStart() noexcept;

}   // namespace app
