/*
 * Writes a group of accounting entries in one of three forms: a text file, ledger rows, or rows in
 * the integration tables. The factory picks the writer, which keeps a reference to the group, and
 * the work is done when Gravar runs. The ledger writer numbers a company's entries before it
 * inserts them, because the dependent rows repeat the key; the integration writer gets each key
 * while inserting. Both table writers cast the entries to TnFprLancamento, so a group holding
 * another type fails with std::bad_cast, and both merge cost centre splits first, while the file
 * lists them one by one.
 */
#include "nFprGravarContabilizacao.h"
#include "nUtilDB.h"
#include "nDateUtil.h"
#include "nNumerosLctoCtb.h"
#include "nOuNulo.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <map>

using namespace nContabilizacao;
using namespace nFprTipos;
using nFprLancamento::TnFprLancamento;

namespace nFprGravarContabilizacao {

namespace {

/// Tables have one split for each side and cost centre of an entry.
std::vector<TLancamentoGerencialBase> JuntarGerenciais(const TLancamentoBase &lancamento)
{
    // Works on copies, so the entry keeps its own splits. Debits of 12 and 18 on the same centre
    // come out as one of 30. ContaCtb isn't compared: a merged split has the account of the first
    // one found.
    std::vector<TLancamentoGerencialBase> juntos;
    for (const auto &gerencial : lancamento.Gerenciais) {
        const auto igual = std::ranges::find_if(juntos, [&](const TLancamentoGerencialBase &outro) {
            return outro.Natureza == gerencial->Natureza && outro.CodigoCentroCusto == gerencial->CodigoCentroCusto;
        });
        if (igual == juntos.end())
            juntos.push_back(*gerencial);
        else
            igual->Valor += gerencial->Valor;
    }
    return juntos;
}

// Builds the whole text in memory and writes it once at the end, so an exception while formatting
// leaves the destination untouched.
class TnGravarArquivo : public TnFprGravarContabilizacao {
public:
    TnGravarArquivo(const TGrupoLancamento &grupo, const QString &arquivo) : grupo(grupo), arquivo(Trim(arquivo)) {}

    void Gravar() override
    {
        // The constructor has trimmed the name, so one made of blanks is refused here too.
        if (arquivo.isEmpty())
            throw Exception("Nome do arquivo de destino é inválido!");
        QString texto;
        for (const auto &l : grupo.Lancamentos) {
            // An entry takes one line, so breaks in its history text become spaces. "\r\n" is
            // replaced before the lone characters; the other way round, it would leave two spaces
            // instead of one.
            texto += Linha({QString::number(l->CodigoEstab), FormatDateTime("ddmmyyyy", l->DataLcto), QString::number(l->ContaCtbDebito),
                            QString::number(l->ContaCtbCredito), Valor(l->Valor), QString::number(l->CodigoHistCtb),
                            u'"' + QString(l->ComplHistCtb).replace("\r\n", " ").replace(u'\r', u' ').replace(u'\n', u' ') + u'"'});
            // Split lines follow the line of their entry and don't repeat its key: their position
            // alone ties them to it.
            for (const auto &g : l->Gerenciais)
                texto += "XX; " + Linha({g->Natureza == ncDebito ? "D" : "C", QString::number(g->CodigoCentroCusto), Valor(g->Valor)});
        }
        GravarArquivo(texto, arquivo);
    }

private:
    static QString Linha(const QStringList &campos) { return campos.join(", ") + "\r\n"; }
    // QString::number ignores the locale, so the decimal sign is a point and can't be confused
    // with the commas between fields: 1234.5 gives "1234.50".
    static QString Valor(double valor) { return QString::number(RoundValor(valor), 'f', 2); }

    const TGrupoLancamento &grupo;
    QString arquivo;
};

// Changes the group as it writes: entries may be joined, and each gets its ledger key and
// transaction number.
class TnGravarContabilidade : public TnFprGravarContabilizacao {
public:
    TnGravarContabilidade(TGrupoLancamento &grupo, bool parear) : grupo(grupo), parear(parear) {}

    void Gravar() override
    {
        // Joining changes which entries the group holds, so it must come before pointers to them
        // are collected and keys are counted.
        if (parear)
            grupo.GerarPartidasDobradas();
        // Keys and transaction numbers run by company. Within a company the entries keep the order
        // of the group, which decides how single-sided ones are balanced.
        std::map<int64_t, std::vector<TnFprLancamento *>> porEmpresa;
        for (const auto &lancamento : grupo.Lancamentos)
            porEmpresa[lancamento->CodigoEmpresa].push_back(&dynamic_cast<TnFprLancamento &>(*lancamento));
        // Read once, so that all rows of this run carry the same time.
        const TDateTime agora = PegarDataServidor(false);
        for (const auto &[empresa, lancamentos] : porEmpresa) {
            Numerar(int(empresa), lancamentos);
            for (const TnFprLancamento *lancamento : lancamentos)
                Incluir(*lancamento, agora);
        }
    }

private:
    /// A double entry is a transaction of its own; single-sided ones share theirs until they balance.
    static void Numerar(int empresa, const std::vector<TnFprLancamento *> &lancamentos)
    {
        TnControleTransacao transacoes;
        transacoes.CodigoEmpresa = empresa;
        // Asks for one key per entry and hands them out in order. The size passed must match the
        // loop below, or keys would run past those asked for.
        int64_t chave = ProximaChaveLctoCtb(empresa, int64_t(lancamentos.size())), aberta = 0, centavos = 0;
        for (TnFprLancamento *l : lancamentos) {
            l->ChaveLctoCtb = chave++;
            // Taking a number here doesn't disturb an open group of single-sided entries: it goes
            // on under its own number, held in "aberta".
            if (!l->PartidaSimples()) {
                l->Transacao = transacoes.PegarProximo();
                continue;
            }
            // A zero balance means that the previous group is closed or none has begun. Debit 30,
            // credit 10.10 and credit 19.90 share one number; the next single-sided entry takes a
            // new one.
            if (centavos == 0)
                aberta = transacoes.PegarProximo();
            l->Transacao = aberta;
            // Debits add and credits subtract, in whole cents. Sums of doubles such as 30 - 10.1 -
            // 19.9 might miss zero by a fraction, and the group would never close.
            centavos += Round(RoundValor(l->Valor) * 100) * (l->ContaCtbDebito != 0 ? 1 : -1);
        }
    }

    static void Incluir(const TnFprLancamento &l, TDateTime agora)
    {
        // This row goes first, since those below refer to its key. A side without an account is
        // stored as null, and the history is cut to TamanhoComplemento.
        InsertRegistro(
            "LCTOCTB",
            "CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, VALORLCTOCTB, CONTACTBDEB, CONTACTBCRED, CODIGOHISTCTB, COMPLHIST, "
            "NUMERODCTO, CHAVEORIGEM, CODIGOORIGLCTOCTB, CODIGOLOTECTB, LCTOCONCILDEB, LCTOCONCILCRED, TRANSCTB, CODIGOUSUARIO, DATAHORALCTOCTB",
            {l.CodigoEmpresa, l.ChaveLctoCtb, l.CodigoEstab, l.DataLcto, l.Valor, OuNulo(l.ContaCtbDebito), OuNulo(l.ContaCtbCredito),
             OuNulo(l.CodigoHistCtb), OuNulo(l.ComplHistCtb.left(TamanhoComplemento)), OuNulo(l.NumeroDcto), OuNulo(l.ChaveOrigem),
             OuNulo(l.OrigemLcto), OuNulo(l.Lote), l.LctoConcDeb, l.LctoConcCred, l.Transacao, OuNulo(nDMConexao.CodigoUsuario), agora});
        InsertRegistro("LCTOCTBFPR", "CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESCRIT, FPRCHAVELCTOCTB",
                       {l.CodigoEmpresa, l.ChaveLctoCtb, l.CodigoEscrit, OuNulo(l.FprChaveLctoCtb)});
        // Side and cost centre identify a split within its entry in both tables, hence the merged
        // list.
        for (const TLancamentoGerencialBase &g : JuntarGerenciais(l)) {
            InsertRegistro("LCTOGER", "CODIGOEMPRESA, CHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO, CONTACTB, DATALCTOCTB, VALORLCTOGER",
                           {l.CodigoEmpresa, l.ChaveLctoCtb, g.Natureza, g.CodigoCentroCusto, g.ContaCtb, l.DataLcto, g.Valor});
            InsertRegistro("LCTOGERFPR", "CODIGOEMPRESA, CHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO, CODIGOESCRIT, FPRCHAVELCTOCTB",
                           {l.CodigoEmpresa, l.ChaveLctoCtb, g.Natureza, g.CodigoCentroCusto, l.CodigoEscrit, OuNulo(l.FprChaveLctoCtb)});
        }
    }

    TGrupoLancamento &grupo;
    bool parear;
};

// Entries are stored as they stand, neither paired nor balanced.
class TnGravarIntegracao : public TnFprGravarContabilizacao {
public:
    explicit TnGravarIntegracao(TGrupoLancamento &grupo) : grupo(grupo) {}

    void Gravar() override
    {
        const TDateTime agora = PegarDataServidor(false);
        for (const auto &lancamento : grupo.Lancamentos)
            Incluir(dynamic_cast<TnFprLancamento &>(*lancamento), agora);
    }

private:
    static void Incluir(TnFprLancamento &l, TDateTime agora)
    {
        // The key is counted within the office. Inside the lambda only "chave" is valid:
        // FprChaveLctoCtb gets its value after the helper returns, in time for the link and the
        // splits below.
        l.FprChaveLctoCtb =
            IncluirComProximoCodigo("FPRLCTOCTB", "FPRCHAVELCTOCTB", "CODIGOESCRIT = :ESCRIT", {l.CodigoEscrit}, [&](int64_t chave) {
                InsertRegistro(
                    "FPRLCTOCTB",
                    "CODIGOESCRIT, FPRCHAVELCTOCTB, CODIGOEMPRESA, CODIGOESTAB, DATALCTOCTB, VALORLCTOCTB, CONTACTBDEB, CONTACTBCRED, "
                    "CODIGOHISTCTB, COMPLHIST, NUMERODCTO, CHAVEORIGEM, CODIGOORIGLCTOCTB, LCTOCONCILDEB, LCTOCONCILCRED, TIPOORIGEM, "
                    "CODIGOCABECALHO, NUMEROPARCELA, SERIENS, NUMERONS, TIPOLCTOINTEGRA, INSCRFEDERAL, CODIGOUSUARIO, DATAHORALCTOCTB",
                    {l.CodigoEscrit,
                     chave,
                     OuNulo(l.CodigoEmpresa),
                     OuNulo(l.CodigoEstab),
                     l.DataLcto,
                     l.Valor,
                     OuNulo(l.ContaCtbDebito),
                     OuNulo(l.ContaCtbCredito),
                     OuNulo(l.CodigoHistCtb),
                     OuNulo(l.ComplHistCtb.left(TamanhoComplemento)),
                     OuNulo(l.NumeroDcto),
                     OuNulo(l.ChaveOrigem),
                     OuNulo(l.OrigemLcto),
                     l.LctoConcDeb,
                     l.LctoConcCred,
                     l.Contabilizar,
                     OuNulo(l.CodigoCabecalho),
                     OuNulo(l.NumeroParcela),
                     OuNulo(l.SerieNS),
                     OuNulo(l.NumeroNS),
                     l.TipoLancamento,
                     OuNulo(l.InscrFederal),
                     OuNulo(nDMConexao.CodigoUsuario),
                     agora});
            });
        // Ties the entry to its incoming invoice; entries of other kinds, or without a document
        // code, get no such row.
        if (l.Contabilizar == gcNotaEntrada && l.CodigoCabecalho != 0)
            InsertRegistro("NOTAENTRADACTB", "CODIGOESCRIT, CODIGONOTAENT, FPRCHAVELCTOCTB",
                           {l.CodigoEscrit, l.CodigoCabecalho, l.FprChaveLctoCtb});
        for (const TLancamentoGerencialBase &g : JuntarGerenciais(l))
            InsertRegistro("FPRLCTOGER",
                           "CODIGOESCRIT, FPRCHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO, CONTACTB, DATALCTOCTB, VALORLCTOGER",
                           {l.CodigoEscrit, l.FprChaveLctoCtb, g.Natureza, g.CodigoCentroCusto, g.ContaCtb, l.DataLcto, g.Valor});
    }

    TGrupoLancamento &grupo;
};

}

std::unique_ptr<TnFprGravarContabilizacao> TnFprFactoryGravarContabilizacao::NovaGravacao(int tipo, TGrupoLancamento &grupo,
                                                                                          const QString &arquivo, bool parear)
{
    // "arquivo" is used only by the file writer and "parear" only by the ledger writer. A bad file
    // name shows up in Gravar, not here.
    if (tipo == tgArquivo)
        return std::make_unique<TnGravarArquivo>(grupo, arquivo);
    if (tipo == tgContabilidade)
        return std::make_unique<TnGravarContabilidade>(grupo, parear);
    return std::make_unique<TnGravarIntegracao>(grupo);
}

}
