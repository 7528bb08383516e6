// The posting of debits and settlements by their posting tables.
#include "nCtrDMControleContabil_U.h"
#include "nCtrDMControleEstab_U.h"
#include "nCtrDMControleRegra_U.h"
#include "nCtrDMMovimentoBase_U.h"
#include "nCtrSFuncoes_U.h"
#include "nDMListaErro_U.h"
#include "nDPContabiliza_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nTransacao.h"
#include "nUtil.h"

using namespace nCtrSConsts;
using namespace nCtrSFuncoes_U;
using namespace nRegistrosLcto;
using nCtrDMControleContabil_U::ControleContabil;
using nCtrDMControleEstab_U::ControleEstab;
using nCtrDMControleRegra_U::ControleRegra;

namespace nCtrDPContabiliza_U {

class TnCtrDMLctoCtrCtb : public nDMLctoCtb_U::TnDMLctoCtb {
public:
    nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() override { return &ControleEstab(); }
    QString GetCadastroGerencial() override { return "TnCtrDMLctoCtrGer"; }
};

/// Makes the entries of one record at a time. Its earlier ones go in the transaction that writes these, and stay when there are
/// none or the person gives up.
class TnCtrDPContabilizaBase : public nDPContabiliza_U::TnDPContabiliza {
public:
    TnCtrDPContabilizaBase() { NaoGravarIniParams = true; }

    QString GetClassDMErro() override { return "TnCtrDMListaErro"; }
    QString GetClassDMCtb() override { return "TnCtrDMLctoCtrCtb"; }
    QString GetClassDMGer() override { return "TnCtrDMLctoCtrGer"; }
    // Finding, storing and removing entries all go by this key, which is built from Origem and
    // registro at each call, so both must be set for the current record first. The period process
    // gives a debit Seq 0.
    QString GetChaveOrigem() override { return PegarChaveOrigem(Origem, registro.Debito, registro.Seq); }
    QString GetCodigoOrigem() override { return "CT"; }
    TDateTime GetDataParam() override { return registro.Data; }
    nDMControleEstab_U::TnDMControleEstab *GetControleEstab() override { return &ControleEstab(); }
    nDMControleContabil_U::TnDMControleContabil *GetDMControleContabil() override { return &ControleContabil(); }
    void GerarLcto() override;

protected:
    // Both processes fill this by position, so moving a field changes the meaning of their
    // initialiser lists.
    struct TnRegistro {
        int64_t Debito = 0, Seq = 0, Tabela = 0;
        TDateTime Data;
        QString Complemento; ///< for lines that have none of their own
    } registro;

    /// Fills the keying modules, on request with what the person has completed earlier; false when there is nothing to post.
    bool Gerar(bool comPendentes);
    /// False when the person gives up.
    bool Gravar();
    /// Of a record that has nothing to post any more, such as a fine that was corrected to 0. False when there are none.
    bool ExcluirAnteriores();

private:
    void TirarAnteriores();
    void GuardarPendentes();
    bool Completos();
    bool Concluir();
};

void TnCtrDPContabilizaBase::GerarLcto()
{
    if (!ControleContabil().FiltrarTabelaCtb(CodigoEmpresa, registro.Tabela))
        return;
    // The loop walks a copy, so it does not depend on where the shared cdsTabelaCtb stands while
    // formulas run and entries are inserted.
    const auto copia = CloneCDS(ControleContabil().cdsTabelaCtb, true);
    TnClientDataSet &linha = *copia;
    for (linha.First(); !linha.Eof(); linha.Next()) {
        const QString regra = linha["RegraValorLctoCtb"].AsString().trimmed();
        const int64_t estab = linha["CodigoEstab"].AsInteger();
        const double valor = RoundValor(ControleRegra().ExecutarFormula(regra));
        // Establishment 0 on a line stands for any: in establishment 1, lines with 0 or 1 apply
        // and one with 3 is skipped. An amount that rounds to 0 drops only a line that has a
        // formula; a line without one is kept, so that its amount can be completed by hand.
        if ((estab == 0 || estab == CodigoEstab) && (valor != 0 || regra.isEmpty()))
            InserirDaTabela(linha, linha["ContaCtb"].AsInteger(), valor, registro.Complemento);
    }
}

bool TnCtrDPContabilizaBase::Gerar(bool comPendentes)
{
    Refresh();
    LimparLcto();
    InformarLcto = false;
    if (comPendentes && CarregarTemp() && Completos())
        return true;
    // Also clears rows that CarregarTemp loaded and Completos turned down, which would otherwise
    // mix with the generated ones.
    LimparLcto();
    GerarERetomar();
    return !DMLcto().nClientDataSet.IsEmpty();
}

/// Rows that the person left unfinished are offered again.
bool TnCtrDPContabilizaBase::Completos()
{
    // Complete means that debits and credits balance and that each row has a positive amount and
    // at least one account. A row of 50.00 with only a debit account passes if another row
    // balances it; a row still at 0 does not.
    const auto &lcto = DMLcto().Lcto;
    bool completos = ChecarDiferencaLcto();
    DMLcto().nClientDataSet.EmTodas(
        [&] { completos &= lcto.ValorLctoCtb.AsFloat() > 0 && (lcto.ContaCtbDeb.AsInteger() != 0 || lcto.ContaCtbCred.AsInteger() != 0); });
    return completos;
}

bool TnCtrDPContabilizaBase::Gravar()
{
    // Whatever stops Concluir, the rows are kept before the exception goes on or false is
    // returned. Concluir's own transaction object is already destroyed when the handler runs.
    try {
        if (Concluir())
            return true;
    } catch (...) {
        GuardarPendentes();
        throw;
    }
    GuardarPendentes();
    return false;
}

bool TnCtrDPContabilizaBase::ExcluirAnteriores()
{
    if (!PossuiContabilizacao(CodigoEmpresa, CodigoEstab, GetChaveOrigem()))
        return false;
    TnTransacao transacao;
    TravarEmpresaCtb(CodigoEmpresa);
    TirarAnteriores();
    transacao.Commit();
    return true;
}

void TnCtrDPContabilizaBase::TirarAnteriores()
{
    // Both callers open a transaction and lock the company before this runs. The check comes
    // first, so if it throws, nothing has been removed yet.
    ConferirAnteriores(CodigoEmpresa, CodigoEstab, GetChaveOrigem());
    ExcluirCreditoContabilizado(CodigoEmpresa, CodigoEstab, GetChaveOrigem());
    ExcluirCreditoContabilizadoTmp(CodigoEmpresa, GetChaveOrigem());
}

/// The entries that are there may be those of another value: with these rows the posting process knows that they wait to be replaced.
void TnCtrDPContabilizaBase::GuardarPendentes()
{
    if (PossuiContabilizacao(CodigoEmpresa, CodigoEstab, GetChaveOrigem()))
        GravarTemp();
    else
        GuardarDigitados();
}

bool TnCtrDPContabilizaBase::Concluir()
{
    // Has to be true before the window opens: between here and the test only ExibirLcto can turn
    // it off, which is how giving up is noticed.
    Contabilizar = true;
    if (InformarLcto)
        ExibirLcto(true);
    if (!Contabilizar)
        return false;
    // The checks follow the window, so they see what the person changed, and precede the
    // transaction, so a refusal leaves the earlier entries in place.
    if (!ChecarContasContabeis())
        throw Exception("Contabilização Cancelada! Conta contábil inválida. " + Erro);
    if (!ChecarHistoricoCtb())
        throw Exception("Contabilização Cancelada! A tabela contábil tem um histórico que não está cadastrado.");
    if (!ChecarDiferencaLcto())
        throw Exception("Contabilização Cancelada! Débitos e créditos diferem em " + Dinheiro(std::abs(ValorDiferenca)) + ".");
    AgruparLcto();
    // With immediate writing off, the record still counts as done. Rows that were not shown can be
    // generated again from the posting table.
    if (!GravarLctoCtb) {
        if (InformarLcto) // nobody is asked again when the posting process comes to it
            GravarTemp();
        return true;
    }
    TnTransacao transacao;
    TravarEmpresaCtb(CodigoEmpresa);
    TirarAnteriores();
    GravarLctoDB();
    transacao.Commit();
    return true;
}

/// For the record that a registry has just saved, and whose values it has loaded into the rules' variables.
class TnCtrDPContabiliza : public TnCtrDPContabilizaBase {
public:
    void Executar() override
    {
        TnCtrDPContabilizaBase::Executar();
        registro = {Param("pChaveDebito").AsInteger(), Param("pChaveCredito").AsInteger(), Param("pCodigoTabCtbCtr").AsInteger(),
                    Param("pDataPagamento").AsDate(),
                    nCtrDMMovimentoBase_U::ComplementoDoLcto({.DescrImposto = Param("pDescrImposto").AsString(),
                                                              .DataInicial = Param("pDataInicial").AsDate(),
                                                              .NomeFunc = Param("pNomeFunc").AsString()},
                                                             Param("pObserv").AsString())};
        ControleRegra().ProcurarLcto(CodigoEmpresa, CodigoEstab, Origem, registro.Debito, registro.Seq);
        // Rows completed earlier are not taken up, since they may belong to the values from before
        // this save. An empty result is an error only if there were no earlier entries to remove;
        // giving up ends in Abort instead of a normal return.
        if (!Gerar(false)) {
            if (!ExcluirAnteriores())
                throw Exception("Contabilização Cancelada! A tabela contábil não gerou nenhum lançamento.");
            if (nDMConexao.Interativo)
                nShowMessage("A tabela contábil não gerou nenhum lançamento, e os anteriores foram excluídos.");
        } else if (!Gravar()) {
            Abort();
        }
    }
};

/// Posts what has no entries yet in a period or, with pIndividual, one record anew.
class TnCtrDPContabilizacao : public TnCtrDPContabilizaBase {
public:
    TnCtrDPContabilizacao() { MsgExibir = true; }

    void Executar() override
    {
        TnCtrDPContabilizaBase::Executar();
        LimparLcto();
        contabilizados = 0;
        if (!Individual)
            ValidarPeriodo();
        // A kind's debits are posted before its settlements. For a single record pMovimento picks
        // one side: C means the settlement, anything else the debit.
        const bool soCredito = Param("pMovimento").AsString() == "C";
        for (const TnTipoDebito &tipo : TiposDebito)
            for (const bool credito : {false, true})
                if (Param(QString("pCredito") + tipo.Nome).AsBoolean() && (!Individual || credito == soCredito))
                    ContabilizarTodos(tipo, credito);
        Msg(ntMsgConfirmacao, QString("Débitos e créditos contabilizados: %1").arg(contabilizados));
    }

private:
    void ValidarPeriodo()
    {
        for (const char *data : {"pDataInicial", "pDataFinal"})
            if (!Param(data).AsDate())
                throw EnParam(data, "Informe o período.");
        if (Param("pDataFinal").AsDate() < Param("pDataInicial").AsDate())
            throw EnParam("pDataFinal", "A data final não pode ser anterior à inicial.");
    }

    std::unique_ptr<TnClientDataSet> Selecionar(const TnTipoDebito &tipo, bool credito)
    {
        // The aliases let ContabilizarTodos read debits and settlements alike. For debits NUMERO
        // is the literal 0, so the search for a single record ends in 0 = :SEQ and finds the debit
        // only when pChaveCredito is 0.
        const QString data = credito ? "DATAPAGAMENTO" : tipo.CampoDataFinal(), seq = credito ? "R.SEQ" : "0";
        const QString sql = QString("select R.*, R.%1 CHAVE, %2 NUMERO, R.%3 DATACONTABIL from %4 R "
                                    "where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODIGOTABCTBCTR is not null and ")
                                .arg(tipo.CampoChave, seq, data, credito ? tipo.TabelaCredito() : tipo.TabelaDebito());
        if (Individual)
            return ExecutarSQL(sql + QString("%1 = :CHAVE and %2 = :SEQ").arg(tipo.CampoChave, seq),
                               {CodigoEmpresa, CodigoEstab, Param("pChaveDebito").AsInteger(), Param("pChaveCredito").AsInteger()});
        // The period cannot start before the establishment's first posting date: asked for from 1
        // January with that date at 1 March, it starts on 1 March. If that is after the final
        // date, between finds nothing.
        const TDateTime inicio =
            std::max(Param("pDataInicial").AsDate(), ControleEstab().AsDate(CodigoEmpresa, CodigoEstab, "DataInicialContabiliza"));
        return ExecutarSQL(sql + QString("%1 between :INICIO and :FIM order by %1, %2").arg(data, tipo.CampoChave),
                           {CodigoEmpresa, CodigoEstab, inicio, Param("pDataFinal").AsDate()});
    }

    void ContabilizarTodos(const TnTipoDebito &tipo, bool credito)
    {
        Origem = credito ? tipo.OrigemCredito : tipo.OrigemDebito;
        const auto registros = Selecionar(tipo, credito);
        // Proxima runs before each record and Concluir after the last, both outside the try, so
        // their errors end the run instead of being listed under a record.
        TnTransacoesJuntas juntas([this] { TravarEmpresaCtb(CodigoEmpresa); });
        for (TnClientDataSet &linha = *registros; !linha.Eof(); linha.Next()) {
            juntas.Proxima();
            registro = {linha["CHAVE"].AsInteger(), linha["NUMERO"].AsInteger(), linha["CODIGOTABCTBCTR"].AsInteger(),
                        linha["DATACONTABIL"].AsDateTime()};
            // FindField is used because the column may be absent: DeclararDebito gives tciSindical
            // no OBSERVDEBITO. A missing one counts as empty text.
            const TField *observacao = linha.FindField(credito ? "OBSERVCREDITO" : "OBSERVDEBITO");
            try {
                const bool contabilizado = PossuiContabilizacao(CodigoEmpresa, CodigoEstab, GetChaveOrigem());
                // In a period run a posted record is passed over unless LCTOTMPCTB holds rows for
                // it, which mark its entries as waiting to be replaced. Gerar then does not take
                // those rows as complete, since comPendentes is false.
                if (Individual || !contabilizado
                    || PegarTemRegistro("LCTOTMPCTB", "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE",
                                        {CodigoEmpresa, GetChaveOrigem()}))
                    ContabilizarUm(tipo, observacao ? observacao->AsString() : QString(), !contabilizado);
            } catch (const Exception &erro) {
                if (Individual)
                    throw;
                Msg(ntMsgErro, Nome(tipo) + erro.Message());
            }
        }
        juntas.Concluir();
    }

    void ContabilizarUm(const TnTipoDebito &tipo, const QString &observacao, bool comPendentes)
    {
        ValidarDataContabilizacao(CodigoEmpresa, CodigoEstab, registro.Data, Origem);
        const auto debito = nCtrDMMovimentoBase_U::LerResumoDebito(tipo, CodigoEmpresa, registro.Debito);
        registro.Complemento = nCtrDMMovimentoBase_U::ComplementoDoLcto(debito, observacao);
        // Reads from the database the values that TnCtrDPContabiliza finds already loaded by the
        // registry; it has to precede Gerar, which runs the formulas.
        ControleRegra().CarregarLctoBD(CodigoEmpresa, CodigoEstab, Origem, registro.Debito, registro.Seq);
        const bool gerou = Gerar(!Individual && comPendentes);
        // ExcluirAnteriores is reached only when nothing was generated. If the person gave up,
        // gerou is true and the earlier entries stay.
        if (gerou && Gravar())
            ++contabilizados;
        else
            Msg(ntMsgAviso,
                Nome(tipo)
                    + (!gerou && ExcluirAnteriores() ? "ficou sem lançamentos, e os anteriores foram excluídos."
                                                     : "ficou sem lançamentos."));
    }

    QString Nome(const TnTipoDebito &tipo) const
    {
        return QString("Débito %1 %2%3: ")
            .arg(TTipoCreditoInternoHelper::Descricao(tipo.Tipo))
            .arg(registro.Debito)
            .arg(registro.Seq ? QString(", crédito %1").arg(registro.Seq) : QString());
    }

    int contabilizados = 0;
};

// The class names returned as text by TnCtrDPContabilizaBase have to match these registrations,
// which the compiler cannot check.
N_CLASSE(TnCtrDMLctoCtrCtb);
N_CLASSE_COMO(TnCtrDMLctoCtrGer, nDMLctoGer_U::TnDMLctoGer);
N_CLASSE_COMO(TnCtrDMListaErro, nDMListaErro_U::TnDMListaErro);
N_CLASSE(TnCtrDPContabiliza);
N_CLASSE(TnCtrDPContabilizacao);

}
