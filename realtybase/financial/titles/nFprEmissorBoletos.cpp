/*
 * Builds boletos from a billing configuration and a payer, has their bank data computed and
 * inserts them into BOLETO. The constructor first takes hold of the configuration's row and then
 * reads configuration and payer once for all boletos of the object. Emitir finds a new code and
 * Reemitir takes a given one; both go through CriarBoleto, which fills the boleto, and Gravar,
 * which computes and inserts it. The caller picks the bank number, with the help of
 * NossoNumeroGravado and NossoNumeroEmUso, and must store it with GravarNossoNumero, since issuing
 * does not.
 */
#include "nFprEmissorBoletos.h"
#include "nFprUtilFinanceiro.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nBoleto;
using namespace nFprUtilFinanceiro;

namespace nFprEmissorBoletos {

namespace {

constexpr char ErroBoleto[] = "Erro ao tentar gerar boleto!";
// Callers must pass the office first and then the configuration, in the order of the two
// parameters.
const QString DaConfiguracao = "CODIGOESCRIT = :ESCRIT and CODIGOEMPRESACFGBOLETO = :CONFIGURACAO";

// Must stay above the two queries, which are joined from it when the program starts. Both queries
// therefore have to use the aliases P, V and E.
const QString ColunasPessoa = "P.NOME, P.TIPOINSCFEDERAL, P.INSCFEDERAL, V.CEP, V.DSTIPOLOGRADORO, V.NOMELOGRADORO, V.NOMEBAIRRO, "
                              "V.NOMEMUNICIPIO, V.SIGLAESTADO, V.COMPLEMENTO, E.COMPLEMENTO COMPLEMENTOPESSOA, E.NRENDERECO";

// The account and its branch are inner joins, so a configuration lacking either gives no row,
// which CriarBoleto reports. Holder and address are left joins and may be missing. An office with
// several addresses gives several rows; ordering by SEQ puts the one to be used first.
const QString SQLConfiguracao =
    "select C.*, K.NRCONTABANC, K.DGCONTABANC, T.NOME TITULAR, A.NRAGENCIA, A.DGAGENCIA, A.CODIGOBANCO, " + ColunasPessoa + R"(
    from EMPRESACFGBOLETO C
        join PESSOACONTABANC K on K.CODIGOPESSOAFIN = C.CODIGOESCRIT and K.CODIGOCONTABANC = C.CODIGOCONTABANC
        join AGENCIABANC A on A.CODIGOAGENCIABANC = K.CODIGOAGENCIABANC
        join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = C.CODIGOESCRIT
        left join PESSOAFINANCEIRO T on T.CODIGOPESSOAFIN = K.CODIGOPESSOATITULAR
        left join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN
        left join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO
    where C.CODIGOESCRIT = :ESCRIT and C.CODIGOEMPRESACFGBOLETO = :CONFIGURACAO
    order by E.SEQ)";

// Takes the default address alone. As it is a left join, a payer without one is still found, with
// empty address fields.
const QString SQLSacado = "select " + ColunasPessoa + R"(
    from PESSOAFINANCEIRO P
        left join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and E.PADRAO = '1'
        left join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO
    where P.CODIGOPESSOAFIN = :PESSOA)";

// Serves both queries, which share the person columns. The name column is a parameter because the
// payee goes by the account holder's name and the payer by their own.
TPessoaBoleto LerPessoa(const TnClientDataSet &p, const char *colunaNome)
{
    // The two complements are joined with a space and trimmed, so that a missing one leaves no
    // blank at either end. State and postal code are cut to 2 and 8 characters, the latter after
    // everything but digits is removed.
    return {.TipoInscricao = int(p["TIPOINSCFEDERAL"].AsInteger()),
            .Inscricao = p["INSCFEDERAL"].AsString(),
            .Nome = p[colunaNome].AsString(),
            .Rua = p["DSTIPOLOGRADORO"].AsString() + p["NOMELOGRADORO"].AsString(),
            .Numero = p["NRENDERECO"].AsString(),
            .Complemento = Trim(p["COMPLEMENTO"].AsString() + u' ' + p["COMPLEMENTOPESSOA"].AsString()),
            .Bairro = p["NOMEBAIRRO"].AsString(),
            .Cidade = p["NOMEMUNICIPIO"].AsString(),
            .Estado = p["SIGLAESTADO"].AsString().left(2),
            .CEP = LimparStrToInteger(p["CEP"].AsString()).left(8)};
}

}

// The order matters: the row is locked first and read afterwards, so the configuration cannot be
// one that another station is just changing.
TnEmissorBoletos::TnEmissorBoletos(int64_t codigoEscrit, int64_t configuracao, int64_t codigoPessoaFin)
    : codigoEscrit(codigoEscrit), configuracao(configuracao)
{
    // Only Firebird gets this clause.
    const QString travar = nDMConexao.PegarTipoCon() == FireBird ? " with lock" : "";
    ExecutarSQL("select NOSSONUMERO from EMPRESACFGBOLETO where " + DaConfiguracao + travar, {codigoEscrit, configuracao});
    // Writing the number back unchanged alters nothing, but the write holds the row until the
    // transaction ends, also on databases where the select above does not lock.
    ExecutarSQLDireto("update EMPRESACFGBOLETO set NOSSONUMERO = NOSSONUMERO where " + DaConfiguracao, {codigoEscrit, configuracao});
    cdsConfBoleto = ExecutarSQL(SQLConfiguracao, {codigoEscrit, configuracao});
    cdsSacado = ExecutarSQL(SQLSacado, {codigoPessoaFin});
}

// Defined here because the header only declares TnClientDataSet, and the unique pointers need the
// full type to delete it.
TnEmissorBoletos::~TnEmissorBoletos() = default;

// Reads the table each time and not the configuration loaded by the constructor, so it also sees a
// number stored since then.
int64_t TnEmissorBoletos::NossoNumeroGravado() const
{
    return PegarValorCampo("EMPRESACFGBOLETO", "NOSSONUMERO", DaConfiguracao, {codigoEscrit, configuracao}).AsInteger();
}

// BOLETO keeps the number as text, so it is compared as text. The same number under another
// configuration does not count.
bool TnEmissorBoletos::NossoNumeroEmUso(int64_t numero) const
{
    return PegarTemRegistro("BOLETO", DaConfiguracao + " and NOSSONUMERO = :NUMERO", {codigoEscrit, configuracao, QString::number(numero)});
}

// Static, so it takes no lock of its own: the caller should still be in the transaction in which
// the numbers were taken.
void TnEmissorBoletos::GravarNossoNumero(int64_t codigoEscrit, int64_t configuracao, int64_t numero)
{
    UpDateValorCampo("EMPRESACFGBOLETO", "NOSSONUMERO", numero, DaConfiguracao, {codigoEscrit, configuracao});
}

// Returns the code of the new boleto. With DoEscritorio only the office's own codes count: if
// office 1 has reached 7 and office 2 has reached 90, office 1 gets 8. With DeTodos the condition
// stays empty and the next code would be 91.
int64_t TnEmissorBoletos::Emitir(const TnDadosBoleto &dados, int64_t nossoNumero, TnNumeracao numeracao)
{
    TFieldsWhere onde;
    if (numeracao == DoEscritorio)
        onde.Add("CODIGOESCRIT", codigoEscrit);
    return ComMensagem(ErroBoleto, [&] {
        // The boleto is built inside the callback because the code, known only there, also becomes
        // its SeuNumero.
        return IncluirComProximoCodigo("BOLETO", "CODIGOBOLETO", onde.Condicao, onde.Valores,
                                       [&](int64_t codigo) { Gravar(CriarBoleto(dados, nossoNumero, codigo)); });
    });
}

// Inserts under the given code and does not update, so dealing with the earlier row of that code
// is up to the caller.
void TnEmissorBoletos::Reemitir(const TnDadosBoleto &dados, int64_t nossoNumero, int64_t codigo)
{
    ComMensagem(ErroBoleto, [&] { Gravar(CriarBoleto(dados, nossoNumero, codigo)); });
}

// The result belongs to the list in this object and must not be used after the object is gone.
TBoleto &TnEmissorBoletos::CriarBoleto(const TnDadosBoleto &dados, int64_t nossoNumero, int64_t codigo)
{
    const TnClientDataSet &c = *cdsConfBoleto;
    // Both checks come before the boleto is added, so a refusal leaves no half-filled one in the
    // list.
    if (c.IsEmpty())
        throw Exception(QString("A configuração de boleto %1 não existe, ou não tem conta bancária com agência.").arg(configuracao));
    // The payer's query has no inner joins, so it is empty only if the person does not exist.
    if (cdsSacado->IsEmpty())
        throw Exception("O pagador não foi localizado.");

    TBoleto &b = boletos.FactoryBoleto();
    b.Codigo = codigo;
    b.SeuNumero = QString::number(codigo);
    b.NumeroDocumento = QString::number(dados.CodigoTitulo);
    b.NossoNumero = QString::number(nossoNumero);
    // The bank code is padded to three digits: 1 becomes 001.
    b.Cedente = {LerPessoa(c, "TITULAR"),
                 c["CODIGOCEDENTE"].AsString(),
                 c["DIGITOCODIGOCEDENTE"].AsString(),
                 {.CodigoBanco = FormatFloat("000", c["CODIGOBANCO"].AsFloat()),
                  .Agencia = c["NRAGENCIA"].AsString(),
                  .DigitoAgencia = c["DGAGENCIA"].AsString(),
                  .Conta = c["NRCONTABANC"].AsString(),
                  .DigitoConta = c["DGCONTABANC"].AsString(),
                  .Titular = c["TITULAR"].AsString()}};
    // Name and address come from the payer loaded by the constructor, but the stored code comes
    // from dados. Both must mean the same person, so an emitter serves one payer only.
    b.Sacado = {LerPessoa(*cdsSacado, "NOME"), configuracao, dados.CodigoPessoaFin};
    b.Carteira = int(c["CARTEIRA"].AsInteger());
    b.Instrucoes = c["INSTRUCOES"].AsString();
    b.LocalPagamento = c["LOCALDEPAGAMENTO"].AsString();
    b.EspecieTitulo = int(c["ESPECIETITULO"].AsInteger());
    b.TipoCobranca = int(c["TIPOCOBRANCA"].AsInteger());
    b.EmissaoBoleto = int(c["EMISSAOBOLETO"].AsInteger());
    b.Convenio = c["CONVENIOBANCO"].AsString();
    b.ValorDocumento = RoundValor(dados.Valor, 4);
    // Interest and discount dates both start out equal to the due date, without a time of day.
    b.DataVencimento = b.DataMoraJuros = b.DataDesconto = dados.DataVencto.Data();
    b.DataDocumento = dados.DataLcto.Data();
    b.DataProcessamento = Now();
    return b;
}

/// The dates and texts that only the bank's answers bring stay empty.
void TnEmissorBoletos::Gravar(TBoleto &b) const
{
    // Must run before the insert: the digit line, the bar code and the bank texts stored below are
    // not filled in by CriarBoleto. The values below are matched to the columns by position, so a
    // new column needs its value at the same place.
    b.Gerar();
    InsertRegistro("BOLETO",
                   "CODIGOBOLETO, CODIGOESCRIT, CODIGOEMPRESACFGBOLETO, CODIGOPESSOAFIN, VALORRECEBIDO, VALORDOCUMENTO, VALORABATIMENTO, "
                   "VALORDESCONTO, VALORDESPESACOBRANCA, VALORIOF, VALORMORAJUROS, VALOROUTRASDESPESAS, VALOROUTROSCREDITOS, "
                   "ACEITEDOCUMENTO, DATADESCONTO, DATADOCUMENTO, DATAMORAJUROS, DATAPROCESSAMENTO, DATAVENCIMENTO, ESPECIEDOCUMENTO, "
                   "NUMERODOCUMENTO, SEUNUMERO, NOSSONUMERO, LINHADIGITAVEL, CODIGODEBARRA, AGENCIACODIGOCEDENTE, CODIGOBANCOCOMDIGITO, "
                   "NOMEBANCO, NUMEROBANCARIO, DIGITONOSSONUMERO",
                   {b.Codigo,
                    codigoEscrit,
                    b.Sacado.CodigoConfiguracao,
                    CodigoOuNulo(b.Sacado.CodigoPessoa),
                    b.ValorDocumento,
                    b.ValorDocumento,
                    0,
                    0,
                    0,
                    0,
                    0,
                    0,
                    0,
                    0,
                    b.DataDesconto,
                    b.DataDocumento,
                    b.DataMoraJuros,
                    b.DataProcessamento,
                    b.DataVencimento,
                    TFactoryBoleto::Especie(b.Cedente.ContaBancaria.CodigoBanco, b.EspecieTitulo),
                    b.NumeroDocumento,
                    b.SeuNumero,
                    b.NossoNumero,
                    b.LinhaDigitavel,
                    b.CodigoBarra,
                    b.AgenciaCodigoCedente.left(40),
                    b.CodigoBancoComDigito,
                    b.NomeBanco,
                    b.NumeroBancario,
                    b.DigitoNossoNumero});
}

}
