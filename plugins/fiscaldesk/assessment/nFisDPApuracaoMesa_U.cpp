#include "nConfirma.h"
#include "nControleImposto_U.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nDireitoUsuario.h"
#include "nFeriadosNacionais.h"
#include "nFisNotasSemItens.h"
#include "nFisProporcaoCredito_U.h"
#include "nFisSSimplesFederalFaixasAliqAnexo_U.h"
#include "nGeradorVencimentoImposto_U.h"
#include "nObservadorTabelas.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nFisDPApuracaoMesa_U {

/// The rate of each tax in the bracket of a revenue.
class TnFisDPAliquotasSimples : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        using namespace nFisSSimplesFederalFaixasAliqAnexo_U;
        static constexpr const char *impostos[] = {"Total", "IRPJ", "CSLL", "COFINS", "PIS", "CPP", "Outros", "ICMS", "IPI", "ISS"};
        TnDMPowerParamGrid::Executar();
        const int anexo = int(Param("pAnexo").AsInteger()), ano = YearOf(Param("pData").AsDate());
        if (anexo == 6 && (ano < 2015 || ano > 2017))
            throw EnParam("pAnexo", "O anexo VI só vigorou de 2015 a 2017.");
        const double receita = Param("pReceita").AsFloat();
        const auto tabela = TnFaixasAliquotaAnexoFabrica::CriarAnexo(anexo, Param("pData").AsDate());
        tabela->ValorFatorR = Param("pFatorR").AsFloat();
        auto *nova = dynamic_cast<TnFaixasAliquotaAnexoBase2018 *>(tabela.get());
        if (nova)
            nova->TotalReceitaAcumulada = receita;
        tabela->GerarFaixas();
        const auto faixa = tabela->EnquadrarFaixa(receita);
        if (!nova)
            DeixarUmTributo(*faixa, anexo);
        LimparCDS(nClientDataSet);
        for (int i = 0; i < std::ssize(impostos); ++i)
            if (const double aliquota = faixa->GetValorAliquota(TnAliqImposto(i)); i == 0 || aliquota != 0)
                nClientDataSet.AppendRecord({faixa->NumeroFaixa, faixa->GetDescricao(), impostos[i], aliquota});
        nClientDataSet.First();
    }

private:
    /// Rows before 2018 hold both ICMS and ISS, of which a revenue bears one.
    void DeixarUmTributo(nFisSSimplesFederalFaixasAliqAnexo_U::TnFaixa &faixa, int anexo)
    {
        using namespace nFisSSimplesFederalFaixa_U;
        if (faixa.AliqICMS == 0 || faixa.AliqISS == 0)
            return;
        const int64_t escolhido = Param("pTributo").AsInteger();
        const bool icms = escolhido == 0 ? anexo == 2 : escolhido == 1;
        faixa.ZerarAliquotas({icms ? TnAliqISS : TnAliqICMS});
    }
};
N_CLASSE(TnFisDPAliquotasSimples);

/// The shares of each CST of PIS and COFINS credits.
class TnFisDPProporcaoCreditos : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        nFisProporcaoCredito_U::TnFisProporcaoCreditos creditos;
        creditos.ProporcaoCreditoParans = {.CodigoEmpresa = Param("pCodigoEmpresa").AsInteger(),
                                           .CodigoEstab = Param("pCodigoEstab").AsString(),
                                           .DataInicial = Param("pDataInicial").AsDate(),
                                           .DataFinal = Param("pDataFinal").AsDate(),
                                           .ProporcaoRecCum = int(Param("pProporcaoRecCum").AsInteger())};
        creditos.ExecutarProporcaoCreditos();
        LimparCDS(nClientDataSet);
        for (const auto &[codigo, cst] : creditos.LstCreditoCst)
            nClientDataSet.AppendRecord({codigo, cst.NaoCumulativo, cst.PercNaoCumulativo, cst.Cumulativo, cst.PercCumulativo,
                                         cst.NaoTributadas, cst.PercNaoTributadas, cst.Exportacao, cst.PercExportacao});
        nClientDataSet.First();
        if (const double semTipo = ReceitaSemTipo(); semTipo != 0)
            Msg(ntMsgAviso,
                QString("Receitas de %1 ficaram fora da proporção: seus itens não têm tipo de débito de PIS/COFINS. A importação o tira da "
                        "\"Configuração Padrão dos Produtos por NCM\", pelo tipo para apuração.")
                    .arg(Dinheiro(semTipo)));
        if (const QString aviso = nFisNotasSemItens::AvisoNotasSemItens(
                "SAI", "PISCOFINS",
                "N.CODIGOEMPRESA = :EMPRESA and N.DATALCTOFIS between :DE and :ATE and coalesce(N.CDMODELO, '') <> '97'"
                    + FiltroInclusion("N.CODIGOESTAB", Param("pCodigoEstab").AsString()),
                {Param("pCodigoEmpresa").AsInteger(), Param("pDataInicial").AsDate(), Param("pDataFinal").AsDate()});
            !aviso.isEmpty())
            Msg(ntMsgAviso, aviso);
    }

private:
    /// That of items which have only the table's heading, as imported ones of products without a configuration.
    double ReceitaSemTipo() const
    {
        return PegarValorCampo("LCTOFISSAIPISCOFINS P join LCTOFISSAI L on L.CODIGOEMPRESA = P.CODIGOEMPRESA "
                               "and L.CHAVELCTOFISSAI = P.CHAVELCTOFISSAI",
                               "sum(P.RECEITAPISCOFINS)",
                               "P.CODIGOEMPRESA = :EMPRESA and P.DATALCTOFIS between :DE and :ATE and P.CDSITUATRIBUTPIS between 1 and 9 "
                               "and coalesce(L.CDMODELO, '') <> '97' and coalesce(L.CANCELADA, '0') <> '1' "
                               "and coalesce(P.TIPODEBITOPIS, '.00') like '%.00'"
                                   + FiltroInclusion("P.CODIGOESTAB", Param("pCodigoEstab").AsString()),
                               {Param("pCodigoEmpresa").AsInteger(), Param("pDataInicial").AsDate(), Param("pDataFinal").AsDate()})
            .AsFloat();
    }
};
N_CLASSE(TnFisDPProporcaoCreditos);

/// Writes the calendar of a tax from its rule, and shows what it wrote.
class TnZovDPGerarVencImp : public TnDMPowerParamGrid {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamGrid::DepoisConfigurar(form);
        imposto.SetCodigoImposto(Campo("pCodigoImposto"));
        imposto.SetVariacaoImposto(Campo("pVariacaoImposto"));
        imposto.CriarControleImposto();
    }
    /// The days on the screen are those of the tax that was chosen before.
    void ConfigurarCampo(TField *campo) override
    {
        TnDMPowerParamGrid::ConfigurarCampo(campo);
        if (campo && InStrArray(campo->FieldName, {"pCodigoImposto", "pVariacaoImposto"}) && nClientDataSet.Active())
            LimparCDS(nClientDataSet);
    }
    void ValidarDado() override
    {
        TnDMPowerParamGrid::ValidarDado();
        if (Form() && (Param("pControleFeriados").AsInteger() != 0 || Param("pTipoDias").AsInteger() == 2))
            OferecerFeriados(); // before the transaction: nobody waits for the answer
    }
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        LimparCDS(nClientDataSet);
        for (const auto &v : nGeradorVencimentoImposto_U::TGeradorVencimentoImposto::GerarVencimentoImposto(Regra())) {
            const QString sobreposto = DoImposto + " and PERIODOAPURACAOFINAL >= :DE and PERIODOAPURACAOINICIAL <= :ATE";
            VariantList linha = {v.CODIGOIMPOSTO, v.VARIACAOIMPOSTO, v.PERIODOAPURACAOINICIAL, v.PERIODOAPURACAOFINAL};
            if (Param("pSubstituir").AsBoolean())
                LimpaRegistro(Tabela, sobreposto, linha);
            else if (PegarTemRegistro(Tabela, sobreposto, linha))
                continue;
            linha.insert(linha.end(), {v.VENCIMENTOQUOTA1, v.VENCIMENTOQUOTA2, v.VENCIMENTOQUOTA3});
            InsertRegistro(
                Tabela,
                "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAOINICIAL, PERIODOAPURACAOFINAL, VENCIMENTOQUOTA1, VENCIMENTOQUOTA2, VENCIMENTOQUOTA3",
                linha);
            linha.push_back(v.MENSAGEMADIC.trimmed());
            nClientDataSet.AppendRecord({linha.begin() + 2, linha.end()});
        }
        nClientDataSet.First();
        AvisarTabelaGravada(Tabela);
        if (nClientDataSet.IsEmpty())
            Msg(ntMsgAviso, "Nada foi gravado: estes períodos já têm vencimento. Para refazê-los, escolha \"Substituir Existentes\".");
    }

private:
    /// A table of holidays begins without days, and each new year has none: taxes would fall due on them.
    void OferecerFeriados()
    {
        using Gerador = nGeradorVencimentoImposto_U::TGeradorVencimentoImposto;
        const auto regra = Regra();
        const auto [empresa, estab] = Gerador::PreencherCodigoEmpresaEstab(regra);
        const Variant tabela = PegarValorCampo("ESTAB E join TABELAFERIADO T on T.CODIGOTABFERIADO = E.CODIGOTABFERIADO",
                                               "T.CODIGOTABFERIADO, T.DESCRTABELAFERIADO",
                                               "E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB", {empresa, estab});
        if (tabela[0].IsNull())
            return Msg(ntMsgAviso, "O estabelecimento escolhido não tem tabela de feriados: só os fins de semana foram considerados.");
        std::set<int> anos;
        for (const auto &v : Gerador::GerarVencimentoImposto(regra))
            for (const TDateTime dia : {v.VENCIMENTOORIGINAL, v.VENCIMENTOQUOTA1, v.VENCIMENTOQUOTA2, v.VENCIMENTOQUOTA3})
                if (dia)
                    anos.insert(YearOf(dia));
        std::erase_if(anos, [&](int ano) { return TemFeriadosNacionais(tabela[0].AsInteger(), ano); });
        if (anos.empty())
            return;
        QString faltam;
        for (const int ano : anos)
            Add(faltam, QString::number(ano), ", ");
        const QString falta = QString("A tabela \"%1\" não tem os feriados nacionais de %2").arg(tabela[1].AsString(), faltam);
        if (!DireitoUsuario().Pode(TnAction{.Name = "actTnZovDMTabelaFeriado"}, ndAlterar))
            return Msg(ntMsgAviso, falta + ": só os fins de semana e os dias que ela tem foram considerados.");
        if (Confirma(falta + ", e impostos venceriam neles. Deseja incluí-los?"))
            for (const int ano : anos)
                IncluirFeriadosNacionais(tabela[0].AsInteger(), ano);
    }

    nGeradorVencimentoImposto_U::TInfoImposto Regra() const
    {
        using namespace nGeradorVencimentoImposto_U;
        const auto numero = [this](const char *nome) { return int(Param(nome).AsInteger()); };
        const int64_t codigo = Param("pCodigoImposto").AsInteger(), variacao = Param("pVariacaoImposto").AsInteger();
        const Variant dados = PegarValorCampo("IMPOSTO", "PERIODOAPURACAO, NUMERODIAS", DoImposto, {codigo, variacao});
        if (dados[0].IsNull())
            throw EnParam("pCodigoImposto", "O imposto não está cadastrado ou não tem período de apuração.");
        const int periodo = int(dados[0].AsInteger());
        return {codigo,
                variacao,
                periodo,
                periodo,
                numero("pTipoVencimento"),
                dados[1].IsNull() ? UltimoDia : int(dados[1].AsInteger()),
                numero("pTipoDias"),
                Param("pQuotas").AsBoolean(),
                numero("pControleFeriados"),
                Param("pDataInicial").AsDate(),
                Param("pDataFinal").AsDate()};
    }

    inline static const QString Tabela = "IMPOSTOVENCIMENTO", DoImposto = "CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO";
    nControleImposto_U::TnControleImposto imposto;
};
N_CLASSE(TnZovDPGerarVencImp);

}
