#pragma once
#include "core/Formatted.hpp"
#include "devtools/inspector/KNetVarInfo.hpp"
#include <map>

// An object and all that it holds as indented text. Each object is written once, and a list up to its 17th item.
class KNetDumper {
public:
    static std::string Dump(const KNetValue& target,
                            std::string_view grep = {});   // the grep chooses members
    // What a grep is matched against: "int32 public field count 3".
    static std::string GetVarGrep(const KNetVarInfo& member, const KNetValue& value);

private:
    void DumpInternal(const KNetValue& target);
    void DumpDeeper(const KNetValue& target);
    void DumpMember(const KNetVarInfo& member, const KNetValue& value);
    void DumpEnumerableItem(const KNetValue& item, int index);
    bool IsAlreadyDumped(const KNetValue& value);
    std::string FormatValue(const KNetValue& value) const;

    static std::string GetIndentation(int level) { return std::string(size_t(level) * 2, ' '); }
    template <class... A> void WriteIndentNL(std::string_view text, const A&... arguments) {
        Builder += GetIndentation(CurrentDepth) + Formatted(text, arguments...) + '\n';
        ++CurrentLine;
    }

    std::string Builder = "[Dump] ";
    std::string_view grep;
    std::map<KNetValue::Identity, int> DumpedObjects;   // with the lines that were finished by then
    int CurrentLine = 0, CurrentDepth = 0;
};
