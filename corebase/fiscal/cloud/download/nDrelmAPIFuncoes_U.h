#pragma once
#include "nDrelmAPIRecords_U.h"

class TnFormulario;

namespace nDrelmAPI {

struct TnDrelmAPIFuncoes {
    /// "200-Entradas"; it names folders and messages too. Empty for an unknown code.
    static QString GetDescricaoGrupoDados(TnGrupoDados grupo);
    /// The groups of entries such as "200;201".
    static std::vector<TnGrupoDados> SepararGrupos(const QStringList &entradas);
    /// A version names files and folders: it comes back as it is, or raises.
    static QString ValidarVersao(const QString &versao);

    static constexpr int InscricaoInvalida = 255;
    /// nifCNPJ, nifCPF or InscricaoInvalida.
    static int ValidarInscricaoFederal(const QString &numero, bool = false);
    /// As the registry of persons numbers them: "2" a CNPJ, "1" a CPF, else "0".
    static QString GetTipoInscricaoFederal(const QString &numero);

    static QString GetToken();
    static QString GetURLConfirmacao(int formato);
    /// The service no longer offers these items ("5,7"), unless a search is forced.
    static void ConfirmarRecebimento(const QString &ids, int formato);

    /// Where all downloads lie, with the separator at its end.
    static QString PastaDownloads();
    static void LimparArquivosTemp();

    // Whether the person wants to go on.
    static bool ValidarForcarBusca(int64_t forcar);
    static bool ValidarReimportacao();

    /// Gives a form the cards of a run's totals, all at 0.
    static void ConfigurarCards(TnFormulario &form);
};

}
