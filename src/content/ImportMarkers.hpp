#pragma once
#include <string>

// Attributes that say where a definition stands in a spreadsheet, for tools that import it from there.

enum class eSqlDataType { None, IntSql, StringSql, BoolSql, FloatSql };

// Of a class: a row is a record.
struct ImporterDataGrid {
    std::string SheetName;
    int FirstDataRow = 0;
    std::string IdColumnName, NameColumnName, DescColumnName;
    bool ExportToSQL = false;
};

// Of fields: one column, numbered ones for a list, and those with a common beginning for a record.
struct ImporterDataGridColumn {
    std::string ColumnName;
    eSqlDataType SqlDataType = eSqlDataType::None;
    int SqlDataSize = 0;
};
struct ImporterDataGridColumnArray {
    std::string BaseColumnName;
    int ColumnCount = 0;
};
struct ImporterDataGridColumnClass {
    std::string BaseColumnName;
};
