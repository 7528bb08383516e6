// The entry registry: saving and deleting. The person is asked before the database's transaction begins; everything that
// goes with the entry is then written inside it.
#include "ITransactionView_U.h"
#include "nConfirma.h"
#include "nCtbDMLctoCtb_U.h"
#include "nCtbRotinas.h"
#include "nCtbSConsts.h"
#include "nCtbServicoLctoCtbExcluido_U.h"
#include "nLogDB.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilControleLctoPadrao_U.h"

using namespace nCtbDMRateio_U;
using namespace nCtbRotinas;
using namespace nDMValorSaldoDebCred_U;
using nUtilControleLctoPadrao_U::ControleLctoPadrao;

namespace nCtbDMLctoCtb_U {

namespace {

// The values bind in the order the names first appear: company, then entry key. GetLancLCDPR
// repeats both names in a longer filter and still passes just two values.
const QString DoLancamento = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE";
// Leaves out the entry in hand, because the dataset writes or deletes that row itself. The values
// go in as company, transaction, key.
const QString DaMesmaTransacao = "CODIGOEMPRESA = :EMPRESA and TRANSCTB = :TRANSACAO and CHAVELCTOCTB <> :CHAVE";
// Both tables carry DATALCTOCTB and NATURLCTOCTB, which is what lets the same update and delete
// run over either of them.
const QString Rateios[] = {"LCTOGER", "LCTOATIVDIFERENC"};

/// A dataset's current row, for the audit log.
class TnDatasetRegLog final : public TnLogDBDados {
public:
    // Keeps references only, so the module and the dataset must outlive this object. The values
    // are read from whatever row the dataset stands on at the time of the call.
    TnDatasetRegLog(const TnDM &cadastro, const TnClientDataSet &linha) : cadastro(cadastro), linha(linha) {}
    QString PegarNome() const override { return cadastro.ClassName(); }
    QString PegarLegenda() const override { return cadastro.Caption(); }
    int PegarTipo() const override { return cadastro.PegarTipoObjeto(); }
    int PegarParamCount() const override { return linha.FieldCount(); }
    QString PegarParamNome(int posicao) const override { return linha.Fields(posicao).FieldName; }
    QString PegarParamValor(int posicao) const override { return linha.Fields(posicao).AsString(); }
    // The key is recognised by position: the first two columns of the query. With a "select *"
    // that means the table's own column order.
    bool PegarParamChave(int posicao) const override { return posicao < 2; }
    bool PodeGravarParam(int posicao) const override { return !linha.Fields(posicao).IsNull(); }

private:
    const TnDM &cadastro;
    const TnClientDataSet &linha;
};

/// The statement's lines that an entry leaves with its account are open again, and so is what else they were reconciled with. One that
/// was booked with it stays booked. Answers whether there were any.
bool AbrirConciliadas(int64_t empresa, int64_t chave, int64_t conta)
{
    // Five positional placeholders; the list built for each statement line below must keep this
    // exact order.
    const QString daLinha = "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CONTACTB = ? and DATALCTOBANC = ? and SEQLCTOBANC = ?";
    const auto linhas = ExecutarSQL("select CODIGOESTAB, DATALCTOBANC, SEQLCTOBANC from CONCBANCLCTOBANC "
                                    "where CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE and CONTACTB = :CONTA",
                                    {empresa, chave, conta});
    linhas->ForEach([&] {
        const VariantList linha{empresa, linhas->Fields(0).AsVariant(), conta, linhas->Fields(1).AsVariant(),
                                linhas->Fields(2).AsVariant()};
        // Read before the links are deleted on the next line, since those rows are what tells
        // which other entries shared this statement line.
        const auto lctos = ExecutarSQL("select CHAVELCTOCTB from CONCBANCLCTOBANC where " + daLinha, linha);
        LimpaRegistro("CONCBANCLCTOBANC", daLinha, linha);
        UpDateValorCampo("CONCBANCLCTO", "CONCILLCTOCTB", "0", daLinha, linha);
        lctos->ForEach([&] {
            // An entry's mark is cleared on the side that holds this account, and only when no
            // link for that entry and account remains. An entry linked to two statement lines
            // therefore keeps its mark when just one of them is opened. The side's column name
            // fills both places of %1.
            for (const auto &[marca, lado] : {std::pair("LCTOCONCILDEB", "CONTACTBDEB"), {"LCTOCONCILCRED", "CONTACTBCRED"}})
                UpDateValorCampo(
                    "LCTOCTB", marca, "0",
                    QString("CODIGOEMPRESA = ? and CHAVELCTOCTB = ? and %1 = ? and not exists (select 1 from CONCBANCLCTOBANC V "
                            "where V.CODIGOEMPRESA = LCTOCTB.CODIGOEMPRESA and V.CHAVELCTOCTB = LCTOCTB.CHAVELCTOCTB "
                            "and V.CONTACTB = LCTOCTB.%1)")
                        .arg(lado),
                    {empresa, lctos->Fields(0).AsVariant(), conta});
        });
    });
    return !linhas->IsEmpty();
}

}

void TnCtbDMLctoCtb::CarregarValorDifeLctoCtb(TnDifLctoCtb::TnOperacao operacao)
{
    // The member pointer chooses which reading of the fields is taken, so one lambda serves both
    // the current values and those from before the change.
    const auto valores = [this](Variant (TField::*ler)() const) {
        const auto valor = [&](const char *campo) { return (Campo(campo).*ler)(); };
        return TnValoresLcto{valor("DATALCTOCTB").AsDateTime(), valor("CODIGOESTAB").AsInteger(), valor(Debito.Campo).AsInteger(),
                             valor(Credito.Campo).AsInteger(),  valor("VALORLCTOCTB").AsFloat(),  valor("TIPOLANCAMENTO").AsString()};
    };
    // The whole record is replaced, so nothing of the previous operation lingers. An insertion
    // then fills only Novo, a deletion only Antigo, and an alteration both.
    mudanca = {Lcto.CODIGOEMPRESA.AsInteger(), Lcto.CHAVELCTOCTB.AsInteger(), Lcto.TRANSCTB.AsInteger(), operacao};
    if (operacao != TnDifLctoCtb::Exclusao)
        mudanca.Novo = valores(&TField::AsVariant);
    if (operacao != TnDifLctoCtb::Inclusao)
        mudanca.Antigo = valores(&TField::OldValue);
}

// ---- saving

void TnCtbDMLctoCtb::nClientDataSetBeforeEdit()
{
    // These snapshots come before the early return below, so they are taken for every edit,
    // whether or not the question about the analytic entry is asked.
    moedaVista = MoedaDaLinha();
    dataVista = Data();
    estabAntesDoPrograma.reset();
    programaDaLinha = Lcto.CODIGOLCTOPROG.AsInteger();
    if (ModoAnalitico || !Form() || Lcto.ORIGEMDADO.AsInteger() != 5 || !ProcurarClasse("TnCtbDPLctoCtbAnalitico"))
        return;
    if (Confirma("Este lançamento foi feito através do cadastro Analítico.Deseja entrar no Lançamento Analítico para Alterar o mesmo?")) {
        ExibirLancamentoAnalitico();
        // Stops the edit here even after the analytic window has done its work; the change was
        // made there, and this dataset has only been refreshed.
        Abort();
    }
}

void TnCtbDMLctoCtb::ExibirLancamentoAnalitico()
{
    const auto processo = ExigirDMNovo("TnCtbDPLctoCtbAnalitico");
    // A process that does not offer this interface shows nothing, and the method goes straight to
    // the refresh.
    if (auto *visao = dynamic_cast<ITransactionView_U::ITransactionView *>(processo.get()))
        visao->ShowTransaction(Lcto.TRANSCTB.AsInteger());
    Refresh();
}

void TnCtbDMLctoCtb::nClientDataSetBeforePost()
{
    const int64_t empresa = Lcto.CODIGOEMPRESA.AsInteger();
    // The entry carries a provisional key until it is posted. The exchange below sets
    // chaveProvisoria to zero, so if the post fails later and is tried again, the key already
    // drawn no longer matches and is kept. What was stored under the provisional key is moved to
    // the new one.
    if (Inserindo() && chaveProvisoria == Lcto.CHAVELCTOCTB.AsInteger()) {
        Lcto.CHAVELCTOCTB = ProximaChaveLctoCtb(empresa);
        TnCodigoParticipanteSugestao::TrocarChave(empresa, std::exchange(chaveProvisoria, 0), Lcto.CHAVELCTOCTB.AsInteger());
    }
    // Must follow the renumbering, because mudanca keeps the key that the later steps use in their
    // SQL.
    CarregarValorDifeLctoCtb(Inserindo() ? TnDifLctoCtb::Inclusao : TnDifLctoCtb::Alteracao);
    // The question about the rest of the transaction is put only when the date changed. The answer
    // stays in alcance, which the provider's event and the after-post step read later.
    alcance = AlterouDataLancamento() && VerificaAtualizarDatasTransacao() ? ComTransacao : Sozinho;
    if (alcance == ComTransacao)
        ExigirLivres(OutrosDaTransacao());
}

std::set<TnCtbDMLctoCtb::TnChaveLcto> TnCtbDMLctoCtb::OutrosDaTransacao() const
{
    std::set<TnChaveLcto> outros;
    for (const auto chaves = ExecutarSQL("select CHAVELCTOCTB from LCTOCTB where " + DaMesmaTransacao,
                                         {mudanca.CodigoEmpresa, mudanca.Transacao, mudanca.Chave});
         !chaves->Eof(); chaves->Next())
        outros.emplace(mudanca.CodigoEmpresa, chaves->Fields(0).AsInteger());
    return outros;
}

/// What goes along with an entry is as protected as the entry itself. The person has been asked about the module that this one
/// comes from, and about no other.
void TnCtbDMLctoCtb::ExigirLivres(const std::set<TnChaveLcto> &outros)
{
    for (const auto &[empresa, chave] : outros) {
        // The left join keeps entries that have no batch; their batch situation comes back null
        // and does not match the closed state.
        const Variant linha =
            PegarValorCampo("LCTOCTB L left join LOTECTB O on O.CODIGOEMPRESA = L.CODIGOEMPRESA and O.CODIGOLOTECTB = L.CODIGOLOTECTB",
                            "L.DATALCTOCTB, L.CHAVEORIGEM, L.CODIGOORIGLCTOCTB, O.SITUACAOLOTECTB",
                            "L.CODIGOEMPRESA = :EMPRESA and L.CHAVELCTOCTB = :CHAVE", {empresa, chave});
        const QString nele = Format("Lançamento %d, que acompanha este: ", {chave}), origem = linha[1].AsString();
        const TDateTime data = linha[0].AsDateTime();
        if (linha[3].AsString() == "1" && UsaLote())
            throw Exception(nele + nCtbSConsts::nCtbSLoteFechadoNaoPermiteAlteracao);
        // Compared with the old values, since the entry in hand may already have lost its origin
        // in this same edit. If it had origin key A, a companion with A or with none passes and
        // one with B is refused. A companion from "IM" passes only if this entry was "IM" too.
        if (const bool dosBens = linha[2].AsString() == "IM"; (dosBens && Lcto.CODIGOORIGLCTOCTB->OldValue().AsString() != "IM")
            || (!origem.isEmpty() && origem != Lcto.CHAVEORIGEM->OldValue().AsString()))
            throw Exception(nele + "pertence a outro módulo, e precisa ser alterado ou excluído por si.");
        if (empresa != mudanca.CodigoEmpresa)
            continue; // it has a year of its own
        ExigirPeriodoAberto(data);
        if (UsuarioLimitado() && !EstaDentroDoLimiteUsu(data))
            throw Exception(nele + GetMsgDataForaDoLimite(tfSemCache));
    }
}

// Covers an insert whose key was taken by someone else in the meantime: a new key is drawn and the
// row is sent again. Only a violation of the table's primary key is handled so; any other error
// goes to the base class.
TnReconcileAction TnCtbDMLctoCtb::DoReconcileError(TnDelta &linha, const std::exception &erro)
{
    const auto *recusa = dynamic_cast<const EDatabaseError *>(&erro);
    if (linha.Kind != ukInsert || !recusa || recusa->Erro != neKeyViolation || recusa->Objeto != "PKLCTOCTB")
        return TnCtbDMMovimento::DoReconcileError(linha, erro);
    // mudanca gets the new key as well, otherwise the steps after the post would look for the
    // entry under the refused one.
    linha.SetNewValue("CHAVELCTOCTB", mudanca.Chave = ProximaChaveLctoCtb(mudanca.CodigoEmpresa));
    return raCorrect;
}

void TnCtbDMLctoCtb::nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &)
{
    if (linha.Kind == ukInsert)
        return;
    TravarEmpresaCtb(mudanca.CodigoEmpresa); // before any split row, which other stations lock behind it
    if (linha.Kind == ukModify) {
        AcompanharRateios();
        // Recomputes the foreign value of the splits from the new rate: 100 at a rate of 5 becomes
        // 20. A rate of zero turns into null, which gives a null value instead of a division
        // error.
        if (linha.Mudou("COTACAOMOEDA"))
            ExecutarSQLDireto(
                "update LCTOGER set VALORLCTOGERMOEDA = VALORLCTOGER / nullif(cast(? as double precision), 0) where CODIGOEMPRESA = ? "
                "and CHAVELCTOCTB = ?",
                {linha.NewValue("COTACAOMOEDA"), mudanca.CodigoEmpresa, mudanca.Chave});
        // The links are stored under the account the entry had before, so the old one is searched.
        // If the debit goes from account 10 to 20, the lines of 10 are opened. A new establishment
        // opens both sides, and a side with account 0 has nothing to open. The refresh is deferred
        // because the marks were changed directly in the table, behind the dataset.
        for (const TnLado &lado : Lados())
            if (const int64_t conta = mudanca.Antigo.*lado.Conta; conta != 0
                && (Alterou(lado.Conta) || mudanca.Antigo.Estab != mudanca.Novo.Estab)
                && AbrirConciliadas(mudanca.CodigoEmpresa, mudanca.Chave, conta))
                DepoisDeGravar([this] { Refresh(); });
        if (alcance == ComTransacao)
            AtualizarDatasTransacao();
        return;
    }
    // Companions go first, while this entry's own row still exists; the copy of the deleted entry
    // below needs that row too.
    if (alcance == ComLivroCaixa)
        ExcluirLancamentosLCDPR();
    else if (alcance == ComTransacao)
        ExcluirLancamentosTransacao();
    if (TemDireito("DireitoControlaLancamentoExcluido"))
        GuardarExcluido(mudanca.CodigoEmpresa, mudanca.Chave);
}

/// Splits and participants belong to the entry's date and accounts, whoever changes these.
void TnCtbDMLctoCtb::AcompanharRateios() const
{
    for (const QString &tabela : Rateios) {
        if (AlterouDataLancamento())
            UpDateValorCampo(tabela, "DATALCTOCTB", mudanca.Novo.Data, DoLancamento, {mudanca.CodigoEmpresa, mudanca.Chave});
        // Only the side whose account changed loses its splits; those of the other nature stay.
        for (const TnLado &lado : Lados())
            if (Alterou(lado.Conta))
                LimpaRegistro(tabela, DoLancamento + " and NATURLCTOCTB = :NATUREZA",
                              {mudanca.CodigoEmpresa, mudanca.Chave, lado.Natureza});
    }
    // The participant row itself stays, since it serves both sides; just the column of the changed
    // side is emptied.
    for (const auto &[coluna, lado] : {std::pair("CODIGOPARTDEB", Debito), {"CODIGOPARTCRED", Credito}})
        if (Alterou(lado.Conta))
            UpDateValorCampo("LCTOCTBPARTICIPANTE", coluna, {}, DoLancamento, {mudanca.CodigoEmpresa, mudanca.Chave});
}

void TnCtbDMLctoCtb::AtualizarDatasTransacao() const
{
    const VariantList outros{mudanca.CodigoEmpresa, mudanca.Transacao, mudanca.Chave};
    UpDateValorCampo("LCTOCTB", "DATALCTOCTB", mudanca.Novo.Data, DaMesmaTransacao, outros);
    UpDateValorCampo("LCTOCTB", "CHAVEORIGEM", {}, DaMesmaTransacao, outros); // like that of the entry in hand
    // The split tables are filtered by entry key, so each companion is visited in turn. Moving the
    // dates does not alter TRANSCTB, so the list is the same one that was checked before the post.
    for (const auto &[empresa, chave] : OutrosDaTransacao())
        for (const QString &tabela : Rateios)
            UpDateValorCampo(tabela, "DATALCTOCTB", mudanca.Novo.Data, DoLancamento, {empresa, chave});
}

void TnCtbDMLctoCtb::nClientDataSetAfterPost()
{
    if (PodeConfigurarVisual()) {
        ultimo = Resumo();
        // Once set by an insertion, this stays set through later alterations.
        inseriu |= mudanca.Operacao == TnDifLctoCtb::Inclusao;
    }
    SomarDiaImportado();
    AtualizarListas();
    AcompanharTransacao();
    MostrarCadastroDataExtemp();
    ProcessarGerenciais();
    ProcessarAtividades();
    MostrarCadastroRegistroQ100();

    auto &padrao = ControleLctoPadrao();
    const bool programado = !Importacao() && UsaProgramados() && Lcto.CODIGOLCTOPROG.AsInteger() != 0;
    if (programado) {
        // The generator works from this dataset's current row, so it must be handed over before
        // the call.
        padrao.CdsLctoProg = &nClientDataSet;
        padrao.GerarLancamentosPeriodo();
    }
    // Companions were changed by direct SQL, which the open dataset does not see until it is read
    // again.
    if (alcance != Sozinho)
        Refresh();
    if (!AcessoMenu)
        VerificarClose();
    else if (mudanca.Operacao == TnDifLctoCtb::Inclusao && (transacao.Numero != 0 || programado) && Janela.Continuar)
        Janela.Continuar();
}

void TnCtbDMLctoCtb::SomarDiaImportado()
{
    if (!Importacao() || !ConferirSaldoDoDia)
        return;
    // Totals are kept per company, establishment and day. An entry of 100 with both accounts adds
    // 100 to each side; one with only a debit account adds 100 to the debit and nothing to the
    // credit.
    auto &[debito, credito] = diasImportados[{mudanca.CodigoEmpresa, mudanca.Novo.Estab, mudanca.Novo.Data}];
    debito += mudanca.Novo.Debito != 0 ? mudanca.Novo.Valor : 0;
    credito += mudanca.Novo.Credito != 0 ? mudanca.Novo.Valor : 0;
}

void TnCtbDMLctoCtb::VerificarClose()
{
    if (Form())
        Form()->Fechar();
}

void TnCtbDMLctoCtb::nClientDataSetAfterCancel()
{
    // During an import, cancelling one row leaves the transaction as it is.
    if (!Importacao())
        CloseTransacao(false, false);
    if (UsaProgramados())
        ControleLctoPadrao().LimparChaveOld();
}

// ---- deleting; splits, companions and bank links go with the entry in the database

void TnCtbDMLctoCtb::nClientDataSetBeforeDelete()
{
    // Looked up once and kept, as it decides the warning, the reach of the deletion and which
    // companions are checked.
    const bool livroCaixa = GetLancLCDPR();
    if (livroCaixa
        && !ConfirmaSemVolta("Esse Lançamento Contábil esta relacionado o Livro Caixa do Produtor Rural.\r\n"
                             "Confirma a exclusão de todos os Lançamentos Contábeis e Q100 relacionados a esse Lançamento?"))
        Abort();
    if (DeOutroModulo() && !AlterarChaveOrigem())
        throw Exception("Exclusão cancelada!");
    ExigirPeriodoAberto(Data());
    VerificarLimiteUsuario();
    lote.reset();
    if (!AlteracaoLote())
        throw Exception(nCtbSConsts::nCtbSLoteFechadoNaoPermiteAlteracao);
    // Has to come before the companions are listed, because both lists are built from the company,
    // key and transaction held in mudanca.
    CarregarValorDifeLctoCtb(TnDifLctoCtb::Exclusao);
    if (UsaTransacao())
        CanCloseTransacao(false);
    // The rural cash book takes precedence: when the entry is linked to it, the question about the
    // transaction is not asked.
    alcance = livroCaixa ? ComLivroCaixa : VerificaDeltarLancamentosTransacao() ? ComTransacao : Sozinho;
    if (alcance != Sozinho)
        ExigirLivres(livroCaixa ? VinculadosLCDPR() : OutrosDaTransacao());
}

void TnCtbDMLctoCtb::nClientDataSetAfterDelete()
{
    ultimo.reset();
    // Companions deleted by direct SQL are still in the dataset until it is read again; over HTTP
    // only the lists are updated.
    if (alcance != Sozinho && !EhHttp())
        Refresh();
    else
        AtualizarListas();
}

void TnCtbDMLctoCtb::GuardarExcluido(int64_t empresa, int64_t chave)
{
    if (!excluidos)
        excluidos = std::make_unique<nCtbServicoLctoCtbExcluido_U::TnServicoLctoCtbExcluido>();
    // Set on every call, because the object is kept between calls and the linked entries of the
    // cash book may belong to other companies.
    excluidos->SetCodigoEmpresa(empresa);
    excluidos->InserirLctoCtbExclIndividual(chave);
}

void TnCtbDMLctoCtb::ExcluirLancamentosTransacao()
{
    const VariantList valores{mudanca.CodigoEmpresa, mudanca.Transacao, mudanca.Chave};
    // Each row is copied and logged while it still exists; the single delete after the loop then
    // removes them all with the same filter.
    for (const auto outros = ExecutarSQL("select * from LCTOCTB where " + DaMesmaTransacao, valores); !outros->Eof(); outros->Next()) {
        GuardarExcluido(mudanca.CodigoEmpresa, (*outros)["CHAVELCTOCTB"].AsInteger());
        TnDatasetRegLog registro(*this, *outros);
        for (const bool inicio : {true, false})
            LogDB(registro, inicio, 1, "Registro excluído em decorrencia da exclusão da transação efetuada pelo usuário",
                  nloExclusaoTransacao);
    }
    LimpaRegistro("LCTOCTB", DaMesmaTransacao, valores);
}

bool TnCtbDMLctoCtb::GetLancLCDPR() const
{
    // The entry may be either the master or a detail of the link. "and" binds tighter than "or",
    // so the two pairs need no parentheses.
    return PegarTemRegistro("LCTOCTBRELACLCDPR", DoLancamento + " or CODIGOEMPRESADET = :EMPRESA and CHAVELCTOCTBDET = :CHAVE",
                            {Lcto.CODIGOEMPRESA.AsVariant(), Lcto.CHAVELCTOCTB.AsVariant()});
}

/// The master and all its details, whichever of them the entry is.
std::set<TnCtbDMLctoCtb::TnChaveLcto> TnCtbDMLctoCtb::VinculadosLCDPR() const
{
    // M finds the links in which the entry takes part, and R brings every link of the same master.
    // With master 10 and details 11 and 12, starting from 11 gives the rows 10-11 and 10-12, and
    // the result is 10 and 12.
    const auto vinculos = ExecutarSQL(
        "select distinct R.CODIGOEMPRESA, R.CHAVELCTOCTB, R.CODIGOEMPRESADET, R.CHAVELCTOCTBDET from LCTOCTBRELACLCDPR M "
        "join LCTOCTBRELACLCDPR R on R.CODIGOEMPRESA = M.CODIGOEMPRESA and R.CHAVELCTOCTB = M.CHAVELCTOCTB "
        "where M.CODIGOEMPRESA = :EMPRESA and M.CHAVELCTOCTB = :CHAVE or M.CODIGOEMPRESADET = :EMPRESA and M.CHAVELCTOCTBDET = :CHAVE",
        {mudanca.CodigoEmpresa, mudanca.Chave});
    std::set<TnChaveLcto> outros;
    for (; !vinculos->Eof(); vinculos->Next())
        for (const int coluna : {0, 2})
            outros.emplace(vinculos->Fields(coluna).AsInteger(), vinculos->Fields(coluna + 1).AsInteger());
    // The entry in hand is deleted by the dataset itself, so it must not be deleted here as well.
    outros.erase({mudanca.CodigoEmpresa, mudanca.Chave});
    return outros;
}

void TnCtbDMLctoCtb::ExcluirLancamentosLCDPR()
{
    // The list is complete before the first deletion, so it does not depend on links that vanish
    // along the way. Each entry is removed under its own company.
    for (const auto &[empresa, chave] : VinculadosLCDPR()) {
        if (TemDireito("DireitoControlaLancamentoExcluido"))
            GuardarExcluido(empresa, chave);
        LimpaRegistro("LCTOCTB", DoLancamento, {empresa, chave});
    }
}

// ---- entries of other modules

bool TnCtbDMLctoCtb::AlterarChaveOrigem()
{
    // A missing right raises an error, while false means the person declined or there was nobody
    // to ask. The deletion turns false into its own exception.
    if (!TemDireito("DireitoAlterarLctoOutroModulo"))
        throw Exception("Usuário não autorizado a alterar lançamentos oriundos de outros módulos!");
    if (!Form() && !EhCloud())
        return false;
    static const QHash<QString, QString> donos = {{"FI", "módulo Fiscal"},
                                                  {"CP", "módulo Fiscal"},
                                                  {"CR", "módulo Fiscal"},
                                                  {"CT", "módulo Controle de Tributos"},
                                                  {"FP", "módulo Folha de Pagamento"},
                                                  {"VK", "Mirvane Empresarial"},
                                                  {"IM", "módulo Controle Patrimonial"}};
    // The single argument fills both places of %1. A code that is not in the table is shown as an
    // unknown module, and the question is still asked.
    return ConfirmaSemVolta(
        QString(
            "Este lançamento contábil pertence ao %1. Alterações neste lançamento, o tornará pertencente ao módulo Contabilidade. "
            "Isso fará com que o %1 não reconheça este lançamento em caso de refazer a contabilização. Deseja continuar com as alterações?")
            .arg(donos.value(Lcto.CODIGOORIGLCTOCTB.AsString(), "módulo Desconhecido")));
}

}
