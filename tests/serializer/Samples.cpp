/*
 * Registers the sample enum and record for reflection, and keeps two fields out of serialization:
 * scratch by the serializer's attribute, place by NotSaved.
 */
#include "Samples.hpp"
#include "content/serializer/KivSerializer.hpp"
#include "engine/core/Members.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eHerb, None, Mint, Sage)
KV_RECORD(Potion, void, price, mixedFrom, doses, name, bitter, purity, batch, heat, drops, debt, herb, color,
          scratch, (place, NotSaved))
KV_MEMBERS(Potion, KS_ParseCallbackAttribute(), Marked("scratch", KS_IgnoreAttribute()),
           StaticField("HOUSE", &Potion::HOUSE), Method("OnAfterParse", &Potion::OnAfterParse, "index"))
