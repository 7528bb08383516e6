/*
 * Turns fiscal entries and exits into accounting postings. Executar takes the sides asked for, and
 * ContabilizarLado loads one document after another into shared members (saida, chave, data,
 * pessoa, NumeroDcto, cancelada) that the later steps and the overrides read.
 * ContabilizarDocumento has the postings generated, then checks, groups and writes them, or
 * removes the earlier ones if nothing results. The rules are evaluated on one shared record,
 * ControleRegra().cdsLcto, which holds the values for the table loaded last. So loading, zeroing
 * what is posted already and calling GerarPelaTabela must stay in that order for each table.
 */
#include "nDMListaErro_U.h"
#include "nDPContabiliza_U.h"
#include "nFisContabilizacao.h"
#include "nFisDMControleContabil_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFisDMControlePessoa_U.h"
#include "nFisDMControleRegra_U.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisSfuncoesChaves_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nNumerosLctoCtb.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QRegularExpression>
#include <QScopeGuard>
#include <optional>
#include <set>

using namespace nRegistrosLcto;
using nFisContabilizacao::TnContabilizacao;
using nFisDMControleContabil_U::ControleContabil;
using nFisDMControleEstab_U::ControleEstab;
using nFisDMControlePessoa_U::ControlePessoa;
using nFisDMControleRegra_U::ControleRegra;
using nFisDMDigitacaoCFOP_U::ControleCFOP;

namespace nFisDPContabilizacao_U {

class TnFisDMLctoFisCtb : public nDMLctoCtb_U::TnDMLctoCtb {
public:
    nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() override { return &ControleEstab(); }
    QString GetCadastroGerencial() override { return "TnFisDMLctoFisGer"; }
};

/// Posts one entry or exit (pChave), or those of a period, by the accounting tables that their lines by CFOP name.
class TnFisDPContabilizacao : public nDPContabiliza_U::TnDPContabiliza {
public:
    TnFisDPContabilizacao() { MsgExibir = true; }

    QString GetClassDMErro() override { return "TnFisDMLctoFisErro"; }
    QString GetClassDMCtb() override { return "TnFisDMLctoFisCtb"; }
    QString GetClassDMGer() override { return "TnFisDMLctoFisGer"; }
    // Entries and exits have their keys in separate tables, so the letter keeps an entry and an
    // exit of the same number apart. The answer follows saida and chave, so it is right only while
    // those hold the document under way.
    QString GetChaveOrigem() override { return nFisSfuncoes_U::TnFisFuncoes::PegarChaveOrigem(saida ? "B" : "A", chave); }
    QString GetCodigoOrigem() override { return "FI"; }
    TDateTime GetDataParam() override { return data; }
    nDMControleEstab_U::TnDMControleEstab *GetControleEstab() override { return &ControleEstab(); }
    nDMControleContabil_U::TnDMControleContabil *GetDMControleContabil() override { return &ControleContabil(); }

    void ValidarDado() override
    {
        // The period is required only when no single document is asked for; with pChave set, the
        // query in ContabilizarLado ignores both dates.
        for (const char *limite : {"pDataInicial", "pDataFinal"})
            EdRequiredField(limite, Param("pChave").AsInteger() == 0);
        TnDPContabiliza::ValidarDado();
    }
    void Executar() override
    {
        Refresh();
        TnDPContabiliza::Executar();
        if (!nFisSfuncoes_U::ChecarContabilidade(CodigoEmpresa, CodigoEstab))
            throw Exception("O módulo da Contabilidade não está disponível ou esta filial não utiliza contabilização.");
        int documentos = 0;
        // The counters run over both sides, so they start again here and not in ContabilizarLado,
        // where the exits would wipe out what the entries had counted.
        semLancamentos = semLinhas = 0;
        semTabela.clear();
        // Entries go first, then exits. The member saida is set before the parameter is read,
        // because the condition and all that ContabilizarLado does depend on it.
        for (const bool lado : {false, true})
            if (saida = lado; Param(saida ? "pSaida" : "pEntrada").AsBoolean())
                documentos += ContabilizarLado();
        // These summaries are for runs over a period; a run for one document leaves them out and
        // still gets the final count.
        if (semLancamentos > 0 && !Individual)
            Msg(ntMsgAviso,
                QString("%1 documento(s) ficaram sem lançamentos: as suas naturezas não têm tabela contábil, ou as regras "
                        "dela dão zero.")
                    .arg(semLancamentos));
        if (semLinhas > 0 && !Individual)
            Msg(ntMsgAviso, QString("%1 documento(s) ficaram sem lançamentos: não têm naturezas.").arg(semLinhas));
        if (!semTabela.empty() && !Individual) {
            QStringList naturezas;
            for (const int64_t cfop : semTabela)
                naturezas << QString::number(cfop);
            Msg(ntMsgAviso, "Naturezas sem tabela em \"Valor Contábil\": " + naturezas.join(", ") + '.');
        }
        Msg(ntMsgConfirmacao, QString("Documentos contabilizados: %1").arg(documentos));
        AtualizarDM("TnFisDCLctoFisCtb");
    }

    /// Each line by its table, and then by those that its CFOP has for single taxes and complementary operations. A line without one
    /// takes its CFOP's, which may have come later.
    void GerarLcto() override
    {
        // ContabilizarDocumento reads this flag after the generation to tell a document without
        // lines from one whose tables gave nothing. A cancelled document leaves with no postings,
        // which makes the caller remove the earlier ones.
        temLinhas = false;
        if (cancelada)
            return;
        constexpr int64_t SemTabela = nFisDMControleRegra_U::TnFisDMControleRegra::SemTabela;
        const QString origem = saida ? "B" : "A";
        std::map<int64_t, std::set<int64_t>> cfopsDaTabela;
        std::map<int64_t, std::map<int64_t, TnRegras>> jaLancadas; ///< of each CFOP, by each table of its lines
        // The query is distinct by value too, so one CFOP and table may come back several times;
        // the maps and sets below absorb the repeats.
        for (const auto linhas = LerFilha("CFOP", "coalesce(CODIGOTABCTBFIS, 0), VALORCONTABILIMPOSTO"); !linhas->Eof(); linhas->Next()) {
            const int64_t cfop = linhas->Fields(0).AsInteger(), propria = linhas->Fields(1).AsInteger(),
                          tabela = propria > 0 ? propria : TabelaDoCFOP(cfop, "VLRCONTABIL");
            // The entry is created even while it has no rules. A CFOP whose lines have no table is
            // thus still visited by the tax tables further down, under the key SemTabela.
            jaLancadas[cfop][tabela > 0 ? tabela : SemTabela];
            if (tabela > 0)
                cfopsDaTabela[tabela].insert(cfop);
            else if (linhas->Fields(2).AsFloat() != 0)
                semTabela.insert(cfop);
        }
        temLinhas = !jaLancadas.empty();
        QStringList lancadas, dosImpostos, postadas; ///< an earlier table may only have taken a tax off
        TnRegras doDocumento;                        ///< of what it has once: posted for one CFOP, it is for the others
        // Tables run in ascending order of their codes, and the first that names a value of the
        // whole document gets it. If tables 10 and 20 both name vlrIPI, table 10 posts it and
        // table 20 finds 0, while vlrICMS stays in both, as each has that of its own lines.
        for (const auto &[tabela, cfops] : cfopsDaTabela) {
            if (saida)
                ControleRegra().CarregarLctoBDSaidaCompleto(CodigoEmpresa, chave, tabela);
            else
                ControleRegra().CarregarLctoBDEntradaCompleto(CodigoEmpresa, chave, tabela);
            ZerarDoDocumento(lancadas, DasLinhas);
            // Copied before GerarPelaTabela adds this table's names; afterwards the list could no
            // longer tell what was zeroed from what this table has used itself.
            const QStringList antes = lancadas; // they are 0 in this table
            const TnRegras regras = GerarPelaTabela(lancadas);
            for (const int64_t cfop : cfops) {
                // A table that a person chose for the line stands for those of the taxes; the CFOP's own goes with them.
                const bool escolhida = tabela != TabelaDoCFOP(cfop, "VLRCONTABIL");
                // Each rule is noted for every CFOP that uses the table. For a chosen table the
                // account is left out, so that the tax tables skip the same rule whatever account
                // they would post it to.
                for (const auto &[natureza, regra, conta] : regras) {
                    const auto &lancada = *jaLancadas[cfop][tabela].emplace(natureza, regra, escolhida ? std::nullopt : conta).first;
                    // A rule counts for the whole document if it names a tax, has nothing that
                    // belongs to the lines, and wasn't merely evaluated on a zeroed value. If
                    // table 10 has "vlrContabil-vlrIPI" and table 20 "vlrIPI", the first is out
                    // for vlrContabil and the second for an IPI that is 0 by then and was never
                    // noted as posted. The tax table may therefore still post the IPI.
                    if (DizOImposto(regra) && std::ranges::none_of(Nomes(regra), [&](const QString &nome) {
                            return InStrArray(nome, DasLinhas) || (InStrArray(nome, antes) && !InStrArray(nome, postadas));
                        })) {
                        doDocumento.insert(lancada);
                        postadas += Nomes(regra);
                    }
                }
            }
        }
        // The second stage runs the tax tables of each CFOP, once for each table that its lines
        // have, because what was posted already differs from one of those to the next.
        for (auto &[cfop, dasLinhas] : jaLancadas)
            for (const int64_t tabela : TabelasDosImpostos(cfop)) {
                QStringList doCFOP; // it has them once, however many tables its lines have
                // If the tax table is also the table of some of this CFOP's lines, it has already
                // run for them. Its names are taken over so that the CFOP's values aren't posted
                // again for the other lines.
                if (const auto propria = dasLinhas.find(tabela); propria != dasLinhas.end())
                    for (const auto &[natureza, regra, conta] : propria->second)
                        doCFOP += Nomes(regra);
                // Lines whose own table is this one are passed over, since the first stage has
                // posted them by it.
                for (auto &[daLinha, regras] : dasLinhas)
                    if (daLinha != tabela) {
                        // The line table is passed on only when the CFOP has more than one, to
                        // tell the shares apart; with a single one, 0 is passed.
                        ControleRegra().CarregarLctoBDDoCFOP(CodigoEmpresa, origem, chave, tabela, cfop,
                                                             dasLinhas.size() > 1 ? daLinha : 0);
                        // Two levels are cleared. What earlier tax tables named goes to 0 unless
                        // it belongs to the lines or to the CFOP; what this table named for this
                        // CFOP goes to 0 unless it belongs to the lines. Swapping the lists would
                        // drop the shares of later CFOPs or repeat one CFOP's share.
                        ZerarDoDocumento(dosImpostos, DasLinhas + DoCFOP);
                        ZerarDoDocumento(doCFOP, DasLinhas);
                        regras.insert(doDocumento.begin(), doDocumento.end());
                        // Only a part that is itself the name of a variable is remembered for the
                        // next tax tables. "vlripi" is kept, whereas a formula such as
                        // "vlrcontabil*0.03" is not, as it doesn't identify its tax.
                        for (const auto &lancada : GerarPelaTabela(doCFOP, regras))
                            if (ControleRegra().cdsLcto.FindField(std::get<1>(lancada)))
                                regras.insert(lancada);
                    }
                // Added after all line tables have run, so that the names count as used for later
                // tables and CFOPs but not among the shares of this one.
                dosImpostos += doCFOP;
            }
        GerarComplementares();
    }

private:
    // The values are those stored in OrigemContaCtb, so they can't be renumbered; with any other
    // value, Conta takes the account written in the row.
    enum TnOrigemConta { DoCliente = 2, DoFornecedor = 3 };
    QString Lado() const { return saida ? "SAI" : "ENT"; }
    /// The side, the rule or each part of one that adds up, and the account of entries; without one it is any account.
    using TnRegras = std::set<std::tuple<int64_t, QString, std::optional<int64_t>>>;

    // Variables that a table has of its own lines, and those that the tables of a CFOP's taxes have of the CFOP.
    static inline const QStringList DasLinhas = {"vlrContabil", "vlrContICMS", "bsICMS", "vlrICMS", "IseICMS", "outICMS",
                                                 "vlrContISS",  "bsISS",       "vlrISS", "iseISS",  "outISS"};
    // Kept apart from the line variables because they may be posted once for each CFOP: an earlier
    // CFOP's use must not zero them, but an earlier pass for the same CFOP must.
    static inline const QStringList DoCFOP = {"bsSubTribut",  "vlrSubTribut",    "bsPISOutros",        "bsCOFINSOutros",
                                              "vlrPISOutros", "vlrCOFINSOutros", "vlrReceitaPISCOFINS"};

    /// "vlrContabil * 0.03" doesn't say which tax it is: two of one rate may be debited to one account.
    static bool DizOImposto(const QString &regra)
    {
        // "vlrContabil * 0.03" splits into vlrContabil, 0 and 03: the first is excluded and the
        // others are no fields, so the answer is no. The fields are looked up in the shared
        // record.
        return std::ranges::any_of(Nomes(regra), [](const QString &nome) {
            return nome.compare("vlrContabil", Qt::CaseInsensitive) != 0 && ControleRegra().cdsLcto.FindField(nome);
        });
    }
    static QStringList Nomes(const QString &regra) { return regra.split(QRegularExpression("\\W"), Qt::SkipEmptyParts); }
    /// One table adds up what another has one by one. Any other rule is one part.
    static QStringList Partes(QString regra)
    {
        // Only names joined by plus signs are split: "vlrICMS + vlrIPI" gives "vlricms" and
        // "vlripi". A subtraction or product stays whole, since its pieces can't be posted
        // separately, and an empty rule gives one empty part. Spaces and case are dropped so that
        // equal rules compare equal.
        static const QRegularExpression soma(R"(^\w+(\+\w+)+$)");
        regra = regra.remove(u' ').toLower();
        return soma.match(regra).hasMatch() ? regra.split(u'+') : QStringList{regra};
    }
    /// The CFOPs of the document's rows, each with other columns.
    std::unique_ptr<TnClientDataSet> LerFilha(const char *filha, const char *coluna) const
    {
        return ExecutarSQL(QString("select distinct CODIGOCFOP, %3 from LCTOFIS%1%2 where CODIGOEMPRESA = :EMPRESA "
                                   "and CHAVELCTOFIS%1 = :CHAVE order by 1, 2")
                               .arg(Lado(), filha, coluna),
                           {CodigoEmpresa, chave});
    }
    int64_t TabelaDoCFOP(int64_t cfop, const char *valor) const
    {
        return ControleCFOP().ProcurarTabCtbCFOP(CodigoEmpresa, CodigoEstab, cfop, QString("CODIGOTABCTBFIS") + valor);
    }
    /// Without that of the value, in whose place a line may have another.
    std::set<int64_t> TabelasDosImpostos(int64_t cfop) const
    {
        // As a set, a table that serves several taxes appears once and so runs once per CFOP.
        // Taxes without a table answer 0 and are left out.
        std::set<int64_t> tabelas;
        for (const char *imposto : {"ICMS", "ISS", "IPI", "FUNRURAL", "SUBTRIBUT", "PIS", "COFINS", "IRRFRET", "IRPJRET", "INSSRET",
                                    "ISSQNRET", "PISRET", "COFINSRET", "CSLLRET"})
            if (const int64_t tabela = TabelaDoCFOP(cfop, imposto))
                tabelas.insert(tabela);
        tabelas.erase(TabelaDoCFOP(cfop, "VLRCONTABIL"));
        return tabelas;
    }
    void GerarComplementares()
    {
        // Each pair of CFOP and operation comes once, and the sums below join its rows: two of 100
        // and 50 give a single pass with 150.
        for (const auto operacoes = LerFilha("COMPL", "CODIGOOPERACAOFIS"); !operacoes->Eof(); operacoes->Next()) {
            const int64_t cfop = operacoes->Fields(0).AsInteger(), operacao = operacoes->Fields(1).AsInteger();
            const int64_t tabela = operacao ? ControleCFOP().ProcurarTabCtbCFOPCompl(CodigoEmpresa, CodigoEstab, cfop, operacao) : 0;
            if (tabela == 0)
                continue;
            ControleRegra().CarregarLctoBDDoCFOP(CodigoEmpresa, saida ? "B" : "A", chave, tabela, cfop);
            const Variant somas = PegarValorCampo(
                "LCTOFIS" + Lado() + "COMPL", "sum(BASECALCULOCOMPL), sum(VALORCOMPL)",
                QString("CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%1 = :CHAVE and CODIGOCFOP = :CFOP and CODIGOOPERACAOFIS = :OPERACAO")
                    .arg(Lado()),
                {CodigoEmpresa, chave, cfop, operacao});
            TnClientDataSet &valores = ControleRegra().cdsLcto;
            // The sums are written after the load, into the record that it has filled, and posted
            // before the rules are evaluated on it.
            TnEdicao edicao(valores);
            valores["bsCompl"] = somas[0].AsFloat();
            valores["vlrCompl"] = somas[1].AsFloat();
            edicao.Post();
            // A fresh list and no earlier rules: complementary operations are posted in full,
            // whatever the tables above have posted.
            QStringList lancadas;
            GerarPelaTabela(lancadas);
        }
    }
    /// By the table that was loaded last. It adds the names that the rules have, and answers the rules. A tax that was posted already, to
    /// one of the same accounts or by the table that was chosen for the line, isn't posted again.
    TnRegras GerarPelaTabela(QStringList &lancadas, const TnRegras &jaLancadas = {})
    {
        // The rows are gone through twice, because whether a rule was posted already depends on
        // all its rows, so no row can be decided before the last has been seen.
        const auto linhas = CloneCDS(ControleContabil().cdsTabelaCtb, true);
        TnRegras regras;
        std::set<QString> repetidas, iguais, outras;
        const auto partes = [&] { return Partes((*linhas)["RegraValorLctoCtb"].AsString()); };
        const auto paraCada = [&](const auto &acao) {
            // Establishment 0 stands for rows that hold for any of them; the others must match the
            // one under way.
            for (linhas->First(); !linhas->Eof(); linhas->Next())
                if (const int64_t estab = (*linhas)["CodigoEstab"].AsInteger(); estab == 0 || estab == CodigoEstab)
                    acao();
        };
        paraCada([&] {
            const int64_t natureza = (*linhas)["NaturLctoCtb"].AsInteger(), conta = (*linhas)["ContaCtb"].AsInteger();
            for (const QString &regra : partes()) {
                regras.emplace(natureza, regra, conta);
                // The full value and empty rules are still answered to the caller, but are never
                // taken as posted already: neither tells of a tax.
                if (regra.isEmpty() || regra == "vlrcontabil")
                    continue;
                // Three findings for each rule: posted already under any account, posted to this
                // same account, or having a row with an account not yet used.
                if (jaLancadas.contains({natureza, regra, std::nullopt}))
                    repetidas.insert(regra);
                (jaLancadas.contains({natureza, regra, conta}) ? iguais : outras).insert(regra);
            }
        });
        // The decision is for the rule and not for the row, so its debit and credit are dropped
        // together. If only the debit account matches, a rule that names a tax is dropped, while
        // "vlrcontabil*0.03" is posted, as it may be another tax at the same rate.
        const auto lancada = [&](const QString &regra) {
            return repetidas.contains(regra) || (iguais.contains(regra) && (!outras.contains(regra) || DizOImposto(regra)));
        };
        paraCada([&] {
            const QString regra = (*linhas)["RegraValorLctoCtb"].AsString();
            QStringList faltam = partes();
            // With nothing to drop, the rule is used as it was written. Otherwise the rest is
            // joined again: "vlrICMS+vlrIPI" with the ICMS posted already becomes "vlripi", and
            // with both posted the row makes no entry.
            if (faltam.removeIf(lancada) == 0)
                GerarLinha(*linhas, regra);
            else if (!faltam.isEmpty())
                GerarLinha(*linhas, faltam.join(u'+'));
            // Names are added even when the row was dropped or gave zero, so the list says what
            // the rules mention, not what was posted; GerarLcto keeps postadas for that reason.
            lancadas += Nomes(regra);
        });
        return regras;
    }

    /// What the document has once, such as its IPI, goes to the first table that names it.
    static void ZerarDoDocumento(const QStringList &nomes, const QStringList &proprias)
    {
        TnClientDataSet &valores = ControleRegra().cdsLcto;
        TnEdicao edicao(valores);
        // Names come from split formulas, so some are numbers or no fields at all and are ignored.
        // The type check keeps keys and texts of the record from being overwritten.
        for (const QString &nome : nomes)
            if (TField *variavel = valores.FindField(nome); variavel && variavel->DataType == ftFMTBcd && !InStrArray(nome, proprias))
                *variavel = 0;
        edicao.Post();
    }

    int ContabilizarLado()
    {
        const int64_t pedida = Param("pChave").AsInteger();
        // One query serves both cases: for a single document the column is its key and both limits
        // are that key, otherwise it is the date. The last column is what the document's value
        // exceeds its lines by. Company and establishment always apply, so a key from another
        // establishment finds nothing.
        const auto documentos = ExecutarSQL(
            QString(
                "select CHAVELCTOFIS%1, DATALCTOFIS, CODIGOPESSOA, NUMERONF, CANCELADA, VALORCONTABIL - (select sum(C.VALORCONTABILIMPOSTO) "
                "from LCTOFIS%1CFOP C where C.CODIGOEMPRESA = L.CODIGOEMPRESA and C.CHAVELCTOFIS%1 = L.CHAVELCTOFIS%1) "
                "from LCTOFIS%1 L where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and %2 between :DE and :ATE order by 2, 1")
                .arg(Lado(), pedida ? "CHAVELCTOFIS" + Lado() : "DATALCTOFIS"),
            {CodigoEmpresa, CodigoEstab, pedida ? Variant(pedida) : Param("pDataInicial").AsDate(),
             pedida ? Variant(pedida) : Param("pDataFinal").AsDate()});
        int contabilizados = 0;
        QStringList emParte;
        TnTransacoesJuntas juntas([this] { TravarEmpresaCtb(CodigoEmpresa); });
        for (; !documentos->Eof(); documentos->Next()) {
            // Called before each document, whose writes belong to the transactions that this
            // object groups; Concluir has to follow the last one.
            juntas.Proxima();
            chave = documentos->Fields(0).AsInteger();
            data = documentos->Fields(1).AsDateTime();
            pessoa = documentos->Fields(2).AsInteger();
            NumeroDcto = documentos->Fields(3).AsString();
            cancelada = documentos->Fields(4).AsString() == "1";
            try {
                if (ContabilizarDocumento()) {
                    ++contabilizados;
                    if (documentos->Fields(5).AsFloat() > 0)
                        emParte << NumeroDcto;
                }
            } catch (const EAbort &) {
                // Caught ahead of the general handler, so that an abort ends the whole run instead
                // of becoming a message about one document.
                throw;
            } catch (const Exception &erro) {
                const QString texto =
                    QString("%1 %2 não foi contabilizada: %3").arg(saida ? "A saída" : "A entrada", NumeroDcto, erro.Message());
                // The link's data are carried over to the new exception, since a plain one would
                // keep only the text. In a run over a period the error is shown and the next
                // document follows.
                if (const auto *link = dynamic_cast<const EnLink *>(&erro); link && Individual)
                    throw EnLinkDM(texto, link->ClassLink, link->Filtrar, link->Sugerir);
                if (Individual)
                    throw Exception(texto);
                Msg(ntMsgErro, texto);
            }
        }
        juntas.Concluir();
        // Collects only documents that were posted and whose lines add up to less: 1000 against
        // lines of 900 is listed, 1000 against 1000 is not.
        if (!emParte.isEmpty() && !Individual)
            Msg(ntMsgAviso,
                QString("%1 contabilizadas pelo valor das suas naturezas, que somam menos que o documento: %2.")
                    .arg(saida ? "Saídas" : "Entradas", emParte.join(", ")));
        return contabilizados;
    }

    // True only if postings were written. A document before the start of accounting, or one that
    // yields none, answers false after any earlier postings have been removed.
    bool ContabilizarDocumento()
    {
        // Before the start nothing is generated. Earlier postings go if they are dated from the
        // start on, which happens when the document was moved back; those dated before it stay,
        // unless the document is cancelled.
        if (const TDateTime inicio = ControleEstab().AsDate(CodigoEmpresa, CodigoEstab, "DataInicialContabiliza"); data < inicio) {
            // It may have been posted under a later day, or before it was cancelled.
            if (PegarTemRegistro("LCTOCTB", "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE and DATALCTOCTB >= :INICIO",
                                 {CodigoEmpresa, GetChaveOrigem(), cancelada ? EncodeDate(1900, 1, 1) : inicio}))
                ExcluirAnteriores();
            return false;
        }
        nFisSfuncoes_U::ValidaContabilizacaoUsuarioPeriodoBloqueado(CodigoEmpresa, CodigoEstab, data);
        // Runs on every way out from here, exceptions included, so that neither the postings nor
        // the rule values of this document reach the next.
        const auto fim = qScopeGuard([this] {
            LimparLcto();
            ControleRegra().LimparLcto(); // they hold one table's share of the document
        });
        LimparLcto();
        // Both flags are set anew for each document before the generation, as Concluir decides by
        // them whether to show the postings and whether data are missing.
        InformarLcto = false;
        Contabilizar = true;
        GerarERetomar();
        if (DMLcto().nClientDataSet.IsEmpty()) { // its last line may have gone
            ExcluirAnteriores();
            // A cancelled document is expected to have no postings, so it isn't counted in the
            // warnings.
            if (!cancelada)
                ++(temLinhas ? semLancamentos : semLinhas);
            return false;
        }
        try {
            Concluir();
        } catch (...) {
            // This comes before the guard above clears the postings: the handler runs first, and
            // the guard only as the exception leaves the method.
            GuardarDigitados();
            throw;
        }
        return true;
    }

    void ExcluirAnteriores()
    {
        // The earlier postings are checked before they are removed, so an exception there leaves
        // them in place.
        ConferirAnteriores(CodigoEmpresa, CodigoEstab, GetChaveOrigem());
        TnContabilizacao contabilizacao(CodigoEmpresa);
        contabilizacao.Somar(saida ? "B" : "A", chave);
        contabilizacao.Excluir();
    }

    void Concluir()
    {
        // The order matters: the postings are shown first, so that the checks see them as they
        // stand after that, and they are grouped and written only when accounts and balance have
        // passed.
        if (InformarLcto)
            ExibirLcto(true);
        if (!Contabilizar)
            throw Exception("faltam dados nos lançamentos.");
        if (!ChecarContasContabeis())
            throw Exception("conta inválida. " + Erro);
        if (!ChecarDiferencaLcto())
            throw Exception("débitos e créditos diferem em " + Dinheiro(std::abs(ValorDiferenca)) + '.');
        AgruparLcto();
        GravarLctoDB();
    }

    int64_t Conta(const TnClientDataSet &linha) const
    {
        // The row decides between customer and supplier, not the side of the document. An account
        // taken from the person is checked before it is used; one from the table is returned as it
        // is.
        const int64_t origem = linha["OrigemContaCtb"].AsInteger();
        if (origem != DoCliente && origem != DoFornecedor)
            return linha["ContaCtb"].AsInteger();
        auto &pessoas = ControlePessoa();
        const int64_t conta = origem == DoCliente ? pessoas.ContaCli(CodigoEmpresa, CodigoEstab, pessoa)
                                                  : pessoas.ContaFor(CodigoEmpresa, CodigoEstab, pessoa);
        origem == DoCliente ? pessoas.ChecarContaCli(CodigoEmpresa, pessoa, conta) : pessoas.ChecarContaFor(CodigoEmpresa, pessoa, conta);
        return conta;
    }

    void GerarLinha(const TnClientDataSet &linha, const QString &regra)
    {
        // The zero test follows the rounding, so an amount that rounds to 0 makes no entry. A row
        // with a blank rule is inserted even at 0.
        const double valor = RoundValor(ControleRegra().ExecutarFormula(regra));
        if (valor != 0 || Trim(regra).isEmpty())
            InserirDaTabela(linha, Conta(linha), valor, "NF " + NumeroDcto);
    }

    // The document under way.
    bool saida = false, cancelada = false, temLinhas = false;
    // Set by ContabilizarLado for each document before anything else reads them; GetChaveOrigem,
    // GetDataParam and Conta depend on them.
    int64_t chave = 0, pessoa = 0;
    TDateTime data;
    int semLancamentos = 0;      ///< documents that no table posts
    int semLinhas = 0;           ///< … and those without lines, of which no table knows
    std::set<int64_t> semTabela; ///< CFOPs without one for their value
};

// The registered names match the strings that the overrides above return, so a class can't be
// renamed in one place alone.
N_CLASSE(TnFisDPContabilizacao);
N_CLASSE(TnFisDMLctoFisCtb);
N_CLASSE_COMO(TnFisDMLctoFisGer, nDMLctoGer_U::TnDMLctoGer);
N_CLASSE_COMO(TnFisDMLctoFisErro, nDMListaErro_U::TnDMListaErro);

}
