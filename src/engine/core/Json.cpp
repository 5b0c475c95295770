/*
 * Reads JSON into records and writes records as JSON, guided by type tables instead of code for
 * each type. Both directions first turn the type into a plan, a flat list of members with their
 * offsets, which is made once and shared by all threads. For reading, a parser sends events to a
 * handler that keeps a stack of the open objects and lists and stores each value straight into
 * memory. For writing, a second class walks the same plan recursively and appends to one text. A
 * common depth limit holds for both.
 */
#include "engine/core/Json.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/TypeText.hpp"
#include <charconv>
#include <mutex>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

namespace {

constexpr size_t MAX_DEPTH = 64;   // of objects and lists; the parser calls itself for each

// The type tables as this file needs them: all fields of a record in one list, with the types they hold.
struct Plan;
// An obsolete field is still read from old files, but no longer written.
struct Member {
    std::string_view name;
    uint32_t offset;
    bool written;
    const Plan* plan;
};
// There is one plan for each type, and it stays at its address, so plans may point to each other.
// The element is set for lists, optionals and pointers.
struct Plan {
    const TypeInfo& type;
    eKind kind;   // enumerations have the kind of their numbers
    std::vector<Member> members;
    const Plan* element = nullptr;
};

eKind StoredAs(const TypeInfo& type) {
    if (type.kind != eKind::Enum && type.kind != eKind::Flags) return type.kind;
    // Small enumerations count as unsigned unless one of their values is negative, so a one-byte
    // value of 200 is not read as -56.
    const bool negative =
        std::any_of(type.values.begin(), type.values.end(), [](auto& v) { return v.value < 0; });
    const bool isSigned = type.kind == eKind::Enum && (negative || type.size >= 4);
    switch (type.size) {
    case 1: return isSigned ? eKind::Int8 : eKind::UInt8;
    case 2: return isSigned ? eKind::Int16 : eKind::UInt16;
    case 4: return isSigned ? eKind::Int32 : eKind::UInt32;
    default: return isSigned ? eKind::Int64 : eKind::UInt64;
    }
}

const Plan& MakePlan(const TypeInfo& type) {
    static std::unordered_map<const TypeInfo*, std::unique_ptr<Plan>> plans;
    std::unique_ptr<Plan>& plan = plans[&type];
    if (plan) return *plan;   // maybe a record that holds others of its kind, and is not finished yet
    // The plan is entered in the table before its members are worked out. A record that holds a
    // list of its own kind then finds this entry instead of recursing without end. The reference
    // stays good while nested calls add entries, since an unordered_map does not move its
    // elements.
    plan.reset(new Plan{type, StoredAs(type), {}});
    if (type.kind == eKind::List || type.kind == eKind::Optional || type.kind == eKind::Ptr) {
        plan->element = &MakePlan(type.element());
    }
    std::vector<const TypeInfo*> classes;
    // Going from derived to base and inserting at the front puts the fields of the base first.
    for (const TypeInfo* t = &type; t; t = t->base) classes.insert(classes.begin(), t);
    for (const TypeInfo* t : classes) {
        for (const Field& f : t->fields) {
            if (f.Has(NotSaved)) continue;
            plan->members.push_back({f.name, f.offset, !f.Has(Obsolete), &MakePlan(f.type())});
        }
    }
    return *plan;
}

const Plan& PlanOf(const TypeInfo& type) {
    static std::mutex lock;   // files are read on other threads too
    // The lock is taken here and not in the recursive function, which would otherwise lock the
    // same mutex twice. What is returned is finished, so it can be read without the lock.
    const std::lock_guard guard(lock);
    return MakePlan(type);
}

// Whole numbers lose a fraction, and what is out of range ends at the limit.
template <class T> static T ParseNumber(std::string_view text) {
    const char* end = text.data() + text.size();
    T value{};
    // The direct way comes first because large 64-bit numbers would lose digits as a double. Only
    // what does not fit goes on: for a uint8_t, "3.7" stops at the point and becomes 3, and "300"
    // becomes 255.
    const auto exact = std::from_chars(text.data(), end, value);
    if (exact.ptr == end && exact.ec == std::errc()) return value;
    double real = 0;
    std::from_chars(text.data(), end, real);
    using Limits = std::numeric_limits<T>;
    // The limits are compared as doubles before the cast, because casting a double that is out of
    // range is undefined.
    return real <= double(Limits::lowest()) ? Limits::lowest()
           : real >= double(Limits::max())  ? Limits::max()
                                            : T(real);
}

struct Place {
    void* at = nullptr;
    const Plan* plan = nullptr;   // none when nobody wants the value
};
struct Level : Place {
    const Member* member = nullptr;   // of the last key
    size_t next = 0;                  // field to look at first, or entry to fill
};

// Receives the parser's events and puts each value into its field.
class RecordReader : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, RecordReader> {
public:
    RecordReader(void* record, const Plan& plan, std::vector<std::string>* remarks)
        : root{record, &plan}, remarks(remarks) {
        levels.reserve(MAX_DEPTH);
    }

    // A null leaves a field as it is, but in a list it still takes up an index: [1, null, 3] gives
    // three entries.
    bool Null() {
        if (skipped || levels.back().plan->kind != eKind::List) return true;
        FillGap(NextPlace());
        return true;
    }
    bool Bool(bool value) {
        return Take([&](Place place) {
            if (place.plan->kind != eKind::Bool) return false;
            *static_cast<bool*>(place.at) = value;
            return true;
        });
    }
    // The parser is told to pass numbers on as text, so that the type of the field decides how
    // they are read.
    bool RawNumber(const char* text, unsigned length, bool) {
        return Take([&](Place place) {
            return WithNumber(place.plan->kind, [&](auto type) {
                const auto value = ParseNumber<decltype(type)>({text, length});
                std::memcpy(place.at, &value, sizeof(value));
            });
        });
    }
    bool String(const char* text, unsigned length, bool) {
        return Take([&](Place place) { return TakeText(place, {text, length}); });
    }

    // Inside a skipped value only the depth is counted. Otherwise the object goes into the root,
    // the field of the last key or the next list entry. A pointer gets a new record rather than
    // having its present one filled.
    bool StartObject() {
        if (skipped) return Skip();
        Place place = levels.empty() ? root : NextPlace();
        if (place.plan && place.plan->kind == eKind::Ptr) place = MakeRecord(place);
        if (!place.plan || (place.plan->kind != eKind::Record && place.plan->members.empty()))
            return Skip(place);
        return Enter(place);
    }
    bool Key(const char* text, unsigned length, bool) {
        if (skipped) return true;
        const std::string_view name(text, length);
        Level& level = levels.back();
        const auto& members = level.plan->members;
        // Cleared first, so that after an unknown key the next value finds no place and is
        // dropped.
        level.member = nullptr;
        for (size_t i = 0; i < members.size() && !level.member; ++i) {
            // Files hold the fields in our order: the first look is nearly always right.
            if (level.next == members.size()) level.next = 0;
            // The search goes round from where the last one ended. With fields a, b, c and the
            // keys a, c, the second key looks at b, then c; a following a starts again from the
            // front.
            const Member& member = members[level.next++];
            if (member.name == name) level.member = &member;
        }
        if (!level.member && remarks) Remark("unknown key \"" + std::string(name) + "\"");
        return true;
    }
    bool EndObject(unsigned) { return Leave(); }

    bool StartArray() {
        if (skipped) return Skip();
        const Place place = NextPlace();
        if (!place.plan || place.plan->kind != eKind::List) return Skip(place);
        // Entries from the constructor are removed: a list in the file replaces them and does not
        // add to them.
        place.plan->type.list->resize(place.at, 0);
        return Enter(place);
    }
    bool EndArray(unsigned) { return Leave(); }

    // This also holds after the parser has stopped, which is how the caller tells this failure
    // from a syntax error.
    bool IsTooDeep() const { return levels.size() + skipped > MAX_DEPTH; }

    std::string Path() const {
        std::string path;
        for (const Level& level : levels) {
            if (level.plan->kind == eKind::List) {
                // The counter is already one past the entry being filled, so 4 is shown as [3].
                // The maximum keeps an empty list from wrapping below zero.
                path += '[' + std::to_string(std::max(level.next, size_t(1)) - 1) + ']';
            } else if (level.member) {
                if (!path.empty()) path += '.';
                path += level.member->name;
            }
        }
        return path;
    }

private:
    // Call this once for each value, since in a list it adds an entry and moves on.
    Place NextPlace() {
        Level& level = levels.back();
        Place place;
        if (level.plan->kind == eKind::List) {
            const ListOperations& list = *level.plan->type.list;
            // Growing may move the entries, but it happens only when nothing inside the list is
            // open, so the addresses held by deeper levels stay good.
            list.resize(level.at, level.next + 1);
            place = {list.at(level.at, level.next++), level.plan->element};
        } else if (level.member) {
            place = {static_cast<char*>(level.at) + level.member->offset, level.member->plan};
        }
        opened = {};
        if (place.plan && place.plan->kind == eKind::Optional) {
            const ListOperations& optional = *place.plan->type.list;
            // An optional is given a value before it is known whether the value fits. Remembering
            // that it was empty lets a misfit be undone.
            if (optional.size(place.at) == 0) opened = place;
            optional.resize(place.at, 1);
            place = {optional.at(place.at, 0), place.plan->element};
        }
        return place;
    }

    static Place MakeRecord(Place ptr) {
        auto record = ptr.plan->element->type.MakeShared();
        // The address is taken before the ownership moves into the pointer field.
        void* at = record.get();
        ptr.plan->type.ptr->set(ptr.at, std::move(record));
        return {at, ptr.plan->element};
    }

    // Lists are walked without asking for each entry.
    void FillGap(Place place) {
        if (levels.back().plan->kind == eKind::List && place.plan->kind == eKind::Ptr) MakeRecord(place);
    }

    void PassOver(Place place) {
        FillGap(place);
        if (opened.plan) opened.plan->type.list->resize(opened.at, 0);
        Remark("a value of another kind is expected");
    }

    // The result is true even for a value that does not fit, because false would make the parser
    // give up the whole text.
    template <class F> bool Take(F store) {
        if (skipped) return true;
        const Place place = NextPlace();
        if (place.plan && !store(place)) PassOver(place);
        return true;
    }

    static bool TakeText(Place place, std::string_view text) {
        const TypeInfo& type = place.plan->type;
        // This asks for the type's own kind, not the plan's. An enumeration is therefore no number
        // here, and its names get through to the text parser.
        const bool isNumber = WithNumber(type.kind, [](auto) {});
        const bool isText = !isNumber && type.kind != eKind::Bool && type.kind != eKind::List;
        return isText && ParseValue(text, type, place.at);
    }

    bool Enter(Place place) {
        levels.push_back({place});
        return !IsTooDeep();
    }
    // While the count is above zero the stack stays untouched, so each closing bracket first
    // lowers the count and only then closes a real level.
    bool Skip(Place place = {}) {
        if (place.plan) PassOver(place);
        ++skipped;
        return !IsTooDeep();
    }
    bool Leave() {
        if (skipped)
            --skipped;
        else
            levels.pop_back();
        return true;
    }
    void Remark(const std::string& text) {
        if (remarks) remarks->push_back(Path() + ": " + text);
    }

    const Place root;
    std::vector<Level> levels;   // objects and lists that are open
    size_t skipped = 0;          // and those inside them that nobody wants
    Place opened;                // the optional value that was none until now
    std::vector<std::string>* remarks;
};

bool ReadRecord(std::string_view text, void* record, const Plan& plan, std::string* problem,
                std::vector<std::string>* remarks) {
    const auto fail = [&](size_t at, const std::string& path, const char* what) {
        if (!problem) return false;
        *problem = "line " + std::to_string(1 + std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n'));
        if (!path.empty()) *problem += ", " + path;
        *problem += std::string(": ") + what;
        return false;
    };
    const size_t start = std::min(text.find_first_not_of(" \t\r\n"), text.size());
    // Besides giving a clear message, this guarantees that the first event opens an object. The
    // handlers of plain values and lists rely on an open level.
    if (!text.substr(start).starts_with('{')) return fail(start, "", "an object is expected");

    // The parser overwrites this copy, so lines are counted in the original text, where the
    // offsets still fit.
    std::string buffer(text);   // texts are unescaped in place
    rapidjson::InsituStringStream stream(buffer.data());
    RecordReader handler(record, plan, remarks);
    rapidjson::Reader reader;
    const auto result =
        reader.Parse<rapidjson::kParseInsituFlag | rapidjson::kParseNumbersAsStringsFlag>(stream, handler);
    if (!result.IsError()) return true;
    return fail(result.Offset(), handler.Path(),
                handler.IsTooDeep() ? "too many levels" : rapidjson::GetParseError_En(result.Code()));
}

class RecordWriter {
public:
    explicit RecordWriter(Json::eLayout layout) : indented(layout == Json::eLayout::Indented) {}

    std::string text;

    // Cases that have written their value return; those that break out of the switch end as null.
    void Put(const void* at, const Plan& plan) {
        if (WithNumber(plan.kind, [&](auto number) {
                std::memcpy(&number, at, sizeof(number));
                PutNumber(number);
            }))
            return;
        switch (plan.kind) {
        case eKind::Bool: text += *static_cast<const bool*>(at) ? "true" : "false"; return;
        case eKind::Text: PutText(*static_cast<const std::string*>(at)); return;
        case eKind::Date: PutText(static_cast<const DateTime*>(at)->ToText()); return;
        case eKind::List: PutList(at, plan); return;
        case eKind::Optional:
            if (plan.type.list->size(at) == 0) break;
            Put(plan.type.list->at(const_cast<void*>(at), 0), *plan.element);
            return;
        case eKind::Ptr:
            // The depth limit also ends circles: a record that points back to itself is written
            // until the limit and then as null.
            if (const void* record = plan.type.ptr->get(at); record && depth < MAX_DEPTH) {
                Put(record, *plan.element);
                return;
            }
            break;
        case eKind::Asset:
            if (!plan.type.ptr->get(at)) break;
            PutText(PrintValue(plan.type, at));
            return;
        case eKind::Ref: break;
        default: PutFields(at, plan); return;
        }
        text += "null";
    }

private:
    template <class T> void PutNumber(T number) {
        if constexpr (std::is_floating_point_v<T>) {
            if (!std::isfinite(number)) {   // JSON has no word for it
                text += "null";
                return;
            }
        }
        char digits[32];
        // This is the shortest form that reads back as exactly the same number.
        text.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
    }

    void PutText(std::string_view value) {
        text += '"';
        for (const char c : value) {
            // Bytes from 0x80 on pass unchanged, which keeps UTF-8 whole. The cast matters where
            // char is signed, as they would be negative there.
            if (uint8_t(c) >= 0x20 && c != '"' && c != '\\') {
                text += c;
                continue;
            }
            text += '\\';
            switch (c) {
            case '\n': text += 'n'; break;
            case '\r': text += 'r'; break;
            case '\t': text += 't'; break;
            case '"':
            case '\\': text += c; break;
            default: text += "u00", text += char('0' + (c >> 4)), text += "0123456789abcdef"[c & 15];
            }
        }
        text += '"';
    }

    void PutList(const void* list, const Plan& plan) {
        const size_t size = plan.type.list->size(list);
        Open('[');
        for (size_t i = 0; i < size; ++i) {
            NextLine(i == 0);
            Put(plan.type.list->at(const_cast<void*>(list), i), *plan.element);
        }
        Close(']', size == 0);
    }

    void PutFields(const void* record, const Plan& plan) {
        bool first = true;
        Open('{');
        for (const Member& member : plan.members) {
            if (!member.written) continue;
            // The flag drops with the first field written. If it is still up at the end there were
            // none, and the brackets stay together as {}.
            NextLine(std::exchange(first, false));
            PutText(member.name);
            text += indented ? ": " : ":";
            Put(static_cast<const char*>(record) + member.offset, *member.plan);
        }
        Close('}', first);
    }

    void Open(char bracket) {
        text += bracket;
        ++depth;
    }
    void Close(char bracket, bool empty) {
        // Lowered before the line break, so that the closing bracket stands as deep as the line
        // that opened it.
        --depth;
        if (!empty) NextLine(true);
        text += bracket;
    }
    void NextLine(bool first) {
        if (!first) text += ',';
        if (indented) text.append(1, '\n').append(depth * 2, ' ');
    }

    const bool indented;
    size_t depth = 0;
};

}   // namespace

bool Json::Read(std::string_view text, void* record, const TypeInfo& type, std::string* problem) {
    return ReadRecord(text, record, PlanOf(type), problem, nullptr);
}

std::vector<std::string> Json::Check(std::string_view text, const TypeInfo& type) {
    std::vector<std::string> remarks;
    std::string problem;
    // The text is read into a record that is thrown away afterwards. If it breaks off, the remarks
    // gathered so far are kept and the problem comes last.
    if (!ReadRecord(text, type.MakeShared().get(), PlanOf(type), &problem, &remarks))
        remarks.push_back(problem);
    return remarks;
}

std::string Json::Write(const void* record, const TypeInfo& type, eLayout layout) {
    RecordWriter writer(layout);
    writer.Put(record, PlanOf(type));
    // A member is not moved out on its own when returned, so without this the whole text would be
    // copied.
    return std::move(writer.text);
}
