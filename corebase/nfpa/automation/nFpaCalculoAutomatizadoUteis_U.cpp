/*
 * Answers questions about one configuration of the automated payroll: the steps selected, the
 * folders for its files and the values its profile implies. CarregarConfig must run first, as it
 * sets Config and PerfilCalculo, which the non-static methods rely on. Those that read Config pass
 * through ValidarConfigSelecionada before they touch it. The static methods need no loaded
 * configuration and work from their arguments, the database or the file system.
 */
#include "nFpaCalculoAutomatizadoUteis_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFpaConstSqlAutomatizacao_U.h"
#include "nFpaSFuncoes_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QDir>

using namespace nFpaSFuncoes_U;
using namespace nPassoCalcAutoEnum_U;
using SQL = nFpaConstSqlAutomatizacao_U::TnFpaConstSqlCfgCalcAuto;

namespace nFpaCalculoAutomatizadoUteis_U {

TnFpaCalcAutoUteis &ControleCalcAutoUteis() { return TnSingleton<TnFpaCalcAutoUteis>::GetInstance(); }
void ControleCalcAutoUteisDestroy() { TnSingleton<TnFpaCalcAutoUteis>::ReleaseInstance(); }

void TnFpaCalcAutoUteis::CarregarConfig(int64_t codigoConfig)
{
    CodigoConfig = codigoConfig;
    // Dropped before the query, so that after a failed load the methods raise instead of answering
    // from the previous configuration under the new number.
    Config.reset();
    Config = ExecutarSQL(SQL::GetSelectCfgCalcAuto(), {codigoConfig});
    PerfilCalculo = int((*Config)["PERFILCALCULO"].AsInteger()); // none, where there is no such configuration
}

void TnFpaCalcAutoUteis::ValidarConfigSelecionada() const
{
    if (!Config)
        throw Exception("Configuração não carregada.");
    if (Config->IsEmpty())
        throw Exception("Configuração não localizada.");
}

bool TnFpaCalcAutoUteis::AtendeEtapa(TnPassoCalcAuto passo) const
{
    ValidarConfigSelecionada();
    // The step is looked up by its name in the stored text, so renaming a step in the enum would
    // switch it off in configurations already saved.
    return BitLigado((*Config)["PASSOSEXECUCAO"].AsString(), TnPassoCalcAutoEnum::GetName(passo));
}

QString TnFpaCalcAutoUteis::GetDiretorioRaiz() const
{
    ValidarConfigSelecionada();
    return (*Config)["PASTAARQUIVOS"].AsString();
}

void TnFpaCalcAutoUteis::DiretorioExiste() const
{
    // An empty root means there is nothing to make. mkpath also makes missing parents and accepts
    // a folder that already exists.
    if (const QString raiz = GetDiretorioRaiz(); !raiz.isEmpty())
        QDir().mkpath(raiz);
}

QString TnFpaCalcAutoUteis::GetDiretorio(int64_t codCfg, TDateTime compet, int64_t codigoEmpresa, bool relat) const
{
    // Also checks that a configuration is loaded, so it has to stay ahead of the first use of
    // Config below.
    DiretorioExiste();
    // A slash in the description would open another folder level: "Folha/Matriz" becomes
    // "FolhaMatriz".
    const QString descricao = (*Config)["DESCRICAOCONFIG"].AsString().remove(u'/').remove(u'\\');
    QStringList pastas{"Automação Folha", "Configuração " + nFormatStr("0000", codCfg) + " - " + descricao,
                       FormatDateTime("mmyyyy", compet)};
    // Without relat the company is ignored and the path ends at the month. With relat, company 12
    // adds "Empresa 0012 - " and its name. Only the root is created here, not the folders below
    // it.
    if (relat && codigoEmpresa == 0)
        pastas << "Geral";
    else if (relat)
        pastas << "Empresa " + nFormatStr("0000", codigoEmpresa) + " - " + RemoverBarraContraBarraString(NomeEmpresa(codigoEmpresa));
    return QDir(GetDiretorioRaiz()).filePath(pastas.join(u'/'));
}

void TnFpaCalcAutoUteis::VerificarCadastroConfig() const
{
    // The settings are read again from the database, while the selected steps come from Config, so
    // the configuration just saved must also be the one loaded.
    const auto gravadas = ExecutarSQL(SQL::GetSelectCfgCalcAutoCompleto(), {CodigoConfig});
    if (gravadas->IsEmpty()) {
        nMessageDlg("Registro salvo com falhas! Verifica as etapas.", mtInformation, {"ok"});
        return;
    }
    QString faltam;
    // A step is reported only when it is selected and its column is null: with GPS and SEFIP
    // selected and settings for GPS alone, only the SEFIP step is named.
    for (const TnPassoCalcAuto passo : {tPassoCalculoFolha, tPassoCalculoGPS, tPassoGuiasFederais, tPassoGuiasSindical, tPassoArquivoSefip,
                                        tPassoGerContabeis, tPassoImprimirHolerite, tPassoGeracaoExportSal})
        if (const QString nome = TnPassoCalcAutoEnum::GetName(passo); AtendeEtapa(passo) && (*gravadas)[nome].IsNull())
            Add(faltam, nome, ",");
    const QString codigo = "Código da configuração: " + QString::number(CodigoConfig);
    if (faltam.isEmpty())
        nMessageDlg("Registro salvo com sucesso! " + codigo, mtInformation, {"ok"});
    else
        nMessageDlg("Registro salvo com advertências! Confira as etapas: " + faltam + ". " + codigo, mtWarning, {"ok"});
}

bool TnFpaCalcAutoUteis::GetEmpresaBaixada(TDateTime dataHistorico, TDateTime dataExecucao)
{
    // Whole months are compared: for a company closed on 10/03, a run on 31/03 gives false and one
    // on 01/04 gives true.
    return StartOfTheMonth(dataExecucao) > StartOfTheMonth(dataHistorico);
}

// Call it only when the file is completely written, since one that is still short is removed. A
// missing file gives false as well.
bool TnFpaCalcAutoUteis::ValidarArquivo(const QString &arquivo)
{
    const QFileInfo gerado(arquivo);
    if (gerado.isFile() && gerado.size() > 1000)
        return true;
    if (gerado.isFile())
        QFile::remove(arquivo);
    return false;
}

bool TnFpaCalcAutoUteis::UsaPelvo()
{
    return !PegarValorCampo("OPCAOSISTEMA", "PELVOURL").AsString().isEmpty()
        && !PegarValorCampo("USUARIO", "PELVOAUTH", "CODIGOUSUARIO = ?", {nDMConexao.CodigoUsuario}).AsString().isEmpty();
}

QString TnFpaCalcAutoUteis::GetRRSelecionado(const QString &tabela, const QString &campo, int64_t codigoConfig)
{
    return PegarValorCampo(tabela, campo, "CODIGOCONFIG = ?", {codigoConfig}).AsString();
}

int TnFpaCalcAutoUteis::GetPerfilConfiguracao(int64_t codigoConfig)
{
    const int64_t perfil = PegarValorCampo("CFGCALCAUTOINICIAL", "PERFILCALCULO", "CODIGOCONFIG = ?", {codigoConfig}).AsInteger();
    // A missing configuration and a stored profile of 0 both become pro-labore here, whereas
    // PerfilCalculo keeps the 0 after CarregarConfig.
    return perfil ? int(perfil) : GetPerfilCalculoDefault();
}

void TnFpaCalcAutoUteis::SetImpostoEmissaoDarf(QString &codigoImposto, QString &variacaoImposto, const QString &chaves,
                                               int64_t empresa) const
{
    // Cleared first, so the caller's old values do not survive a blank list of keys, another
    // profile or an error.
    codigoImposto.clear();
    variacaoImposto.clear();
    if (Trim(chaves).isEmpty() || !GetPerfilCalculoProLabore())
        return;
    try {
        const auto debitos = ExecutarSQL(Format(SQL::GetSelectDebitosFederais(), {FilterInterval("CHAVEDEBITOFED", chaves), empresa}));
        codigoImposto = (*debitos)["CODIGOIMPOSTO"].AsString();
        variacaoImposto = (*debitos)["VARIACAOIMPOSTO"].AsString();
    } catch (const Exception &) {
        throw Exception("Erro ao carregar cursor");
    }
}

}
