#pragma once

// The names are those of the language files.
enum class eKivLocLanguage {
    English,
    French,
    Italian,
    German,
    Spanish,
    Chinese,
    Korean,
    Japanese,
    Russian,
    Portuguese,
    Count
};
