/*
 * Names the fields that make up the record of each settings struct, and looks up label colours.
 * Both colour getters turn their enum value into a table index and ask the overload that returns
 * an entry, which checks the range. A field added to a struct has to be named in its list here as
 * well to be part of the record.
 */
#include "ui/KivUISettings.hpp"
#include "engine/core/Record.hpp"
#include "engine/text/Font.hpp"
#include "ui/Colors.hpp"

KV_RECORD(KivUICurves, void, transIn, transOut, bulgeIn, bulgeOut, buttonBulge, slowIn, fastToSlow,
          reallyFastToSlow, slowToFast, hugeOverShoot, flashCurve, alphaFlickerCurve)
KV_RECORD(KivUILabelFont, void, id, niceName, font, dynamicFont, allowsStrokes, spacing)
KV_RECORD(KivUILabelColor, void, id, niceName, color)
KV_RECORD(KivUILabelSize, void, id, niceName, size, strokeSize)
KV_RECORD(KivUILabelStroke, void, id, niceName, color)
KV_RECORD(KivUIDropDownStyle, void, dropDownColors, gridColors, highlightColor, scrollBarOffset,
          scrollBarSizeOffset, scrollBarBg, scrollBarThumb)
KV_RECORD(KivUIStyle, void, fonts, labelColors, labelSizes, labelStrokes, optionsDropdowns)
KV_RECORD(KivUISettings, Asset, uiPrefabPath, defaultPos, FitHeight, FitWidth, Width, Height,
          windowTransSpeed, touchDragThreshold, nextPageThreshold, tooltipDelay, curves, styles, seasonFxTime,
          innerScreenPadding, innerScreenAlphaValue, innerScreenAlphaTin, innerScreenAlphaTout, useBlur,
          blurAmount, blurTime)

KivUIDropDownStyle::KivUIDropDownStyle()
    : dropDownColors{Colors::activePurple}, gridColors{Colors::activePurple} {}

Color KivUIStyle::GetLabelColor(eLabelColorType labelColor) const {
    // The cast to int picks the overload that returns an entry. In a table of three colours index
    // 3 finds none, which gives white.
    const KivUILabelColor* entry = GetLabelColor(int(labelColor));
    return entry ? entry->color : Color::WHITE;
}

Color KivUIStyle::GetLabelStrokeColor(eLabelStrokeType type) const {
    const KivUILabelStroke* entry = GetLabelStrokeColor(int(type));
    return entry ? entry->color : Color::WHITE;
}
