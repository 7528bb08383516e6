/*
 * Ties each file-name column of the options to the in-memory consultation that lists the
 * placeholders for it. The Familias table holds column, consultation and variable names together,
 * and is searched by column for the options form and by class name when a consultation fills
 * itself. The registered consultations share one implementation and differ only in the name they
 * look up.
 */
#include "nZovDCDicNomeArquivo_U.h"
#include "nDCEmMemoria.h"
#include "nUtil.h"

namespace nZovDCDicNomeArquivo_U {
namespace {

/// The last one is for all other files.
constexpr struct TnFamilia {
    const char *Coluna, *Consulta, *Variaveis;
} Familias[] = {
    {"NOMEARQDACON", "TnZovDCDicNomeArquivoCon", "InscrFederal;TipoPeriodo;AnoMes;SitEspecial;DataSitEspecial;Desenq"},
    {"NOMEARQSIMPLES", "TnZovDCDicNomeArquivoSimples", "CodigoEmpresa;NomeEmpresa;Compet;InscrFederal"},
    {"NOMEARQHOMOLOGNET", "TnZovDCDicNomeArquivoHomologNet",
     "CodigoEmpresa;NomeEmpresa;CodigoEstab;NomeEstab;CodigoFuncContr;NomeFunc;InscrFederal;ApelidoEstab;InscrEstadual;InscrMunicipal"},
    {"NOMEARQSDWEB", "TnZovDCDicNomeArquivoWeb", "CodigoEmpresa;NomeEmpresa;CodigoEstab;NomeEstab;CodigoFuncContr;NomeFunc;Compet"},
    {"", "TnZovDCDicNomeArquivo",
     "CodigoEmpresa;NomeEmpresa;CodigoEstab;NomeEstab;Compet;InscrFederal;ApelidoEstab;InscrEstadual;InscrMunicipal"},
};

const TnFamilia &Familia(const char *TnFamilia::*parte, const QString &nome)
{
    // The search stops before the last entry, so a name without a match ends on that entry instead
    // of failing: "NOMEARQDIME" gets TnZovDCDicNomeArquivo.
    return *std::find_if(Familias, std::end(Familias) - 1, [&](const TnFamilia &familia) { return nome == familia.*parte; });
}

}

QString ConsultaDeVariaveis(const QString &coluna) { return Familia(&TnFamilia::Coluna, coluna).Consulta; }

QStringList Variaveis(const QString &consulta)
{
    QStringList variaveis;
    for (const QString &nome : SepararNomes(Familia(&TnFamilia::Consulta, consulta).Variaveis))
        variaveis << u'[' + nome + u']';
    return variaveis;
}

class TnZovDCDicNomeArquivo : public TnDCEmMemoria {
    void Preencher() override
    {
        for (const QString &variavel : Variaveis(ClassName()))
            nClientDataSet.AppendRecord({variavel});
    }
};

// These names must equal the Consulta texts in Familias; a class name missing there would show the
// general list.
N_CLASSE(TnZovDCDicNomeArquivo);
N_CLASSE_COMO(TnZovDCDicNomeArquivoCon, TnZovDCDicNomeArquivo);
N_CLASSE_COMO(TnZovDCDicNomeArquivoSimples, TnZovDCDicNomeArquivo);
N_CLASSE_COMO(TnZovDCDicNomeArquivoHomologNet, TnZovDCDicNomeArquivo);
N_CLASSE_COMO(TnZovDCDicNomeArquivoWeb, TnZovDCDicNomeArquivo);

}
