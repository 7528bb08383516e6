#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <map>
#include <memory>
#include <set>

/// The client of the download service, which holds the documents and bookkeeping data of an office's companies.
/// A run begins at TnDrelmAPIController.
namespace nDrelmAPI {

/// A kind of data; TnDrelmAPIFuncoes::GetDescricaoGrupoDados knows all of them.
using TnGrupoDados = int64_t;
inline constexpr TnGrupoDados GrupoEntradas = 200, GrupoSaidas = 201;

enum TnFormato { FormatoTexto = 0, FormatoXML = 1 };

/// A text file that was downloaded.
struct TRecDadosArquivo {
    int64_t Id = 0; ///< at the service; 0 when it sent none
    QString NomeArquivo, CaminhoArquivo, Versao;
    TnGrupoDados Grupo = 0;
    QString TelaCadastro, CODIGOEMPRESA, CODIGOESTAB; ///< filled just before the import
};

/// A folder with the XML documents of one model and date.
struct TRecDadosArquivoXML {
    QString CaminhoArquivo; ///< with the separator at its end
    TnGrupoDados Grupo = 0;
    QString DataLancamento; ///< as the service wrote it
    int64_t TipoDocFiscal = 55;
};

/// What became of one line of a text file.
struct TRecRetorno {
    QString Linha, Chave, Erro, DataModule;
};

/// The copies that the objects of a run get share its lists.
struct TRecordParametrosDrelm {
    QString CODIGOEMPRESA, CODIGOESTAB;
    TDateTime DATAINICIAL, DATAFINAL;
    QStringList GRUPODADOS;   ///< for the controller an entry may hold several codes: "200;201"
    bool FORCARBUSCA = false; ///< also what was imported before
    QString TELACADASTRO;
    TnFormato FORMATOARQUIVOGET = FormatoTexto;
    QString MOVIMENTO, ROTINA; ///< only carried: the importers have their own

    using TnArquivos = std::multimap<int64_t, TRecDadosArquivo>; ///< by id, which only those without one share
    using TnPastas = std::map<QString, TRecDadosArquivoXML>;
    /// What the whole run has downloaded; the other two lists begin anew with each entry of its groups.
    struct TnRecebidos {
        std::set<std::pair<TnFormato, int64_t>> Itens;
        std::set<QString> Arquivos;
    };
    std::shared_ptr<TnArquivos> LstDadosArquivo = std::make_shared<TnArquivos>();
    std::shared_ptr<TnPastas> LstDadosArquivosXML = std::make_shared<TnPastas>();
    std::shared_ptr<TnRecebidos> Recebidos = std::make_shared<TnRecebidos>();
};

struct TRecordWidgetCardItem {
    const char *Nome, *Descricao;
    int Valor = 0;
};
inline constexpr TRecordWidgetCardItem LST_WIDGET_CARD_ITEM[] = {
    {"nWidgetTotalRegistro", "Total registros"}, {"nWidgetTotalSucesso", "Total sucessos"}, {"nWidgetTotalErro", "Total erros"}};

}
