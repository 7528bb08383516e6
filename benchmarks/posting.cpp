// Pairs and writes 10,000 and 20,000 rows of a posting run, and writes as many with a bare prepared insert.
// DIVISOR=10 in the environment runs a tenth of it.
// Links: corebase_posting
#include "medir.h"
#include "nBancoNovo.h"
#include "nDPContabiliza_U.h"
#include "nTransacao.h"

namespace {

// Compares the time to pair and to write the rows of a posting process at one size and at twice
// that size, then sets the writing against a bare prepared insert. One process object serves all
// its runs: Encher empties and refills it, then AgruparLcto or GravarLctoDB is timed alone.
// Companies come from NovaEmpresa before rows are written to them, and main registers the classes
// before it creates the process by name.
const TDateTime Dia = EncodeDate(2024, 2, 10);

// The two class names returned here must be the ones main registers in its package, for the
// process refers to them by name.
struct TnProcessoMedido : nDPContabiliza_U::TnDPContabiliza {
    QString GetClassDMErro() override { return {}; }
    QString GetClassDMCtb() override { return "Lancamentos"; }
    QString GetClassDMGer() override { return "Gerenciais"; }

    /// Origins of ten rows each.
    void Encher(int empresa, int quantos, bool simples)
    {
        // The same object is filled again for the next measurement, so rows of the previous one
        // have to go first.
        LimparLcto();
        // With simples, even rows only debit 10 and odd rows only credit 20, and i / 2 is an
        // integer division, so neighbours match: rows 6 and 7 share the key 0 and the value 4.0.
        // Without it, a row carries both accounts and needs no partner.
        for (int i = 0; i < quantos; ++i)
            InserirLcto({.CodigoEmpresa = empresa,
                         .ChaveOrigem = QString::number(i / 10),
                         .Seq = i,
                         .CodigoEstab = 1,
                         .DataLctoCtb = Dia,
                         .ContaCtbDeb = simples && i % 2 ? 0 : 10,
                         .ContaCtbCred = simples && i % 2 == 0 ? 0 : 20,
                         .CodigoHistCtb = 1,
                         .ComplHist = "Compra",
                         .ValorLctoCtb = 1.0 + i / 2});
    }
};

/// Each measurement has a company of its own, so that none finds the rows of another.
int NovaEmpresa()
{
    // Raised before use, so the first company is 1 and later calls within the run never repeat a
    // code.
    static int empresa = 0;
    InsertRegistro("EMPRESA", "CODIGOEMPRESA, NOMEEMPRESA", {++empresa, "Aurora"});
    InsertRegistro(
        "ESTAB",
        "CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, CODIGOMUNIC, "
        "CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST",
        {empresa, 1, "Aurora", "Aurora", "Aurora", 2, "11.222.333/0001-81", "SC", 1, 1, "XV", Dia, Dia, Dia});
    // These are the two accounts that Encher and Inserir post to; they belong to the company and
    // so must be made for each new one.
    for (const int conta : {10, 20})
        InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA", {empresa, conta, QString::number(conta), 2});
    return empresa;
}

double Inserir(int quantos)
{
    const int empresa = NovaEmpresa();
    // Prepared before the clock starts, so the baseline holds only the executions and their
    // transaction.
    TnSQLPreparado insert = nDMConexao.Preparar(
        "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, CONTACTBCRED, CODIGOHISTCTB, COMPLHIST, "
        "VALORLCTOCTB, DATAHORALCTOCTB, CHAVEORIGEM) values (:A, :B, :C, :D, :E, :F, :G, :H, :I, :J, :K)");
    return Medir("bare inserts", [&] {
        TnTransacao transacao;
        // The same accounts, values and origin keys as Encher gives without simples, which keeps
        // the comparison fair. The key i + 1 can start from 1 again because the company is new.
        for (int i = 0; i < quantos; ++i)
            insert.Params({empresa, i + 1, 1, Dia, 10, 20, 1, "Compra", 1.0 + i / 2, Dia, QString::number(i / 10)}).Executar();
        transacao.Commit();
    });
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        InsertRegistro("MUNICIPIO", "SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC", {"SC", 1, "Blumenau"});
        ExecutarSQLDireto("update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')");
        InsertRegistro("HISTORICOCTB", "CODIGOHISTCTB, DESCRHISTCTB", {1, "Compra"});
        TnPacote pacote("medida");
        pacote.Classe<nDMLctoCtb_U::TnDMLctoCtb>("Lancamentos");
        pacote.Classe<nDMLctoGer_U::TnDMLctoGer>("Gerenciais");
        pacote.Classe<TnProcessoMedido>("Processo");
        auto &processo = *CriarDM<TnProcessoMedido>("Processo");
        processo.Individual = true;
        // Filling stays outside Medir. The pairing uses single-sided rows, the writing below
        // complete ones.
        const auto parear = [&](int linhas) {
            processo.Encher(1, linhas, true);
            return Medir(qPrintable(QString("pair %1 rows").arg(linhas)), [&] { processo.AgruparLcto(); });
        };
        const auto gravar = [&](int linhas) {
            processo.Encher(NovaEmpresa(), linhas, false);
            return Medir(qPrintable(QString("write %1 rows").arg(linhas)), [&] { processo.GravarLctoDB(); });
        };
        // An unset DIVISOR reads as 0 and is raised to 1, which also prevents a division by zero.
        // With 10 the sizes are 1,000 and 2,000 rows.
        const int linhas = 10'000 / std::max(qEnvironmentVariableIntValue("DIVISOR"), 1);
        const double pareadas = parear(linhas);
        Razao("pairing twice as many", parear(2 * linhas), pareadas, 2.2);
        // Kept because it serves twice: as the base for the doubled size and as the time set
        // against the bare inserts of as many rows.
        const double gravadas = gravar(linhas);
        Razao("writing twice as many", gravar(2 * linhas), gravadas, 2.2);
        Razao("writing against bare inserts", gravadas, Inserir(linhas), 1.5);
    });
}
