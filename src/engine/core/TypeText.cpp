/*
 * Turns text into values and values into text, steered by the TypeInfo of whatever lies behind a
 * void pointer. ParseValue picks a reader by kind: '|' and ',' are cut before spaces, then
 * TakeFields and TakeValue call each other and eat words from one shared view until a record is
 * filled. PrintValue walks types the same way, with fields in the same order. Several readers
 * clear or fill the value before they know that the whole text fits, so after a failure the old
 * value may be gone.
 */
#include "engine/core/TypeText.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Curve.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Value.hpp"
#include <charconv>

// For blank text `from` is the size and npos + 1 wraps to 0, so the length is 0 or a huge number;
// substr clips it and the result is empty.
static std::string_view Trim(std::string_view text) {
    const size_t from = std::min(text.find_first_not_of(" \t\r\n"), text.size());
    return text.substr(from, text.find_last_not_of(" \t\r\n") + 1 - from);
}

// Takes the part before the separator off the text.
static std::string_view TakePart(std::string_view& text, char separator) {
    // Without a separator the part is the whole text. A separator at the very end leaves nothing
    // behind, so "a," is one part, while "a,,b" has an empty one in the middle.
    const size_t end = std::min(text.find(separator), text.size());
    const std::string_view part = Trim(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}

// The text must not begin with a space, or the word is empty and nothing is taken. Trimming the
// rest keeps that true for the next call.
static std::string_view TakeWord(std::string_view& text) {
    const std::string_view word = text.substr(0, text.find_first_of(" \t\r\n"));
    text = Trim(text.substr(word.size()));
    return word;
}

// The whole text has to be the number: "12px", a leading '+' or a number too large for T fails.
// The value is written only on success.
template <class T> static bool ParseNumber(std::string_view text, void* value) {
    T number{};
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number);
    if (text.empty() || result.ec != std::errc() || result.ptr != end) return false;
    std::memcpy(value, &number, sizeof(number));
    return true;
}

// Without a given precision to_chars writes the shortest digits that read back as the same number,
// so 0.1f gives "0.1". 32 characters hold that for 64-bit numbers too.
template <class T> static std::string PrintNumber(const void* value) {
    T number;
    std::memcpy(&number, value, sizeof(number));
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

// An enumeration takes the whole text as one name, flags are cut at commas and joined: names for 1
// and 4 give 5. What is no known name may still be a number. The loop runs at least once, so an
// empty text is looked up like a name and does not simply count as 0. The value is written after
// the last name, so a failure leaves it alone.
static bool ParseNames(std::string_view text, const TypeInfo& type, void* value) {
    int64_t all = 0;
    do {
        const std::string_view name =
            type.kind == eKind::Flags ? TakePart(text, ',') : std::exchange(text, {});
        int64_t one = 0;
        if (const auto known = type.ValueOf(name))
            one = *known;
        else if (!ParseNumber<int64_t>(name, &one))
            return false;
        all |= one;
    } while (!text.empty());
    WriteEnum(type, value, all);
    return true;
}

// A name for the exact number wins, also for combined flags. Otherwise flags are taken apart bit
// by bit.
static std::string PrintNames(const TypeInfo& type, const void* value) {
    const int64_t all = ReadEnum(type, value);
    if (const auto name = type.NameOf(all); !name.empty()) return std::string(name);
    std::string text;
    int64_t left = type.kind == eKind::Flags ? all : 0;
    for (const EnumValue& v : type.values) {
        // A value of 0 would match any number. One with several bits has to be there in full, and
        // its bits are then taken out so that they are not named twice.
        if (v.value == 0 || (left & v.value) != v.value) continue;
        left &= ~v.value;
        text.append(text.empty() ? "" : ", ").append(v.name);
    }
    // Bits without a name would be lost in a list of names, so the whole number is written
    // instead: with names for 1 and 2, 11 leaves 8 over and prints as "11".
    return text.empty() || left != 0 ? std::to_string(all) : text;
}

// Takes '#' with 6 or 8 digits. The '#' itself is skipped unchecked: the callers see to it.
static bool ParseHexColor(std::string_view word, Color& color) {
    if (word.size() != 7 && word.size() != 9) return false;
    uint32_t bits = 0;
    const char* end = word.data() + word.size();
    const auto result = std::from_chars(word.data() + 1, end, bits, 16);
    if (result.ec != std::errc() || result.ptr != end) return false;
    // Six digits get a full alpha: FFCC00 becomes FFCC00FF, which is read from the top byte down
    // as 1, 0.8, 0, 1.
    if (word.size() == 7) bits = bits << 8 | 0xFF;
    const auto part = [&](int shift) { return float(bits >> shift & 0xFF) / 255; };
    color = {part(24), part(16), part(8), part(0)};
    return true;
}

// The short form is used just when it reads back as the same colour. A part of 0.5 rounds to 80,
// which reads as 128/255, about 0.502, and a part above 1 is cut to FF; such colours are written
// as four numbers. Opaque ones drop the last two digits.
static std::string PrintColor(const Color& color) {
    char text[16];
    const auto byte = [](float part) { return unsigned(std::lround(Clamp01(part) * 255)); };
    std::snprintf(text, sizeof(text), "#%02X%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b),
                  byte(color.a));
    Color read;
    ParseHexColor(text, read);
    if (read == color) return color.a == 1 ? std::string(text, 7) : text;
    return PrintNumber<float>(&color.r) + ' ' + PrintNumber<float>(&color.g) + ' ' +
           PrintNumber<float>(&color.b) + ' ' + PrintNumber<float>(&color.a);
}

static bool TakeValue(std::string_view& words, const TypeInfo& type, void* value,
                      const ReferenceFinder* finder);

// The base's fields come first, and those without a word stay as they are.
static bool TakeFields(std::string_view& words, const TypeInfo& type, void* record,
                       const ReferenceFinder* finder) {
    // The base moves the same `words` on, so the record's own fields begin where it stopped.
    if (type.base && !TakeFields(words, *type.base, record, finder)) return false;
    for (const Field& field : type.fields) {
        if (words.empty()) return true;
        if (!TakeValue(words, field.type(), field.In(record), finder)) return false;
    }
    return true;
}

// Records take as many words as they have fields, everything else takes one.
static bool TakeValue(std::string_view& words, const TypeInfo& type, void* value,
                      const ReferenceFinder* finder) {
    switch (type.kind) {
    case eKind::Quat: {
        // Begins at 0 and not at the old rotation, so angles that are left out are 0 here, unlike
        // the fields of a record.
        Vec3 degrees{0};
        if (!TakeFields(words, TypeOf<Vec3>(), &degrees, finder)) return false;
        *static_cast<Quat*>(value) = FromEuler(degrees);
        return true;
    }
    case eKind::Color:
        if (words.starts_with('#')) return ParseHexColor(TakeWord(words), *static_cast<Color*>(value));
        return TakeFields(words, type, value, finder);
    case eKind::Vec2:
    case eKind::Vec3:
    case eKind::Vec4:
    case eKind::Rect:
    case eKind::Bounds:
    case eKind::Record: return TakeFields(words, type, value, finder);
    // Just one word goes to the value, so a text inside a record cannot hold spaces.
    default: return ParseValue(TakeWord(words), type, value, finder);
    }
}

// Each key has two to four words: time, value, and one slope for both sides or one for each. Times
// must rise, so two keys at the same time fail. The curve is replaced at the end, after every key
// has been read.
static bool ParseCurve(std::string_view text, Curve& curve) {
    std::vector<Vec2> points;
    std::vector<CurveKey> keys;
    while (!text.empty()) {
        std::string_view words = TakePart(text, ',');
        int count = 0;
        // Counted on a copy and before TakeFields, which eats the words and does not tell how many
        // there were.
        for (std::string_view left = words; !left.empty(); ++count) TakeWord(left);
        CurveKey key;
        // Words left over mean a key with more of them than it has fields.
        if (!TakeFields(words, TypeOf<CurveKey>(), &key, nullptr) || !words.empty() || count < 2)
            return false;
        if (!keys.empty() && key.time <= keys.back().time) return false;
        if (count == 2) points.push_back({key.time, key.value});
        if (count == 3) key.outSlope = key.inSlope;
        keys.push_back(key);
    }
    // Curve::Smooth finds the slopes only if no key brings its own. As soon as one does, the keys
    // stay as read, and those of two words keep the slopes a new CurveKey has.
    if (points.size() == keys.size())
        curve = Curve::Smooth(points);
    else
        curve.keys = std::move(keys);
    return true;
}

// One entry makes two keys at the same time: the colour, and its alpha as a key of its own. The
// old keys are dropped first, so a failure leaves those read so far.
static bool ParseGradient(std::string_view text, Gradient& gradient) {
    gradient = {};
    while (!text.empty()) {
        std::string_view words = TakePart(text, ',');
        ColorKey key;
        if (!TakeFields(words, TypeOf<ColorKey>(), &key, nullptr) || !words.empty()) return false;
        gradient.colors.push_back(key);
        gradient.alphas.push_back({key.time, key.value.a});
    }
    return true;
}

// A '|' with something behind it makes two, and a comma in the first half makes gradients.
// "#FFFFFF | #FF0000" is thus TwoColors. The second half is read as the same kind as the first; if
// there is none, the other colour or gradient stays as it was.
static bool ParseColorRange(std::string_view text, ColorRange& range) {
    std::string_view second = text;
    const std::string_view first = TakePart(second, '|');
    const bool isGradient = first.find(',') != first.npos, hasTwo = !second.empty();
    range.mode = isGradient ? hasTwo ? eColorRange::TwoGradients : eColorRange::OneGradient
                 : hasTwo   ? eColorRange::TwoColors
                            : eColorRange::OneColor;
    if (isGradient)
        return ParseGradient(first, range.gradient) &&
               (!hasTwo || ParseGradient(Trim(second), range.otherGradient));
    return ParseValue(first, range.color) && (!hasTwo || ParseValue(second, range.otherColor));
}

static bool ParseList(std::string_view text, const TypeInfo& type, void* list,
                      const ReferenceFinder* finder) {
    // Emptied first, so that no old entry shows through where a record's words are left out. Each
    // comma begins a new entry, so an entry cannot hold one itself: "1 2, 3 4" is two vectors.
    type.list->resize(list, 0);
    for (size_t size = 0; !text.empty(); ++size) {
        type.list->resize(list, size + 1);
        if (!ParseValue(TakePart(text, ','), type.element(), type.list->at(list, size), finder)) return false;
    }
    return true;
}

bool ParseValue(std::string_view text, const TypeInfo& type, void* value, const ReferenceFinder* finder) {
    // Has to come before the trimming, as spaces around a text belong to it.
    if (type.kind == eKind::Text) {
        static_cast<std::string*>(value)->assign(text);
        return true;
    }
    text = Trim(text);
    switch (type.kind) {
    // Any other word also writes false, and the result tells that it was no bool.
    case eKind::Bool:
        *static_cast<bool*>(value) = text == "true" || text == "1";
        return text == "true" || text == "1" || text == "false" || text == "0";
    case eKind::Enum:
    case eKind::Flags: return ParseNames(text, type, value);
    case eKind::Date: {
        const auto date = DateTime::FromText(text);
        if (date) *static_cast<DateTime*>(value) = *date;
        return date.has_value();
    }
    case eKind::Curve: return ParseCurve(text, *static_cast<Curve*>(value));
    case eKind::Gradient: return ParseGradient(text, *static_cast<Gradient*>(value));
    case eKind::ColorRange: return ParseColorRange(text, *static_cast<ColorRange*>(value));
    case eKind::List: return ParseList(text, type, value, finder);
    // Handled as a list of at most one entry; an empty text means none and is no failure.
    case eKind::Optional:
        type.list->resize(value, text.empty() ? 0 : 1);
        return text.empty() || ParseValue(text, type.element(), type.list->at(value, 0), finder);
    // Makes a new record instead of filling the old one, so others who share that do not change.
    // It is set before it is read: after a failure the new one stays in place, perhaps half
    // filled.
    case eKind::Ptr: {
        const auto record = text.empty() ? nullptr : type.element().MakeShared();
        type.ptr->set(value, record);
        return !record || ParseValue(text, type.element(), record.get(), finder);
    }
    // A path that does not load leaves none and fails; an empty one means none and succeeds.
    case eKind::Asset: {
        const auto asset = text.empty() ? nullptr : Assets::Load(type.element(), text);
        type.ptr->set(value, asset);
        return asset || text.empty();
    }
    case eKind::Ref: {
        // Without a finder any path that is not empty fails, and the reference is cleared.
        Object* found = text.empty() || !finder ? nullptr : (*finder)(text, type.element());
        type.ref->set(value, found);
        return found || text.empty();
    }
    default: break;
    }
    bool ok = false;
    // `number` serves for its type alone. The call is true when the kind is a number, and whether
    // the text was one is in `ok`.
    if (WithNumber(type.kind, [&](auto number) { ok = ParseNumber<decltype(number)>(text, value); }))
        return ok;
    if (type.fields.empty() && !type.base) return false;

    // One number has to be caught before the words are read, which would put it into the first
    // field alone: "1.5" gives a Vec3 of 1.5, 1.5, 1.5, and "90" turns about z and not x. Other
    // kinds go on to their fields.
    float one = 0;
    if (ParseNumber<float>(text, &one)) {
        switch (type.kind) {
        case eKind::Vec2: *static_cast<Vec2*>(value) = Vec2(one); return true;
        case eKind::Vec3: *static_cast<Vec3*>(value) = Vec3(one); return true;
        case eKind::Vec4: *static_cast<Vec4*>(value) = Vec4(one); return true;
        case eKind::Quat: *static_cast<Quat*>(value) = FromEuler({0, 0, one}); return true;
        default: break;
        }
    }
    // Too many words fail: "1 2 3 4" for a Vec3 leaves "4", though the first three are already
    // written.
    return !text.empty() && TakeValue(text, type, value, finder) && text.empty();
}

// The entries 0 to count - 1, as one text.
template <class F> static std::string Join(size_t count, const char* separator, F print) {
    std::string text;
    for (size_t i = 0; i < count; ++i) text.append(i == 0 ? "" : separator).append(print(i));
    return text;
}

static std::string PrintFields(const TypeInfo& type, const void* record) {
    const std::string before = type.base ? PrintFields(*type.base, record) : "";
    const std::string own = Join(type.fields.size(), " ", [&](size_t i) {
        return PrintValue(type.fields[i].type(), type.fields[i].In(record));
    });
    // The space stands only between two halves that both have text, so a base without fields adds
    // none.
    return before.empty() || own.empty() ? before + own : before + ' ' + own;
}

// Colours and alphas may have keys at different times, but the text has one colour with alpha for
// each time. So the gradient is sampled at every time that occurs: colours at 0 and 1 and alphas
// at 0 and 0.5 give entries at 0, 0.5 and 1.
static std::string PrintGradient(const Gradient& gradient) {
    std::vector<float> times;
    for (const ColorKey& key : gradient.colors) times.push_back(key.time);
    for (const AlphaKey& key : gradient.alphas) times.push_back(key.time);
    std::sort(times.begin(), times.end());
    times.erase(std::unique(times.begin(), times.end()), times.end());
    return Join(times.size(), ", ", [&](size_t i) {
        return PrintNumber<float>(&times[i]) + ' ' + PrintColor(gradient.At(times[i]));
    });
}

static std::string PrintColorRange(const ColorRange& range) {
    switch (range.mode) {
    case eColorRange::OneColor: break;
    case eColorRange::TwoColors: return PrintColor(range.color) + " | " + PrintColor(range.otherColor);
    case eColorRange::OneGradient: return PrintGradient(range.gradient);
    case eColorRange::TwoGradients:
        return PrintGradient(range.gradient) + " | " + PrintGradient(range.otherGradient);
    }
    return PrintColor(range.color);
}

std::string PrintValue(const TypeInfo& type, const void* value) {
    std::string number;
    if (WithNumber(type.kind, [&](auto zero) { number = PrintNumber<decltype(zero)>(value); })) return number;
    switch (type.kind) {
    case eKind::Bool: return *static_cast<const bool*>(value) ? "true" : "false";
    case eKind::Text: return *static_cast<const std::string*>(value);
    case eKind::Enum:
    case eKind::Flags: return PrintNames(type, value);
    case eKind::Date: return static_cast<const DateTime*>(value)->ToText();
    case eKind::Quat: {
        const Vec3 degrees = ToEuler(*static_cast<const Quat*>(value));
        // Thousandths of a degree hide what the way through the quaternion adds: 89.99999 prints
        // as 90.
        return PrintValue(glm::round(degrees * 1000.0f) / 1000.0f + 0.0f);   // never "-0"
    }
    case eKind::Color: return PrintColor(*static_cast<const Color*>(value));
    case eKind::Gradient: return PrintGradient(*static_cast<const Gradient*>(value));
    case eKind::ColorRange: return PrintColorRange(*static_cast<const ColorRange*>(value));
    // Prints the keys as a list, slopes included, so that reading does not smooth them anew.
    case eKind::Curve: return PrintValue(static_cast<const Curve*>(value)->keys);
    case eKind::List:
    case eKind::Optional:
        return Join(type.list->size(value), ", ", [&](size_t i) {
            return PrintValue(type.element(), type.list->at(const_cast<void*>(value), i));
        });
    case eKind::Ptr: {
        // The record is printed by its declared type, so fields that a derived class adds are not
        // in the text.
        const void* record = type.ptr->get(value);
        return record ? PrintValue(type.element(), record) : "";
    }
    case eKind::Asset: {
        const auto* asset = static_cast<const Asset*>(type.ptr->get(value));
        return asset ? asset->Path() : "";
    }
    case eKind::Ref: return "";
    default: return PrintFields(type, value);
    }
}
