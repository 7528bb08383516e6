#pragma once
#include "nDrelmAPIRecords_U.h"

namespace nDrelmAPI {

/// Imports what one download has left in the run's lists. Text files go through the import by layouts, which another module
/// brings; one of which no line was refused is confirmed to the service and moved into the subfolder "Importados".
class TnDrelmAPIImportarDados {
public:
    using TnLinhas = std::vector<TRecRetorno>;
    using TnLegendas = std::map<QString, QString>;

    explicit TnDrelmAPIImportarDados(const TRecordParametrosDrelm &parametros) : parametros(parametros) {}

    void ImportarDados();
    void ImportarDadosTXT();
    void ImportarDadosXML();
    /// The last text file once more, as long as it has refused lines; it may be that of an earlier run.
    static void Reimportar();

    /// Runs the import for the establishment of the last text file. Answers its parameter "pResultado":
    ///     {"resultados": [{"datamodule": …, "linhas": [{"linha": …, "chave": …, "erro": …}]}]}
    static QString Importar(const QString &leiautes, const QString &arquivo, bool validar, bool podeAlterar);
    static void ProcessarRetorno(const QString &resultado, const TRecDadosArquivo &arquivo);

    static QString GetQuebraLinha();
    /// The caption of a class; its name when it isn't there.
    static QString GetLegendaDM(TnLegendas &legendas, const QString &classe);
    static QString GetInscricaoFederal(const QString &texto);
    static QString GetNomeArquivoLogSucesso(const TRecDadosArquivo &arquivo);
    static QString GetMensagemSucesso(size_t quantidade, const TRecDadosArquivo &arquivo);

private:
    static void ImportarUltimo();
    static QString ListarLeiautes(const TRecDadosArquivo &arquivo);
    static void ProcessarMensagens(const TnLinhas &erros, const TnLinhas &importadas, const TRecDadosArquivo &arquivo);
    static void ProcessarMensagemErro(TnLegendas &legendas, const TnLinhas &erros, const QString &pai);
    static void ProcessarMensagemSucesso(TnLegendas &legendas, const TnLinhas &importadas, const QString &pai,
                                         const TRecDadosArquivo &arquivo);

    TRecordParametrosDrelm parametros;
};

}
