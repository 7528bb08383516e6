#include "nCtbContaDoExtrato.h"
#include "nBlockCommand.h"
#include "nCtbExtrato.h"
#include "nDM.h"
#include "nFprTipos.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilInscr.h"

using namespace nCtbExtrato;
using namespace nFprTipos;

namespace nCtbContaDoExtrato {

namespace {

Variant Numero(const QString &texto)
{
    int64_t numero = 0;
    return TryStrToInt(Trim(texto), numero) ? Variant(numero) : Variant();
}

int TipoDoBanco(int posicoes, const QString &banco)
{
    static constexpr int tipos[][3] = {{200, 237, acBradesco237CNAB200}, {200, 341, acItau341CNAB200},     {240, 748, acSicredi748CNAB240},
                                       {240, 41, acBanrisul041CNAB240},  {240, 237, acBradesco237CNAB240}, {240, 27, acBesc027CNAB240},
                                       {240, 341, acItau341CNAB240},     {240, 269, acHSBC399CNAB240},     {240, 104, acCEF373CNAB240}};
    for (const auto &[tamanho, numero, tipo] : tipos)
        if (tamanho == posicoes && numero == banco.toInt())
            return tipo;
    throw Exception(QString("Arquivo %1: Banco número %2 constante no arquivo não é suportado.").arg(posicoes).arg(banco));
}

void CompletarCadastro(const TnOrigem &origem, const QString &cnpj)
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
        if (origem.Empresa == 0)
            throw Exception("Não foi localizado nenhum estabelecimento cadastrado com o CNPJ " + cnpj + " que consta no arquivo!");
        const int64_t codigo = PegarProximoCodigo("CONTABANCARIA", "CODIGOCONTABANCARIA");
        bloco.Add(
            "insert into CONTABANCARIA (CODIGOCONTABANCARIA, CODIGOBANCO, NUMEROAGENCIA, NUMEROCONTA, DIGITOCONTA) values (?, ?, ?, ?, ?)",
            {codigo, banco, origem.Agencia, conta, origem.Digito});
        bloco.Add("insert into CONTABANCARIAEMPRESA (SEQ, CODIGOCONTABANCARIA, CODIGOEMPRESA) values (1, ?, ?)", {codigo, origem.Empresa});
    }
    bloco.ExecutarComTransacao();
    AtualizarDM("TnZovDCContaBancaria");
}

TnOrigem DeOFX(int tipo, const QString &texto)
{
    const QString banco = LimparStrToInteger(ValorDaTag(texto, "BANKID")), conta = LimparStrToInteger(ValorDaTag(texto, "ACCTID"));
    // Sicredi writes the agency in front of the account.
    return {
        tipo, banco, tipo == acOFX && banco == "748" ? conta.mid(3) : conta, {}, ValorDaTag(texto, "BRANCHID").section('-', 0, 0).toInt()};
}

TnOrigem DeCNAB240(const QString &cabecalho)
{
    const QString cnpj = FormatarInscrFederal(nifCNPJ, Trecho(cabecalho, 19, 32)), digito = Trim(Trecho(cabecalho, 71, 71));
    TnOrigem origem{.Banco = Trecho(cabecalho, 1, 3),
                    .Conta = Trecho(cabecalho, 59, 70),
                    .Digito = digito.isEmpty() ? "0" : digito,
                    .Agencia = Trecho(cabecalho, 53, 57).toInt(),
                    .Empresa = PegarValorCampo("ESTAB", "CODIGOEMPRESA", "INSCRFEDERAL = ?", {cnpj}).AsInteger()};
    CompletarCadastro(origem, cnpj);
    origem.Tipo = TipoDoBanco(240, origem.Banco);
    return origem;
}

}

bool EhOFXouOFC(const QString &arquivo) { return InStrArray(arquivo.right(4), {".ofx", ".ofc"}); }

TnOrigem Reconhecer(const QString &arquivo, const QString &texto)
{
    if (EhOFXouOFC(arquivo))
        return DeOFX(arquivo.endsWith('c', Qt::CaseInsensitive) ? acOFC : acOFX, texto);
    const QStringList linhas = Linhas(texto);
    if (linhas[0].size() == 240)
        return DeCNAB240(linhas[0]);
    if (linhas[0].size() != 200)
        throw Exception("Tipo de arquivo informado não é suportado ou é inválido");
    const QString banco = Trecho(linhas[0], 77, 79);
    return {.Tipo = TipoDoBanco(200, banco), .Banco = banco, .Conta = Trecho(linhas.value(1), 31, 40)};
}

TnDestino ProcurarConta(const TnOrigem &origem)
{
    // The number may be registered without its check digit, and may exist in several agencies and companies.
    const auto contas = ExecutarSQL(
        "select CB.CODIGOCONTABANCARIA, BC.CODIGOEMPRESA, BC.CODIGOESTAB, BC.CONTACTB from CONTABANCARIA CB "
        "left join BANCOCONTA BC on BC.CODIGOCONTABANCARIA = CB.CODIGOCONTABANCARIA "
        "where CB.CODIGOBANCO = :BANCO and (CB.NUMEROCONTA = :CONTA or CB.NUMEROCONTA = :SEMDIGITO) "
        "order by case when CB.NUMEROCONTA = :CONTA then 0 else 1 end, case when CB.NUMEROAGENCIA = :AGENCIA then 0 else 1 end, "
        "case when BC.CODIGOEMPRESA = :EMPRESA then 0 when BC.CODIGOEMPRESA = :ESCOLHIDA then 1 when BC.CONTACTB is not null then 2 else 3 end, "
        "CB.CODIGOCONTABANCARIA",
        {origem.Banco.toInt(), Numero(origem.Conta), Numero(origem.Conta.left(origem.Conta.size() - 1)),
         origem.Agencia ? Variant(origem.Agencia) : Variant(), origem.Empresa, Selecao().Param("CodigoEmpresa")});
    const QString daEmpresa = origem.Empresa ? QString(";CODIGOEMPRESA=%1").arg(origem.Empresa) : QString();
    if (contas->IsEmpty())
        throw EnLinkDM(QString("A empresa ainda não possui cadastro da conta bancária presente no arquivo(%1 - %2), acesse o menu cadastro "
                               "\\ Conta Bancária ou ")
                           .arg(origem.Banco, origem.Conta),
                       "TnZovDMContaBancaria", {},
                       QString("CODIGOBANCO=%1;NUMEROCONTA=%2").arg(Numero(origem.Banco).AsString(), Numero(origem.Conta).AsString())
                           + TemDados(";DIGITOCONTA=", origem.Digito) + daEmpresa);
    const TnClientDataSet &conta = *contas;
    if (conta["CONTACTB"].IsNull())
        throw EnLinkDM(
            "A empresa ainda não possui cadastro de conta bancária, para configurar acesse o menu cadastro \\ Conta Bancária ou ",
            "TnctbDMBANCOCONTA", {}, "CODIGOCONTABANCARIA=" + conta["CODIGOCONTABANCARIA"].AsString() + daEmpresa);
    return {conta["CODIGOEMPRESA"].AsInteger(), conta["CODIGOESTAB"].AsInteger(), conta["CONTACTB"].AsInteger(),
            conta["CODIGOCONTABANCARIA"].AsInteger()};
}

}
