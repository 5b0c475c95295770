#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Type.hpp"

// What a caller hands to a screen: a record of the screen's own content class, or of any other. The screen asks for
// the class that it understands.
class UIContent {
public:
    UIContent() = default;
    template <class T> UIContent(Ptr<T> record) : type(&TypeOf<T>()), record(std::move(record)) {}
    template <class T>
    requires std::is_aggregate_v<T> UIContent(T record) : UIContent(Ptr<T>::Make(std::move(record))) {}
    UIContent(const TypeInfo& type, std::shared_ptr<void> record) : type(&type), record(std::move(record)) {}

    // None when it is of another class.
    template <class T> Ptr<T> As() const {
        return record && type->IsA(TypeOf<T>()) ? Ptr<T>(std::static_pointer_cast<T>(record)) : Ptr<T>();
    }
    explicit operator bool() const { return bool(record); }

private:
    const TypeInfo* type = nullptr;
    std::shared_ptr<void> record;
};
