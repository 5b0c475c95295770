#pragma once
#include "core/Formatted.hpp"
#include "core/IntMap.hpp"
#include "core/ListExtensions.hpp"
#include "engine/core/GenericType.hpp"

struct PrimeHelper {
    static bool IsPrime(int candidate);
    static int GetPrime(int min);   // a table size of at least that
    static int ExpandPrime(int oldSize);
};

template <class Key> struct DefaultComparer : KeyComparer<Key, DefaultComparer<Key>> {
    static int GetHashCode(const Key& key) { return int(std::hash<Key>()(key)); }
};

// A hash map that is nothing but lists and counters, so that files can hold it as it is. Its comparer must give the
// same hashes in every run. Entries are walked in the order of their slots; a new one takes the slot freed last.
// One that was read from a damaged file throws when it is used.
template <class TKey, class TValue, class Comparer = DefaultComparer<TKey>> class SerializableDictionary {
public:
    using Pair = std::pair<TKey, TValue>;
    using PrimeHelper = ::PrimeHelper;

    SerializableDictionary() : SerializableDictionary(0) {}
    explicit SerializableDictionary(Comparer comparer) : SerializableDictionary(0, comparer) {}
    explicit SerializableDictionary(int capacity, Comparer comparer = {}) : _Comparer(comparer) {
        if (capacity < 0) throw std::out_of_range("capacity");
        Initialize(capacity);
    }
    template <class Map>
    requires requires { typename Map::mapped_type; }
    explicit SerializableDictionary(const Map& dictionary, Comparer comparer = {})
        : SerializableDictionary(int(dictionary.size()), comparer) {
        for (const auto& [key, value] : dictionary) Add(key, value);
    }

    int Count() const { return _Count - _FreeCount; }
    static constexpr bool IsReadOnly() { return false; }
    bool ContainsKey(const TKey& key) const { return FindIndex(key) >= 0; }
    bool ContainsValue(const TValue& value) const { return ::Contains(Values(), value); }
    bool Contains(const Pair& item) const {
        return ContainsKey(item.first) && (*this)[item.first] == item.second;
    }

    const TValue& operator[](const TKey& key) const {
        const int slot = FindIndex(key);
        if (slot < 0) throw std::out_of_range(Formatted("{0}", key));
        return _Values.at(size_t(slot));
    }
    TValue Get(const TKey& key, TValue defaultValue) const {
        return ContainsKey(key) ? (*this)[key] : defaultValue;
    }
    bool TryGetValue(const TKey& key, TValue& value) const {
        const int slot = FindIndex(key);
        if (slot >= int(_Values.size()))
            Log::Error(Formatted("Index bigger??? {0}/{1}", slot, _Values.size()));
        value = ValueOrDefault(_Values, slot);
        return InBounds(_Values, slot);
    }

    void Set(const TKey& key, TValue value) { Insert(key, std::move(value), false); }
    void Add(const TKey& key, TValue value) { Insert(key, std::move(value), true); }
    void Add(const Pair& item) { Add(item.first, item.second); }

    bool Remove(const Pair& item) { return Remove(item.first); }   // whatever its value is
    bool Remove(const TKey& key) {
        const int slot = FindIndex(key);
        if (slot < 0) return false;
        _Values.at(slot) = {};
        int* link = &BucketOf(_HashCodes[slot]);
        while (*link != slot) link = &_Next[*link];
        *link = std::exchange(_Next[slot], std::exchange(_FreeList, slot));
        _HashCodes[slot] = -1;
        _Keys[slot] = {};
        ++_FreeCount;
        ++_Version;
        return true;
    }
    void Clear() {
        if (_Count <= 0) return;
        Initialize(int(_Buckets.size()));
        ++_Version;
    }

    // Throws std::logic_error once the map has changed.
    class Enumerator {
    public:
        explicit Enumerator(const SerializableDictionary& map) : _Dictionary(&map), _Version(map._Version) {}
        const Pair& Current() const { return _Current; }
        bool MoveNext() {
            CheckVersion();
            const SerializableDictionary& map = *_Dictionary;
            while (_Index < map._Count && map._HashCodes.at(_Index) < 0) ++_Index;
            if (_Index >= map._Count) {
                _Current = {};
                return false;
            }
            _Current = {map._Keys.at(_Index), map._Values.at(_Index)};
            ++_Index;
            return true;
        }
        void Reset() {
            CheckVersion();
            *this = Enumerator(*_Dictionary);
        }

    private:
        void CheckVersion() const {
            if (_Version != _Dictionary->_Version)
                throw std::logic_error(Formatted("Enumerator version {0} != Dictionary version {1}", _Version,
                                                 _Dictionary->_Version));
        }
        const SerializableDictionary* _Dictionary;
        int _Version, _Index = 0;
        Pair _Current;
    };
    Enumerator GetEnumerator() const { return Enumerator(*this); }

    std::vector<TKey> Keys() const { return Collect<std::vector<TKey>>(&Pair::first); }
    std::vector<TValue> Values() const { return Collect<std::vector<TValue>>(&Pair::second); }
    auto AsDictionary() const { return Collect<std::unordered_map<TKey, TValue>>(std::identity()); }
    void CopyTo(std::span<Pair> array, int index) const {
        if (index < 0 || index > int(array.size()))
            throw std::out_of_range(Formatted("index = {0} array.Length = {1}", index, array.size()));
        const auto pairs = Collect<std::vector<Pair>>(std::identity());
        if (pairs.size() > array.size() - size_t(index))
            throw std::invalid_argument(
                Formatted("The number of elements in the dictionary ({0}) is greater than the available "
                          "space from index to the end of the destination array {1}.",
                          pairs.size(), array.size()));
        std::ranges::copy(pairs, array.begin() + index);
    }

private:
    friend struct TypeFor<SerializableDictionary>;

    static void Expect(bool sound) {
        if (!sound) throw std::runtime_error("The stored dictionary is damaged");
    }
    int HashOf(const TKey& key) const { return _Comparer.GetHashCode(key) & INT32_MAX; }
    int& BucketOf(int hash) { return _Buckets[size_t(hash) % _Buckets.size()]; }
    void Link(int slot) { _Next[slot] = std::exchange(BucketOf(_HashCodes[slot]), slot); }

    template <class Collection, class F> Collection Collect(F part) const {
        Collection all;
        for (Enumerator walk(*this); walk.MoveNext();)
            all.insert(all.end(), std::invoke(part, walk.Current()));
        return all;
    }

    void Initialize(int capacity) {
        _HashCodes.clear(), _Next.clear(), _Keys.clear(), _Values.clear();
        _Count = _FreeCount = 0;
        _FreeList = -1;
        Resize(PrimeHelper::GetPrime(capacity));
    }

    // Only while no slot is free.
    void Resize(int size) {
        _Buckets.assign(size, -1);
        _HashCodes.resize(size), _Next.resize(size), _Keys.resize(size), _Values.resize(size);
        for (int slot = 0; slot < _Count; ++slot) Link(slot);
    }

    int FindIndex(const TKey& key) const {
        const size_t size = _Buckets.size();
        if (size == 0) return -1;
        Expect(_HashCodes.size() == size && _Next.size() == size && _Keys.size() == size &&
               size_t(_Count) <= size);
        const int hash = HashOf(key);
        int steps = 0;
        for (int slot = _Buckets[size_t(hash) % size]; slot != -1; slot = _Next[slot]) {
            Expect(slot >= 0 && slot < _Count && ++steps <= _Count);
            if (_HashCodes[slot] == hash && _Comparer.Equals(_Keys[slot], key)) return slot;
        }
        return -1;
    }

    void Insert(const TKey& key, TValue value, bool add) {
        if (_Buckets.empty()) Initialize(0);
        Expect(_Values.size() == _Buckets.size());
        int slot = FindIndex(key);
        if (slot >= 0 && add) throw std::invalid_argument(Formatted("Key already exists: {0}", key));
        if (slot < 0) {
            slot = TakeSlot();
            _HashCodes[slot] = HashOf(key);
            _Keys[slot] = key;
            Link(slot);
        }
        _Values[slot] = std::move(value);
        ++_Version;
    }

    int TakeSlot() {
        if (_FreeCount > 0) {
            Expect(_FreeList >= 0 && _FreeList < _Count && _HashCodes[_FreeList] == -1);
            --_FreeCount;
            return std::exchange(_FreeList, _Next[_FreeList]);
        }
        if (_Count == int(_Buckets.size())) Resize(PrimeHelper::ExpandPrime(_Count));
        return _Count++;
    }

    std::vector<int> _Buckets;     // the first slot of each chain; -1 ends a chain
    std::vector<int> _HashCodes;   // -1: the slot is free
    std::vector<int> _Next;        // in its chain, or among the free slots
    int _Count = 0;                // of slots that were ever used
    int _Version = 0, _FreeList = -1, _FreeCount = 0;
    std::vector<TKey> _Keys;
    std::vector<TValue> _Values;
    Comparer _Comparer;
};

inline constexpr TypeInfo SERIALIZABLE_DICTIONARY{
    .name = "SerializableDictionary", .module = "game", .isDefinition = true};
template <class TKey, class TValue, class Comparer>
struct TypeFor<SerializableDictionary<TKey, TValue, Comparer>> {
    using T = SerializableDictionary<TKey, TValue, Comparer>;
    static const TypeInfo& Get() {
        const auto stored = [](auto member, const char* name) {
            return MakeField(member, {name, Hidden, false});
        };
        return GenericType<T, TKey, TValue>(
            SERIALIZABLE_DICTIONARY, stored(&T::_Buckets, "_Buckets"), stored(&T::_HashCodes, "_HashCodes"),
            stored(&T::_Next, "_Next"), stored(&T::_Count, "_Count"), stored(&T::_Version, "_Version"),
            stored(&T::_FreeList, "_FreeList"), stored(&T::_FreeCount, "_FreeCount"),
            stored(&T::_Keys, "_Keys"), stored(&T::_Values, "_Values"));
    }
};
