#include "content/Language.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eKivLocLanguage, English, French, Italian, German, Spanish, Chinese, Korean, Japanese, Russian,
        Portuguese, Count)
