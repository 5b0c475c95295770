#include "engine/core/Math.hpp"
