/*
 * Finds the stored invoice that matches a fiscal entry or exit, stores it if there is none, and
 * links it to the asset. Links live in PATBEMDOCUMENTOFISCAL with a type and the movement that has
 * them; once that movement is gone, another may take the link over. Invoices come from a fiscal
 * key, through Relacionar, or from a form, through RequisitarDocumentoFiscalParaBem. The form has
 * to be done before the movement starts, so MovimentarComDocumento removes its link when the
 * movement fails. The functions at the top tell where an asset stands and whether its months are
 * posted.
 */
#include "nPatServicosDocumentoFiscal.h"
#include "nDialogos.h"
#include "nPatRepositorios.h"
#include "nPatDMPatBemDetalhe_U.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilControleContabilizacaoPat.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace nPatServicosDocumentoFiscal {

// The reference points into the asset's own list, so it holds while the asset lives and its
// allocations stay unchanged. An asset that wasn't found has the code 0.
const TAlocacao &UltimaAlocacao(const IBem &bem)
{
    if (bem->GetCodigoBem() == 0)
        throw Exception("O bem informado não existe!");
    if (bem->ContasContabeis.Count() == 0)
        throw Exception(QString("O bem %1 não está alocado em nenhuma conta contábil!").arg(bem->GetCodigoBem()));
    return *bem->ContasContabeis.Last();
}

bool ContabilizadoDesde(const IBem &bem, TDateTime data, std::set<int64_t> estabs)
{
    auto &controle = nUtilControleContabilizacaoPat::ControleContabilizacaoPat();
    controle.SetCodigoEmpresa(bem->CODIGOEMPRESA);
    controle.Atualizar(); // another station may have posted
    estabs.insert(UltimaAlocacao(bem).CodigoEstab);
    return std::ranges::any_of(estabs, [&](int64_t estab) { return controle.PossuiContabilizacaoAposData(estab, data); });
}

bool ContabilizadoOndeEsteve(const IBem &bem, TDateTime data)
{
    // An allocation that ends on the date itself counts. After a transfer on 10/05/2021 the old
    // one ends that day and the new one starts on the 11th, so both establishments are asked
    // about.
    std::set<int64_t> estabs;
    for (const IAlocacao &alocacao : bem->ContasContabeis)
        if (Vigente(alocacao) && (!alocacao->DataFinal || alocacao->DataFinal >= data))
            estabs.insert(alocacao->CodigoEstab);
    return ContabilizadoDesde(bem, data, estabs);
}

IControleOperacao MovimentoGravado(int64_t codigo)
{
    const IControleOperacao controle = nPatRepositorios::TControleOperacaoFactory::ControleOperacaoByID(codigo);
    if (controle->CodigoControleOperacao == 0)
        throw Exception("Este movimento não existe mais.");
    return controle;
}

namespace TnPatServicosDocumentoFiscal {
namespace {

// Valores gives its values in this order, and AtualizarDocumentoFiscal makes placeholders from the
// commas. A new column has to be added here, in Valores and in LerLancamento.
const QString Colunas = "CODIGOPESSOA, NUMERONF, ESPECIENF, SERIENF, SUBSERIENF, DATALCTO, VALORCONTABIL, EMITENTENF, CDMODELO, CHAVENFE";
const QString DaRelacao = "CODIGOBEM = :BEM and CODIGODOCUMENTOFISCAL = :DOCUMENTO";
/// Several parts may be sold by one invoice: the link stays with the movement that has it.
const QString Livre = " and TIPODOCUMENTO <> 0 and not exists (select 1 from PATCONTROLEOPERACAO O "
                      "where O.CODIGOCONTROLEOPERACAO = PATBEMDOCUMENTOFISCAL.CODIGOCONTROLEOPERACAO)";
constexpr const char *PessoaDoEstab = "ESTAB ES join PESSOA P on P.TIPOINSCR = ES.TIPOINSCR and P.INSCRFEDERAL = ES.INSCRFEDERAL";
constexpr const char *SemPessoa = "Não foi encontrada a pessoa correspondente ao estabelecimento do bem, favor cadastrar a mesma!";

/// Those of Colunas, then the code. Blank texts are stored as null, which is how they are looked for.
VariantList Valores(const TDocumentoFiscal &d)
{
    const auto texto = [](const QString &valor) { return Trim(valor).isEmpty() ? Variant() : Variant(valor); };
    return {d.CODIGOPESSOA ? Variant(d.CODIGOPESSOA) : Variant(),
            d.NUMERONF,
            texto(d.ESPECIENF),
            texto(d.SERIENF),
            texto(d.SUBSERIENF),
            d.DATALCTO,
            d.VALORCONTABIL,
            texto(d.EMITENTENF),
            texto(d.CDMODELO),
            texto(d.CHAVENFE),
            d.CODIGODOCUMENTOFISCAL};
}

QString Igual(const QString &coluna, const QString &texto)
{
    return "and " + coluna + (Trim(texto).isEmpty() ? QString(" is null") : " =" + ValorParaSQL(texto, ftString));
}

/// The side is "ENT" or "SAI".
std::unique_ptr<TnClientDataSet> LerLancamento(const QString &lado, int64_t empresa, int64_t chave)
{
    // The side completes three names, so "ENT" reads LCTOFISENT by CHAVELCTOFISENT. The aliases
    // give the row the column names of a stored document, and the constant code 0 marks it as not
    // stored yet.
    auto linha = ExecutarSQL(QString("select CODIGOESTAB, CODIGOPESSOA, NUMERONF, ESPECIENF, SERIENF, SUBSERIENF, DATALCTOFIS DATALCTO, "
                                     "VALORCONTABIL, EMITENTENF, CDMODELO, CHAVENFE%1 CHAVENFE, 0 CODIGODOCUMENTOFISCAL from LCTOFIS%1 "
                                     "where CODIGOEMPRESA = :pCodigoEmpresa and CHAVELCTOFIS%1 = :pChave")
                                 .arg(lado),
                             {empresa, chave});
    if (linha->IsEmpty())
        throw Exception(QString("O lançamento fiscal de %1 %2 não existe na empresa %3!")
                            .arg(lado == "ENT" ? "entrada" : "saída")
                            .arg(chave)
                            .arg(empresa));
    return linha;
}

TDocumentoFiscal Relacionar(int64_t codigoBem, TDocumentoFiscal lancado, int64_t tipo)
{
    TnTransacao transacao;
    // Where the invoice is already stored, that row wins and the date and value just read are
    // dropped. Otherwise SalvarDocumentoFiscal writes the new code into documento, which the link
    // below needs.
    TDocumentoFiscal documento =
        EncontrarDocumento(lancado.CODIGOPESSOA, lancado.NUMERONF, lancado.ESPECIENF, lancado.SERIENF, lancado.SUBSERIENF);
    if (documento.CODIGODOCUMENTOFISCAL == 0)
        SalvarDocumentoFiscal(documento = std::move(lancado));
    InserirRelacaoBemDocumentoFiscal(codigoBem, documento.CODIGODOCUMENTOFISCAL, tipo);
    transacao.Commit();
    return documento;
}

int64_t ExigirPessoa(int64_t empresa, int64_t estab)
{
    const int64_t pessoa = EncontrarPessoaEstabelecimento(empresa, estab);
    if (pessoa == 0)
        throw Exception(SemPessoa);
    return pessoa;
}

/// Until the answer goes; then the choice is what it was.
[[nodiscard]] auto Selecionar(const char *nome, int64_t valor)
{
    // The guard keeps the bare pointer, so the name must be a literal or live as long. Dropping
    // the result would restore the old value at once, hence nodiscard.
    const Variant antes = Selecao().Param(nome);
    Selecao().SetParam(nome, valor);
    return qScopeGuard([=] { Selecao().SetParam(nome, antes); });
}

}

void CadastrarDocumentoFiscalPelaChave(int64_t codigoEmpresa, int64_t codigoBem, int64_t chaveLctoFisEnt)
{
    Relacionar(codigoBem, TDocumentoFiscal(*LerLancamento("ENT", codigoEmpresa, chaveLctoFisEnt)), ntdoCompra);
}

void DesvincularDocumentoFiscalPelaChave(int64_t codigoEmpresa, int64_t codigoBem, int64_t chaveLctoFisEnt)
{
    if (!PegarTemRegistro("LCTOFISENT", "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENT = :CHAVE", {codigoEmpresa, chaveLctoFisEnt}))
        return;
    const TDocumentoFiscal lancado(*LerLancamento("ENT", codigoEmpresa, chaveLctoFisEnt));
    const TDocumentoFiscal documento =
        EncontrarDocumento(lancado.CODIGOPESSOA, lancado.NUMERONF, lancado.ESPECIENF, lancado.SERIENF, lancado.SUBSERIENF);
    // The document itself stays, as other assets may have it, and so does a link of another type,
    // such as that of a sale by the same document.
    LimpaRegistro("PATBEMDOCUMENTOFISCAL", DaRelacao + " and TIPODOCUMENTO = :TIPO",
                  {codigoBem, documento.CODIGODOCUMENTOFISCAL, ntdoCompra});
}

TDocumentoFiscal CadastrarDocumentoBaixaPelaChaveLctoFisSai(int64_t codigoEmpresa, int64_t codigoBem, int64_t chaveLctoFisSai,
                                                            int64_t tipoDocumento)
{
    const auto saida = LerLancamento("SAI", codigoEmpresa, chaveLctoFisSai);
    TDocumentoFiscal documento(*saida);
    // The person is part of what identifies the invoice, so it must be replaced before Relacionar
    // searches; otherwise another document would be found or stored.
    documento.CODIGOPESSOA = ExigirPessoa(codigoEmpresa, (*saida)["CODIGOESTAB"].AsInteger());
    return Relacionar(codigoBem, documento, tipoDocumento);
}

QString PegarFiltroParaSerieSubSerie(const QString &serie, const QString &subSerie)
{
    return Igual("SerieNF", serie) + ' ' + Igual("SubSerieNF", subSerie);
}

TDocumentoFiscal EncontrarDocumento(int64_t codigoPessoa, int64_t numeroNF, const QString &especieNF, const QString &serieNF,
                                    const QString &subSerieNF)
{
    // Both filters go in with one call to arg, so a %2 inside a text isn't replaced. If several
    // documents match, the one with the lowest code is read; an empty result gives a document with
    // the code 0.
    return TDocumentoFiscal(
        *ExecutarSQL(QString("select * from LCTODOCUMENTOFISCAL where CODIGOPESSOA = :PESSOA and NUMERONF = :NUMERO %1 %2 "
                             "order by CODIGODOCUMENTOFISCAL")
                         .arg(Igual("EspecieNF", especieNF), PegarFiltroParaSerieSubSerie(serieNF, subSerieNF)),
                     {codigoPessoa, numeroNF}));
}

int64_t SalvarDocumentoFiscal(TDocumentoFiscal &documento)
{
    int64_t &codigo = documento.CODIGODOCUMENTOFISCAL;
    const auto inserir = [&] { InsertRegistro("LCTODOCUMENTOFISCAL", Colunas + ", CODIGODOCUMENTOFISCAL", Valores(documento)); };
    if (codigo == 0)
        codigo = PegarProximaSequence("GEN_CODIGODOCUMENTOFISCAL");
    try {
        inserir();
    } catch (const EDatabaseError &erro) {
        // Another code helps just where the key was taken; a missing person, for instance, would
        // fail again.
        if (ErroBanco(erro) != neKeyViolation || nDMConexao.PegarTipoCon() != FireBird)
            throw;
        // Documents that came with their codes have left the sequence behind.
        codigo = PegarValorCampo("RDB$DATABASE",
                                 "GEN_ID(GEN_CODIGODOCUMENTOFISCAL, (select max(CODIGODOCUMENTOFISCAL) from LCTODOCUMENTOFISCAL) "
                                 "- GEN_ID(GEN_CODIGODOCUMENTOFISCAL, 0) + 1)")
                     .AsInteger();
        // With 40 as the highest code and the sequence at 0, the step is 40 - 0 + 1 and the code
        // 41. GEN_ID moves the sequence itself, so later documents go on from there. A second
        // failure goes to the caller.
        inserir();
    }
    return codigo;
}

void AtualizarDocumentoFiscal(const TDocumentoFiscal &documento)
{
    // The replacement gives "CODIGOPESSOA = ?, NUMERONF = ?" and so on. The code stands last in
    // Valores and so fills the where.
    ExecutarSQLDireto(
        QString("update LCTODOCUMENTOFISCAL set %1 = ? where CODIGODOCUMENTOFISCAL = ?").arg(QString(Colunas).replace(",", " = ?,")),
        Valores(documento));
}

int64_t EncontrarPessoaEstabelecimento(int64_t codigoEmpresa, int64_t codigoEstab)
{
    // The aggregate gives a row even if nothing matches, with null in it, which reads as 0. Of
    // several people with the same registration, the lowest code is taken.
    return PegarValorCampo(PessoaDoEstab, "min(P.CODIGOPESSOA)", "ES.CODIGOEMPRESA = :EMPRESA and ES.CODIGOESTAB = :ESTAB",
                           {codigoEmpresa, codigoEstab})
        .AsInteger();
}

void InserirRelacaoBemDocumentoFiscal(int64_t codigoBem, int64_t codigoDocumento, int64_t tipoDocumento)
{
    const bool doMovimento = tipoDocumento != ntdoCompra;
    // A link of the same type is enough, whichever movement has it. Two parts sold by one invoice
    // thus share a single row, which keeps the first movement.
    if (PegarTemRegistro("PATBEMDOCUMENTOFISCAL", DaRelacao + " and TIPODOCUMENTO = :TIPO", {codigoBem, codigoDocumento, tipoDocumento}))
        return;
    // A purchase gets a row of its own. A movement first tries to take over a free link: after a
    // cancelled loss, a sale by the same invoice turns type 2 into 1. If no row was changed, a new
    // one is inserted.
    if (!doMovimento
        || UpDateValorCampo("PATBEMDOCUMENTOFISCAL", "TIPODOCUMENTO", tipoDocumento, DaRelacao + Livre, {codigoBem, codigoDocumento}) == 0)
        InsertRegistro("PATBEMDOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, CODIGOBEM, TIPODOCUMENTO",
                       {codigoDocumento, codigoBem, tipoDocumento});
}

void AtualizarRelacaoBemDocumento(const IBem &bem, const TDocumentoFiscal &documento, int64_t codigoControleOperacao, int64_t tipoDocumento)
{
    // Where the link is that of the purchase or of a movement that still exists, no row changes
    // and no error is raised.
    ExecutarSQLDireto("update PATBEMDOCUMENTOFISCAL set CODIGOCONTROLEOPERACAO = :CONTROLE, TIPODOCUMENTO = :TIPO where " + DaRelacao
                          + Livre,
                      {codigoControleOperacao, tipoDocumento, bem->GetCodigoBem(), documento.CODIGODOCUMENTOFISCAL});
}

void PrepararCadastroDocumento(TnDMClientDataSet &cadastro, const IBem &bem)
{
    auto &detalhe = dynamic_cast<nPatDMPatBemDetalhe_U::TnPatDMPatBemDetalhe &>(cadastro);
    detalhe.CodigoEmpresa = bem->CODIGOEMPRESA;
    detalhe.CodigoBem = bem->GetCodigoBem();
    detalhe.Adicao = bem->ADICAO;
    detalhe.NumeroBem = bem->NUMEROBEM;
    detalhe.DataAquisicao = bem->DATAAQUISICAO;
    detalhe.Quantidade = Round(bem->QUANTIDADE);
    detalhe.Valor = bem->VALOR;
    detalhe.CarregarInfoLancamentoBem();
    TnFormulario &form = detalhe.CriarForm();
    form.FormInsercao = form.FecharAfterPost = true; // giving the new row up closes it
    detalhe.EdVisibleField("CODIGOPESSOA", false);
    detalhe.EdVisibleField("TIPODOCUMENTO", false);
    detalhe.ConfigurarActionForm({nActFInserir, nActFExcluir, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo}, false);
    detalhe.nClientDataSet.Append();
    detalhe.Campo("TIPODOCUMENTO") = ntdoVenda; // until the movement gives it its own; never that of a purchase
}

TDocumentoFiscal RequisitarDocumentoFiscalParaBem(const IBem &bem)
{
    const int64_t pessoa = ExigirPessoa(bem->CODIGOEMPRESA, UltimaAlocacao(bem).CodigoEstab);
    const auto doBem = Selecionar("CODIGOBEM", bem->GetCodigoBem());
    const auto daPessoa = Selecionar("CODIGOPESSOA", pessoa);

    auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnPatDMPatBemDOCUMENTOFISCAL", "Movimentacao"));
    TnClientDataSet &linhas = cadastro.nClientDataSet;
    // Made after the selections, so it runs before they are restored. The old handler comes back
    // before Close, so that nothing on closing can write to digitado, which is gone by then.
    const auto largar = qScopeGuard([&, depoisDeGravar = linhas.AfterPost] {
        linhas.AfterPost = depoisDeGravar;
        linhas.Close();
        cadastro.SetVerificaSelecaoManual({});
    });
    // Only what is posted now: after giving up, the current row is that of an earlier movement.
    TDocumentoFiscal digitado;
    linhas.AfterPost = [&, depoisDeGravar = linhas.AfterPost](TnClientDataSet &gravada) {
        digitado = TDocumentoFiscal(gravada);
        depoisDeGravar(gravada);
    };
    cadastro.SetVerificaSelecaoManual("CODIGOBEM;CODIGOPESSOA");
    cadastro.nClientDataSetOpen();
    PrepararCadastroDocumento(cadastro, bem);
    linhas["CODIGOPESSOA"] = pessoa;
    // The result of the form isn't needed: digitado has a code if a row was posted, and stays at 0
    // if not.
    ShowModal(cadastro);
    return digitado;
}

void MovimentarComDocumento(const IBem &bem, bool pedir, const std::function<void(TDocumentoFiscal)> &movimento)
{
    const TDocumentoFiscal digitado = pedir ? RequisitarDocumentoFiscalParaBem(bem) : TDocumentoFiscal();
    try {
        movimento(digitado);
    } catch (...) {
        // The typed invoice was stored before the movement began, so undoing the movement doesn't
        // remove it. The link without a movement goes; the document stays and can be found again.
        if (digitado.CODIGODOCUMENTOFISCAL != 0)
            LimpaRegistro("PATBEMDOCUMENTOFISCAL", DaRelacao + " and TIPODOCUMENTO <> 0 and CODIGOCONTROLEOPERACAO is null",
                          {bem->GetCodigoBem(), digitado.CODIGODOCUMENTOFISCAL});
        throw;
    }
}

}

}
