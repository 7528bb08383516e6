/*
 * Finds the account number of a customer or supplier, reserves one where there is none, and later
 * turns it into an account of the chart. ProcurarPessoa answers from memory or reads the
 * reservation of the company, or of its group of persons if it has one. A missing number leads to
 * Reservar, which works under locks in one transaction and prefers the number of a related
 * registration to a new one. ChecarConta then takes such a number and inserts the account when the
 * chart lacks it. A number of 0 stands for no account throughout.
 */
#include "nFisDMControlePessoa_U.h"
#include "nDadosPessoa.h"
#include "nFisDMControleEstab_U.h"
#include "nModuloDeControle.h"
#include "nNumerosLctoCtb.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <set>

using nFisDMControleEstab_U::ControleEstab;

namespace nFisDMControlePessoa_U {
namespace {

TnModuloDeControle<TnFisDMControlePessoa> controle("TnFisDMControlePessoa", "Controle dos Clientes e Fornecedores");

using TnTipoPessoa = TnFisDMControlePessoa::TnTipoPessoa;
using enum TnFisDMControlePessoa::TnTipoPessoa;

// Values are passed in the order in which the names first appear in a statement, and a repeated
// name takes a single value.
const QString DaEmpresa = "CODIGOEMPRESA = :EMPRESA", DaPessoa = "CODIGOPESSOA = :PESSOA";

template <class T> struct TnPorTipo {
    T Cli{}, For{};
    const T &operator[](TnTipoPessoa tipo) const { return tipo == Cliente ? Cli : For; }
    T &operator[](TnTipoPessoa tipo) { return tipo == Cliente ? Cli : For; }
};
using TnContas = TnPorTipo<int64_t>;
const TnPorTipo<QString> Coluna{"CONTACTBCLI", "CONTACTBFOR"}, Nome{"Cliente", "Fornecedor"};

// Both ends belong to the range. The default, 0 to 0, holds no usable number, so a company without
// a group has nothing to leave out.
struct TnFaixa {
    int64_t Inicio = 0, Fim = 0;
    bool Tem(int64_t conta) const { return conta >= Inicio && conta <= Fim; }
};

/// The reservations of one company or group.
struct TnReservas {
    QString Tabela, ColunaDono, Onde;
    QString Cadastro; ///< the table with the owner's row
    int64_t Dono;

    QString DoDono() const { return ColunaDono + " = :DONO"; }
    TnContas Ler(int64_t pessoa) const
    {
        const Variant lidas = PegarValorCampo(Tabela, "CONTACTBCLI, CONTACTBFOR", DoDono() + " and " + DaPessoa, {Dono, pessoa});
        return {lidas[0].AsInteger(), lidas[1].AsInteger()};
    }
    /// Until the transaction ends no other station reserves here.
    void Travar() const { ExecutarSQL(QString("select %1 from %2 where %3 with lock").arg(ColunaDono, Cadastro, DoDono()), {Dono}); }
    void Gravar(int64_t pessoa, const TnContas &contas) const
    {
        try {
            // The insert runs only when the update reached no row, so a person who has a row keeps
            // it.
            if (!ExecutarSQLDireto(
                    QString("update %1 set CONTACTBCLI = :CLI, CONTACTBFOR = :FORN where %2 and %3").arg(Tabela, DoDono(), DaPessoa),
                    {contas.Cli, contas.For, Dono, pessoa}))
                InsertRegistro(Tabela, ColunaDono + ", CODIGOPESSOA, CONTACTBCLI, CONTACTBFOR", {Dono, pessoa, contas.Cli, contas.For});
        } catch (const EDatabaseError &) {
            throw Exception(Falha(pessoa));
        }
    }
    QString Falha(int64_t pessoa) const
    {
        return QString("Não foi possível incluir a reserva de conta %1: %2 para o Cliente/Fornecedor: %3").arg(Onde).arg(Dono).arg(pessoa);
    }
};

// ---- the configuration

TnPorTipo<TnFaixa> CarregarInfoGrupo(int64_t grupo)
{
    const Variant lido = PegarValorCampo("GRUPESSOA", "CODIGOGRUPESSOA, INTCONTACLIINI, INTCONTACLIFIM, INTCONTAFORINI, INTCONTAFORFIM",
                                         "CODIGOGRUPESSOA = :GRUPO", {grupo});
    if (lido[0].IsNull())
        throw Exception(QString("Não foi possível encontrar o cadastro do grupo de clientes e fornecedores com o código: %1").arg(grupo));
    return {{lido[1].AsInteger(), lido[2].AsInteger()}, {lido[3].AsInteger(), lido[4].AsInteger()}};
}

/// The usual classifications.
TnPorTipo<QString> CarregarInfoEmpresa(int64_t empresa)
{
    const Variant lido = PegarValorCampo("CFGPLANOESPEC", "CLASSIFCLIENTE, CLASSIFFORNEC", DaEmpresa, {empresa});
    if (lido[0].IsNull() || lido[1].IsNull())
        throw EnLinkDM(
            QString("Não foi possível encontrar a configuração de clientes/fornecedores no plano específico da empresa: %1").arg(empresa),
            "TnCtbDMCfgPlanoEspec");
    return {lido[0].AsString(), lido[1].AsString()};
}

/// The last number that the standard chart keeps for itself.
int64_t CarregarInfoPadrao(int64_t padrao)
{
    if (padrao == 0)
        return 0;
    // coalesce turns an empty final number into 0, so null is left to mean that the configuration
    // has no row.
    const Variant lido = PegarValorCampo("CFGPLANOPADRAO", "coalesce(CONTAFINAL, 0)", "CODIGOPADRAO = :PADRAO", {padrao});
    if (lido.IsNull())
        throw Exception(QString("Não foi possível encontrar a configuração do plano padrão com o código: %1").arg(padrao));
    return lido.AsInteger();
}

/// By the form of person: 1 and 2 individuals, 3 and 4 firms, of the head office's state and of others; 10 without registration.
QString CarregarClassifEspecial(int64_t empresa, int64_t pessoa, TnTipoPessoa tipo)
{
    // Without a row for a particular form of person the result is empty, and ChecarConta falls
    // back on the usual classification.
    if (!PegarTemRegistro("CFGPLANOESPECPESSOA", DaEmpresa + " and FORMAPESSOA <> 0", {empresa}))
        return {};
    const Variant dados = PegarValorCampo("PESSOA", "TIPOINSCR, SIGLAESTADO", DaPessoa, {pessoa});
    const int64_t inscricao = VarToIntDef(dados[0], 4);
    const bool deFora =
        dados[1].AsString() != PegarValorCampo("ESTAB", "SIGLAESTADO", DaEmpresa + " and CODIGOESTAB = 1", {empresa}).AsString();
    // deFora adds 1 or 0: a firm (2) of another state gives 3 + 1 = 4, one of the same state 3.
    // Kinds other than 1, 2 and 4 look for form 0.
    const int forma = inscricao == 1 ? 1 + deFora : inscricao == 2 ? 3 + deFora : inscricao == 4 ? 10 : 0;
    return PegarValorCampo("CFGPLANOESPECPESSOA", "CLASSIFCONTA", DaEmpresa + " and TIPOPESSOA = :TIPO and FORMAPESSOA = :FORMA",
                           {empresa, tipo, forma})
        .AsString();
}

// ---- numbers

bool VerificaContaCtbMatFil() { return PegarValorCampo("OPCAOSISTEMA", "USAMESMACONTACTBMATFIL").AsString() != "0"; }

/// The first other registration of the same person, or of the same firm's head office and branches, whose accounts serve.
TnContas DeOutroCadastro(const TnReservas &reservas, int64_t pessoa, const std::function<bool(const TnContas &)> &servem)
{
    constexpr int Raiz = 10; // "11.222.333"
    const Variant dados = PegarValorCampo("PESSOA", "TIPOINSCR, INSCRFEDERAL", DaPessoa, {pessoa});
    const int64_t tipo = VarToIntDef(dados[0], 1);
    const QString inscricao = dados[1].AsString();
    // Blank registrations would match one another and give strangers the same account.
    if (tipo == 4 || LimparStrToAlphaNumeric(inscricao).isEmpty())
        return {};
    // Firms are matched by their first 10 characters, punctuation included, so head office and
    // branches find each other. A shorter text has to match as a whole.
    const bool pelaRaiz = tipo == 2 && inscricao.size() >= Raiz;
    const auto outras = ExecutarSQL(
        QString("select CODIGOPESSOA from PESSOA where CODIGOPESSOA <> :PESSOA and TIPOINSCR = :TIPO and INSCRFEDERAL %1 :INSCRICAO")
            .arg(pelaRaiz ? "starting with" : "="),
        {pessoa, tipo, pelaRaiz ? inscricao.left(Raiz) : inscricao});
    for (; !outras->Eof(); outras->Next())
        if (const TnContas contas = reservas.Ler(outras->Fields(0).AsInteger()); servem(contas))
            return contas;
    return {};
}

/// The highest account of the chart beside the groups' ranges. A chart grows at its end, so the next look begins where the last one ended.
int64_t MaiorConta(int64_t empresa, const TnPorTipo<TnFaixa> &doGrupo)
{
    // The remembered number is only a starting point and lasts as long as the process; Refresh
    // doesn't clear it.
    static std::map<int64_t, int64_t> vistas;
    int64_t &vista = vistas[empresa];
    // The second pass, from 0, serves when no account is left from the remembered number upward,
    // as after a deletion. For a company not seen before both passes begin at 0.
    for (const int64_t de : {vista, int64_t(0)}) {
        const Variant maior =
            PegarValorCampo("PLANOESPEC", "max(CONTACTB)",
                            DaEmpresa + " and CONTACTB >= :DE and CONTACTB not between :A and :B and CONTACTB not between :C and :D",
                            {empresa, de, doGrupo.Cli.Inicio, doGrupo.Cli.Fim, doGrupo.For.Inicio, doGrupo.For.Fim});
        if (!maior.IsNull())
            return vista = maior.AsInteger();
    }
    return 0;
}

int64_t GerarReservaContaEmpresa(const TnReservas &reservas, int64_t contaFinalPadrao)
{
    const Variant grupo = PegarValorCampo("CFGPLANOESPEC", "CODIGOGRUPESSOA", DaEmpresa, {reservas.Dono});
    const auto doGrupo = grupo.IsNull() ? TnPorTipo<TnFaixa>() : CarregarInfoGrupo(grupo.AsInteger());
    // Only the check counts here: it throws before a number is reserved for which ChecarConta
    // would find no classification.
    CarregarInfoEmpresa(reservas.Dono);
    const int64_t ultima = MaiorConta(reservas.Dono, doGrupo);
    // Reserved numbers aren't in the chart until something is posted to them. Each half has an index of its own.
    std::set<int64_t> reservadas;
    const auto lidas = ExecutarSQL(QString("select CONTACTBCLI, CONTACTBFOR from PESSOACONTACTB where (%1 and CONTACTBCLI > :ULTIMA) "
                                           "or (%1 and CONTACTBFOR > :ULTIMA)")
                                       .arg(DaEmpresa),
                                   {reservas.Dono, ultima});
    // Both columns go in, though one may be 0 or below ultima. That does no harm, since the search
    // starts higher.
    for (; !lidas->Eof(); lidas->Next())
        reservadas.insert({lidas->Fields(0).AsInteger(), lidas->Fields(1).AsInteger()});
    // Starts above both the chart and the numbers of the standard chart. With ultima 500,
    // contaFinalPadrao 300, a customers' range of 501 to 900 and 901 reserved, 501 jumps to 900,
    // the loop's step makes it 901, and 902 is returned.
    for (int64_t conta = std::max(ultima, contaFinalPadrao) + 1;; ++conta) {
        if (doGrupo.Cli.Tem(conta) || doGrupo.For.Tem(conta))
            conta = doGrupo[doGrupo.Cli.Tem(conta) ? Cliente : Fornecedor].Fim;
        else if (!reservadas.contains(conta))
            return conta;
    }
}

/// The first number from this one on that is neither reserved nor an account that a company of the group had before, which is
/// somebody else's.
int64_t ContaLivre(int64_t grupo, int64_t conta, int64_t fim)
{
    // The walk below needs the numbers ascending and without repeats, which "union" and "order by
    // 1" give: a second 100 would end it at 101 even if 101 were taken.
    const auto usadas =
        ExecutarSQL("select CONTACTBCLI CONTA from GRUPESSOACONTACTB where CODIGOGRUPESSOA = :GRUPO and CONTACTBCLI between :DE and :FIM "
                    "union select CONTACTBFOR from GRUPESSOACONTACTB where CODIGOGRUPESSOA = :GRUPO and CONTACTBFOR between :DE and :FIM "
                    "union select P.CONTACTB from CFGPLANOESPEC E join PLANOESPEC P on P.CODIGOEMPRESA = E.CODIGOEMPRESA "
                    "where E.CODIGOGRUPESSOA = :GRUPO and P.CONTACTB between :DE and :FIM order by 1",
                    {grupo, conta, fim});
    // From 100, with 100, 101 and 103 used, it stops at 102. With everything used it reaches fim +
    // 1, which the caller must reject.
    for (; !usadas->Eof() && usadas->Fields(0).AsInteger() == conta; usadas->Next())
        ++conta;
    return conta;
}

int64_t GerarReservaContaGrupo(const TnReservas &reservas, TnTipoPessoa tipo, int64_t pessoa)
{
    const TnFaixa faixa = CarregarInfoGrupo(reservas.Dono)[tipo];
    // 0 means no account, so a range that begins there is used from 1.
    const int64_t inicio = std::max<int64_t>(faixa.Inicio, 1);
    int64_t conta = PegarProximoCodigo(reservas.Tabela, Coluna[tipo], reservas.DoDono(), {reservas.Dono}, 0, inicio);
    // The list copies both starts before conta is assigned again. The first try goes on from the
    // suggested number, the second looks for gaps from the beginning of the range. Tem rejects a
    // start past the end as well as the fim + 1 of a full range.
    for (const int64_t de : {conta, inicio})
        if (faixa.Tem(de) && faixa.Tem(conta = ContaLivre(reservas.Dono, de, faixa.Fim)))
            return conta;
    throw Exception(reservas.Falha(pessoa) + QString("\r\nNão há conta livre de %1 a %2.").arg(faixa.Inicio).arg(faixa.Fim));
}

/// Gives the person the accounts of these kinds that it lacks. One that it has is never replaced.
TnContas Reservar(int64_t empresa, const TnReservas &reservas, int64_t pessoa, std::vector<TnTipoPessoa> tipos,
                  const std::function<int64_t(TnTipoPessoa)> &nova)
{
    const auto completas = [&](const TnContas &contas) {
        return std::ranges::all_of(tipos, [&](TnTipoPessoa tipo) { return contas[tipo] != 0; });
    };
    const bool compartilha = VerificaContaCtbMatFil();
    // With sharing on, a person without a row in PESSOA gets zeros and nothing is written.
    if (compartilha && !PegarTemRegistro("PESSOA", DaPessoa, {pessoa}))
        return {};
    TnTransacao transacao;
    TravarEmpresaCtb(empresa); // a posting run has it already, and another one would have both in the other order
    reservas.Travar();
    // Read again under the lock: another station may have reserved since the caller looked, and
    // its number must stand.
    TnContas contas = reservas.Ler(pessoa);
    const TnContas alheias = compartilha ? DeOutroCadastro(reservas, pessoa, completas) : TnContas();
    // A new number is made only for a kind asked for, but one found elsewhere is taken for either
    // kind. Asked for Cliente, with own accounts 0 and 77 and another registration's 120 and 130,
    // the person ends with 120 and 77.
    for (const TnTipoPessoa tipo : {Cliente, Fornecedor})
        if (contas[tipo] == 0)
            contas[tipo] = alheias[tipo] == 0 && std::ranges::count(tipos, tipo) ? nova(tipo) : alheias[tipo];
    reservas.Gravar(pessoa, contas);
    transacao.Commit();
    return contas;
}

TnContas CarregarPessoaEmpresa(int64_t empresa, int64_t estab, TnTipoPessoa tipo, int64_t pessoa)
{
    const int64_t contaFinal = CarregarInfoPadrao(ControleEstab().AsInteger(empresa, estab, "CodigoPadrao"));
    const TnReservas reservas{"PESSOACONTACTB", "CODIGOEMPRESA", "na Empresa", "CFGPLANOESPEC", empresa};
    if (const TnContas contas = reservas.Ler(pessoa); contas[tipo] != 0)
        return contas;
    // With the setting off nothing is reserved, and the exception asks for the account to be
    // entered first.
    if (!ControleEstab().AsBoolean(empresa, estab, "UsaPessoaContaCtbAuto"))
        throw EnLinkDM(QString("Empresa está configurada para não gerar automaticamente as contas contábeis de fornecedores/clientes.\r\n"
                               "Cadastrar as contas antes de continuar o processo de contabilização.\r\n"
                               "Verifique a reserva da conta contábil para o %1: %2")
                           .arg(Nome[tipo])
                           .arg(pessoa),
                       "TnZovDMPessoaContaCtb", QString("CODIGOPESSOA = %1").arg(pessoa), QString("CODIGOPESSOA=%1").arg(pessoa));
    return Reservar(empresa, reservas, pessoa, {tipo}, [&](TnTipoPessoa) { return GerarReservaContaEmpresa(reservas, contaFinal); });
}

TnContas CarregarPessoaGrupo(int64_t empresa, int64_t grupo, int64_t pessoa)
{
    const TnReservas reservas{"GRUPESSOACONTACTB", "CODIGOGRUPESSOA", "no Grupo", "GRUPESSOA", grupo};
    // A group reserves both kinds at once, so one missing number is enough to go on to Reservar,
    // even if it isn't the kind that ProcurarPessoa was asked for. UsaPessoaContaCtbAuto isn't
    // consulted on this path.
    if (const TnContas contas = reservas.Ler(pessoa); contas.Cli != 0 && contas.For != 0)
        return contas;
    return Reservar(empresa, reservas, pessoa, {Cliente, Fornecedor},
                    [&](TnTipoPessoa tipo) { return GerarReservaContaGrupo(reservas, tipo, pessoa); });
}

}

TnFisDMControlePessoa &ControlePessoa() { return controle.Modulo(); }
void RegistrarControlePessoa() { controle.Registrar(); }

int64_t TnFisDMControlePessoa::ProcurarPessoa(int64_t empresa, int64_t estab, TnTipoPessoa tipo, int64_t pessoa)
{
    // exchange stores the new count and gives back the old one. If the count moved, a remembered
    // number may have been rolled back and could go to another person.
    if (std::exchange(desfeitas, nDMConexao.Desfeitas()) != nDMConexao.Desfeitas())
        contas.clear();
    // A remembered 0 doesn't count, so a person without an account is looked up again each time.
    if (const auto conhecida = contas.find({empresa, tipo, pessoa}); conhecida != contas.end() && conhecida->second != 0)
        return conhecida->second;
    const int64_t grupo = ControleEstab().AsInteger(empresa, estab, "CodigoGruPessoa");
    const TnContas lidas = grupo == 0 ? CarregarPessoaEmpresa(empresa, estab, tipo, pessoa) : CarregarPessoaGrupo(empresa, grupo, pessoa);
    // The key leaves out the establishment, so all those of a company share the answer. Only the
    // kind asked for is kept, though lidas may hold both.
    return contas[{empresa, tipo, pessoa}] = lidas[tipo];
}

bool TnFisDMControlePessoa::ChecarConta(int64_t empresa, TnTipoPessoa tipo, int64_t pessoa, int64_t conta)
{
    if (conta == 0) // the answer for a person who has none
        return false;
    // An account that exists is left as it is, even if the person's name or classification has
    // changed since.
    if (PegarTemRegistro("PLANOESPEC", DaEmpresa + " and CONTACTB = :CONTA", {empresa, conta}))
        return true;
    const QString usual = CarregarInfoEmpresa(empresa)[tipo], especial = CarregarClassifEspecial(empresa, pessoa, tipo);
    const Variant nome = PegarValorCampo("PESSOA", "NOMEPESSOA", DaPessoa, {pessoa});
    const QString descricao = nome.IsNull() ? Nome[tipo] + " não encontrado" : nome.AsString();
    const int natureza = tipo == Cliente ? 1 : -1, usuario = nDMConexao.CodigoUsuario;
    // NATUREZA fills both NATURSALDO and NATURIMOB, with 1 for a customer and -1 for a supplier.
    // User code 0 is written as null.
    ExecutarSQLDireto(
        "insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, TIPOCONTA, CLASSIFCONTA, DESCRCONTA, EMITIRBALANCO, NATURSALDO, CTRLSALDO, "
        "TIPOCOTACAO, COTACAO, CONTAIMOB, NATURIMOB, TIPOENCARGO, TAXAENCARGO, LIMITEENCARGO, APELIDOCONTA, DATAHORACADAST, CODIGOUSUARIO, "
        "TIPOCONTACALC, TIPOCONTROLECONTABIL, AJUSTEVALORPRESENTE, AJUSTEPATRIMONIAL, IMPAIRMENT) "
        "values (:EMPRESA, :CONTA, 2, :CLASSIFICACAO, :DESCRICAO, 2, :NATUREZA, 3, 1, 1, '0', :NATUREZA, 1, 0, 0, :APELIDO, :AGORA, :USUARIO, "
        "1, 'LN', '0', '0', '0')",
        {empresa, conta, especial.isEmpty() ? usual : especial, descricao, natureza, SugerirApelido(descricao, 10), Now(),
         usuario ? Variant(usuario) : Variant()});
    return true;
}

}
