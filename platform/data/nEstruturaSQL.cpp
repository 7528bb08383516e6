/*
 * Supplies the catalogue queries for tables, columns and indexes, picked by kind and engine. The
 * three engines deliver the same column names for a kind, so a caller can wrap the text as a
 * derived table without knowing the engine.
 */
#include "nEstruturaSQL.h"
#include "nExcecoes.h"

QString PegarEstruturaSQL(TnEstruturaSQL tipo, TTipoCon engine)
{
    // Rows follow TnEstruturaSQL and columns TTipoCon, so a new enum value needs its place here.
    // Indexes give one row for each of their columns, with POSICAO as the order. It starts at 0 on
    // Firebird and at 1 on the others. SQL Server keeps names as they were written, hence upper();
    // KEY_ORDINAL > 0 leaves out columns that an index merely includes.
    static constexpr const char *Consultas[][3] = {
        {"select RDB$RELATION_NAME TAB_KEY from RDB$RELATIONS where RDB$SYSTEM_FLAG = 0 and RDB$VIEW_BLR is null",
         "select TABLE_NAME TAB_KEY from USER_TABLES",
         "select upper(TABLE_NAME) TAB_KEY from INFORMATION_SCHEMA.TABLES where TABLE_TYPE = 'BASE TABLE'"},
        {"select C.RDB$RELATION_NAME TAB_KEY, C.RDB$FIELD_NAME FLD, C.RDB$FIELD_POSITION POSICAO, "
         "case when T.RDB$COMPUTED_BLR is null then 0 else 1 end CALCULADA "
         "from RDB$RELATION_FIELDS C join RDB$FIELDS T on T.RDB$FIELD_NAME = C.RDB$FIELD_SOURCE",
         "select TABLE_NAME TAB_KEY, COLUMN_NAME FLD, COLUMN_ID POSICAO, case VIRTUAL_COLUMN when 'YES' then 1 else 0 end CALCULADA from USER_TAB_COLS where COLUMN_ID is not null",
         "select upper(OBJECT_NAME(OBJECT_ID)) TAB_KEY, upper(NAME) FLD, COLUMN_ID POSICAO, IS_COMPUTED CALCULADA from SYS.COLUMNS"},
        {"select I.RDB$RELATION_NAME TAB_KEY, I.RDB$INDEX_NAME INDICE, S.RDB$FIELD_NAME FLD, S.RDB$FIELD_POSITION POSICAO, "
         "case I.RDB$UNIQUE_FLAG when 1 then 'UNIQUE' else '' end UNICO, case R.RDB$CONSTRAINT_TYPE when 'PRIMARY KEY' then 1 else 0 end PRIMARIA "
         "from RDB$INDICES I join RDB$INDEX_SEGMENTS S on S.RDB$INDEX_NAME = I.RDB$INDEX_NAME left join RDB$RELATION_CONSTRAINTS R on R.RDB$INDEX_NAME = I.RDB$INDEX_NAME",
         "select I.TABLE_NAME TAB_KEY, I.INDEX_NAME INDICE, S.COLUMN_NAME FLD, S.COLUMN_POSITION POSICAO, "
         "case I.UNIQUENESS when 'UNIQUE' then 'UNIQUE' end UNICO, case R.CONSTRAINT_TYPE when 'P' then 1 else 0 end PRIMARIA "
         "from USER_INDEXES I join USER_IND_COLUMNS S on S.INDEX_NAME = I.INDEX_NAME left join USER_CONSTRAINTS R on R.INDEX_NAME = I.INDEX_NAME and R.CONSTRAINT_TYPE = 'P'",
         "select upper(OBJECT_NAME(I.OBJECT_ID)) TAB_KEY, upper(I.NAME) INDICE, upper(COL_NAME(S.OBJECT_ID, S.COLUMN_ID)) FLD, S.KEY_ORDINAL POSICAO, "
         "case I.IS_UNIQUE when 1 then 'UNIQUE' else '' end UNICO, I.IS_PRIMARY_KEY PRIMARIA "
         "from SYS.INDEXES I join SYS.INDEX_COLUMNS S on S.OBJECT_ID = I.OBJECT_ID and S.INDEX_ID = I.INDEX_ID where S.KEY_ORDINAL > 0"},
    };
    // Checks the engine before it serves as an index; the kind isn't checked and must be one of
    // the rows above.
    if (engine > MSSQL)
        throw EDatabaseError("A estrutura deste tipo de banco de dados não pode ser consultada.");
    return QString::fromLatin1(Consultas[tipo][engine]);
}
