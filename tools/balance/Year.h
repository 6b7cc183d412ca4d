#pragma once

namespace balance {

/// Prints what a player has on some days who never pays. The result is the number of faults in what he was offered.
int TellYear(int days);

}   // namespace balance
