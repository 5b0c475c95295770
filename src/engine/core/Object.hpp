#pragma once
#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <utility>

struct TypeInfo;

// Thrown by `->` on none. The engine catches it where it called the code in question, logs it and drops that call.
struct NoneError : std::runtime_error {
    using runtime_error::runtime_error;
};
[[noreturn]] void ThrowNone(const char* where);

// Base of everything that lives in the scene: scene objects, their components and what is attached to them.
// Always on the heap, made by NewObject or by a scene object. Others hold it by Ref.
class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object() = default;

    bool IsAlive() const { return alive; }
    const TypeInfo& Type() const { return *type; }

    // Negative, falling, never used again: of two objects the older one has the greater number.
    const int instanceId;

    // Every Ref to it becomes none at once. The memory follows at the end of the frame, or when the last
    // routine that runs inside the object has ended.
    void Kill();
    static void FreeKilled(size_t from = 0);
    static size_t KilledCount();   // waiting to be freed
    static int LivingCount();

private:
    template <class T> friend class Ref;
    friend class Pin;
    friend struct TypeInfo;
    friend class ObjectCopier;
    struct Slot {
        Object* object;
        uint32_t generation;
    };
    static inline Slot firstSlot{nullptr, 1};   // stays empty: the default Ref points there
    static inline Slot* slots = &firstSlot;     // never freed: objects may end with the program

    const TypeInfo* type = nullptr;
    uint32_t slot;
    uint32_t pins = 0;
    bool alive = true, freed = false;
};

// A reference that turns to none when its object is destroyed. Freely copied; test it again after every wait.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) {
        if (!object || !static_cast<Object*>(object)->alive) return;
        slot = static_cast<Object*>(object)->slot;
        generation = Object::slots[slot].generation;
    }
    template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Ref(const Ref<U>& other)
        : slot(other.slot), generation(other.generation) {}

    T* Get() const {
        const auto& s = Object::slots[slot];
        return s.generation == generation ? static_cast<T*>(s.object) : nullptr;
    }
    explicit operator bool() const { return Object::slots[slot].generation == generation; }
    T* operator->() const {
        if (T* object = Get()) return object;
        ThrowNone(__PRETTY_FUNCTION__);
    }
    T& operator*() const { return *operator->(); }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }

private:
    template <class U> friend class Ref;
    uint32_t slot = 0, generation = 0;
};

// Keeps the memory of an object while a routine runs inside it; says nothing about the object being alive.
class Pin {
public:
    Pin() = default;
    explicit Pin(Object* object) : object(object) { ++object->pins; }
    Pin(Pin&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    Pin& operator=(Pin other) noexcept {
        std::swap(object, other.object);
        return *this;
    }
    ~Pin();

private:
    Object* object = nullptr;
};
