#include "nConfirma.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nLocDPRevisao_U.h"
#include "nLocEntidadeIntegracao.h"
#include "nLocServicoBaixaRecibo.h"
#include "nLocServicoCalcularRecibo.h"
#include "nLocServicoRepasse.h"
#include "nOpcaoLida.h"
#include "nTransacao.h"
#include "nTravarEscritorio.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "zIriSFuncoes_U.h"
#include <QScopeGuard>
#include <queue>
#include <set>

using namespace nLocEntidadeRecibo;
using namespace nLocServicoBaixaRecibo;
using namespace zIriTipos;
using nLocEntidadeIntegracao::TnIntegracaoLocFpr;
using nLocServicoCalcularRecibo::TServicoCalcularRecibo;
using nLocServicoRepasse::TServicoRepasse;

namespace nLocDPBaixarRecibos_U {

namespace {

// Open titles and, since a tenant gets a title only at the first payment, the receipts that have none yet.
// Below 0 is what goes the other way: what an owner owes, and what a tenant gets back. A receipt whose lines come to 0 is listed too:
// rent and fee have to reach their accounts, and the month its declaration.
// Both are told at once which ones matter: to look at the receipts of many years takes its time.
// Behind a late tenant's last payment the office has as many days for the transfer as otherwise behind the rent's due day. By an index
// on the day of payment, the database would read all payments since then for each row.
constexpr char EmAberto[] = R"(
    select A.*, P.NOME, R.DTREFERENCIA, R.DTVENCBONIF, R.DTVENCMULT, R.VLRALUGUEL, R.VLRBONIFICADO, R.VLRMULTA,
        (select maxvalue(A.DTVENCTO, R.DTVENCIMENTO) + (max(B.DTPAGAMENTO) - R.DTVENCIMENTO)
         from RECIBOTITULOS V join TITULOSBAIXA B on B.CODIGOESCRIT = V.CODIGOESCRIT and B.CODIGOTITULO = V.CODIGOTITULO
         where V.CODIGOESCRIT = :ESCRIT and V.CODIGORECIBO = A.CODIGORECIBO and V.TIPOPESSOA = 2
             and B.DTPAGAMENTO + 0 > R.DTVENCIMENTO) REPASSEADIADO
    from (%1) A
        left join RECIBO R on R.CODIGOESCRIT = :ESCRIT and R.CODIGORECIBO = A.CODIGORECIBO
        left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = A.CODIGOPESSOAFIN
    where P.CODIGOPESSOAFIN is not null)";
constexpr char ComTitulo[] = R"(
    select V.CODIGORECIBO, V.CODIGOIMOVEL, T.CODIGOTITULO, T.CODIGOPESSOAFIN, T.DTVENCTO,
        case when V.TIPOPESSOA = 1 then -T.OPERACAO else T.OPERACAO end * T.VLR VALOR
    from TITULOS T left join RECIBOTITULOS V on V.CODIGOESCRIT = T.CODIGOESCRIT and V.CODIGOTITULO = T.CODIGOTITULO
    where T.CODIGOESCRIT = :ESCRIT and T.SITUACAO = 0 and V.TIPOPESSOA = :GRUPO%1
        and (T.VLR <> 0 or (V.TIPOPESSOA = 1 and exists (
            select 1 from RECIBOEVENTO L where L.CODIGOESCRIT = V.CODIGOESCRIT and L.CODIGORECIBO = V.CODIGORECIBO
                and L.TIPOPESSOA = 1 and L.CODIGOPESSOAFIN = T.CODIGOPESSOAFIN))))";
constexpr char SemTitulo[] = R"(
    union all
    select R.CODIGORECIBO, R.CODIGOIMOVEL, 0,
        (select min(L.CODIGOPESSOAFIN + 0) from RECIBOEVENTO L
         where L.CODIGOESCRIT = R.CODIGOESCRIT and L.CODIGORECIBO = R.CODIGORECIBO and L.TIPOPESSOA = 2),
        R.DTVENCIMENTO, R.VLRALUGUEL
    from %1
    where R.CODIGOESCRIT = :ESCRIT%2
        and (R.VLRALUGUEL <> 0 or exists (select 1 from RECIBOEVENTO L where L.CODIGOESCRIT = R.CODIGOESCRIT
                                          and L.CODIGORECIBO = R.CODIGORECIBO and L.TIPOPESSOA = 2))
        and not exists (select 1 from RECIBOTITULOS V
                        where V.CODIGOESCRIT = R.CODIGOESCRIT and V.CODIGORECIBO = R.CODIGORECIBO and V.TIPOPESSOA = 2))";
constexpr char RecibosDasPessoas[] = R"(
    (select distinct L.CODIGORECIBO from RECIBOEVENTO L where L.CODIGOESCRIT = :ESCRIT and L.TIPOPESSOA = 2%1) L
        left join RECIBO R on R.CODIGOESCRIT = :ESCRIT and R.CODIGORECIBO = L.CODIGORECIBO)";

// The part of a receipt's transfer that the owner A has, or those with a lower code.
constexpr char ParteDoDono[] = R"((
    select sum(case when L.CODIGOPESSOAFIN %1 A.CODIGOPESSOAFIN then L.VLRLANC end) / cast(sum(L.VLRLANC) as double precision)
    from RECIBOEVENTO L join EMPRESACONFIGURACAO E on E.CODIGOESCRIT = L.CODIGOESCRIT and E.CODIGOEVENTOPROP = L.CODIGOEVENTO
    where L.CODIGOESCRIT = :ESCRIT and L.CODIGORECIBO = A.CODIGORECIBO and L.TIPOPESSOA = 1))";

// Of the receipts that owners have open, with their part of what is passed on. A bonus is lost when all is paid and it wasn't given.
constexpr char PagoPelosInquilinos[] = R"(
    select A.CODIGORECIBO, A.CODIGOPESSOAFIN, max(R.VLRALUGUEL - R.VLRBONIFICADO) BONUS, max(C.PERTAXADMIN) PERTAXADMIN,
        %2 PARTE, %3 ANTES,
        sum(B.VLRMULTA) MULTA, sum(B.VLRJUROS) JUROS, sum(B.VLRDESCONTO) DESCONTO, sum(B.VLRBONIFICADO) BONUSDADO,
        sum(case when T.SITUACAO = 1 then 0 else 1 end) ABERTOS
    from (select distinct V.CODIGOESCRIT, V.CODIGORECIBO, T.CODIGOPESSOAFIN
          from TITULOS T left join RECIBOTITULOS V on V.CODIGOESCRIT = T.CODIGOESCRIT and V.CODIGOTITULO = T.CODIGOTITULO
          where T.CODIGOESCRIT = :ESCRIT and T.SITUACAO = %4 and V.TIPOPESSOA = 1%1) A
        join RECIBO R on R.CODIGOESCRIT = A.CODIGOESCRIT and R.CODIGORECIBO = A.CODIGORECIBO
        left join CONTRATOLOCACAO C on C.CODIGOESCRIT = R.CODIGOESCRIT and C.CODIGOCONTRATO = R.CODIGOCONTRATO
            and C.CODIGOCONTRATOLOCACAO = R.CODIGOCONTRATOLOCACAO
        join RECIBOTITULOS V on V.CODIGOESCRIT = R.CODIGOESCRIT and V.CODIGORECIBO = R.CODIGORECIBO and V.TIPOPESSOA = 2
        join TITULOS T on T.CODIGOESCRIT = V.CODIGOESCRIT and T.CODIGOTITULO = V.CODIGOTITULO
        left join TITULOSBAIXA B on B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGOTITULO = T.CODIGOTITULO
    group by 1, 2)";

}

/// Settles the marked receipts of tenants or owners, and makes one financial transaction of them.
class TnLocDPBaixarRecibos : public nLocDPRevisao_U::TnLocDPRevisao {
protected:
    void DataModuleCreate() override
    {
        TnLocDPRevisao::DataModuleCreate();
        Param("pData") = PegarDataServidor(true);
        nClientDataSet["NOMINAL"].OnValidate = [this](TField &nominal) { ConferirNominal(nominal); };
        nClientDataSet["NOMINAL"].OnChange = [this](TField &) { Calcular(); };
        for (const char *campo : {"MULTA", "JUROS", "DESCONTO"}) {
            nClientDataSet[campo].OnValidate = [](TField &valor) {
                if (valor.AsFloat() < 0)
                    throw EnField(valor, QString("O campo \"%1\" não aceita menos que 0.").arg(valor.Caption()));
            };
            nClientDataSet[campo].OnChange = [this](TField &) { nClientDataSet["TOTAL"] = Digitada().TotalPago(); };
        }
    }

    void npqPowerParamParamChange(TnpqParamItem param) override
    {
        // How owners are paid matters when the rows are stored, and may be asked for only then.
        if (!InStrArray(param.Campo.FieldName, {"pForma", "pCodigoContaBanc", "pNumeroCheque"}))
            TnLocDPRevisao::npqPowerParamParamChange(param);
        if (Trata(&param.Campo, "pCodigoContaBanc"))
            TrocarCheque();
    }
    /// The next cheque of another account is one of its own. One that was typed stays.
    void TrocarCheque()
    {
        const int64_t conta = Param("pCodigoContaBanc").AsInteger();
        if (conta == 0 || conta == contaDoCheque)
            return;
        const int64_t antes = std::exchange(contaDoCheque, conta);
        const TField &numero = Param("pNumeroCheque").Campo;
        constexpr char DaConta[] = "CODIGOESCRIT = ? and CODIGOCONTABANC = ?";
        if (antes == 0 || !EdEnabledField("pNumeroCheque")
            || (!numero.IsNull()
                && !PegarTemRegistro("FPRCHEQUE", QString(DaConta) + " and NUMEROCHEQUE = ?",
                                     {Escritorio(), antes, QString::number(numero.AsInteger() - 1)})))
            return;
        const int64_t ultimo = VarToIntDef(
            PegarValorCampo("FPRCHEQUE", "NUMEROCHEQUE", QString(DaConta) + " order by CODIGOCHEQUE desc", {Escritorio(), conta}), 0);
        Param("pNumeroCheque") = ultimo > 0 ? Variant(ultimo + 1) : Variant();
    }
    int64_t contaDoCheque = 0;

    /// An owner's title is paid as a whole, and where nothing is left to pay, or it goes the other way, there are no charges.
    bool PodeAlterarEnabled(const TField &campo) const override
    {
        const bool valor = &campo.DataSet() == &nClientDataSet && campo.FieldName != "GRAVAR";
        if (valor && (nClientDataSet["VALOR"].AsFloat() <= 0 || (Grupo() == gpProprietario && campo.FieldName == "NOMINAL")))
            return false;
        return TnLocDPRevisao::PodeAlterarEnabled(campo);
    }

    TTipoGrupoPessoa Grupo() const { return TTipoGrupoPessoa(Param("pGrupo").AsInteger()); }
    TDateTime Dia() const { return Param("pData").AsDate(); }

    std::unique_ptr<TnClientDataSet> LerAbertos(const QString &recibos = {}) const
    {
        const QString imoveis = Param("pCodigoImovel").AsString(), pessoas = Param("pCodigoPessoaFin").AsString();
        const auto limites = [&](const QString &tabela) {
            return FiltroInclusion(tabela + ".CODIGOIMOVEL", imoveis) + FiltroInclusion(tabela + ".CODIGORECIBO", recibos);
        };
        QString linhas = QString(ComTitulo).arg(limites("V") + FiltroInclusion("T.CODIGOPESSOAFIN", pessoas));
        if (Grupo() == gpInquilino) {
            const QString daPessoa = FiltroInclusion("L.CODIGOPESSOAFIN", pessoas);
            linhas += QString(SemTitulo).arg(daPessoa.isEmpty() ? "RECIBO R" : QString(RecibosDasPessoas).arg(daPessoa), limites("R"));
        }
        return ExecutarSQL(QString(EmAberto).arg(linhas) + FiltroInclusion("A.CODIGOPESSOAFIN", pessoas)
                               + " order by A.DTVENCTO, A.CODIGORECIBO, A.CODIGOTITULO",
                           {Escritorio(), Grupo()});
    }

    bool Propor() override
    {
        zIriSFuncoes_U::ValidarContaAnalitica(Param("pCodigoConta").AsInteger());
        abertos = LerAbertos();
        pagos.reset();
        const TnClientDataSet &a = *abertos;
        for (int posicao = 1; posicao <= a.RecordCount(); ++posicao) {
            abertos->SetRecNo(posicao);
            TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
            nClientDataSet["POSICAO"] = posicao;
            SincronizeDataSetValues(a, nClientDataSet);
            nClientDataSet["DTVENCIMENTO"] = a["DTVENCTO"];
            nClientDataSet["NOMINAL"] = a["VALOR"];
            edicao.Post();
        }
        return !a.IsEmpty();
    }

    /// Of the grid's row, for so much of it. A part of a rent has its part of the fine, and no bonus.
    TReciboABaixar Recibo(double nominal) const
    {
        abertos->SetRecNo(int(nClientDataSet["POSICAO"].AsInteger()));
        const TnClientDataSet &a = *abertos;
        const double aluguel = a["VLRALUGUEL"].AsFloat();
        const bool adiado = Grupo() == gpProprietario && !a["REPASSEADIADO"].IsNull();
        return {.TipoPessoa = Grupo(),
                .CodigoEscrit = Escritorio(),
                .CodigoRecibo = a["CODIGORECIBO"].AsInteger(),
                .CodigoImovel = a["CODIGOIMOVEL"].AsInteger(),
                .CODIGOPESSOAFIN = a["CODIGOPESSOAFIN"].AsInteger(),
                .CodigoTitulo = a["CODIGOTITULO"].AsInteger(),
                .NomePessoa = a["NOME"].AsString(),
                .DataCompetencia = a["DTREFERENCIA"].AsDateTime(),
                .DataVencNominal = a[adiado ? "REPASSEADIADO" : "DTVENCTO"].AsDateTime(),
                .DataVencBonificado = a["DTVENCBONIF"].AsDateTime(),
                .DataVencMulta = a["DTVENCMULT"].AsDateTime(),
                .ValorNominal = nominal,
                .ValorBonificacao = nominal == aluguel ? RoundValor(aluguel - a["VLRBONIFICADO"].AsFloat()) : 0,
                .ValorcomMulta = RoundValor(a["VLRMULTA"].AsFloat() * Dividir(nominal, aluguel))};
    }

    /// Such interest is that of all lines of the receipt, however little of it is paid.
    bool JurosPorEvento() const
    {
        static TnOpcaoLida opcao("EMPRESACONFIGURACAO", "CALCULOJUROMULTALOC", "CODIGOESCRIT = :ESCRIT");
        return opcao.Ler({Escritorio()}).AsInteger() != mjPadrao;
    }

    /// A fine isn't guessed from what was typed: it has its own column.
    void ConferirNominal(const TField &nominal) const
    {
        const double aberto = nClientDataSet["VALOR"].AsFloat();
        if (aberto > 0 && RoundValor(nominal.AsFloat() - aberto) > 0)
            throw EnField("NOMINAL",
                          QString("O valor a baixar, de %1, passa do que está em aberto, %2. Multa e juros têm as suas colunas.")
                              .arg(Dinheiro(nominal.AsFloat()), Dinheiro(aberto)));
    }

    std::unique_ptr<TnClientDataSet> LerPagos(const QString &recibos = {}) const
    {
        auto lidos = ExecutarSQL(QString(PagoPelosInquilinos)
                                     .arg(FiltroInclusion("V.CODIGOIMOVEL", Param("pCodigoImovel").AsString())
                                              + FiltroInclusion("T.CODIGOPESSOAFIN", Param("pCodigoPessoaFin").AsString())
                                              + FiltroInclusion("V.CODIGORECIBO", recibos),
                                          QString(ParteDoDono).arg('='), QString(ParteDoDono).arg('<'), "0"),
                                 {Escritorio()});
        lidos->SetIndexFieldNames("CODIGORECIBO;CODIGOPESSOAFIN");
        return lidos;
    }

    /// What the tenant paid beside the rent, for the owner of the grid's row, as the general options want it passed on.
    TBaixa SugestaoAoProprietario(const TReciboABaixar &recibo) const
    {
        enum { NaoSugerir = 1, DescontarTaxa, RepassarTudo };
        static TnOpcaoLida opcoes("OPCAOSISTEMA", "SUGESTAOVALORESPAGAMENTO");
        const int64_t opcao = opcoes.Ler().AsInteger();
        if (opcao <= NaoSugerir)
            return {};
        if (!pagos)
            pagos = LerPagos();
        if (!pagos->FindKey({recibo.CodigoRecibo, recibo.CODIGOPESSOAFIN}))
            return {};
        const TnClientDataSet &p = *pagos;
        const double repassado = opcao == DescontarTaxa ? 1 - p["PERTAXADMIN"].AsFloat() / 100 : 1;
        // So that the owners' parts add up to the whole.
        const auto parte = [&](double valor) {
            const auto ate = [&](double fracao) { return RoundValor(fracao * repassado * valor); };
            return RoundValor(ate(p["ANTES"].AsFloat() + p["PARTE"].AsFloat()) - ate(p["ANTES"].AsFloat()));
        };
        const double bonusPerdido = p["ABERTOS"].AsInteger() == 0 ? std::max(0.0, p["BONUS"].AsFloat() - p["BONUSDADO"].AsFloat()) : 0;
        return {.Desconto = parte(p["DESCONTO"].AsFloat()),
                .Juros = parte(p["JUROS"].AsFloat()),
                .Multa = parte(p["MULTA"].AsFloat() + bonusPerdido)};
    }

    /// A tenant may pay a fine after the transfer, or once more, after his payment was taken back.
    void AvisarDosRepassados(const std::set<int64_t> &recibos)
    {
        pagos = ExecutarSQL(QString(PagoPelosInquilinos)
                                .arg(FiltroInclusion("V.CODIGORECIBO", MontarInclusao({recibos.begin(), recibos.end()})),
                                     QString(ParteDoDono).arg('='), QString(ParteDoDono).arg('<'), "1"),
                            {Escritorio()});
        pagos->SetIndexFieldNames("CODIGORECIBO;CODIGOPESSOAFIN");
        const auto esquecer = qScopeGuard([this] { pagos.reset(); });
        for (int linha = 1; linha <= pagos->RecordCount(); ++linha) {
            pagos->SetRecNo(linha);
            const int64_t recibo = (*pagos)["CODIGORECIBO"].AsInteger(), dono = (*pagos)["CODIGOPESSOAFIN"].AsInteger();
            const double devido = SugestaoAoProprietario({.CodigoRecibo = recibo, .CODIGOPESSOAFIN = dono}).TotalPago();
            const Variant recebido = PegarValorCampo(
                "RECIBOTITULOS V join TITULOS T on T.CODIGOESCRIT = V.CODIGOESCRIT and T.CODIGOTITULO = V.CODIGOTITULO "
                "join TITULOSBAIXA B on B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGOTITULO = T.CODIGOTITULO",
                "sum(coalesce(B.VLRMULTA, 0) + coalesce(B.VLRJUROS, 0) - coalesce(B.VLRDESCONTO, 0))",
                "V.CODIGOESCRIT = ? and V.CODIGORECIBO = ? and V.TIPOPESSOA = 1 and T.CODIGOPESSOAFIN = ?", {Escritorio(), recibo, dono});
            if (const double falta = RoundValor(devido - recebido.AsFloat()); falta > 0)
                Msg(ntMsgInformacao,
                    QString("Recibo %1: %2 já teve o repasse, sem %3 do que o inquilino pagou além do aluguel. Acerte este valor à parte.")
                        .arg(QString::number(recibo), PegarValorCampo("PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = ?", {dono}).AsString(),
                             Dinheiro(falta)));
        }
    }

    /// That of the grid's row.
    double Sugerido() const
    {
        const double valor = nClientDataSet["VALOR"].AsFloat();
        return Grupo() == gpProprietario && valor > 0 ? SugestaoAoProprietario(Recibo(valor)).TotalPago() : 0;
    }

    /// For the amount that is to be settled.
    void Calcular()
    {
        const double digitado = nClientDataSet["NOMINAL"].AsFloat();
        TReciboABaixar recibo = Recibo(std::min(digitado, nClientDataSet["VALOR"].AsFloat()));
        TBaixa &baixa = recibo.Baixa;
        if (recibo.ValorNominal > 0)
            TServicoCalcularRecibo::CalcularRecibo(recibo, Dia(), 0);
        if (Grupo() == gpInquilino && baixa.Juros != 0 && JurosPorEvento())
            baixa.Juros = RoundValor(baixa.Juros * Dividir(recibo.ValorNominal, (*abertos)["VLRALUGUEL"].AsFloat()));
        if (Grupo() == gpProprietario && recibo.ValorNominal > 0) {
            const TBaixa sugestao = SugestaoAoProprietario(recibo);
            baixa.Multa += sugestao.Multa;
            baixa.Juros += sugestao.Juros;
            Acompanhar("DESCONTO", sugestao.Desconto);
        }
        baixa.Nominal = digitado;
        TServicoCalcularRecibo::CalcularBaixa(recibo);
        if (baixa.Nominal != digitado)
            nClientDataSet["NOMINAL"] = baixa.Nominal;
        nClientDataSet["BONIFICACAO"] = baixa.Bonificacao;
        Acompanhar("MULTA", std::max(0.0, baixa.Multa)); // rates of events that take off may come to less than 0
        Acompanhar("JUROS", std::max(0.0, baixa.Juros));
        nClientDataSet["TOTAL"] = Digitada().TotalPago();
    }

    TBaixa Digitada() const
    {
        const auto valor = [this](const char *campo) { return nClientDataSet[campo].AsFloat(); };
        return {Dia(), valor("NOMINAL"), valor("BONIFICACAO"), valor("DESCONTO"), valor("JUROS"), valor("MULTA")};
    }

    TServicoRepasse Repasse() const
    {
        const auto dado = [this](const char *param) {
            const TField &campo = Param(param).Campo;
            return nLocServicoRepasse::TnDadoBancario{campo.AsInteger(), campo.DisplayLabel};
        };
        TServicoRepasse repasse;
        repasse.CodigoEscrit = Escritorio();
        repasse.Dia = Dia();
        repasse.FormaPedida = Param("pForma").AsInteger();
        repasse.ContaBanc = dado("pCodigoContaBanc");
        repasse.PrimeiroCheque = dado("pNumeroCheque");
        return repasse;
    }

    /// An owner who owes doesn't pay by being marked with the others.
    void PerguntarPelosDevedores()
    {
        std::map<int64_t, std::pair<QString, double>> saldos;
        const TServicoRepasse repasse = Repasse();
        ParaCadaMarcada([&] {
            const TReciboABaixar recibo = Recibo(nClientDataSet["VALOR"].AsFloat());
            if (Grupo() != gpProprietario || repasse.Forma(recibo).Tipo != rpCarteira)
                return;
            auto &[nome, saldo] = saldos[recibo.CODIGOPESSOAFIN];
            nome = recibo.NomePessoa;
            saldo = RoundValor(saldo + nClientDataSet["TOTAL"].AsFloat());
        });
        for (const auto &[pessoa, devedor] : saldos)
            if (devedor.second < 0
                && !ConfirmaSemVolta(QString("%1 deve %2 além do que tem a receber nas linhas marcadas. Já pagou esta diferença?")
                                         .arg(devedor.first, Dinheiro(-devedor.second))))
                Abort();
    }

    /// A payment on a wrong day is found only under that day.
    void PerguntarPelaData()
    {
        // Transfers are ordered some days ahead, a new tenant pays before moving in, and who pays a whole year does so today.
        const TDateTime hoje = PegarDataServidor(true), limite = hoje + (Grupo() == gpProprietario ? 7 : 0);
        TDateTime ultimo;
        ParaCadaMarcada([&] { ultimo = std::max(ultimo, Recibo(0).DataCompetencia); });
        const QString dia = FormatDateTime("dd/mm/yyyy", Dia());
        if ((Dia() > limite && !Confirma(QString("O dia %1 ainda não chegou. Gravar mesmo assim?").arg(dia)))
            || (ultimo && Dia() != hoje && Dia() < IncMonth(ultimo, -1)
                && !Confirma(QString("O dia %1 é mais de um mês antes de um recibo marcado, de %2. Gravar mesmo assim?")
                                 .arg(dia, FormatDateTime("mm/yyyy", ultimo)))))
            Abort();
    }

    void Gravar() override
    {
        PerguntarPelaData();
        PerguntarPelosDevedores();
        TnTransacao transacao;
        TravarEscritorio(Escritorio());
        std::set<int64_t> recibos;
        std::queue<double> sugeridos;
        ParaCadaMarcada([&] {
            recibos.insert(nClientDataSet["CODIGORECIBO"].AsInteger());
            sugeridos.push(Sugerido());
        });
        const auto mostrar = qScopeGuard([this, mostrados = std::exchange(pagos, nullptr)]() mutable { pagos = std::move(mostrados); });
        const QString marcados = QString("%1..%2").arg(*recibos.begin()).arg(*recibos.rbegin());
        const auto aindaAbertos = LerAbertos(marcados);
        TServicoBaixaRecibo servico;
        TnIntegracaoLocFpr integracao;
        TServicoRepasse repasse = Repasse();
        ParaCadaMarcada([&] {
            TReciboABaixar recibo = Recibo(nClientDataSet["VALOR"].AsFloat());
            recibo.Baixa = Digitada();
            Conferir(recibo, *aindaAbertos);
            if (RoundValor(sugeridos.front() - Sugerido()) != 0)
                throw Exception(QString("O que o inquilino pagou do recibo %1 mudou. Execute de novo.").arg(recibo.CodigoRecibo));
            sugeridos.pop();
            servico.BaixarRecibo(recibo, Grupo());
            integracao.Titulos << QString::number(recibo.TituloBaixado());
            if (Grupo() == gpProprietario)
                repasse.Juntar(recibo);
        });
        repasse.Pagar(servico, integracao);
        for (const QString &instrucao : repasse.Instrucoes)
            Msg(ntMsgInformacao, instrucao);

        integracao.Finalidade = Grupo() == gpInquilino ? nFprTipos::faReceber : nFprTipos::faPagar;
        integracao.DataOperacao = Dia();
        integracao.CodigoContaContraP = Param("pCodigoConta").AsInteger();
        Integrar(integracao, &TnIntegracaoLocFpr::GerarIntegracao);
        transacao.Commit();
        Descartar();
        if (Grupo() == gpInquilino)
            AvisarDosRepassados(recibos);
        if (integracao.ListaCheque.empty())
            return;
        int64_t proximo = Param("pNumeroCheque").AsInteger() + std::ssize(integracao.ListaCheque);
        while (ChequeEmitido(Escritorio(), integracao.CodigoContaBanc, QString::number(proximo))) // these were leaves from before it
            ++proximo;
        Param("pNumeroCheque") = proximo;
    }

    /// The receipt that the grid's row stands for may have been settled since, or deleted and made anew on other terms.
    void Conferir(const TReciboABaixar &recibo, TnClientDataSet &aindaAbertos) const
    {
        if (!aindaAbertos.Locate("CODIGORECIBO;CODIGOTITULO;CODIGOPESSOAFIN",
                                 VariantList{recibo.CodigoRecibo, recibo.CodigoTitulo, recibo.CODIGOPESSOAFIN})
            || !MesmosDados(*abertos, aindaAbertos))
            throw Exception(QString("O recibo %1 foi baixado ou alterado depois de listado. Execute de novo.").arg(recibo.CodigoRecibo));
        if (recibo.ValorNominal > 0 && (recibo.Baixa.Nominal <= 0 || RoundValor(recibo.Baixa.TotalPago()) < 0))
            throw Exception(QString("Confira o valor a baixar e o desconto do recibo %1.").arg(recibo.CodigoRecibo));
    }

    std::unique_ptr<TnClientDataSet> abertos;       ///< behind the grid's rows, by their POSICAO
    mutable std::unique_ptr<TnClientDataSet> pagos; ///< what their tenants paid beside the rents; read when the first one asks
};
N_CLASSE(TnLocDPBaixarRecibos);

}
