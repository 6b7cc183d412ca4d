#pragma once

namespace app {

/// For the `catch` around a program that could not begin, whose own crash reporter is gone or was never made. It leaves
/// a report in the same folder, and tells the player what he can do about it, if there is something.
void ReportFailedStart() noexcept;

}   // namespace app
