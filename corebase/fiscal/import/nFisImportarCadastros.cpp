// The persons, products and cost centres that documents name.
#include "nFisDPImportarLctoFis_U.h"
#include "nFisImportarLinha.h"
#include "nFisImportarMapas.h"
#include "nFisSfuncoesCST_U.h"
#include "nFisSfuncoesRegimes_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilCFGPadraoProduto_U.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include "nUtilPessoa_U.h"
#include "nUtilProduto_U.h"
#include <QRegularExpression>

using namespace nArqRepositorios_U;
using namespace nFisSfuncoes_U;
using namespace nUtilPessoa_U;

namespace nFisDPImportarLctoFis_U {

namespace {

// The TipoPessoa for which persons are searched by name instead of by federal inscription.
constexpr int PorNome = 3;
// Column lists for the searches below. Values must be given in the same order as the columns, and
// a description is searched together with the reference, after it.
const QString PorReferencia = "CODIGOEMPRESA;REFERENPRODUTO", PorDescricao = PorReferencia + ";DESCRPRODUTO",
              PorCodigo = "CODIGOEMPRESA;CODIGOPRODUTO",
              PorRelacao = "CODIGOEMPRESA;CODIGOESTAB;CODIGOPESSOA;REFERITEMFORNEC;CODIGOCFOPORIGEM",
              SemProduto = "Não foi possível incluir o produto do lançamento fiscal! Descrição do Produto: ";

QString Cep(const QString &texto)
{
    // The text goes through a number, which loses leading zeros, and the padding to 8 digits
    // brings them back: 1310100 becomes "01310100" and then "01.310-100".
    const QString digitos = PreencherEsquerda(QString::number(VarToIntDef(LimparStrToInteger(texto))), 8);
    return digitos.chopped(6) + u'.' + digitos.right(6).left(3) + u'-' + digitos.right(3);
}

// Empty text becomes null and not 0, so an absent code isn't stored as code 0.
Variant Codigo(const QString &texto) { return texto.isEmpty() ? Variant() : Variant(texto.toLongLong()); }

template <class Mapa> TnRecInfoProdutoDacon InfoDacon(const Mapa &p)
{
    // The values are matched by position to the fields of TnRecInfoProdutoDacon. As a template it
    // reads both the imported product's mapper and the product controller's record, provided the
    // member names are the same.
    return {
        p.DACON.AsInteger(),           p.DACONTIPORECEITA.AsInteger(),   p.DACONALIQPISENT.AsVariant(), p.DACONALIQCOFINSENT.AsVariant(),
        p.DACONALIQPISSAI.AsVariant(), p.DACONALIQCOFINSSAI.AsVariant(), p.CSTENTRADA.AsInteger(),      p.CSTCOFINSENTRADA.AsInteger(),
        p.CSTSAIDA.AsInteger(),        p.CSTCOFINSSAIDA.AsInteger(),     p.TIPOCREDITO.AsString(),      p.TIPOCREDITOCOFINS.AsString(),
        p.TIPODEBITO.AsString(),       p.TIPODEBITOCOFINS.AsString()};
}

}

// ---- persons

bool TnFisDPImportarLctoFis::AceitarPessoa(bool achou, bool podeAlterar)
{
    // Leaves the result in members that later steps read: the person's code, or NaoEncontrada. The
    // state inscription is replaced just when somebody was found.
    CodigoPessoaLctoFis = achou ? ControlePessoa().GetValorCampo("CODIGOPESSOA").AsInteger() : NaoEncontrada;
    if (achou)
        InscrEstadPessoaLctoFis = ControlePessoa().GetValorCampo("INSCRESTAD").AsString();
    // A person who was found but may be altered answers false as well, which sends the caller on
    // to InserirPessoa. There the code set above tells an alteration from an insertion.
    return achou && !(podeAlterar && AlterarPessoa);
}

bool TnFisDPImportarLctoFis::ProcurarPessoaCustom(const QString &inscrFederal, bool podeAlterar)
{
    auto &pessoas = ControlePessoa();
    // When TipoPessoa is PorNome, the parameter inscrFederal carries the name.
    return AceitarPessoa(TipoPessoa == PorNome ? pessoas.EncontrarPessoaPorNome(inscrFederal)
                                               : pessoas.EncontrarPessoaPorInscrFed(inscrFederal),
                         podeAlterar);
}

bool TnFisDPImportarLctoFis::ProcurarPessoaCustom(const QString &siglaEstado, const QString &inscrFederal, bool podeAlterar)
{
    return AceitarPessoa(ControlePessoa().EncontrarPessoaCustom("INSCRFEDERAL;SIGLAESTADO", {inscrFederal, siglaEstado}), podeAlterar);
}

bool TnFisDPImportarLctoFis::ProcurarPessoa(const QString &campos, const Variant &valores, bool podeAlterar)
{
    const bool achou = ControlePessoa().EncontrarPessoaCustom(campos, valores.AsList());
    // If nobody is found and no alteration is allowed, AceitarPessoa isn't reached, and the code
    // and inscription of the person before remain. Where alteration is allowed, the code becomes
    // NaoEncontrada.
    return (achou || (podeAlterar && AlterarPessoa)) && AceitarPessoa(achou, podeAlterar);
}

bool TnFisDPImportarLctoFis::ProcurarTomador(const QString &siglaEstado)
{
    // Looks for the person stored in that state under this fixed inscription. With podeAlterar
    // false, finding one answers true even if AlterarPessoa is on.
    return ProcurarPessoa("INSCRFEDERAL;SIGLAESTADO", VariantList{"000.000.999-99", siglaEstado}, false);
}

QString TnFisDPImportarLctoFis::GetMascInscrEstadual(const QString &siglaEstado)
{
    // Masks are read once for each state and kept in cdsMascEst. The full text is the key of that
    // list, while the query uses its first two letters. After a successful search or an append,
    // the current row is the one wanted.
    if (!cdsMascEst.Locate("SiglaEstado", siglaEstado))
        cdsMascEst.AppendRecord({siglaEstado, PegarValorCampo("ESTADO", "MASCINSCRESTAD", "SIGLAESTADO = :ESTADO", {siglaEstado.left(2)})});
    return cdsMascEst["MascInscrEstad"].AsString();
}

QString TnFisDPImportarLctoFis::MontarCGC(const QString &raiz, const QString &filial, const QString &dv)
{
    // Each part gets its leading zeros back before they are joined: "123", "1" and "45" give
    // 00000123, 0001 and 45, the 14 digits that are then formatted.
    return FormatarInscrFederal(nifCNPJ, PreencherEsquerda(raiz, 8) + PreencherEsquerda(filial, 4) + PreencherEsquerda(dv, 2));
}

int64_t TnFisDPImportarLctoFis::InserirPessoa(TnInsPessoa p, bool ehProdRural)
{
    // For persons identified by name the given municipality is dropped and replaced by the outcome
    // of the comparison with "EX".
    if (TipoPessoa == PorNome)
        p.CodigoMunic = p.SiglaEstado.toUpper() == "EX";
    const TPessoaRecord pessoa{.NOMEPESSOA = p.NomePessoa,
                               .INSCRFEDERAL = p.InscrFederal,
                               .SUFRAMA = p.Suframa,
                               .LOGRADPESSOA = p.LogradPessoa,
                               .ENDERECOPESSOA = p.EnderecoPessoa,
                               .COMPLENDERPESSOA = p.ComplEnderPessoa,
                               .BAIRROENDERPESSOA = p.BairroEnderPessoa,
                               .SIGLAESTADO = p.SiglaEstado,
                               .CEPENDERPESSOA = Cep(p.CepEnderPessoa),
                               .PRODUTRURAL = p.ProdutRural.isEmpty() ? "0" : p.ProdutRural,
                               .INSCRPROD = p.InscrProd,
                               .INSCRESTAD = FormatarConteudoMascara(p.InscrEstad, GetMascInscrEstadual(p.SiglaEstado)),
                               .SEQUENCIA = p.Sequencia,
                               .TIPOINSCR = p.TipoInscr,
                               .NUMENDERPESSOA = int(Round(p.NumEnderPessoa)),
                               .CODIGOMUNIC = p.CodigoMunic,
                               .TIPOFORNECEDOR = p.TipoFornecedor,
                               .FORMADUPLICATAPARCELA = 0};
    // A search that found nobody may have left the code of the person before.
    auto &pessoas = ControlePessoa();
    // Alters just when the controller still stands on the person that the last search accepted. A
    // rural producer entered again is always inserted, as it needs a record of its own.
    const bool alterar = AlterarPessoa && !ehProdRural && pessoas.GetValorCampo("CODIGOPESSOA") == CodigoPessoaLctoFis;
    // An alteration is limited to columns chosen from AlterarPessoaCampos; an insertion writes the
    // whole record.
    CodigoPessoaLctoFis =
        alterar ? pessoas.AlterarPessoa(pessoa, pessoas.Informados(pessoa, AlterarPessoaCampos)) : pessoas.InserirPessoa(pessoa);
    // Keeps the inscription as it was formatted for the record, not as the file brought it.
    InscrEstadPessoaLctoFis = pessoa.INSCRESTAD;
    return CodigoPessoaLctoFis;
}

void TnFisDPImportarLctoFis::VerificarReinclusaoProdRural(TnInsPessoa p)
{
    const auto &pessoas = ControlePessoa();
    // Both values are copied now, because the search in the condition below may move the
    // controller to another person.
    const QString estado = pessoas.GetValorCampo("SIGLAESTADO").AsString(), inscricao = pessoas.GetValorCampo("INSCRFEDERAL").AsString();
    // A rural producer has one record for each municipality. If the one found is a producer and
    // none exists for the given state and municipality, another is inserted under the same federal
    // inscription.
    if (pessoas.GetValorCampo("PRODUTRURAL").AsString() == "1"
        && !ProcurarPessoa("INSCRFEDERAL;SIGLAESTADO;CODIGOMUNIC", VariantList{p.InscrFederal, p.SiglaEstado, p.CodigoMunic}, false)) {
        p.InscrProd = nMaskDoFormatText(pessoas.GetMascInscrEstadual(estado), VarToIntDef(LimparStrToInteger(p.InscrEstad)));
        // The sequence is counted within this inscription, so the new record gets the number after
        // those that share it.
        proximaSequencia.Filtro = "INSCRFEDERAL = " + ValorParaSQL(inscricao);
        p.Sequencia = int(proximaSequencia.GetProximoCodigo());
        // The state inscription has been moved to InscrProd in the line above, so it is emptied
        // here and not stored twice.
        p.InscrEstad.clear();
        p.ProdutRural = "1";
        // True keeps InserirPessoa from altering the existing producer even when AlterarPessoa is
        // on.
        InserirPessoa(p, true);
    } else if (AlterarPessoa && !ExisteInscrFederalIgual(inscricao)) {
        // Alters the person unless another record shares the inscription, in which case it isn't
        // clear which of them is meant.
        InserirPessoa(p, false);
    }
}

bool TnFisDPImportarLctoFis::ExisteInscrFederalIgual(const QString &inscrFederal)
{
    TnClientDataSet &pessoas = ControlePessoa().CdsEncontrado();
    if (!pessoas.Active() || pessoas.RecordCount() < 2)
        return false;
    pessoas.SaveBookmark();
    // Just the row after the current one is compared. The bookmark puts the cursor back, since
    // other methods go on reading the current person.
    pessoas.Next();
    const bool igual = !pessoas.Eof() && pessoas["INSCRFEDERAL"].AsString().compare(inscrFederal, Qt::CaseInsensitive) == 0;
    pessoas.RestoreBookmark();
    return igual;
}

// ---- products

void TnFisDPImportarLctoFis::CarregarProdutoBanco()
{
    Passo("CarregarProdutoBanco");
    // Loads just product 0 and the one with the highest code, which is enough to give the table
    // its columns. The others are fetched by BuscarProduto when a document names them, so the
    // whole register isn't kept in memory.
    const auto lidos = ExecutarSQL("select * from PRODUTO where CODIGOEMPRESA = :EMPRESA and (CODIGOPRODUTO = 0 or CODIGOPRODUTO = "
                                   "(select max(CODIGOPRODUTO) from PRODUTO where CODIGOEMPRESA = :EMPRESA))",
                                   {CodigoEmpresa});
    CopiarEstruraCDS(*lidos, cdsProdutoBanco);
    CopyDataCDS(*lidos, cdsProdutoBanco);
    cdsProdutoBanco.SetIndexFieldNames(PorReferencia);
    curProduto = nullptr;
}

bool TnFisDPImportarLctoFis::ProcessarProduto(TnProdutoDados produto)
{
    curProduto = nullptr;
    // Cleared together with curProduto so that a product that isn't found doesn't inherit the
    // incentive of the one before.
    FProdutoIncentivoFis = 0;
    produto.CodigoProdutoBanco = SempreCriarNovoProduto ? Falhou : ProcurarProduto(produto);
    // Writes a product that wasn't found, or one from the database when cdsProduto has the column
    // that tells an update from an insertion. A product found in cdsProduto was already handled by
    // this import and isn't written again.
    const bool gravar = !curProduto || (curProduto == &cdsProdutoBanco && cdsProduto.FindField("OPERACAOBANCO"));
    // Where nothing is to be written, the code is the one found, or Falhou, which makes the method
    // answer false.
    CodigoProdutoLctoFis = IncluirProduto && gravar ? InserirProduto(produto) : produto.CodigoProdutoBanco;
    if (!IncluirProduto && !curProduto)
        RegistrarErro(SemProduto + produto.ItemDescr);
    return CodigoProdutoLctoFis != Falhou;
}

bool TnFisDPImportarLctoFis::BuscarProduto(const VariantList &chave)
{
    // Three values in the key mean a search by description, such as company, "" and "CANETA"; two
    // mean a search by reference. In the first case a null reference in the database counts as
    // empty.
    const QString semReferencia = "(REFERENPRODUTO is null or REFERENPRODUTO = :REFERENCIA) and DESCRPRODUTO = :DESCRICAO";
    const auto lido = ExecutarSQL("select * from PRODUTO where CODIGOEMPRESA = :EMPRESA and "
                                      + (chave.size() > 2 ? semReferencia : "REFERENPRODUTO = :REFERENCIA"),
                                  chave);
    if (lido->IsEmpty())
        return false;
    TnEdicao edicao(cdsProdutoBanco, TnEdicao::Nova);
    SincronizeDataSetValues(*lido, cdsProdutoBanco);
    // Stores the reference that was searched, so that a null one becomes "" in memory. The next
    // Locate with the same key then finds the row without another query.
    cdsProdutoBanco["REFERENPRODUTO"] = chave[1];
    edicao.Post();
    return true;
}

int64_t TnFisDPImportarLctoFis::ProcurarProduto(const TnProdutoDados &produto)
{
    if (!cdsProdutoBanco.Active())
        CarregarProdutoBanco();
    // Without a reference the description tells products apart, and without either each one is new.
    const bool semReferencia = Trim(produto.Referencia).isEmpty();
    // Answering Falhou with curProduto still null makes ProcessarProduto treat it as a new
    // product.
    if (semReferencia && Trim(produto.ItemDescr).isEmpty())
        return Falhou;
    const QString colunas = semReferencia ? PorDescricao : PorReferencia;
    // Longer texts are searched by their first 120 or 60 characters.
    const VariantList chave = semReferencia ? VariantList{CodigoEmpresa, "", produto.ItemDescr.left(120)}
                                            : VariantList{CodigoEmpresa, produto.Referencia.left(60)};
    // Products already read come first, then those this import has added, and the database last.
    // BuscarProduto leaves its new row current, so both ways to cdsProdutoBanco can be read alike
    // below.
    const bool jaLido = cdsProdutoBanco.Locate(colunas, chave);
    if (!jaLido && cdsProduto.Active() && cdsProduto.Locate(colunas, chave))
        curProduto = &cdsProduto;
    else if (jaLido || BuscarProduto(chave))
        curProduto = &cdsProdutoBanco;
    else
        return Falhou;
    ConferirProduto(produto, jaLido ? "\"TIPI\"" : "(TIPI)");
    const auto &achado = curProduto->PegarMapper<TProdutoMapper>();
    FProdutoIncentivoFis = VarToIntDef(achado.INCENTIVOFIS.AsVariant());
    return achado.CodigoProduto.AsInteger();
}

void TnFisDPImportarLctoFis::ConferirProduto(const TnProdutoDados &produto, const char *tipi)
{
    const auto &achado = curProduto->PegarMapper<TProdutoMapper>();
    const int64_t codigo = achado.CodigoProduto.AsInteger();
    // A product is checked the first time it appears and then passed over, so a thousand items of
    // it give its warnings once.
    if (!produtosConferidos.emplace(CodigoEmpresa, codigo).second)
        return;
    // A note that says "UN" gives no warning, whatever unit the product has.
    if (produto.Unidade != achado.UnidadeMedida.AsString() && produto.Unidade != "UN")
        RegistrarAdvertencia(QString("Produto %1, Unidade de Medida divergente a Nota").arg(codigo));
    // Compared after LimparStrToInteger on both sides, so that punctuation alone doesn't count as
    // a difference.
    if (!produto.NCM.isEmpty() && LimparStrToInteger(produto.NCM) != LimparStrToInteger(achado.CODIGONCM.AsString()))
        RegistrarAdvertencia(QString("Produto %1, NCM/Classificação Fiscal %2 divergente a Nota").arg(codigo).arg(tipi));
}

int64_t TnFisDPImportarLctoFis::InserirProduto(const TnProdutoDados &produto)
{
    const bool existe = produto.CodigoProdutoBanco != Falhou;
    // The filter has to be set before the next code is asked for, as codes are counted within the
    // company.
    if (!existe)
        proximoProduto.Filtro = "CODIGOEMPRESA = " + ValorParaSQL(CodigoEmpresa);
    const int64_t codigo = existe ? produto.CodigoProdutoBanco : proximoProduto.GetProximoCodigo();
    try {
        // Of several changes to a product the last one is written.
        TnLinhaImportada linha(cdsProduto, PorCodigo, {CodigoEmpresa, codigo});
        PreencherProduto(linha, produto);
        if (existe && !CompararComExistente()) {
            // Nothing differs, so it returns before Post. The current product is then the
            // database's row, or the row that an earlier change had already left in cdsProduto.
            curProduto = linha.Nova ? &cdsProdutoBanco : &cdsProduto;
            return codigo;
        }
        if (linha.Tem("OPERACAOBANCO"))
            linha["OPERACAOBANCO"] = existe ? 1 : 0;
        linha.Post();
        curProduto = &cdsProduto;
        return codigo;
    } catch (const std::exception &erro) {
        RegistrarErro(SemProduto + produto.ItemDescr + " | " + MensagemDe(erro));
        // After a failure an existing product keeps its code and the document can go on; for a new
        // one this is Falhou.
        return produto.CodigoProdutoBanco;
    }
}

const QString &TnFisDPImportarLctoFis::MascaraNCM()
{
    // Read once and kept with the company it belongs to, so a change of company reads it again.
    if (!mascaraNCM || mascaraNCM->first != CodigoEmpresa)
        mascaraNCM = {CodigoEmpresa,
                      PegarValorCampo("CFGEMPRESAGEM", "MASCCLASSIFFISCALPROD", "CODIGOEMPRESA = :EMPRESA", {CodigoEmpresa}).AsString()};
    return mascaraNCM->second;
}

void TnFisDPImportarLctoFis::PreencherProduto(TnLinhaImportada &linha, const TnProdutoDados &produto)
{
    linha["REFERENPRODUTO"] = produto.Referencia;
    // The NCM written here is used by the configuration lookup below, so this has to come first.
    linha.Gravar(
        {{"CODIGOGRUPOPRODUTO", GrupoProduto},
         // The note that asks for a description never replaces one.
         {"DESCRPRODUTO", produto.ItemDescr.isEmpty() && produto.CodigoProdutoBanco == Falhou ? "*** ARRUMAR ***" : produto.ItemDescr},
         {"UNIDADEMEDIDA", produto.Unidade},
         {"DATAATUALIZACAO", Date()},
         {"CODIGOUSUARIO", nDMConexao.CodigoUsuario},
         {"DNF", "0"},
         {"INDICADORTIPO", produto.IndicadorTipo.toLongLong()},
         {"CODIGONCM", FormatarConteudoMascara(produto.NCM, MascaraNCM())},
         {"CODENQIPI", produto.CODENQIPI},
         {"CODSELOIPI", produto.CODSELOIPI},
         {"CLASSENQIPI", produto.CLASSENQIPI},
         {"CODBARRA", produto.EAN}});
    VerificaConfiguracaoPadraoProduto();
    // Comes after the configuration, because it looks at DACONTIPORECEITA and fills credit and
    // debit types that were left blank.
    VerificarTipoCreditoDebito();
    // The service code is stored just when the municipal list knows it; otherwise the column isn't
    // touched.
    if (TnServicoMunicipal servico; servicosMunicipais.TryGet(produto.CodLst, servico))
        linha["CODLST"] = TnServicoMunicipalUtils::PadronizarCodigoServico(produto.CodLst).toLongLong();
    if (const int64_t cest = GetCodigoCEST(produto.NumeroCEST); cest != Falhou)
        linha["CODIGOCEST"] = cest;
    // Last on purpose: the auxiliary data replaces the INDICADORTIPO written above.
    if (produto.ProcesDadosAux)
        linha.Gravar(
            {{"INDICADORTIPO", FDadosAuxProd.IndicadorTipo}, {"ALIQICMS", FDadosAuxProd.AliqICMS}, {"CODGEN", FDadosAuxProd.CodGen}});
}

/// Leaves the row as the product will be after the write, since its items are taxed by it. Answers whether that is a change.
bool TnFisDPImportarLctoFis::CompararComExistente()
{
    bool mudou = false;
    // The first two columns of cdsProduto take no part in the comparison, so the order of its
    // columns matters here.
    for (int i = 2; i < cdsProduto.FieldCount(); ++i) {
        TField &novo = cdsProduto.Fields(i);
        const TField *atual = cdsProdutoBanco.FindField(novo.FieldName);
        if (!atual)
            continue;
        // A column that the user didn't choose for alteration, or that came blank, takes the
        // stored value and isn't a change. With just the description chosen, a different unit in
        // the note is overwritten by the stored one.
        if (!InStrArray(novo.FieldName, AlterarProdutoCampos) || Trim(novo.AsString()).isEmpty()) {
            novo = *atual;
        } else if (novo.AsVariant() != atual->AsVariant()) {
            mudou = true;
            // The old description is handed over here, while the database's row and the new one
            // can still be told apart.
            if (PossuiSPED && novo.FieldName == "DESCRPRODUTO")
                ProcessarSpedFis0205(cdsProduto["CODIGOPRODUTO"].AsInteger(), atual->AsString());
        }
    }
    return mudou;
}

void TnFisDPImportarLctoFis::VerificaConfiguracaoPadraoProduto()
{
    // The product's column, the configuration's, and the value without one.
    static const std::tuple<const char *, const char *, Variant> Colunas[] = {
        {"DACON", "DACON", "0"},
        {"DACONTIPORECEITA", "DACONTIPORECEITA", {}},
        {"DACONCODIGOESPEC", "DACONCODIGOESPEC", {}},
        {"DACONALIQPISENT", "DACONALIQPISENT", {}},
        {"DACONALIQCOFINSENT", "DACONALIQCOFINSENT", {}},
        {"DACONALIQPISSAI", "DACONALIQPISSAI", {}},
        {"DACONALIQCOFINSSAI", "DACONALIQCOFINSSAI", {}},
        {"CSTENTRADA", "CSTENTRADA", 50},
        {"CSTCOFINSENTRADA", "CSTENTRADA", 50},
        {"CSTSAIDA", "CSTSAIDA", 1},
        {"CSTCOFINSSAIDA", "CSTSAIDA", 1},
        {"TIPOCREDITO", "TIPOCREDITO", {}},
        {"TIPOCREDITOCOFINS", "TIPOCREDITO", {}},
        {"TIPODEBITO", "TIPODEBITO", {}},
        {"TIPODEBITOCOFINS", "TIPODEBITO", {}},
    };
    auto &padroes = nUtilCFGPadraoProduto_U::ControleCFGPadraoProduto();
    // The company must be set before the lookup, which selects the configuration that ValorCampo
    // reads afterwards.
    padroes.CodigoEmpresa = CodigoEmpresa;
    const bool configurado = padroes.PossuiCFGCodigoNCMSemExtensao(cdsProduto["CODIGONCM"].AsString());
    for (const auto &[coluna, origem, padrao] : Colunas)
        cdsProduto[coluna] = configurado ? padroes.ValorCampo(origem) : padrao;
}

void TnFisDPImportarLctoFis::VerificarTipoCreditoDebito()
{
    auto &produto = cdsProduto.PegarMapper<TProdutoMapper>();
    // Without a revenue type there is nothing to derive from, so the four types get fixed codes,
    // replacing what the configuration may have given.
    if (produto.DACONTIPORECEITA.IsNull()) {
        produto.TIPOCREDITO = produto.TIPOCREDITOCOFINS = "4.3.07.00";
        produto.TIPODEBITO = produto.TIPODEBITOCOFINS = "4.3.05.00";
        return;
    }
    const int64_t receita = produto.DACONTIPORECEITA.AsInteger();
    // Just blank types are derived, so a value from the configuration wins. The credit depends on
    // the revenue type and on whether the company is under Lucro Real at DataInicial; the debit
    // also asks about Lucro Presumido.
    for (TnCampoMapa *credito : {&produto.TIPOCREDITO, &produto.TIPOCREDITOCOFINS})
        if (credito->AsString().isEmpty())
            *credito = TnFisFuncoes::GetTipoCreditoPorDacon(receita, ApuraLucroRealEm(CodigoEmpresa, DataInicial));
    for (TnCampoMapa *debito : {&produto.TIPODEBITO, &produto.TIPODEBITOCOFINS})
        if (debito->AsString().isEmpty())
            *debito = TnFisFuncoes::GetTipoDebitoPorDacon(receita, ApuraLucroRealEm(CodigoEmpresa, DataInicial),
                                                          ApuraLucroPresumidoEm(CodigoEmpresa, DataInicial));
}

int64_t TnFisDPImportarLctoFis::GetCodigoCEST(const QString &numero)
{
    static const QRegularExpression SemPontos("([0-9]{2})([0-9]{3})([0-9]{2})");
    if (numero.isEmpty())
        return Falhou;
    // The table is read at the first number that needs it and kept for the rest of the import.
    if (!codigosCEST)
        codigosCEST = ExecutarSQL("SELECT CODIGOCEST, NUMEROCEST FROM CEST ORDER BY NUMEROCEST");
    // Seven digits in a row get their dots: "2803800" becomes "28.038.00". A number that already
    // has them doesn't match the pattern and stays as it is.
    const QString formatado = Trim(numero).replace(SemPontos, "\\1.\\2.\\3");
    if (codigosCEST->FindKey({formatado}))
        return codigosCEST->Fields(0).AsInteger();
    // A number that isn't registered gives a warning and Falhou, and PreencherProduto then leaves
    // CODIGOCEST alone.
    MsgTree(ntMsgAviso, "CEST " + formatado + " não encontrado. O mesmo deve ser cadastrado.", ItemEstab);
    return Falhou;
}

void TnFisDPImportarLctoFis::EditarProduto(const QString &referencia, const TnDadosEditarProduto &dados)
{
    // With all three codes empty there is nothing to write, and the cursor isn't moved.
    if ((dados.CodEnqIPI + dados.CodSeloIPI + dados.ClassEnqIPI).isEmpty() || !TemLinhas(cdsProduto))
        return;
    const auto atual = cdsProduto.GetBookmark(); // it may be the current product
    // Without a reference the current product is edited, provided it is in cdsProduto. With one,
    // its first 60 characters are tried and then its first 15, for products stored under a
    // shortened reference.
    if (referencia.isEmpty() ? curProduto != &cdsProduto
                             : !cdsProduto.Locate(PorReferencia, VariantList{CodigoEmpresa, referencia.left(60)})
                && !cdsProduto.Locate(PorReferencia, VariantList{CodigoEmpresa, referencia.left(15)}))
        return;
    TnEdicao edicao(cdsProduto);
    for (const auto &[coluna, valor] :
         {std::pair{"CODENQIPI", dados.CodEnqIPI}, {"CODSELOIPI", dados.CodSeloIPI}, {"CLASSENQIPI", dados.ClassEnqIPI}})
        if (!valor.isEmpty())
            cdsProduto[coluna] = valor;
    edicao.Post();
    // curProduto points to the table and not to a row, so the cursor must return to the row where
    // it was, or later reads would take the edited product for the current one.
    cdsProduto.GotoBookmark(atual);
}

TnRecInfoProdutoDacon TnFisDPImportarLctoFis::GetInfoProdutoDacon()
{
    // This import's row comes first because it holds values that the database may not have yet.
    // Otherwise the controller is asked, and an unknown product gives a record with default
    // values.
    if (cdsProduto.Active() && cdsProduto.Locate(PorCodigo, VariantList{CodigoEmpresa, CodigoProdutoLctoFis}))
        return InfoDacon(cdsProduto.PegarMapper<TProdutoMapper>());
    auto &produtos = nUtilProduto_U::ControleProduto();
    produtos.SetCodigoEmpresa(CodigoEmpresa);
    return produtos.EncontrarProduto(CodigoProdutoLctoFis) ? InfoDacon(produtos.Produto()) : TnRecInfoProdutoDacon();
}

// ---- the references of suppliers

VariantList TnFisDPImportarLctoFis::ChaveDaRelacao(const TnInsRelacProdutoFornec &relacao) const
{
    // The order follows PorRelacao, and an empty source CFOP is null. The reference is cut to 60
    // characters here, so additions and exclusions are compared by the same text.
    return {CodigoEmpresa, CodigoEstab, relacao.CodigoFornecedor, relacao.ReferItemFornec.left(60), Codigo(relacao.CodigoCFOPOrigem)};
}

void TnFisDPImportarLctoFis::ProcessarRelacProdutoFornec(const TnInsRelacProdutoFornec &relacao)
{
    TnLinhaImportada linha(cdsRelacProdutoFornec, PorRelacao, ChaveDaRelacao(relacao));
    // The first relation with a given key is kept; a later one doesn't change its product or
    // codes.
    if (!linha.Nova)
        return;
    linha.Gravar({{"CODIGOPRODUTO", relacao.CodigoProduto},
                  {"SEQ", relacao.Seq},
                  {"CODIGOCFOP", Codigo(relacao.CodigoCFOP)},
                  {"CSTICMS", Codigo(relacao.CSTICMS)},
                  {"CSTIPI", Codigo(relacao.CSTIPI)}});
    linha.Post();
}

void TnFisDPImportarLctoFis::AdicionarRelacProdutoFornecIgnorarInserir(const TnInsRelacProdutoFornec &relacao)
{
    // The list is created at its first use with the columns of cdsRelacProdutoFornec, since its
    // rows hold the same key.
    if (!cdsRelacProdutoFornecIgnora) {
        auto lista = std::make_unique<TnClientDataSet>();
        CopiarEstruraCDS(cdsRelacProdutoFornec, *lista);
        cdsRelacProdutoFornecIgnora = std::move(lista);
    }
    TnLinhaImportada(*cdsRelacProdutoFornecIgnora, PorRelacao, ChaveDaRelacao(relacao)).Post();
}

void TnFisDPImportarLctoFis::IgnorarRelacoes()
{
    // The move empties the member, so the list is applied once and a second call does nothing.
    // Each of its keys removes the relations that ProcessarRelacProdutoFornec gathered under it.
    if (const auto ignoradas = std::move(cdsRelacProdutoFornecIgnora))
        ignoradas->ForEach([&] {
            ParaCadaLinha(cdsRelacProdutoFornec, PorRelacao, ValoresDe(*ignoradas, PorRelacao), [&] { cdsRelacProdutoFornec.Delete(); });
        });
}

// ---- cost centres

void TnFisDPImportarLctoFis::CarregarCentroCusto()
{
    cdsCentroCustoBanco = ExecutarSQL("select CODIGOCENTROCUSTO, CLASSIFCENTROCUSTO from CENTROCUSTO "
                                      "where CODIGOEMPRESA = :pCodigoEmpresa and TIPOCENTROCUSTO = 2 order by CODIGOCENTROCUSTO",
                                      {CodigoEmpresa});
    // The classification of the first centre is given to each one that the import creates. With no
    // centre of type 2 it stays empty, and that is what makes the methods below skip cost centres.
    classifCentroCusto = cdsCentroCustoBanco->Fields(1).AsString();
    // These codes belong to the company loaded before.
    centrosSinteticos.clear();
    if (cdsCentroCustoBanco->IsEmpty())
        RegistrarErro("Não existe nenhum centro de custo analítico cadastrado para a Empresa, os centros de custo, bem como os "
                      "Lançamentos com centro de custo, não serão importados!");
}

int64_t TnFisDPImportarLctoFis::InserirCentroCusto(int64_t codigo, const QString &descricao)
{
    // 0 means that the centre can't be used. The reason was reported when the list was loaded, so
    // it isn't repeated for each line.
    if (classifCentroCusto.isEmpty())
        return 0;
    if (cdsCentroCustoBanco->FindKey({codigo}))
        return codigo;
    if (centrosSinteticos.contains(codigo))
        return 0;
    // A code added earlier in this import already has its row, so the checks are skipped and the
    // code is simply returned.
    if (TnLinhaImportada linha(cdsCentroCusto, "CODIGOEMPRESA;CODIGOCENTROCUSTO", {CodigoEmpresa, codigo}); linha.Nova) {
        // The database is asked again because a centre may exist with another type, which the list
        // leaves out, or may have been added after it was read.
        const Variant tipo = PegarValorCampo("CENTROCUSTO", "TIPOCENTROCUSTO", "CODIGOEMPRESA = :EMPRESA and CODIGOCENTROCUSTO = :CENTRO",
                                             {CodigoEmpresa, codigo});
        if (tipo == 2) // written since the list was read
            return codigo;
        if (!tipo.IsNull()) {
            // Remembered so that the error is reported once; later uses of the code stop at the
            // test above, and ProcessarRateio leaves them out too.
            centrosSinteticos.insert(codigo);
            RegistrarErro(
                QString("O centro de custo %1 é sintético e não recebe lançamentos! Use um centro de custo analítico.").arg(codigo));
            return 0;
        }
        // Reached when no centre has this code: a new one of type 2 is created with the shared
        // classification.
        linha.Gravar({{"TIPOCENTROCUSTO", 2}, {"CLASSIFCENTROCUSTO", classifCentroCusto}, {"DESCRCENTROCUSTO", descricao}});
        linha.Post();
    }
    return codigo;
}

void TnFisDPImportarLctoFis::ProcessarRateio(const TnLado &lado, TnClientDataSet &dados, int64_t centro, double percentual)
{
    // An apportionment to a centre that can't be used is left out without a message of its own, as
    // the cause has already been reported.
    if (classifCentroCusto.isEmpty() || centrosSinteticos.contains(centro))
        return;
    TnLinhaImportada linha(dados);
    // Ties the row to the document of this side before the centre and its percentage are written.
    Vincular(linha, lado);
    linha.Gravar({{"CODIGOCENTROCUSTO", centro}, {"PERCENTUAL", percentual}});
    linha.Post();
}

}
