#pragma once
#include "nClientDataSet.h"
#include "nPassoCalcAutoEnum_U.h"

namespace nFpaCalculoAutomatizadoUteis_U {

enum TnFpaPerfilCalculo { pcNenhum = 0, pcProLabore = 1, pcFolha = 2 };

/// A configuration of the automated payroll: which steps it runs, where its files go, and the defaults of its profile.
class TnFpaCalcAutoUteis {
public:
    int64_t CodigoConfig = 0;
    int PerfilCalculo = pcNenhum;
    std::unique_ptr<TnClientDataSet> Config;

    void CarregarConfig(int64_t codigoConfig);
    /// Raises unless one was loaded and found, as the next five do.
    void ValidarConfigSelecionada() const;
    bool AtendeEtapa(nPassoCalcAutoEnum_U::TnPassoCalcAuto passo) const;
    QString GetDiretorioRaiz() const;
    /// Makes the root folder if it can.
    void DiretorioExiste() const;
    /// "…/Automação Folha/Configuração 0007 - Folha/032024"; for reports with the company's folder, or "Geral" for 0.
    QString GetDiretorio(int64_t codCfg, TDateTime compet, int64_t codigoEmpresa, bool relat) const;
    /// After saving: tells the person which of the selected steps have no settings.
    void VerificarCadastroConfig() const;

    /// It was closed before the month of the run.
    static bool GetEmpresaBaixada(TDateTime dataHistorico, TDateTime dataExecucao);
    /// A file of up to 1000 bytes is a report without content, and is deleted.
    static bool ValidarArquivo(const QString &arquivo);
    /// The portal has an address, and the user a key for it.
    static bool UsaPelvo();
    /// The stored parameters of a step's report.
    static QString GetRRSelecionado(const QString &tabela, const QString &campo, int64_t codigoConfig);

    // ---- defaults
    static QString GetEtapasDefault() { return "CALCULO;GPS;GUIASFED;SEFIP;GERCONTABEIS;HOLERITE"; }
    static int GetPerfilCalculoDefault() { return pcProLabore; }
    static bool GetPerfilCalculoProLabore(int perfil) { return perfil == pcProLabore; }
    bool GetPerfilCalculoProLabore() const { return GetPerfilCalculoProLabore(PerfilCalculo); }
    static bool GetExecutarVerificacao(int perfil) { return GetPerfilCalculoProLabore(perfil); }
    static QString GetModalidadeArqSEFIP(int64_t tipoCalculo, int perfil) { return tipoCalculo == 1 && perfil == pcFolha ? "0" : "1"; }
    static int GetPerfilConfiguracao(int64_t codigoConfig);
    /// A pro-labore is always monthly.
    static int64_t GetCodigoTipoCalculoDefault(int64_t codigoConfig, int64_t atual)
    {
        return GetPerfilConfiguracao(codigoConfig) == pcProLabore ? 1 : atual;
    }
    // Empty but for a pro-labore.
    QString GetCodigoImpostoGuiasFederaisDefault() const { return DoProLabore("8301"); }
    QString GetVariacaoImpostoGuiasFederaisDefault() const { return DoProLabore("02"); }
    QString GetCodigoImpostoSEFIPDefault() const { return DoProLabore("115"); }
    QString GetVariacaoImpostoSEFIPDefault() const { return DoProLabore("71"); }
    /// The tax of the first of the company's federal debits in the list of keys.
    void SetImpostoEmissaoDarf(QString &codigoImposto, QString &variacaoImposto, const QString &chaves, int64_t empresa) const;

private:
    QString DoProLabore(const char *valor) const { return GetPerfilCalculoProLabore() ? valor : ""; }
};

TnFpaCalcAutoUteis &ControleCalcAutoUteis();
void ControleCalcAutoUteisDestroy();

}
