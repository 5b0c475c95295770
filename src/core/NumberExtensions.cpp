#include "core/NumberExtensions.hpp"
#include "core/Formatted.hpp"

std::string ToCommaString(int64_t amount) { return Formatted("{0:n0}", amount); }
std::string PlusMinusString(int64_t amount) { return (amount >= 0 ? "+" : "") + ToCommaString(amount); }
