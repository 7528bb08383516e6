// PIS and COFINS of an item: as the document has them, or as the company has set them.
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nFisImportarLinha.h"
#include "nFisImportarMapas.h"
#include "nFisSfuncoesCFOP_U.h"
#include "nFisSfuncoesRegimes_U.h"
#include "nUtil.h"
#include "nUtilLucroReal_U.h"
#include "nUtilQuarvelRegrasEspeciaisPISCOFINS_U.h"
#include "nUtilRelacPisCofinsTabSPED_U.h"

using namespace nFisSfuncoes_U;
using namespace nUtilConfigEFDContaCtb_U;
using namespace nUtilQuarvelRegrasEspeciaisPISCOFINS_U;

static constexpr double AliquotaPisCumulativo = 0.65;

namespace nFisDPImportarLctoFis_U {

/// The row of one item while it is worked out. Its kinds are those of credit for an entry, those of debit for an exit.
template <class Registro> class TnFisDPImportarLctoFis::TnPisCofins {
    static constexpr bool Entrada = std::is_same_v<Registro, TnInsPisCofinsEnt>;
    static constexpr const char *TipoPadrao = Entrada ? "4.3.07.00" : "4.3.05.00";

public:
    TnPisCofins(TnFisDPImportarLctoFis &motor, const Registro &imposto)
        : motor(motor), lado(Entrada ? motor.entradas : motor.saidas), p(imposto),
          linha(lado.PisCofins, Entrada ? "CODIGOEMPRESA;CHAVELCTOFISENT;SEQ" : "CODIGOEMPRESA;CHAVELCTOFISSAI;SEQ",
                {motor.CodigoEmpresa, lado.Chave, imposto.Seq}),
          m(lado.PisCofins.PegarMapper<TMapLctoFisEntPisCofins>()), tipoPis(linha[Entrada ? "TIPOCREDITOPIS" : "TIPODEBITOPIS"]),
          tipoCofins(linha[Entrada ? "TIPOCREDITO" : "TIPODEBITO"])
    {}

    void Processar(int64_t produto)
    {
        motor.Vincular(linha, lado);
        if (linha.Nova)
            Iniciar(produto);
        if (motor.ImportarPisCofinsPelaConfig)
            PelaConfiguracao();
        else if (motor.UtilizaRelacPisCofinsTabSped)
            PelaRelacao();
        if (EhCFOPDevolucaoComprasVendas(motor.CFOP))
            Devolver();
        if (p.ContaCtbEFD.isEmpty())
            p.ContaCtbEFD = Conta();
        linha.Copiar(p);
        // A purchase that is taxed by the unit has no revenue of its own, and no formulas.
        const bool soBase = Entrada && porUnidade;
        if (p.ReceitaPisCofins == 0 || soBase)
            m.RECEITAPISCOFINS = m.BASECALCULOPISCOFINS;
        if (motor.UsaFormulas() && !soBase && !motor.NotaCanc)
            PelasFormulas();
        linha.Post();
    }

private:
    void SetTipos(const QString &pis, const QString &cofins)
    {
        linha.Gravar(tipoPis.FieldName, pis);
        linha.Gravar(tipoCofins.FieldName, cofins);
    }
    void SetAmbos(int64_t cst, const QString &tipo)
    {
        p.CSTPis = p.CSTCofins = cst;
        SetTipos(tipo, tipo);
    }

    void Iniciar(int64_t produto)
    {
        m.CODIGOPRODUTO = produto > 0 ? Variant(produto) : Variant(); // its registration may have failed
        m.CODIGOCFOP = motor.CFOP;
        if (!motor.curProduto)
            return SetTipos(TipoPadrao, TipoPadrao);
        const auto &atual = motor.curProduto->PegarMapper<TProdutoMapper>();
        SetTipos((Entrada ? atual.TIPOCREDITO : atual.TIPODEBITO).AsString(),
                 (Entrada ? atual.TIPOCREDITOCOFINS : atual.TIPODEBITOCOFINS).AsString());
    }

    TRecRegraEspecial RegraEspecial() const
    {
        auto &regras = ControleRegrasEspeciaisPISCOFINS();
        regras.CodigoEmpresa = motor.CodigoEmpresa;
        regras.CodigoEstab = motor.CodigoEstab;
        regras.CodigoProduto = m.CODIGOPRODUTO.AsInteger();
        regras.CodigoCFOP = motor.CFOP;
        regras.CodigoPessoa = motor.CodigoPessoaLctoFis;
        regras.DataVigencia = lado.Data.Data();
        return regras.GetDadosRegrasEspeciais();
    }

    /// A special rule holds over the CFOP's own CST, and that over the product.
    void PelaConfiguracao()
    {
        const TnRecInfoProdutoDacon produto = motor.GetInfoProdutoDacon();
        if (const TRecRegraEspecial regra = RegraEspecial(); regra.PossuirRegra) {
            SetAmbos(regra.CODIGOCST, Entrada ? regra.TIPOCREDITO : regra.TIPODEBITO);
            p.AliqPis = regra.ALIQPIS;
            p.AliqCofins = regra.ALIQCOFINS;
        } else if (const int64_t cst = motor.GetCSTPisCofins(m.CODIGOCFOP.AsInteger())) {
            PeloCFOP(cst, produto);
        } else {
            PeloProduto(produto);
        }
        porUnidade = produto.DACONTIPORECEITA == 10 || produto.DACONTIPORECEITA == 17;
        if (!porUnidade)
            p.Quantidade = 0;
        const double base = porUnidade ? p.Quantidade : p.BaseCalculoPisCofins;
        p.ValorPis = base * p.AliqPis / 100;
        p.ValorCofins = base * p.AliqCofins / 100;
    }

    /// What is taxed or gives a credit at the usual rates.
    static bool AliquotaUsual(int64_t cst) { return (cst >= 1 && cst <= 3) || (cst >= 50 && cst <= 56); }

    void PeloCFOP(int64_t cst, const TnRecInfoProdutoDacon &produto)
    {
        if (AliquotaUsual(cst))
            return PeloProduto(produto, cst);
        const int64_t cfop = m.CODIGOCFOP.AsInteger();
        p.AliqPis = p.AliqCofins = p.Quantidade = 0;
        // Exports and sales to the free zone are declared with their revenue.
        if (!Entrada && cst == 8 && EhCFOPExportacao(cfop))
            return SetAmbos(cst, QString::number(cfop).startsWith("7358") ? "4.3.15.402" : "4.3.15.401");
        if (!Entrada && cst == 6 && EhCFOPZonaFranca(cfop))
            return SetAmbos(cst, "4.3.13.908");
        p.BaseCalculoPisCofins = p.ReceitaPisCofins = 0;
        SetAmbos(cst, TipoPadrao);
    }

    /// The product's own rates, or the regime's where the item is taxed or gives a credit at all.
    void PeloProduto(const TnRecInfoProdutoDacon &d, int64_t cstDoCFOP = 0)
    {
        p.CSTPis = cstDoCFOP ? cstDoCFOP : Entrada ? d.CSTENTRADA : d.CSTSAIDA;
        p.CSTCofins = cstDoCFOP ? cstDoCFOP : Entrada ? d.CSTCOFINSENTRADA : d.CSTCOFINSSAIDA;
        double pis = 0, cofins = 0;
        motor.PegarAliquotasPisCofinsOpcao(pis, cofins);
        // Purchases give no credit under the cumulative regime, so that their return takes none back.
        const bool compra = Entrada != EhCFOPDevolucaoComprasVendas(motor.CFOP), semCredito = compra && pis == AliquotaPisCumulativo;
        const auto doRegime = [&](int64_t cst, double aliquota) { return semCredito || (cst != 0 && !AliquotaUsual(cst)) ? 0 : aliquota; };
        // A return takes back what the other side has paid or credited.
        const int64_t cstPis = cstDoCFOP ? cstDoCFOP
            : compra                     ? d.CSTENTRADA
                                         : d.CSTSAIDA,
                      cstCofins = cstDoCFOP ? cstDoCFOP
            : compra                        ? d.CSTCOFINSENTRADA
                                            : d.CSTCOFINSSAIDA;
        p.AliqPis = VarToFloatDef(Entrada ? d.DACONALIQPISENT : d.DACONALIQPISSAI, doRegime(cstPis, pis));
        p.AliqCofins = VarToFloatDef(Entrada ? d.DACONALIQCOFINSENT : d.DACONALIQCOFINSSAI, doRegime(cstCofins, cofins));
        SetTipos(Entrada ? d.TIPOCREDITO : d.TIPODEBITO, Entrada ? d.TIPOCREDITOCOFINS : d.TIPODEBITOCOFINS);
    }

    void PelaRelacao()
    {
        auto &relacoes = nUtilRelacPisCofinsTabSPED_U::ControleRelacPisCofinsTabSPED();
        relacoes.CodigoEmpresa = motor.CodigoEmpresa;
        relacoes.CodigoEstab = motor.CodigoEstab;
        if (relacoes.CarregarConfig(motor.CFOP, motor.CodigoPessoaLctoFis, p.AliqPis, p.AliqCofins))
            SetAmbos(relacoes.GetCodigoCST(), relacoes.GetCodigoTabSPED());
    }

    void Devolver()
    {
        if constexpr (Entrada)
            motor.ProcessarValoresCFOPDevolucaoEnt(p, tipoPis, tipoCofins);
        else
            motor.ProcessarValoresCFOPDevolucaoSai(p, tipoPis, tipoCofins);
    }

    void PelasFormulas()
    {
        if (const QString base = motor.TrazFormulaPisCofins(p.CSTPis, tfBaseCalculo); !Trim(base).isEmpty()) {
            m.BASECALCULOPISCOFINS = motor.Regra->ExecutarFormulaFISProd(base);
            m.VALORPIS = RoundValor(m.BASECALCULOPISCOFINS.AsFloat() * m.ALIQPIS.AsFloat() / 100);
            m.VALORCOFINS = RoundValor(m.BASECALCULOPISCOFINS.AsFloat() * m.ALIQCOFINS.AsFloat() / 100);
        }
        if (const QString receita = motor.TrazFormulaPisCofins(p.CSTPis, tfReceita); !Trim(receita).isEmpty())
            m.RECEITAPISCOFINS = motor.Regra->ExecutarFormulaFISProd(receita);
    }

    QString Conta() const
    {
        const TRecRegraEspecial regra = RegraEspecial();
        if (const QString conta = Entrada ? regra.CONTACTBEFDDES : regra.CONTACTBEFDREC; !conta.isEmpty())
            return conta;
        return motor.GetEFDObterContaCtb().ObterContaCtb({.CodigoEmpresa = motor.CodigoEmpresa,
                                                          .CodigoEstab = motor.CodigoEstab,
                                                          .CodigoCFOP = m.CODIGOCFOP.AsInteger(),
                                                          .CodigoProduto = m.CODIGOPRODUTO.AsInteger(),
                                                          .TipoMovimento = lado.Movimento});
    }

    TnFisDPImportarLctoFis &motor;
    const TnLado &lado;
    Registro p;
    TnLinhaImportada linha;
    TMapLctoFisEntPisCofins &m;
    TField &tipoPis, &tipoCofins;
    bool porUnidade = false;
};

void TnFisDPImportarLctoFis::ProcessarPISCOFINSEnt(const TnInsPisCofinsEnt &imposto)
{
    TnPisCofins<TnInsPisCofinsEnt>(*this, imposto).Processar(CodigoProdutoLctoFis);
}

void TnFisDPImportarLctoFis::ProcessarPISCOFINSSai(const TnInsPisCofinsSai &imposto)
{
    TnPisCofins<TnInsPisCofinsSai>(*this, imposto).Processar(imposto.CodigoProduto);
}

void TnFisDPImportarLctoFis::ProcessarValoresCFOPDevolucaoEnt(TnInsPisCofinsEnt &imposto, TField &tipoPis, TField &tipoCofins)
{
    const TDadosPisCofins devolucao = GetCSTTipoCreditoPISCOFINSDevol(CodigoEmpresa, CodigoEstab, DataLctoFisSaiEnt, CodigoProdutoLctoFis);
    imposto.CSTPis = devolucao.CSTPIS;
    imposto.CSTCofins = devolucao.CSTCOFINS;
    tipoPis = tipoCofins = devolucao.TipoCredito;
}

void TnFisDPImportarLctoFis::ProcessarValoresCFOPDevolucaoSai(TnInsPisCofinsSai &imposto, TField &tipoPis, TField &tipoCofins)
{
    imposto.CSTPis = imposto.CSTCofins = 49;
    tipoPis = tipoCofins = "4.3.08.06";
}

int64_t TnFisDPImportarLctoFis::GetCSTPisCofins(int64_t cfop) const
{
    return nFisDMDigitacaoCFOP_U::ControleCFOP().AsInteger(CodigoEmpresa, CodigoEstab, cfop, "CSTPISCOFINS");
}

static std::pair<double, double> AliquotasDoRegime(int64_t empresa, TDateTime data)
{
    constexpr std::pair NaoCumulativo{1.65, 7.6}, Cumulativo{AliquotaPisCumulativo, 3.0}, Nenhuma{0.0, 0.0};
    if (ApuraLucroPresumidoEm(empresa, data))
        return Cumulativo;
    if (!ApuraLucroRealEm(empresa, data))
        return Nenhuma;
    auto &real = nUtilLucroReal_U::ControleLucroReal();
    const int regime = real.RegimeApuracao(real.ProcurarDataOpcao(data));
    return regime == 1 ? NaoCumulativo : regime == 3 ? Cumulativo : Nenhuma;
}

void TnFisDPImportarLctoFis::PegarAliquotasPisCofinsOpcao(double &pis, double &cofins)
{
    const std::pair chave(CodigoEmpresa, DataLctoFis.Data());
    if (!aliquotasDoRegime.contains(chave))
        aliquotasDoRegime.emplace(chave, AliquotasDoRegime(chave.first, chave.second));
    std::tie(pis, cofins) = aliquotasDoRegime[chave];
}

QString TnFisDPImportarLctoFis::TrazFormulaPisCofins(int64_t cst, TnTipoFormula tipo)
{
    if (!CdsTabImpRegra || !CdsTabImpRegra->FindKey({cst}))
        return {};
    const auto &regra = CdsTabImpRegra->PegarMapper<TRegraMapper>();
    return (tipo == tfBaseCalculo ? regra.REGRABASECALCULO : regra.REGRARECEITA).AsString();
}

TnEFDObterContaCtb &TnFisDPImportarLctoFis::GetEFDObterContaCtb()
{
    if (obterContaCtb)
        return *obterContaCtb;
    obterContaCtb = std::make_unique<TnEFDObterContaCtbConfigCFOP>();
    if (ImportarPisCofinsPelaConfig) {
        auto doProduto = std::make_unique<TnEFDObterContaCtbConfigProduto>();
        doProduto->SetSucessor(std::move(obterContaCtb));
        obterContaCtb = std::move(doProduto);
    }
    return *obterContaCtb;
}

}
