#include "devtools/inspector/KNetGraph.hpp"
#include "core/Formatted.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(KNetVar, void)
KV_MEMBERS(KNetVar, KNetIgnore())
KV_RECORD(KNetObject, void)
KV_MEMBERS(KNetObject, KNetIgnore())
KV_RECORD(KNetGraph, void)
KV_MEMBERS(KNetGraph, KNetIgnore())

void KNetVar::SetValue(const KNetValue& target, const Value& value) {
    Info.SetValue(target, value);
    // A plain value that the setter has changed is reported back. All others are copied into the place that they are
    // compared with from now on.
    LastValue =
        value.Type() == Info.MetaType && KNetValue::IsPlain(*Info.MetaType) ? value : GetValue(target);
}

std::string KNetObject::ToString() const {
    return Formatted("{0} (Id={1}, Vars={2})", KNetHelper::GetString(Value).value_or("null"), Id,
                     Variables.size());
}

void KNetGraph::SyncVariables() {
    for (auto& [id, object] : *this)
        for (KNetVar& variable : object.Variables) variable.LastValue = variable.GetValue(object.Value);
}
