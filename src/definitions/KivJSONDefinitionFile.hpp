#pragma once
#include "content/KivDefinition.hpp"

// Base of every file of definitions: class CardDataFile : public KivJSONDefinitionFile<CardDataFile>
template <class T> class KivJSONDefinitionFile {
public:
    virtual ~KivJSONDefinitionFile() = default;

    // Once, after the file was read. What overrides it to build tables calls RebuildDefs before or after, depending on
    // whether the records must be registered by then.
    virtual void OnEnabled() { RebuildDefs(); }
    void RebuildDefs() { KivDefinition::ProcessAndAddDefs(static_cast<const T&>(*this)); }

    // Problems of the file as a whole; its records check themselves.
    virtual std::vector<std::string> ErrorCheck() const { return {}; }
};
