/*
 * Finds out which bank account a statement belongs to, and which company, branch and ledger
 * account stand behind it. Reconhecer reads the origin from the text, by tags or by fixed
 * positions. ProcurarConta looks that origin up, after adding it to the register where the file
 * carries a CNPJ, and returns the destination or raises a link to the screen that fills the gap.
 * TextoDaConta goes the other way and picks the text of a known destination. Both rely on
 * Cadastradas for the candidates.
 */
#include "nCtbContaDoExtrato.h"
#include "nAcessoEmpresas.h"
#include "nBlockCommand.h"
#include "nCtbExtrato.h"
#include "nDM.h"
#include "nFprTipos.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilInscr.h"
#include <QRegularExpression>

using namespace nCtbExtrato;
using namespace nFprTipos;

namespace nCtbContaDoExtrato {

namespace {

// Text that isn't a number becomes null and not 0, so as an SQL parameter it equals no row.
Variant Numero(const QString &texto)
{
    int64_t numero = 0;
    return TryStrToInt(Trim(texto), numero) ? Variant(numero) : Variant();
}

int TipoDoBanco(int posicoes, const QString &banco)
{
    if (const TnLeiaute *leiaute = LeiauteDoBanco(posicoes, banco.toInt()))
        return leiaute->Tipo;
    throw Exception(QString("Arquivo %1: Banco número %2 constante no arquivo não é suportado.").arg(posicoes).arg(banco));
}

// Both inserts wait in one block until the end, so an exception on the way doesn't leave an agency
// registered without its account.
void CompletarCadastro(const TnOrigem &origem)
{
    const Variant banco = Numero(origem.Banco), conta = Numero(origem.Conta);
    const Variant nome = PegarValorCampo("BANCO", "CODIGOBANCO, NOMEBANCO", "CODIGOBANCO = ?", {banco});
    if (nome.IsNull() || conta.IsNull())
        return; // the search for the account says what is missing
    TBlockCommand bloco;
    if (!PegarTemRegistro("AGENCIA", "CODIGOBANCO = ? and NUMEROAGENCIA = ?", {banco, origem.Agencia}))
        bloco.Add("insert into AGENCIA (CODIGOBANCO, NUMEROAGENCIA, DIGITOAGENCIA, NOMEAGENCIA, CODIGOAGENCIABANC) values (?, ?, ?, ?, ?)",
                  {banco, origem.Agencia, origem.Digito, nome[1], PegarCodigoVago("AGENCIA", "CODIGOAGENCIABANC")});
    if (!PegarTemRegistro("CONTABANCARIA", "CODIGOBANCO = ? and NUMEROAGENCIA = ? and NUMEROCONTA = ? and DIGITOCONTA = ?",
                          {banco, origem.Agencia, conta, origem.Digito})) {
        // Only a new account needs the company, for its row in CONTABANCARIAEMPRESA; a registered
        // one passes even if the CNPJ is unknown.
        if (origem.Empresa == 0)
            throw Exception("Não foi localizado nenhum estabelecimento cadastrado com o CNPJ " + origem.CNPJ + " que consta no arquivo!");
        const int64_t codigo = PegarProximoCodigo("CONTABANCARIA", "CODIGOCONTABANCARIA");
        bloco.Add(
            "insert into CONTABANCARIA (CODIGOCONTABANCARIA, CODIGOBANCO, NUMEROAGENCIA, NUMEROCONTA, DIGITOCONTA) values (?, ?, ?, ?, ?)",
            {codigo, banco, origem.Agencia, conta, origem.Digito});
        bloco.Add("insert into CONTABANCARIAEMPRESA (SEQ, CODIGOCONTABANCARIA, CODIGOEMPRESA) values (1, ?, ?)", {codigo, origem.Empresa});
    }
    bloco.ExecutarComTransacao();
    AtualizarDM("TnZovDCContaBancaria");
}

// Apart from the one bank cut below, Conta keeps all the digits of ACCTID, and SemAgencia holds
// the account alone, since the register may have either form. So "1234/56789-0" gives Agencia
// 1234, Conta 1234567890 and SemAgencia 567890.
TnOrigem DeOFX(int tipo, const QString &texto)
{
    static const QRegularExpression entreGrupos("[/\\s]+");
    const QString banco = LimparStrToInteger(ValorDaTag(texto, "BANKID")), escrita = ValorDaTag(texto, "ACCTID"),
                  conta = LimparStrToInteger(escrita);
    TnOrigem origem{.Tipo = tipo,
                    .Banco = banco,
                    // Sicredi writes the agency in front of the account.
                    .Conta = tipo == acOFX && banco.toInt() == 748 ? conta.mid(3) : conta,
                    .Agencia = ValorDaTag(texto, "BRANCHID").section('-', 0, 0).toInt(),
                    .Cartao = EhDeCartao(texto)};
    // So do others, but with a sign between them.
    if (const QStringList grupos = escrita.split(entreGrupos); grupos.size() == 2) {
        origem.Agencia = grupos[0].toInt();
        origem.SemAgencia = LimparStrToInteger(grupos[1]);
    } else if (origem.Agencia == 0 && conta.size() >= 10) { // or without one, such as Itaú
        // Without a sign the first four digits are taken as the agency, so 1234567890 splits into
        // 1234 and 567890. Conta still holds the whole number, in case it has no agency in it.
        origem.Agencia = conta.left(4).toInt();
        origem.SemAgencia = conta.mid(4);
    }
    return origem;
}

// Positions count from 1 and include both ends. The CNPJ and the agency fall back to the first
// line when the lot leaves them blank, while account and digit come from the lot alone.
TnOrigem DeCNAB240(const QStringList &linhas)
{
    // What a lot leaves out stands in the file's first line.
    const QString conta = CabecalhoDaConta(linhas), banco = Trecho(linhas[0], 1, 3), digito = Trim(Trecho(conta, 71, 71));
    const auto campo = [&](int de, int ate) {
        const QString doLote = Trecho(conta, de, ate);
        return Trim(doLote).isEmpty() ? Trecho(linhas[0], de, ate) : doLote;
    };
    const QString cnpj = FormatarInscrFederal(nifCNPJ, campo(19, 32));
    return {.Banco = banco,
            .Conta = Trecho(conta, 59, 70),
            .Digito = digito.isEmpty() ? "0" : digito,
            .Agencia = campo(53, 57).toInt(),
            .Empresa = PegarValorCampo("ESTAB", "CODIGOEMPRESA", "INSCRFEDERAL = ?", {cnpj}).AsInteger(),
            .CNPJ = cnpj};
}

// Bank and account must both be numbers other than 0. Callers check this before Cadastradas, where
// chopped(1) needs a text that isn't empty.
bool TemConta(const TnOrigem &origem) { return origem.Banco.toInt() != 0 && Numero(origem.Conta).AsInteger() != 0; }

// The best candidate comes first: the exact number, then the right agency, then the file's
// company, the chosen one, and any with a ledger account. For 1234567890 of agency 1234 the
// numbers tried are 1234567890, 123456789, 567890 and 56789, the last two only within that agency.
// An agency of 0 goes in as null and matches none. An account without a BANCOCONTA row still comes
// back, with those fields null.
std::unique_ptr<TnClientDataSet> Cadastradas(const TnOrigem &origem)
{
    // The number may be registered without its check digit, and may exist in several agencies and companies.
    return ExecutarSQL(
        "select CB.CODIGOCONTABANCARIA, BC.CODIGOEMPRESA, BC.CODIGOESTAB, BC.CONTACTB from CONTABANCARIA CB "
        "left join BANCOCONTA BC on BC.CODIGOCONTABANCARIA = CB.CODIGOCONTABANCARIA "
        "where CB.CODIGOBANCO = :BANCO and (CB.NUMEROCONTA = :CONTA or CB.NUMEROCONTA = :SEMDIGITO "
        "or CB.NUMEROAGENCIA = :AGENCIA and CB.NUMEROCONTA in (:SEMAGENCIA, :SEMAMBOS)) "
        "order by case when CB.NUMEROCONTA = :CONTA then 0 else 1 end, case when CB.NUMEROAGENCIA = :AGENCIA then 0 else 1 end, "
        "case when BC.CODIGOEMPRESA = :EMPRESA then 0 when BC.CODIGOEMPRESA = :ESCOLHIDA then 1 when BC.CONTACTB is not null then 2 else 3 end, "
        "CB.CODIGOCONTABANCARIA",
        {origem.Banco.toInt(), Numero(origem.Conta), Numero(origem.Conta.chopped(1)), origem.Agencia ? Variant(origem.Agencia) : Variant(),
         Numero(origem.SemAgencia), Numero(origem.SemAgencia.left(origem.SemAgencia.size() - 1)), origem.Empresa,
         Selecao().Param("CodigoEmpresa")});
}

}

bool EhOFXouOFC(const QString &arquivo) { return InStrArray(arquivo.right(4), {".ofx", ".ofc"}); }

TnOrigem Reconhecer(const QString &arquivo, const QString &texto)
{
    if (EhOFXouOFC(arquivo))
        return DeOFX(arquivo.endsWith('c', Qt::CaseInsensitive) ? acOFC : acOFX, texto);
    const QStringList linhas = Linhas(texto);
    // The length of the first line tells the two positional kinds apart, and the bank number then
    // picks the layout.
    if (linhas[0].size() == 240) {
        TnOrigem origem = DeCNAB240(linhas);
        origem.Tipo = TipoDoBanco(240, origem.Banco);
        return origem;
    }
    if (linhas[0].size() != 200)
        throw Exception("Tipo de arquivo informado não é suportado ou é inválido");
    const QString banco = Trecho(linhas[0], 77, 79);
    // value(1) gives an empty text if there is no second line, where an index would be out of
    // range.
    return {.Tipo = TipoDoBanco(200, banco), .Banco = banco, .Conta = Trecho(linhas.value(1), 31, 40)};
}

TnDestino ProcurarConta(const TnOrigem &origem)
{
    if (!TemConta(origem))
        throw EnLinkDP(QString("O arquivo %1 Para importá-lo, informe a conta contábil em ")
                           .arg(origem.Cartao ? "é de um cartão, e não de uma conta bancária." : "não diz de que conta bancária é."),
                       "TnCtbDPImportExtratoConciliacao", {}, QString("pTipoArquivo=%1").arg(origem.Tipo));
    // This comes before the search so that an account registered just now is found. It has no
    // BANCOCONTA row yet, so the second link below still asks for its ledger account.
    if (!origem.CNPJ.isEmpty())
        CompletarCadastro(origem);
    const auto contas = Cadastradas(origem);
    const QString daEmpresa = origem.Empresa ? QString(";CODIGOEMPRESA=%1").arg(origem.Empresa) : QString();
    if (contas->IsEmpty())
        throw EnLinkDM(QString("A empresa ainda não possui cadastro da conta bancária presente no arquivo(%1 - %2), acesse o menu cadastro "
                               "\\ Conta Bancária ou ")
                           .arg(origem.Banco, origem.Conta),
                       "TnZovDMContaBancaria", {},
                       QString("CODIGOBANCO=%1;NUMEROCONTA=%2").arg(Numero(origem.Banco).AsString(), Numero(origem.Conta).AsString())
                           + TemDados(";DIGITOCONTA=", origem.Digito) + daEmpresa);
    // Only the first row counts from here, so the order in Cadastradas decides the company and the
    // ledger account.
    const TnClientDataSet &conta = *contas;
    if (conta["CONTACTB"].IsNull())
        throw EnLinkDM(
            QString("Falta a conta contábil da conta bancária %1 - %2. ").arg(origem.Banco, origem.Conta)
                + "A empresa ainda não possui cadastro de conta bancária, para configurar acesse o menu cadastro \\ Conta Bancária ou ",
            "TnctbDMBANCOCONTA", {}, "CODIGOCONTABANCARIA=" + conta["CODIGOCONTABANCARIA"].AsString() + daEmpresa);
    const int64_t empresa = conta["CODIGOEMPRESA"].AsInteger(), estab = conta["CODIGOESTAB"].AsInteger();
    // The company comes from the register and may differ from the chosen one, so the user's access
    // to it is checked here.
    if (TnAcessoEmpresas().Negada(empresa, estab))
        throw Exception(
            QString("A conta do arquivo é da empresa %1, filial %2, que não está liberada para este usuário.").arg(empresa).arg(estab));
    return {empresa, estab, conta["CONTACTB"].AsInteger(), conta["CODIGOCONTABANCARIA"].AsInteger()};
}

// A text whose bank account matches the destination in full wins at once. Next comes the first
// text of another bank account on the same ledger account, and last a single text whose account
// has no ledger account at all. Two of those can't be told apart, so they end in the link.
QString TextoDaConta(const std::vector<TnTextoDeConta> &textos, const TnDestino &destino)
{
    QStringList doRazao, semDono, semDonoNemLinhas, nomes;
    for (const auto &[texto, comLinhas] : textos) {
        const TnOrigem origem = texto.contains('<') ? DeOFX(acOFX, texto) : DeCNAB240(Linhas(texto));
        nomes << (origem.Cartao ? "cartão " : origem.Banco + " - ") + origem.Conta;
        const auto contas = TemConta(origem) ? Cadastradas(origem) : nullptr;
        bool comDono = false;
        for (; contas && !contas->Eof(); contas->Next()) {
            const TnClientDataSet &conta = *contas;
            comDono = comDono || !conta["CONTACTB"].IsNull();
            if (conta["CODIGOEMPRESA"].AsInteger() != destino.Empresa || conta["CODIGOESTAB"].AsInteger() != destino.Estab
                || conta["CONTACTB"].AsInteger() != destino.ContaCtb)
                continue;
            if (conta["CODIGOCONTABANCARIA"].AsInteger() == destino.ContaBancaria)
                return texto;
            doRazao << texto;
        }
        if (!comDono)
            (comLinhas ? semDono : semDonoNemLinhas) << texto;
    }
    if (!doRazao.isEmpty())
        return doRazao[0];
    // Texts without lines count only when no ownerless text has lines.
    if (semDono.isEmpty())
        semDono = semDonoNemLinhas;
    if (semDono.size() == 1)
        return semDono[0];
    throw EnLinkDM("O arquivo tem extratos de várias contas (" + nomes.join(", ")
                       + "), e não se sabe qual é o da conta contábil informada. Ligue-a à sua conta bancária em ",
                   "TnctbDMBANCOCONTA");
}

}
