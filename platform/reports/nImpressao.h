#pragma once
#include "nRelatorio.h"
#include <functional>

class QPrinter;

/// Where a report goes.
struct TnDestinoRelatorio {
    enum TnTipo { Tela, Impressora, PDF };
    TnTipo Tipo = Tela;
    QString Nome; ///< of the file or printer; without one, the default printer
    int Vias = 1;
};
/// Shows, prints or saves it. A failure raises a readable exception, and a PDF file appears only when it is complete.
void EmitirRelatorio(TnRelatorio &relatorio, const TnDestinoRelatorio &destino = {});
/// On a printer that the person has set up, with its pages and copies.
void ImprimirRelatorio(TnRelatorio &relatorio, QPrinter &impressora);

/// The windows say here how a report is shown. Answers the one before.
using TnVisualizador = std::function<void(TnRelatorio &)>;
TnVisualizador SetVisualizador(TnVisualizador novo);

/// While it exists, it takes the place of the preview and keeps what would be shown. It needs neither windows nor fonts.
class TnRelatoriosMostrados {
public:
    TnRelatoriosMostrados() : anterior(SetVisualizador([this](TnRelatorio &relatorio) { Relatorios.push_back(relatorio); })) {}
    TnRelatoriosMostrados(const TnRelatoriosMostrados &) = delete;
    ~TnRelatoriosMostrados() { SetVisualizador(anterior); }

    std::vector<TnRelatorio> Relatorios;
    /// The rows of the last one, their columns joined by "|".
    QStringList Linhas() const;

private:
    TnVisualizador anterior;
};

// ---- printers

/// Those of the system, then the suite's own.
QStringList ListarImpressoras();
/// A printer of the suite's own, which writes a PDF file where the function says. Without a function it goes away.
void RegistrarImpressoraPDF(const QString &nome, std::function<QString(const TnRelatorio &)> arquivo,
                            std::function<void(const QString &arquivo)> depoisDeGravar = {});

inline constexpr char MSG_Nenhuma_Impressora_Padrao_Detectada[] = "Nenhuma impressora padrão detectada";
/// The one that was set below, else that of the system, else the text above.
QString PegarImpressoraPadrao();
/// For this run of the program; the system's default stays as it is. An empty name goes back to that one.
void SetImpressoraPadrao(const QString &nome);

/// What was printed or saved.
struct TnImpressao {
    const TnRelatorio &Report;
    QString NomeImpressora;
    QString Porta; ///< "FILE:" for a file
    int Quant = 1; ///< copies
    int PaginaInicial = 1, PaginaFinal = 1;
    /// The pages of one copy by company code, which is empty for those of none.
    std::vector<std::pair<QString, int>> ResumoPaginas;
};
struct TnpqDBXDataModel {
    /// After each printing or PDF file; a preview alone doesn't count.
    std::function<void(const TnImpressao &)> AfterPrint;
};
extern TnpqDBXDataModel npqDBXDataModel;
