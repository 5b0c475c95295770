/*
 * Hands the spreadsheet markers and their data type enum to the engine's record macros by naming
 * their fields and values; it holds no logic.
 */
#include "content/ImportMarkers.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eSqlDataType, None, IntSql, StringSql, BoolSql, FloatSql)
KV_RECORD(ImporterDataGrid, void, SheetName, FirstDataRow, IdColumnName, NameColumnName, DescColumnName,
          ExportToSQL)
KV_RECORD(ImporterDataGridColumn, void, ColumnName, SqlDataType, SqlDataSize)
KV_RECORD(ImporterDataGridColumnArray, void, BaseColumnName, ColumnCount)
KV_RECORD(ImporterDataGridColumnClass, void, BaseColumnName)
