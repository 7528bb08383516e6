#pragma once
#include <QString>

// The statements of the import from eSocial's portal. Placeholders are for Format, with literals of ValorParaSQL.
namespace nFpaConstSqlImpPortaleSocial_U {

struct TnFpaConstSqlImpPortaleSocialEtapa {
    /// Company, position, step, status, moment.
    static QString GetSqlInserirEtapaConfig();
    static QString GetSqlDeletarEtapasConfig() { return "delete from IMPPORTALESOCIALETAPAS where CODIGOEMPRESA = %s"; }
    /// With :CODIGOEMPRESA.
    static QString GetSqlPegarEtapasConfig();
};

struct TnFpaConstSqlImpPortaleSocialEtapaMensagem {
    /// Company, position, number, step, message.
    static QString GetSqlInserirMensagens();
    static QString GetSqlDeleteMensagens() { return "delete from IMPPORTALESOCIALETAPASMENSA where CODIGOEMPRESA = %s"; }
    /// Its parameter :CODIGOCONFIG takes the company.
    static QString GetSqlPegarMensagens();
};

/// The table of an event, with a row for each period of validity of each registration. Its columns are CODIGOEMPRESA, SEQ and
/// CODIGOETAPA, those named here, and STATUS. Their order is not always that of the page's answer.
struct TnTabelaImportada {
    const char *Nome, *Chave, *Colunas;

    /// A placeholder for each column.
    QString Inserir() const;
    /// One for each of the first three, then for those of the key.
    QString DeletarRegistro() const;
    // The company.
    QString Deletar() const;
    QString Pegar() const;
};

#define TABELA(evento) \
    struct TnFpaConstSqlImpPortaleSocial##evento { \
        static const TnTabelaImportada Tabela; \
        static QString GetSqlInserir##evento() { return Tabela.Inserir(); } \
        static QString GetSqlDeletarRegistro##evento() { return Tabela.DeletarRegistro(); } \
        static QString GetSqlDeletar##evento() { return Tabela.Deletar(); } \
        static QString GetSqlPegar##evento() { return Tabela.Pegar(); } \
    }
TABELA(S1000);
TABELA(S1005);
TABELA(S1020);
TABELA(S1030);
TABELA(S1040);
#undef TABELA

}
