#pragma once
#include "nDMPowerParam.h"

// The reports and report sequences of the menu are text files, in a subfolder for each module ("nZov") of the folders that
// section "PowerCaminhos" of the settings names; a plug-in brings its own under resources/Relatorio. Folders below that are
// levels of the menu.
//
//     10 Balancete Balancete Mensal.nrw    its first line names the process whose grids are printed
//     3 Fech Mensal Final.nrs              a line for each report: "Balancete", or "Balancete=pDataInicial;pDataFinal" with the
//                                          parameters that are asked for by themselves

struct TnArquivoRelatorio {
    QString Arquivo;
    int Posicao = 0; ///< in the menu
    QString Nome, Caption;
    QStringList Pastas; ///< between that of its module and the file

    bool EhSequencia() const;
    /// The report's process, for a user who has the right to both.
    TnDMPtr<TnDMPowerParam> CriarProcesso() const;
    /// Asks for the parameters and prints. A sequence asks once for the grouped parameters of one name, then for the others of
    /// each report; nothing is printed when the person gives up.
    void Executar() const;
    /// Its entry in the menu; DadoAdicional is the file.
    TnAction Action() const;
};

/// What a file's name says, up to its first dot: position, internal name and caption; of two words the last two, of one the name.
TnArquivoRelatorio ExtrairPart(const QString &arquivo);
/// A folder of the settings: "Relatorio" and "RelatorioSeq" come with the program and lie beside it, "UsuRelatorio" and
/// "UsuRelatorioSeq" are the person's own.
QString PastaDeRelatorios(const QString &chave);
/// "nZov"
QString PastaDoModulo(TnPerModulo modulo);
/// Reports, then sequences; what lies in a folder "UsoInterno" is left out.
std::vector<TnArquivoRelatorio> ArquivosDeRelatorio(TnPerModulo modulo);
/// A report of one of the program's modules, by its internal name.
std::optional<TnArquivoRelatorio> ProcurarRelatorio(const QString &nome);
/// The actions of those reports.
std::vector<TnAction> PegarListaActions();

/// A line of a sequence.
struct TnItemSequencia {
    QString Relatorio;
    QStringList NaoAgrupados;
};
std::vector<TnItemSequencia> LerSequencia(const QString &arquivo);
void GravarSequencia(const std::vector<TnItemSequencia> &itens, const QString &arquivo);
