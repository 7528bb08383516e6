#pragma once
#include "nFieldMapper.h"
#include <set>

namespace nFisTipos {

enum TnTipoMovimento { tnENTRADA = 0, tnSAIDA = 1, tnENTRADA_SAIDA = 2 };
enum TnMovimentoCFOP { mcSaida = 0, mcEntrada = 1, mcNenhum = 3 };

}

// What the audit of fiscal entries asks while it checks them.
namespace nFisQuarvel {

struct TMapTabelaDebitoCredito : TnMapa {
    N_CAMPO(CODIGOTABSPED);
    N_CAMPO(DESCRTABSPED);
    N_CAMPO(CODIGOTABSPEDGRUPO);
    N_CAMPO(TIPOREGISTRO);
    N_CAMPO(DESCRTABSPEDGRUPO);
};

/// How an establishment is taxed at a date. Set the key, then ask.
class TnFisQuarvelFuncoes {
public:
    int64_t FCodigoEmpresa = 0, FCodigoEstab = 0;
    TDateTime FDataInicial;
    QString FInscricaoFederal;
    void SetCodigoEmpresa(int64_t codigo) { FCodigoEmpresa = codigo; }
    void SetFCodigoEstab(int64_t codigo) { FCodigoEstab = codigo; }
    void SetFDataInicial(TDateTime data) { FDataInicial = data; }
    void SetInscricaoFederal(const QString &inscricao) { FInscricaoFederal = inscricao; }

    // Left by the questions below.
    int FRegimeTributacao = 0;
    bool FEhLucroReal = false;
    QString FOpcaoEFD; ///< "S" or "N"
    // Kept for callers.
    QString FSistemaTributacao, FOpcaoContribPisCofins, FRegimeTributarioDiferenciado;
    int FTipoAtividade = 0;
    /// The SPED tables are read again too.
    void LimparVariaveis();

    QString GetSiglaEstadoEstab() const;
    double GetAliqICMSInternaEstadoEstab() const { return DoEstado("ALIQICMSINTERNA"); }
    double GetAliqICMSExternaEstadoEstab() const { return DoEstado("ALIQICMSEXTERNA"); }

    /// At the end of the date's month.
    bool EhOptanteSimples() const;
    /// "S" Simples Nacional, "R" Lucro Real, "P" Lucro Presumido, else empty.
    QString GetSistemaTributacao() const { return CarregarTipoTributacao(); }
    QString CarregarTipoTributacao() const { return EhOptanteSimples() ? "S" : CarregarTributacaoECF(); }
    QString CarregarTributacaoECF() const;
    /// Sets FEhLucroReal as of today, not of the date.
    void CarregarTipoTributacaoECF();
    /// PIS and COFINS: "RNC" non-cumulative, "RCC" cumulative, "LRERCC" both, else empty.
    QString GetOpcaoEFD() { return CarregarTributacaoEFD(); }
    QString CarregarTributacaoEFD();
    /// The same, unless the company is a small brewery.
    QString GetRegimeTributarioDiferenciado();
    int GetRegimeTributacao() { return FRegimeTributacao = 3; }
    /// 0 when IPI is assessed, else 1.
    int GetFTipoAtividade() const { return CarregarOpcaoIPI(); }
    int CarregarOpcaoIPI() const;

    // The code in the SPED tables for a situation of PIS and COFINS and the service's own code.
    static QString CarregarTipoCredito(int64_t cst, const QString &codigo);
    QString CarregarTipoDebito(int64_t cst, const QString &codigo);
    void CarregarDadosTipoDebitoCredito();

    static double CalcularValorICMSSTARecolher(double base, double deducao1, double aliquota, double deducao2);
    /// … of the reference, and of more than ten cents.
    static bool PossuiDiferencaMaiorDoisPorCento(double calculado, double referencia);
    /// Rows with AUDITADO 2 aren't to be written. The dataset is left without a filter.
    static void MarcarLctoSTAuditados(TnClientDataSet &dados);
    static bool ValidarCFOP(const QString &cfop, nFisTipos::TnMovimentoCFOP movimento);
    static nFisTipos::TnMovimentoCFOP GetMovimentoCFOP(const QString &cfop);

private:
    double DoEstado(const QString &coluna) const;
    int FormaECF(TDateTime data) const;

    std::unique_ptr<TnClientDataSet> tabelasSped;
    std::tuple<int64_t, int64_t, TDateTime> chaveLucroReal; ///< company, establishment and date of FEhLucroReal
};

TnFisQuarvelFuncoes &ControleMirvaneAuditor();
void ControleMirvaneAuditorDestroy();

/// The models of documents for consumers.
inline const QStringList ALstCDModelo = {"65", "59", "2", "2D", "60"};

struct TnFisQuarvelICMSFuncoes {
    /// The reported base, unless a reduction of the full one gives another by more than two per cent; the second one wins.
    static double AuditarReducaoBSCalc(const QString &modelo, double informada, double integral, double reducao1, double reducao2);
    static bool GetCSTICMS(const QString &modelo, double valor) { return ALstCDModelo.contains(modelo) && valor != 0; }
    /// Documents for consumers reduce the rate, not the base.
    static double GetAliquota(const QString &modelo, double aliquota, double reducao);
    static QString GetCampoChave(int tipo) { return tipo == 0 ? "CHAVELCTOFISENT" : "CHAVELCTOFISSAI"; }
    /// With the variation of another code: 5405 and 5102003 give 5405003.
    static int64_t MontarCodigoCFOP(int64_t cfop, int64_t comVariacao);
    /// The origin of the first with the taxation of the second: "100" and "60" give 160.
    static int MontarCSTICMS(const QString &origem, const QString &tributacao);
    static int PegarDoisUltimosDigitosCST(const QString &cst) { return cst.right(2).toInt(); }
};

struct TnFisMirvaneAuditorFuncoes {
    using TnMovimentos = std::set<nFisTipos::TnTipoMovimento>;
    /// Of "0;1". Raises EConvertError for what is no whole number.
    static TnMovimentos GetTipoMovimento(const QString &lista);
    static nFisTipos::TnTipoMovimento MontarFiltroMovimento(const TnMovimentos &movimentos);
    static bool PossuiConfigRegraEspecifica(const QString &texto) { return !texto.trimmed().isEmpty(); }
    static QString RetornarConfiguracao(const QString &texto) { return texto == "1" || texto.isEmpty() ? "1" : "0"; }
};

}
