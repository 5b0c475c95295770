#pragma once
#include "Problems.hpp"
#include "content/Language.hpp"
#include <map>

// The texts of all languages. In their sources `#` starts a comment line, and empty lines group them.
class Texts {
public:
    Texts(const std::string& folder, Problems& problems);

    bool Has(const std::string& token) const { return tables.at(eKivLocLanguage::English).contains(token); }
    std::vector<std::string> Tokens() const;
    // As the game reads it.
    std::string Write(eKivLocLanguage language) const;

private:
    using Table = std::map<std::string, std::string>;
    static Table Read(const std::string& path, Problems& problems);
    void CompareWithEnglish(eKivLocLanguage language, const std::string& path, Problems& problems) const;

    std::map<eKivLocLanguage, Table> tables;
};

std::string NameOf(eKivLocLanguage language);
