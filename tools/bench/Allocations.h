#pragma once
#include <atomic>
#include <cstdint>

/// Every allocation of the program; what the graphics driver takes with malloc is not among them.
extern std::atomic<std::int64_t> allocations;
