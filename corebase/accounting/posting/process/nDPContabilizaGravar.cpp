// The posting process: the write to LCTOCTB and LCTOGER.
#include "nUtilDB.h"
#include "nCtbSConsts.h"
#include "nDMControleUsuario_U.h"
#include "nDPContabiliza_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include <QScopeGuard>
#include <QThread>

using namespace nDMLctoCtb_U;
using namespace nRegistrosLcto;

namespace nDPContabiliza_U {
namespace {

// The parameters are passed by position, so each use gives company, establishment and origin key
// in this order.
constexpr char DaOrigem[] = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEORIGEM = :CHAVE";
// The order is that of the values in GravarLancamento. Each name with a "p" before it is also the
// parameter's name, which is how Incluir finds pCHAVELCTOCTB.
constexpr char ColunasLcto[] =
    "CODIGOEMPRESA;CHAVELCTOCTB;CODIGOESTAB;DATALCTOCTB;CODIGOORIGLCTOCTB;CONTACTBDEB;CONTACTBCRED;CODIGOHISTCTB;"
    "COMPLHIST;VALORLCTOCTB;LCTOCONCILDEB;LCTOCONCILCRED;CODIGOUSUARIO;DATAHORALCTOCTB;CHAVEORIGEM;ORIGEMDADO;"
    "NUMERODCTO;TRANSCTB;CODIGOESTABORI;TIPOLANCAMENTO";

// A blank row gets no key and no entry, but its origin is still cleared: a document that now posts
// nothing loses its earlier entries this way.
bool EmBranco(const TMapLctoCtb &lcto)
{
    return lcto.ValorLctoCtb.AsFloat() == 0 && lcto.ContaCtbDeb.AsInteger() == 0 && lcto.ContaCtbCred.AsInteger() == 0;
}

/// Rows that are stored together, or not at all.
struct TnTrecho {
    int Linhas = 0;
    // Being sorted, the set also gives the order in which the companies are locked.
    std::set<int64_t> Empresas;
};

/// A stretch ends once it is long enough and has all rows of its origins, whose establishments may lie far apart.
std::vector<TnTrecho> Dividir(TnClientDataSet &linhas, const TMapLctoCtb &lcto, bool inteiro)
{
    constexpr int Bastam = 100;
    const auto origem = [&] { return std::pair{lcto.CodigoEmpresa.AsInteger(), lcto.ChaveOrigem.AsString()}; };
    // The record number of each origin's last row, which the second pass needs before it gets
    // there.
    QHash<std::pair<int64_t, QString>, int> ultima;
    for (linhas.First(); !linhas.Eof(); linhas.Next())
        ultima[origem()] = linhas.RecNo();

    std::vector<TnTrecho> trechos;
    int fim = 0;
    for (linhas.First(); !linhas.Eof(); linhas.Next()) {
        // If one of the first 100 rows has an origin that comes back in row 130, fim is 130 and
        // the stretch goes on. Row 131 opens the next one, unless an origin met on the way reaches
        // further still. With inteiro all rows make one stretch.
        if (trechos.empty() || (!inteiro && trechos.back().Linhas >= Bastam && linhas.RecNo() > fim))
            trechos.emplace_back();
        ++trechos.back().Linhas;
        trechos.back().Empresas.insert(lcto.CodigoEmpresa.AsInteger());
        fim = std::max(fim, ultima[origem()]);
    }
    return trechos;
}

}

// One run of the write. It reads the work tables of the process through references and a shared
// cursor, so the process must outlive it and nothing else may move the cursor meanwhile.
class TnDPContabiliza::TnGravacao {
public:
    explicit TnGravacao(TnDPContabiliza &processo)
        : processo(processo), linhas(processo.DMLcto().nClientDataSet), lcto(processo.DMLcto().Lcto),
          gerenciais(processo.DMLctoGer().PorLancamento()), gerador(processo.GetOrigemReg())
    {}

    void Executar()
    {
        processo.PrepararSQLInsertLctoCTB();
        const auto fim = qScopeGuard([this] { processo.InsertLctoCtb.reset(); });
        const std::vector<TnTrecho> trechos = Dividir(linhas, lcto, processo.Imposto || processo.EhTotalizacao);
        // Counts first, so that each company's keys are reserved in one go. With three rows of
        // which one is blank, the company asks for two keys; if the first is 501, the rows get 501
        // and 502.
        for (linhas.First(); !linhas.Eof(); linhas.Next())
            chaves[lcto.CodigoEmpresa.AsInteger()] += !EmBranco(lcto);
        for (auto &[empresa, chave] : chaves)
            chave = processo.ReservarChaves(empresa, chave);
        // From here the cursor only moves on: each stretch starts at the row where the one before
        // stopped. That works because Dividir has counted every row, blank ones included, in this
        // same order.
        linhas.First();
        TnTransacoesJuntas juntas;
        for (const TnTrecho &trecho : trechos) {
            juntas.Proxima();
            GravarTrecho(trecho);
        }
        juntas.Concluir();
    }

    // Entries in stretches whose commit has returned. If a second stretch fails after 30 entries
    // and the first had 100, QtdeLctosGravados stands at 130 and this at 100, which is what
    // GravarLctoDB then reports.
    int Efetivados = 0;

private:
    void GravarTrecho(const TnTrecho &trecho)
    {
        TnTransacao transacao;
        // Read once, so all entries of a stretch carry the same time.
        agora = PegarDataServidor(false);
        for (const int64_t empresa : trecho.Empresas) // before any entry is touched, and in the same order at every station
            TravarEmpresaCtb(empresa);
        for (int i = 0; i < trecho.Linhas; ++i, linhas.Next()) {
            // Before the insert, as it deletes the origin's earlier entries. It does so at the
            // origin's first row and leaves the later ones alone.
            processo.LimparLctoDB();
            if (!EmBranco(lcto))
                GravarGerenciais(GravarLancamento());
        }
        transacao.Commit();
        Efetivados = processo.QtdeLctosGravados;
    }

    int64_t GravarLancamento()
    {
        const int64_t debito = lcto.ContaCtbDeb.AsInteger(), credito = lcto.ContaCtbCred.AsInteger();
        // An entry with one side only passes, since its other account is 0; only the same account
        // on both sides is refused.
        if (debito != 0 && debito == credito)
            throw Exception("Contabilização: A conta para débito deve ser diferente da conta de crédito!");
        // A row without value gets here when it has an account, as EmBranco wants all three fields
        // at zero.
        if (lcto.ValorLctoCtb.AsFloat() <= 0)
            throw Exception("Contabilização: O valor do lançamento deve ser maior que zero!");
        const int64_t empresa = lcto.CodigoEmpresa.AsInteger();
        const auto conciliar = [&](int64_t conta) { return conta != 0 && processo.conciliarLctoCtb ? "1" : "0"; };
        // The count moves on even if Incluir ends up with another key, so the next row still takes
        // the next reserved one.
        int64_t chave = chaves[empresa]++;
        VariantList valores = {empresa,
                               chave,
                               lcto.CodigoEstab.AsVariant(),
                               lcto.DataLctoCtb.AsVariant(),
                               OuNulo(lcto.CodigoOrigLctoCtb.AsString()),
                               OuNulo(debito),
                               OuNulo(credito),
                               OuNulo(lcto.CodigoHistCtb.AsInteger()),
                               lcto.ComplHist.AsVariant(),
                               lcto.ValorLctoCtb.AsVariant(),
                               conciliar(debito),
                               conciliar(credito),
                               nDMConexao.CodigoUsuario, // 0 is the administrator
                               agora,
                               OuNulo(lcto.ChaveOrigem.AsString()),
                               lcto.OrigemDado.AsVariant(),
                               OuNulo(processo.NumeroDcto),
                               OuNulo(lcto.TransCtb.AsInteger()),
                               OuNulo(lcto.CodigoEstabOri.AsInteger()),
                               "LN"};
        // Columns added through PrepararInsertLctoCtb come after the fixed 20: with two more the
        // list grows to 22, the last two empty. The call after Params is the place to fill them.
        valores.resize(size_t(processo.InsertLctoCtb->Parametros().size()));
        processo.InsertLctoCtb->Params(valores);
        processo.RepassarCamposTemporariosAdicionais();
        chave = Incluir(empresa, chave);

        ++processo.QtdeLctosGravados;
        // The last key is what ConferirOrigemLimpa later looks for to learn whether these entries
        // still exist.
        if (auto &limpa = processo.limpa) {
            limpa->Lancamento = chave;
            if (!limpa->Geradores.contains(gerador))
                limpa->Geradores << gerador;
        }
        // Runs inside the stretch's transaction and gets the final key; an exception from it keeps
        // the stretch from being committed.
        if (processo.OnGravarRelacLctoCtb)
            processo.OnGravarRelacLctoCtb(chave);
        return chave;
    }

    /// Answers the key, which is another one where somebody has taken it without asking the count.
    int64_t Incluir(int64_t empresa, int64_t chave)
    {
        constexpr int Repeticoes = 500, Espera = 10; // milliseconds
        // Only a clash on the primary key is tried again; other errors leave at once. The 501st
        // clash is raised, after 500 waits of 10 ms, about 5 seconds in all.
        for (int falhas = 0;;) {
            try {
                processo.InsertLctoCtb->Executar();
                return chave;
            } catch (const EDatabaseError &erro) {
                if (erro.Objeto != "PKLCTOCTB" || ++falhas > Repeticoes)
                    throw;
            }
            QThread::msleep(Espera);
            // The other parameters keep their values, so the new key is all that has to be set.
            processo.InsertLctoCtb->Param("pCHAVELCTOCTB", chave = processo.GetChaveLctoCtb(empresa));
        }
    }

    void GravarGerenciais(int64_t chave)
    {
        const std::vector<TnRecLctoGer> &partes = gerenciais.De(lcto.Chave());
        processo.QuantidadeRegGer += int(partes.size());
        // The table has one row for each side and centre; pairing and the work table can bring several.
        std::map<std::pair<int64_t, int64_t>, TnRecLctoGer> juntas;
        // Two debit splits of centre 7 with 30.10 and 20.05 become one row of 50.15. The other
        // fields are those of the first.
        for (const TnRecLctoGer &parte : partes)
            if (const auto [igual, nova] = juntas.try_emplace({parte.NaturLctoCtb, parte.CodigoCentroCusto}, parte); !nova)
                igual->second.ValorLctoGer = RoundValor(igual->second.ValorLctoGer + parte.ValorLctoGer);
        // The account comes from the entry and not from the split, so both agree after rows were
        // paired. A split for a side without an account is left out.
        for (const auto &[_, parte] : juntas)
            if (const int64_t conta = lcto.Conta(int(parte.NaturLctoCtb)).AsInteger(); conta != 0)
                insertGer
                    .Params({parte.CodigoEmpresa, chave, parte.CodigoCentroCusto, parte.NaturLctoCtb, conta, lcto.DataLctoCtb.AsVariant(),
                             parte.ValorLctoGer, parte.OrigemDado})
                    .Executar();
    }

    TnDPContabiliza &processo;
    TnClientDataSet &linhas;
    const TMapLctoCtb &lcto;
    const nDMLctoGer_U::TnGerenciais gerenciais;
    const QString gerador;
    TnSQLPreparado insertGer =
        nDMConexao.Preparar("insert into LCTOGER (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOCENTROCUSTO, NATURLCTOCTB, CONTACTB, DATALCTOCTB, "
                            "VALORLCTOGER, ORIGEMDADO) values (:EMPRESA, :CHAVE, :CENTRO, :NATUREZA, :CONTA, :DATA, :VALOR, :ORIGEM)");
    std::map<int64_t, int64_t> chaves; ///< of each company, how many it needs, then the next one
    TDateTime agora;
};

void TnDPContabiliza::PrepararInsertLctoCtb(const QStringList &outrasColunas)
{
    const QStringList colunas = SepararNomes(ColunasLcto) + outrasColunas;
    InsertLctoCtb.emplace(nDMConexao.Preparar("insert into LCTOCTB (" + colunas.join(", ") + ") values (:p" + colunas.join(", :p") + ")"));
}

// While joined transactions are open, the request goes through the company's own reserve in
// chavesAdiante; otherwise it goes straight to the key count.
int64_t TnDPContabiliza::ReservarChaves(int64_t empresa, int64_t quantas)
{
    const auto reservar = [empresa](int64_t quantidade) { return ProximaChaveLctoCtb(int(empresa), quantidade); };
    return TnTransacoesJuntas::Aberta() ? chavesAdiante[empresa].Pegar(reservar, quantas) : reservar(quantas);
}

int64_t TnDPContabiliza::GetChaveLctoCtb(int64_t empresa) { return ProximaChaveLctoCtb(int(empresa)); }

bool TnDPContabiliza::ChecarLctoBD() { return PegarTemRegistro("LCTOCTB", DaOrigem, {CodigoEmpresa, CodigoEstab, GetChaveOrigem()}); }

// Answers whether the origin has earlier entries, and raises if one of them lies on a day that may
// not be changed. It has to run before the delete, which takes away the rows it reads.
bool TnDPContabiliza::ConferirAnteriores(int64_t empresa, int64_t estab, const QString &chaveOrigem)
{
    // Ordering by an expression gives the same order, but keeps an index on the key from serving
    // the sort.
    const auto anteriores = ExecutarSQL(QString("select CHAVELCTOCTB, DATALCTOCTB, LCTOCONCILDEB, LCTOCONCILCRED from LCTOCTB where %1 "
                                                "order by CHAVELCTOCTB + 0")
                                            .arg(DaOrigem),
                                        {empresa, estab, chaveOrigem});
    // Each day is checked once, however many entries it has.
    std::set<TDateTime> dias;
    QStringList conciliados;
    for (TnClientDataSet &lcto = *anteriores; !lcto.Eof(); lcto.Next()) {
        dias.insert(lcto["DATALCTOCTB"].AsDateTime());
        if (lcto["LCTOCONCILDEB"].AsString() == "2" || lcto["LCTOCONCILCRED"].AsString() == "2")
            conciliados << lcto["CHAVELCTOCTB"].AsString();
    }
    auto *controle = GetControleEstab();
    for (const TDateTime dia : dias) {
        const QString antigo = Format("Contabilização Cancelada! O lançamento anterior, de %s, está fora do ", {dia});
        // Without a control record or a closing date there is no fiscal year to check against, and
        // only the user's limit counts.
        if (controle && controle->AsDate(empresa, estab, "DataFinalExerc") && !controle->NoExercicio(empresa, estab, dia, dia))
            throw Exception(antigo + "exercício social da empresa." + nCtbSConsts::nCtbSAbrirExercicio);
        if (const QString limite = nDMControleUsuario_U::ControleUsuario().VerificarLimiteUsuarioCtb(empresa, estab, dia, dia);
            !limite.isEmpty())
            throw Exception(antigo + "período válido para lançamentos contábeis.\r\n" + limite);
    }
    // Reconciled entries don't stop the run. The warning comes after the day checks, so it isn't
    // shown when one of them raises.
    if (!conciliados.isEmpty())
        Msg(ntMsgAviso,
            QString("Estavam conciliados com o banco e foram refeitos, concilie-os de novo: lançamentos %1.").arg(conciliados.join(", ")));
    return !anteriores->IsEmpty();
}

// Clears an origin once. For rows of origins A, A, B it deletes at the first and third; without
// the memory in limpa, the second row would delete the entry just written for the first. The
// memory outlasts a successful write, so another call for the same origin adds to its entries.
void TnDPContabiliza::LimparLctoDB()
{
    const TMapLctoCtb &lcto = DMLcto().Lcto;
    const std::tuple chave{lcto.CodigoEmpresa.AsInteger(), lcto.CodigoEstab.AsInteger(), lcto.ChaveOrigem.AsString()};
    if (limpa && limpa->Chave == chave)
        return;
    // Runs with Imposto or EhTotalizacao neither check nor delete earlier entries.
    if (!Imposto && !EhTotalizacao && ConferirAnteriores(get<0>(chave), get<1>(chave), get<2>(chave)))
        LimpaRegistro("LCTOCTB", DaOrigem, {get<0>(chave), get<1>(chave), get<2>(chave)});
    // Replaces the whole record, so the generators of the origin before are dropped, and notes the
    // rollback count for ConferirOrigemLimpa.
    limpa = {.Chave = chave, .Desfeitas = nDMConexao.Desfeitas()};
}

/// A caller's rollback may have brought the earlier entries back: then those that were written in their place are gone.
void TnDPContabiliza::ConferirOrigemLimpa()
{
    // An unchanged rollback count means nothing was undone since, which saves the query.
    if (!limpa || limpa->Desfeitas == nDMConexao.Desfeitas())
        return;
    const auto [empresa, estab, origem] = limpa->Chave;
    if (!PegarTemRegistro("LCTOCTB", QString(DaOrigem) + " and CHAVELCTOCTB = :LCTO", {empresa, estab, origem, limpa->Lancamento}))
        limpa.reset();
}

// Writes the work table in sorted order and keeps the counters right when it fails. Each failure
// goes on to the caller; the kind of error and Individual decide whether it is also reworded or
// recorded.
void TnDPContabiliza::GravarLctoDB()
{
    TnDMLctoCtb &modulo = DMLcto();
    TnClientDataSet &linhas = modulo.nClientDataSet;
    linhas.CheckBrowseMode();
    RemoverFiltrosCDS(linhas);
    const nDMDigitacaoCtb::TnImportando importando(modulo);
    // LimparLctoDB remembers one origin only, so the rows of an origin must stand together: in the
    // order A, B, A the third row would delete what the first has written.
    linhas.SetIndexFieldNames(QString("CODIGOEMPRESA;CODIGOESTAB;CHAVEORIGEM") + (DadosFolha ? ";SEQ" : ""));
    const auto fim = qScopeGuard([&] { linhas.SetIndexFieldNames({}); });
    QtdeLctosGravados = QuantidadeRegGer = 0;
    QuantidadeRegistros = linhas.RecordCount();
    TemErro = false;
    ConferirOrigemLimpa();

    TnGravacao gravacao(*this);
    try {
        gravacao.Executar();
    } catch (const std::exception &erro) {
        // The failed stretch is undone and may have brought earlier entries back, so the next
        // write has to clear its origin again.
        limpa.reset();
        QtdeLctosGravados = gravacao.Efetivados;
        // An abort isn't an error to report, so it passes on unrecorded.
        if (dynamic_cast<const EAbort *>(&erro))
            throw;
        if (Individual)
            throw Exception("Contabilização Cancelada! Não foi possível gravar os lançamentos contábeis no banco de dados "
                            "(Tabela: LCTOCTB e LCTOGER).\r\n"
                            + MensagemDe(erro));
        const bool doBanco = dynamic_cast<const EDatabaseError *>(&erro);
        // A failure while a row is written leaves the cursor on that row, so the error is filed
        // under its origin. Of a database error only the first line of the translated text is
        // kept.
        RegistrarErro(modulo.Lcto.ChaveOrigem.AsString(), doBanco ? Trim(TraduzirErroBD(erro).section('\n', 0, 0)) : MensagemDe(erro));
        throw;
    }
}

}
