#pragma once
#include "nDateTime.h"
#include <vector>

/// A table of fiscal documents that can be archived, or one of its children, which have no others.
struct TTabelaArquivoMorto {
    QString Tabela, Caption;
    std::vector<TTabelaArquivoMorto> Filhas;
    QString Principal; ///< the table of the documents
    /// Of that table: what a document must satisfy to leave it. Rows that stay outside would be lost with it.
    QString Livres;
};

struct TFabricaArquivoMorto {
    static std::vector<TTabelaArquivoMorto> CriarListaTabelas();
    /// Tables that depend on documents and are never archived.
    static bool FicaDeFora(const QString &tabela);
};

/// The dead archive, to which old months of a company are moved. Each row of ARQUIVOMORTO holds a month's documents of one
/// table with their children. The caller opens the transaction.
class TnServicoArquivoMorto {
public:
    /// Whether any table's rows of the date's month are there.
    bool PeriodoCompactado(int64_t empresa, TDateTime data) const;
    /// Raises when they are.
    void VerificaPeriodo(int64_t empresa, TDateTime data) const { VerificaPeriodo(empresa, data, data); }
    /// The same for each month from one date to another: whoever stores totals of a period misses the archived documents.
    void VerificaPeriodo(int64_t empresa, TDateTime de, TDateTime ate) const;

    /// Stores the month's documents, and records the month also when it has none.
    void CompactarDados(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes) const;
    /// Deletes the live documents that the archive holds just as they are.
    void DeletarDadosOriginais(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes) const;
    /// Writes them back and releases the month.
    void DescompactarDados(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes) const;

    enum TnExportacao { Gravada = 1, NaoGravada = 2, SemMovimento = 3 };
    /// The archived rows of one table as "LCTOFISENT_0012_202401.csv".
    TnExportacao DescompactarParaArquivo(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes, const QString &pasta) const;
};
using TServicoArquivoMorto = TnServicoArquivoMorto;

TnServicoArquivoMorto &ServicoArquivoMorto();
