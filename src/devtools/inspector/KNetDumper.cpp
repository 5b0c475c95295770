#include "devtools/inspector/KNetDumper.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "devtools/inspector/KNetSerializer.hpp"
#include "devtools/inspector/KNetTypeCache.hpp"

constexpr int MAX_VISIBLE_ITEMS = 16;   // the index of the last one
constexpr int MOST_LEVELS = 2 * KNetSerializer::MOST_DEPTH;

static std::string TextOfItem(const KNetValue& value) { return KNetHelper::GetString(value).value_or(""); }
static bool IsObject(const KNetValue& value) {
    return value && !KNetValue::IsPlain(*value.Type()) && !value.IsStructure();
}

static bool DumpOnSameLine(const KNetValue& item) {
    const eKind kind = item ? item.Type()->kind : eKind::Record;
    return kind <= eKind::Double || (kind >= eKind::Vec2 && kind <= eKind::Vec4) || kind == eKind::Color;
}

static std::string FormatFour(Vec4 v) { return Formatted("{0}, {1}, {2}, {3}", v.x, v.y, v.z, v.w); }

std::string KNetDumper::Dump(const KNetValue& target, std::string_view grep) {
    KNetDumper dump;
    dump.grep = grep;
    if (target.IsList() && target)
        dump.WriteIndentNL("{0} ({1}) [", KNetTypeCache::GetNiceName(*target.Type()), target.Count());
    else if (target)
        dump.WriteIndentNL(TextOfItem(target) + " {");
    dump.DumpInternal(target);
    if (target) dump.WriteIndentNL(target.IsList() ? "]" : "}");
    return dump.Builder;
}

void KNetDumper::DumpInternal(const KNetValue& target) {
    if (!IsObject(target) || CurrentDepth > MOST_LEVELS) return WriteIndentNL(FormatValue(target));
    if (!target.IsList() && IsAlreadyDumped(target)) return;
    ++CurrentDepth;
    for (int i = 0; i < std::min(target.Count(), MAX_VISIBLE_ITEMS + 1); ++i)
        DumpEnumerableItem(KNetHelper::GetAtSafeNonGeneric(target, i), i);
    if (target.Count() > MAX_VISIBLE_ITEMS) WriteIndentNL("...");
    for (const KNetVarInfo& member : KNetVarInfo::GetVarsInfo(*target.Type()))
        if (!member.IsMethod()) DumpMember(member, member.GetValue(target));
    --CurrentDepth;
}

void KNetDumper::DumpDeeper(const KNetValue& target) {
    ++CurrentDepth;
    DumpInternal(target);
    --CurrentDepth;
}

void KNetDumper::DumpMember(const KNetVarInfo& member, const KNetValue& value) {
    if (!grep.empty() && !KNetHelper::GrepMatch(GetVarGrep(member, value), grep)) return;
    if (!IsObject(value)) return WriteIndentNL("{0}: {1}", member.Name, FormatValue(value));
    if (value.IsList() && value.Count() == 0) return WriteIndentNL("{0} ({1}): []", member.Name, 0);
    value.IsList() ? WriteIndentNL("{0} ({1}): [", member.Name, value.Count())
                   : WriteIndentNL("{0}: {1}", member.Name, "{");
    DumpDeeper(value);
    WriteIndentNL(value.IsList() ? "]" : "}");
}

void KNetDumper::DumpEnumerableItem(const KNetValue& item, int index) {
    const std::string element = Formatted("Item[{0}]: ", index);
    if (DumpOnSameLine(item)) return WriteIndentNL(element + FormatValue(item));
    if (item.IsList())
        Builder += GetIndentation(CurrentDepth) + element + '\n';   // not counted as a line
    else
        WriteIndentNL(element + (item ? TextOfItem(item) + " {" : "{"));
    DumpDeeper(item);
    if (!item.IsList()) WriteIndentNL("}");
}

bool KNetDumper::IsAlreadyDumped(const KNetValue& value) {
    const auto [first, isNew] = DumpedObjects.emplace(value.Id(), CurrentLine);
    if (!isNew) WriteIndentNL("(Object already dumped at line {0})", first->second);
    return !isNew;
}

std::string KNetDumper::FormatValue(const KNetValue& value) const {
    if (!value) return "null";
    if (IsObject(value)) return value.IsList() ? "..." : "{ }";
    if (const auto* v = value.GetIf<std::string>()) return '"' + *v + '"';
    if (const auto* v = value.GetIf<char>()) return *v ? std::string{'\'', *v, '\''} : "''";
    if (const auto* v = value.GetIf<Vec2>()) return Formatted("({0}, {1})", v->x, v->y);
    if (const auto* v = value.GetIf<Vec3>()) return Formatted("({0}, {1}, {2})", v->x, v->y, v->z);
    if (const auto* v = value.GetIf<Vec4>()) return "(" + FormatFour(*v) + ")";
    if (const auto* v = value.GetIf<Color>()) return "(" + FormatFour({v->r, v->g, v->b, v->a}) + ")";
    const auto* matrix = value.GetIf<Mat4>();
    if (!matrix) return TextOfItem(value);
    std::string rows;
    for (int row = 0; row < 4; ++row)
        rows += "\n" + GetIndentation(CurrentDepth + 1) + (row == 0 ? "[" : " ") +
                FormatFour(glm::transpose(*matrix)[row]);
    return rows + "]";
}

std::string KNetDumper::GetVarGrep(const KNetVarInfo& member, const KNetValue& value) {
    const std::string& type = KNetTypeCache::GetNiceName(*member.MetaType);
    if (!member.MetaInfo) return type;
    return Formatted("{0} {1} {2} {3}{4} {5}", type, member.MetaInfo->isPublic ? "public" : "private",
                     member.IsField()      ? "field"
                     : member.IsProperty() ? "property"
                                           : "method",
                     member.IsStatic() ? "static " : "", member.Name, TextOfItem(value));
}
