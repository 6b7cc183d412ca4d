#pragma once
// The numbers stand in saves and tables: never change or reuse one.
#include <boost/describe/enum.hpp>

namespace meta {

enum class CurrencyType { Soft = 0, Hard = 1 };
BOOST_DESCRIBE_ENUM(CurrencyType, Soft, Hard)

}   // namespace meta
