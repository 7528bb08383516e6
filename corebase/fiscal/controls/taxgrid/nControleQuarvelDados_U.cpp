/*
 * Collects tax rules in memory, drops repeats by a text key and writes the rest to three tables.
 * The Add methods fill a list and its key set; the Inserir methods walk that list, look up the row
 * by its key columns, choose an insert or an update and run it through a TBlockCommand. Names,
 * placeholders and values come from the same TnColunas, which keeps them in step. Failed writes
 * are collected in falhas and shown at the end in MsgTreeLista. The purges need CodigoEmpresa, and
 * two of them CodigoEstab, to be set beforehand.
 */
#include "nControleQuarvelDados_U.h"
#include "nDateUtil.h"
#include "nProgresso.h"
#include "nUtilInclusao.h"
#include "nUtilitarios.h"

namespace nControleQuarvelDados_U {
namespace {

constexpr int RegrasPorTransacao = 20'000;
constexpr char Grade[] = "GRADETRIBUTARIA", Excecao[] = "GRADETRIBUTARIAEXCECAO", Relacao[] = "AUDITORRELACPRODCARACESTAD";

TnUtilitario<TnControleQuarvelDados> dadosJSON, dadosGrade;

// ---- columns with their values, and the statements made of them

struct TnColuna {
    TnColuna(const char *nome, Variant valor) : Nome(nome), Valor(std::move(valor)) {}
    /// A number that is missing is written as 0.
    template <class T> TnColuna(const char *nome, const std::optional<T> &valor) : Nome(nome), Valor(valor.value_or(T())) {}
    // Not owned: the names passed in are string literals, so the pointer stays valid.
    const char *Nome;
    Variant Valor;
};
using TnColunas = std::vector<TnColuna>;

TnColunas operator+(TnColunas umas, const TnColunas &outras)
{
    // The left list came by value, so a key can be summed here and used again by the caller.
    umas.insert(umas.end(), outras.begin(), outras.end());
    return umas;
}

/// Each name in the pattern.
QString Juntar(const TnColunas &colunas, const QString &modelo, const char *separador)
{
    QStringList partes;
    for (const TnColuna &coluna : colunas)
        partes << modelo.arg(coluna.Nome);
    return partes.join(separador);
}

VariantList Valores(const TnColunas &colunas)
{
    // The values carry no names, so their order has to be that of the placeholders which Juntar
    // writes from the same list.
    VariantList valores;
    for (const TnColuna &coluna : colunas)
        valores.push_back(coluna.Valor);
    return valores;
}

// A key of CODIGOEMPRESA and CODIGOPRODUTO gives "CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOPRODUTO
// = :CODIGOPRODUTO", since arg replaces both marks in the pattern.
QString Condicao(const TnColunas &chave) { return Juntar(chave, "%1 = :%1", " and "); }
bool Existe(const char *tabela, const TnColunas &chave) { return PegarTemRegistro(tabela, Condicao(chave), Valores(chave)); }

TnComandoSQL Insert(const char *tabela, const TnColunas &colunas)
{
    return {QString("insert into %1 (%2) values (%3)").arg(tabela, Juntar(colunas, "%1", ", "), Juntar(colunas, ":%1", ", ")),
            Valores(colunas)};
}

TnComandoSQL Update(const char *tabela, const TnColunas &colunas, const TnColunas &chave)
{
    // The set part stands before the where part in the text, hence colunas before chave in the
    // values. No column may be in both lists, or one name would stand for two placeholders.
    return {QString("update %1 set %2 where %3").arg(tabela, Juntar(colunas, "%1 = :%1", ", "), Condicao(chave)), Valores(colunas + chave)};
}

void Incluir(TBlockCommand &bloco, const TnComandoSQL &comando) { bloco.Add(comando.Texto, comando.Valores); }

// ---- what the rules are made of

/// The columns of one tax in a rule.
struct TnImposto {
    const char *ColunaAliquota;
    std::optional<double> Aliquota;
    TnColunas Outras;
};

/// A rate that is not given is written as 0, or on request leaves its tax out.
TnColunas Colunas(const std::vector<TnImposto> &impostos, bool soInformados)
{
    // A rate above -1 counts as given, so 0 is a real rate. With ICMS 18, PIS missing and COFINS
    // 0, soInformados returns the columns of ICMS and COFINS; otherwise those of PIS come too,
    // with its rate at 0. A tax's other columns come or stay away together with its rate.
    TnColunas colunas;
    for (const TnImposto &imposto : impostos)
        if (const bool informada = imposto.Aliquota.value_or(-1) > -1; informada || !soInformados)
            colunas = colunas + imposto.Outras + TnColunas{{imposto.ColunaAliquota, informada ? *imposto.Aliquota : 0}};
    return colunas;
}

// Identifies a rule's row. A missing number becomes 0 both in the insert and in the lookup, so the
// row is found again.
TnColunas Chave(const ImpGradeTributaria_U::TChaveGradeTributaria &r)
{
    return {{"CODIGOEMPRESA", r.CodigoEmpresa}, {"CODIGOESTAB", r.CodigoEstab}, {"CODIGOPRODUTO", r.CodigoProduto},
            {"CLASSEFISCAL", r.ClasseFiscal},   {"SIGLAESTADO", r.SiglaEstado}, {"CODIGOCFOP", r.CodigoCFOP},
            {"CODIGOPESSOA", r.CodigoPessoa}};
}

// The characteristic is part of the row's identity: a product may have several exceptions for one
// operation.
TnColunas ChaveDaExcecao(const TGradeTributariaExcecao &r)
{
    return Chave(r) + TnColunas{{"CODIGOCARACTERISTICA", r.CodigoCaracteristica}};
}

TnColunas Chave(const TGradeTributariaCaracteristica &r)
{
    return {{"CODIGOEMPRESA", r.CodigoEmpresa},
            {"CODIGOPRODUTO", r.CodigoProduto},
            {"SIGLAESTADOORIGEM", r.SiglaEstadoOrigem},
            {"SIGLAESTADODESTINO", r.SiglaEstadoDestino}};
}

// Just these three taxes follow the rule of given rates. The IPI and ST columns are in Dados, so
// an update under Auditoria leaves them as stored.
std::vector<TnImposto> Impostos(const TGradeTributaria &r)
{
    return {{"ALIQICMS", r.ALIQICMS, {{"CSTICMS", r.CSTICMS}, {"REDUCAOICMS", r.REDUCAOICMS}, {"PERCICMSDIF", r.PERCICMSDIF}}},
            {"ALIQPIS", r.ALIQPIS, {{"CSTPIS", r.CSTPIS}, {"ALIQPISVALOR", r.ALIQPISVALOR}}},
            {"ALIQCOFINS", r.ALIQCOFINS, {{"CSTCOFINS", r.CSTCOFINS}, {"ALIQCOFINSVALOR", r.ALIQCOFINSVALOR}}}};
}

std::vector<TnImposto> Impostos(const TGradeTributariaExcecao &r)
{
    return {
        {"ALIQUOTAICMS",
         r.AliquotaICMS,
         {{"CSTICMS", r.CSTICMS},
          {"BASEICMS", r.BaseICMS},
          {"VALORICMS", r.ValorICMS},
          {"REDUCAOICMS", r.ReducaoICMS},
          {"DIFERIMENTOICMS", r.DiferimentoICMS}}},
        {"ALIQUOTAPIS", r.AliquotaPIS, {{"CSTPIS", r.CSTPIS}, {"BASEPIS", r.BasePIS}, {"VALORPIS", r.ValorPIS}}},
        {"ALIQUOTACOFINS", r.AliquotaCOFINS, {{"CSTCOFINS", r.CSTCOFINS}, {"BASECOFINS", r.BaseCOFINS}, {"VALORCOFINS", r.ValorCOFINS}}}};
}

TnColunas Dados(const TGradeTributaria &r)
{
    return Colunas(Impostos(r), false)
        + TnColunas{{"DATAATUALIZACAO", r.DATAATUALIZACAO.value_or(Date())}, // the purge goes by it
                    {"CODIGOCFOPGRADE", r.CodigoCFOPGrade},
                    {"CSOSN", r.CSOSN},
                    {"IVA", r.IVA},
                    {"ALIQICMSST", r.ALIQICMSST},
                    {"REDUCAOST", r.REDUCAOST},
                    {"CSTIPI", r.CSTIPI},
                    {"ENQUADIPI", r.ENQUADIPI},
                    {"ALIQIPI", r.ALIQIPI},
                    {"TIPOBCPISCOFINS", r.TIPOBCPISCOFINS},
                    {"NATUREZARECISENTA", r.NATUREZARECISENTA},
                    {"REGRAPADRAO", r.REGRAPADRAO},
                    {"ALIQICMSSTCRED", r.ALIQICMSSTCRED},
                    {"REGRAEXCECAO", r.REGRAEXCECAO}};
}

/// Changes the taxes whose rates are given, and nothing when none is.
TnComandoSQL UpdateDosInformados(const char *tabela, const std::vector<TnImposto> &impostos, TDateTime momento, const TnColunas &chave)
{
    // The date is added after the test for emptiness. Put in earlier, it would make a rule without
    // rates touch the row.
    const TnColunas colunas = Colunas(impostos, true);
    return colunas.empty() ? TnComandoSQL() : Update(tabela, colunas + TnColunas{{"DATAATUALIZACAO", momento}}, chave);
}

TnComandoSQL Comando(const TGradeTributariaCaracteristica &r)
{
    TnColunas colunas = {{"DATAHORACARAC", Now()}, {"CODBARRA", r.CodigoGTIN}, {"CODIGONCM", r.CodigoNCM}, {"CODIGOCEST", r.CodigoCEST}};
    // A new row has nothing to preserve, so an empty characteristic is filled from the other one.
    if (!Existe(Relacao, Chave(r)))
        return Insert(Relacao,
                      Chave(r) + colunas
                          + TnColunas{{"CARACICMS", TnControleQuarvelDados::GetCaracteristica(r, "ICMS")},
                                      {"CARACPIS", TnControleQuarvelDados::GetCaracteristica(r, "PIS")}});
    // In an existing row, a characteristic that did not come keeps its stored value; filling it
    // from the other one would overwrite that.
    if (!r.CaracteristicaICMS.isEmpty())
        colunas.emplace_back("CARACICMS", r.CaracteristicaICMS);
    if (!r.CaracteristicaPIS.isEmpty())
        colunas.emplace_back("CARACPIS", r.CaracteristicaPIS);
    return Update(Relacao, colunas, Chave(r));
}

// Keeps a rule unless its key is known. The key closes each part with a null character, so that 1
// and 23 can't be mistaken for 12 and 3. The rule is moved out of the caller's variable, while
// chave holds its own values.
template <class Regras, class T> void Guardar(Regras &regras, const TnColunas &chave, T &regra)
{
    QString texto;
    for (const TnColuna &parte : chave)
        texto += parte.Valor.AsString() + QChar::Null;
    if (regras.Chaves.contains(texto))
        return;
    regras.Chaves.insert(texto);
    regras.Itens.push_back(std::move(regra));
}

std::unique_ptr<TnFraProgresso> Progresso(size_t total, const QString &texto)
{
    auto progresso = CriarProgresso();
    progresso->MostrarSimples();
    progresso->ConfigurarProgressoTotal(0, int(total), texto);
    return progresso;
}

}

TnControleQuarvelDados &ControleDadosJSON() { return CriarUtilitarios(dadosJSON); }
TnControleQuarvelDados &ControleDadosGrade() { return CriarUtilitarios(dadosGrade); }
void ControleDadosJSONDestroy() { DesRegistrarUtilitarios(dadosJSON); }
void ControleDadosGradeDestroy() { DesRegistrarUtilitarios(dadosGrade); }

// ---- gathering

void TnControleQuarvelDados::DestruirObjetos()
{
    // List and keys are renewed together. Keys left behind would make Guardar refuse the same
    // rules in the next delivery.
    regras = {};
    excecoes = {};
    caracteristicas = {};
}

// Purges after this go by company and establishment 0 until both are set again. The dates,
// QtdeItem, Auditoria and the message list stay as they are.
void TnControleQuarvelDados::LimparDados()
{
    CodigoEmpresa = CodigoEstab = 0;
    InscrFederalEstab.clear();
    LoteEmpresa.clear();
}

void TnControleQuarvelDados::AddConfiguracaoGradeTrib(TGradeTributaria regra) { Guardar(regras, Chave(regra), regra); }

void TnControleQuarvelDados::AddConfiguracaoGradeTribExcecao(TGradeTributariaExcecao regra)
{
    // The service sends the taxes of one exception in separate rules, which all go to the same row.
    TnColunas chave = ChaveDaExcecao(regra);
    // The rates join the key to keep the parts of one exception apart. ICMS 18 alone gives 18, -1,
    // -1 and PIS 1.65 alone gives -1, 1.65, -1, so both stay, while the same part sent twice is
    // dropped.
    for (const TnImposto &imposto : Impostos(regra))
        chave.emplace_back(imposto.ColunaAliquota, imposto.Aliquota.value_or(-1));
    Guardar(excecoes, chave, regra);
}

void TnControleQuarvelDados::AddConfiguracaoGradeTribCaracteristica(TGradeTributariaCaracteristica relacao)
{
    // Two relations for one row both stay when their characteristics differ; the later one then
    // updates the row.
    Guardar(caracteristicas, Chave(relacao) + TnColunas{{"CARACICMS", relacao.CaracteristicaICMS}, {"CARACPIS", relacao.CaracteristicaPIS}},
            relacao);
}

QString TnControleQuarvelDados::GetCaracteristica(const TGradeTributariaCaracteristica &relacao, const QString &tipo)
{
    const QString &icms = relacao.CaracteristicaICMS, &pis = relacao.CaracteristicaPIS;
    // With ICMS "A" and an empty PIS, both types give "A". A type other than these two gives an
    // empty text.
    if (tipo == "ICMS")
        return icms.isEmpty() ? pis : icms;
    return tipo != "PIS" ? QString() : pis.isEmpty() ? icms : pis;
}

// ---- writing

void TnControleQuarvelDados::Tentar(const std::function<void()> &acao)
{
    try {
        acao();
    } catch (const std::exception &erro) {
        if (!falhas.contains(MensagemDe(erro)))
            falhas << MensagemDe(erro);
    }
}

void TnControleQuarvelDados::GravarBanco(TBlockCommand &bloco)
{
    // Guarded here, so a failed transaction does not end the loop that asked for it.
    Tentar([&] { bloco.ExecutarComTransacao(); });
}

TnComandoSQL TnControleQuarvelDados::AddComandoInsertGradeTributaria(const TGradeTributaria &regra) const
{
    return Insert(Grade, Chave(regra) + Dados(regra));
}

TnComandoSQL TnControleQuarvelDados::AddComandoUpdateGradeTributaria(const TGradeTributaria &regra) const
{
    // Under Auditoria the given rates are laid over the row and its date becomes today. Otherwise
    // Dados replaces its columns, with 0 or an empty text for what the rule lacks.
    return Auditoria ? UpdateDosInformados(Grade, Impostos(regra), Date(), Chave(regra)) : Update(Grade, Dados(regra), Chave(regra));
}

void TnControleQuarvelDados::InserirGradeTributaria(TBlockCommand &bloco, const TGradeTributaria &regra)
{
    // Counts updates as well as inserts. Zero later tells ListarMsgProcessamento that no rules
    // came.
    ++qtdeRegistrosInseridos;
    // The lookup sees the table, not the statements still waiting in the block. That is enough
    // here, because Guardar admits no two main rules with the same key.
    Incluir(bloco, Existe(Grade, Chave(regra)) ? AddComandoUpdateGradeTributaria(regra) : AddComandoInsertGradeTributaria(regra));
}

void TnControleQuarvelDados::InserirGradeTributariaExcecao(TBlockCommand &bloco, const TGradeTributariaExcecao &regra) const
{
    const TnColunas chave = ChaveDaExcecao(regra);
    // The first part of an exception inserts the row with its other taxes at 0, and later parts
    // change just the taxes they give. ICMS 18 followed by PIS 1.65 ends as one row with both
    // rates.
    if (Existe(Excecao, chave))
        return Incluir(bloco, UpdateDosInformados(Excecao, Impostos(regra), Now(), chave));
    const TnColunas outras = {{"DESCRICAOCARACTERISTICA", regra.ValorCaracteristica}, {"DATAATUALIZACAO", Now()}};
    Incluir(bloco, Insert(Excecao, chave + Colunas(Impostos(regra), false) + outras));
}

void TnControleQuarvelDados::GravarBancoGradeTributaria()
{
    const auto progresso = Progresso(regras.Itens.size(), "Gravando Alterações na GRADETRIBUTARIA...");
    TBlockCommand bloco;
    int lidas = 0;
    for (const TGradeTributaria &regra : regras.Itens) {
        progresso->IncProgressoTotal();
        InserirGradeTributaria(bloco, regra);
        // With 45,000 rules the block runs after the 20,000th and the 40,000th, and once more
        // after the loop for the last 5,000.
        if (++lidas % RegrasPorTransacao == 0)
            GravarBanco(bloco);
    }
    GravarBanco(bloco);
}

void TnControleQuarvelDados::GravarBancoGradeTributariaExcecao()
{
    const auto progresso = Progresso(excecoes.Itens.size(), "Listando Regras de Exceção...");
    TBlockCommand bloco;
    for (const TGradeTributariaExcecao &regra : excecoes.Itens) {
        progresso->IncProgressoTotal();
        Tentar([&] { InserirGradeTributariaExcecao(bloco, regra); });
        // Written before the next lookup, which has to find this row. Otherwise the parts of one
        // exception would be inserted side by side under the same key.
        GravarBanco(bloco);
    }
}

void TnControleQuarvelDados::InserirDadosRecebidos()
{
    qtdeRegistrosInseridos = 0;
    falhas.clear();
    // Catches what GravarBanco does not, such as a failing lookup, so the closing message still
    // comes.
    Tentar([this] { GravarBancoGradeTributaria(); });
    ListarMsgProcessamento();
}

void TnControleQuarvelDados::InserirDadosExcecao()
{
    falhas.clear();
    Tentar([this] { GravarBancoGradeTributariaExcecao(); });
    ContarFalhas();
}

void TnControleQuarvelDados::InserirDadosCaracteristica()
{
    falhas.clear();
    TBlockCommand bloco;
    for (const TGradeTributariaCaracteristica &relacao : caracteristicas.Itens) {
        Tentar([&] { Incluir(bloco, Comando(relacao)); });
        // Two relations may share a row, so the first must be in the table before the second is
        // looked up.
        GravarBanco(bloco);
    }
    ContarFalhas();
}

// ---- messages

void TnControleQuarvelDados::ContarFalhas()
{
    // Without a list the failures can still be asked for through TemErro.
    if (!MsgTreeLista || !TemErro())
        return;
    TnTreeNode &erro = MsgTreeLista->Add(ntMsgErro, "Não foi possível atualizar algumas Regras Fiscais...");
    for (const QString &falha : falhas)
        MsgTreeLista->Add(ntMsgErro, falha, &erro);
}

void TnControleQuarvelDados::ListarMsgProcessamento()
{
    // ContarFalhas copes with both cases, no list and failures. Below this the run went well;
    // rules that came with QtdeItem at 0 close without a message.
    if (!MsgTreeLista || TemErro())
        return ContarFalhas();
    if (qtdeRegistrosInseridos == 0)
        MsgTreeLista->Add(ntMsgConfirmacao, "Não Foram recebidos Dados Grades Tributárias para o estabelecimento " + InscrFederalEstab,
                          EmpItem);
    else if (QtdeItem > 0)
        MsgTreeLista->Add(ntMsgConfirmacao,
                          QString(" Atualizado a quantidade de %1 itens fiscais no período de %2 a %3")
                              .arg(QtdeItem)
                              .arg(FormatDateTime("dd/mm/yyyy", DataInicial), FormatDateTime("dd/mm/yyyy", DataFinal)),
                          EmpItem);
}

// ---- purges

void TnControleQuarvelDados::Excluir(const char *tabela, const std::function<void()> &acao)
{
    // Tentar is not used, so a failed purge leaves falhas and TemErro as the last write set them.
    try {
        acao();
    } catch (const std::exception &erro) {
        // The inner Add runs first, as an argument, and supplies the heading under which the
        // error's own text hangs.
        if (MsgTreeLista)
            MsgTreeLista->Add(ntMsgErro, MensagemDe(erro),
                              &MsgTreeLista->Add(ntMsgErro, QString("Não foi possível excluir os registros da %1!").arg(tabela)));
    }
}

void TnControleQuarvelDados::ExcluirRegrasForaPeriodo(TDateTime dataPeriodo)
{
    Excluir("GradeTributaria", [&] {
        // For 15 May the month starts on 1 May and two months back is 1 March: rows dated before 1
        // March go, and one of 1 March stays.
        LimpaRegistro(Grade, "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAATUALIZACAO < :CORTE",
                      {CodigoEmpresa, CodigoEstab, IncMonth(StartOfTheMonth(dataPeriodo), -2)});
    });
}

void TnControleQuarvelDados::ExcluirRegrasExcecao(int64_t produto)
{
    // The condition names no operation or characteristic, so the product loses its exceptions for
    // all of them in this establishment.
    Excluir("GradeTributariaExcecao", [&] {
        LimpaRegistro(Excecao, "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODIGOPRODUTO = :PRODUTO",
                      {CodigoEmpresa, CodigoEstab, produto});
    });
}

void TnControleQuarvelDados::ExcluirRegraCaracteristica(const QString &produtos)
{
    // The filter's text follows the company's condition directly, so it has to bring its own
    // "and". Relations have no establishment in their key, hence none here.
    Excluir("AuditorRelacProdCaracEstad",
            [&] { LimpaRegistro(Relacao, "CODIGOEMPRESA = :EMPRESA" + FiltroInclusion("CODIGOPRODUTO", produtos), {CodigoEmpresa}); });
}

}
