#pragma once
#include "nProgresso.h"
#include "nUtilDB.h"
#include <optional>

/// The records of EFD-Contribuições for the sales of a developer. Their members have the names of the published layout.
namespace nIncEntidadeEFDContribuicoes {

struct TnEscritorio {
    int64_t Codigo = 0;
    QString Nome, InscFederal, SiglaEstado, Rais, NomeArqEfd, Apelido;
};

/// The cost incurred for a sold unit, and the credits on it.
struct TnRegistroF205 {
    QString Reg = "F205";
    double VlCusIncAcUmAnt = 0, VlCusIncPerEsc = 0, VlCusIncAcum = 0, VlExcBcCusIncAcum = 0, VlBcCusInc = 0;
    int64_t CstPis = 0;
    double AliqPis = 0, VlCredPisAcum = 0, VlCredPisDescAnt = 0, VlCredPisDesc = 0, VlCredPisDescFut = 0;
    int64_t CstCofins = 0;
    double AliqCofins = 0, VlCredCofinsAcum = 0, VlCredCofinsDescAnt = 0, VlCredCofinsDesc = 0, VlCredCofinsDescFut = 0;
};

/// Its budgeted cost.
struct TnRegistroF210 {
    QString Reg = "F210";
    double VlCusOrc = 0, VlExc = 0, VlCusOrcAju = 0, VlBcCred = 0;
    int64_t CstPis = 0;
    double AliqPis = 0, VlCredPisUtil = 0;
    int64_t CstCofins = 0;
    double AliqCofins = 0, VlCredCofinsUtil = 0;
};

/// What was received for a sold unit.
struct TnRegistroF200 {
    QString Reg = "F200", IndOper, UnidImob, IdentEmp, DescUnidImob, NumCont, CpfCnpjAdqu;
    TDateTime DtOper;
    double VlTotVend = 0, VlRecAcum = 0, VlTotRec = 0;
    int64_t CstPis = 0;
    double VlBcPis = 0, AliqPis = 0, VlPis = 0;
    int64_t CstCofins = 0;
    double VlBcCofins = 0, AliqCofins = 0, VlCofins = 0, PercRecReceb = 0;
    int64_t IndNaTemp = 0;
    QString InfComp;

    TnEscritorio Escritorio;
    int64_t CodigoVenda = 0, CodigoEfdF200 = 0, CodigoImovel = 0;
    std::optional<TnRegistroF205> RegistroF205;
    std::optional<TnRegistroF210> RegistroF210;
};

/// The unified tax of a development under the special regime (RET).
struct TnRegistroF1800 {
    QString Reg = "1800", IncImob;
    double RecRecebRet = 0, RecFinRet = 0, BcRet = 0, AliqRet = 0, VlRecUni = 0;
    TDateTime DtRecUni;
    QString CodRec;

    TnEscritorio Escritorio;
    int64_t CodigoEmpreend = 0;
    QString NomeEmpreend, InscrFederalEmpreend;
    int64_t CodigoEFD1800 = 0;
};

struct TnMensagemErroVenda {
    int64_t CodigoEscrit = 0, CodigoVenda = 0;
    QString NomeEscrit, Erro;
};

/// The records of a month, office by office.
class TnBaseEFDContribuicoes {
public:
    virtual ~TnBaseEFDContribuicoes() = default;

    QString InscrFederal;                 ///< of one office; it wins over the list
    QString CodigoEscrit, CodigoEmpreend; ///< inclusion lists
    TDateTime Competencia;                ///< the month's first day
    TnDMConexao *Conexao = &nDMConexao;

    virtual void GerarRegistros() = 0;
    std::vector<TnRegistroF200> Registro;
    std::vector<TnRegistroF1800> Registro1800;

    // Of the last office that was computed.
    int CountErroVenda = 0;
    std::vector<TnMensagemErroVenda> MensagemErroVendaArray;
    QString MsgErroEscrit; ///< why it was skipped

protected:
    /// For the row of one office.
    virtual void GerarRegistrosEscrit(const TnClientDataSet &escritorio, TnFraProgresso &progresso) = 0;
    void GerarDosEscritorios();
    std::unique_ptr<TnClientDataSet> Ler(const QString &sql, const VariantList &valores) const
    {
        return ExecutarSQL(sql, valores, *Conexao);
    }
    /// 0 when there is none.
    int64_t EscritorioDaInscricao() const;
    TDateTime Inicio() const;
    TDateTime Fim() const;

private:
    std::unique_ptr<TnClientDataSet> CarregarDadosEscrit() const;
};

/// Reads what was stored, for whoever writes the file.
class TnEFDContribuicoes : public TnBaseEFDContribuicoes {
public:
    void GerarRegistros() override { GerarDosEscritorios(); }

    static QString AjustarTexto(QString texto) { return texto.replace(u'|', u' '); }
    /// "1234,57"
    static QString AjustarValor(double valor, int decimais);

    // The mark of the month, for the office of InscrFederal.
    bool ExistePeriodoIntegrado() const;
    void GravarPeriodoIntegrado() const;

private:
    void GerarRegistrosEscrit(const TnClientDataSet &escritorio, TnFraProgresso &progresso) override;
    void LerF200(const TnEscritorio &escritorio);
    void Ler1800(const TnEscritorio &escritorio);
};

/// Computes the month and stores it. It only adds rows: the caller deletes those of an earlier run.
class TnApuracaoEFDContribuicoes : public TnBaseEFDContribuicoes {
public:
    /// What counts as received, beside the instalment itself. The general options, where there are any, replace these.
    bool UsarMulta = true, UsarJuro = true, UsarDesconto = true, UsarAcrescimoContr = false;
    TDateTime DataRecolhimentoUnif; ///< none: Competencia

    void GerarRegistros() override;

private:
    void LerConfiguracao();
    void LerCodigoReceita();
    void GerarRegistrosEscrit(const TnClientDataSet &escritorio, TnFraProgresso &progresso) override;
    QString Acrescimos() const;
    QString Desconto() const;
    QString SelectUnidades() const;
    void GerarVenda(const TnClientDataSet &escritorio, TnClientDataSet &unidades, TnClientDataSet &custos, TnFraProgresso &progresso);
    void Gerar1800(int64_t escritorio);
    void GravarApuracao();

    QString codigoReceita;
};

}
