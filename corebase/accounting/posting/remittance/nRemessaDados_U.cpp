/*
 * Carries the data of bank slips between an origin, a shared dataset module and a destination that
 * deals with the bank's file. The manager creates the module and gives it to each side with
 * CfgDMRemessa, which has to happen before a side uses DMRemessa. For a remittance the origin adds
 * its rows first and the destination then writes them; for a return only the destination runs. The
 * search for a slip's account is also here, as a series of ever looser conditions.
 */
#include "nRemessaDados_U.h"
#include "nDMPowerParam.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nRemessaDados_U {
namespace {

constexpr char ClasseRemessa[] = "TnFinDMRemessa", Instancia[] = "remessa";

/// The code stands for itself between the two patterns.
QString CedenteComo(const QString &antes, QString codigo, const QString &depois)
{
    // The escape sign itself is doubled first, or the ones put before % and _ would be doubled
    // too. "12_4" becomes "12!_4".
    codigo.replace('!', "!!").replace('%', "!%").replace('_', "!_");
    return "CODIGOCEDENTE like " + ValorParaSQL(antes + codigo + depois) + " escape '!'";
}

}

// ---- slips

void TnRemessaDados::CfgDMRemessa(TnDMClientDataSet &novo)
{
    // The lookup is made only for its exception. It comes before the assignment to modulo, so a
    // module that lacks a field isn't kept.
    for (const QString &campo : TnRemessaMap().Colunas().split(", "))
        novo.nClientDataSet.FieldByName(campo);
    novo.nClientDataSetOpen();
    modulo = &novo;
}

TnDMClientDataSet &TnRemessaDados::DMRemessa() const
{
    if (!modulo)
        FaltaDM(ClasseRemessa);
    return *modulo;
}

void TnRemessaDados::Adicionar(bool procurar)
{
    TnClientDataSet &boletos = DMRemessa().nClientDataSet;
    // An empty NossoNumero leads to a new row even on request, or slips without a number would
    // overwrite one another.
    TnEdicao edicao(boletos,
                    procurar && !NossoNumero.isEmpty() && boletos.Locate("NossoNumero", NossoNumero) ? TnEdicao::Atual : TnEdicao::Nova);
    TnRemessaMap &mapa = boletos.PegarMapper<TnRemessaMap>();
// Writes each field of the list, so a field added there is covered. The members aren't reset
// afterwards: what an origin doesn't set again goes into the next row too.
#define N_GRAVAR(tipo, nome) mapa.nome = nome;
    N_CAMPOS_REMESSA(N_GRAVAR)
#undef N_GRAVAR
    edicao.Post();
}

QString TnRemessaDados::Mensagem() { return ProximaMsg() ? Trim(fila.takeFirst()) : QString(); }

// ---- destinations

QString TnDestinoRem::PegarCodigosCaixaConta(int64_t banco) const
{
    QString codigos;
    for (const auto contas = ExecutarSQL("select CODIGOCAIXACONTA from CAIXACONTA where CODIGOBANCO = :BANCO order by 1", {banco});
         !contas->Eof(); contas->Next())
        Add(codigos, contas->Fields(0).AsString(), ", ");
    return codigos;
}

bool TnDestinoRem::VerificarCfgBancaria(Variant &caixaConta, int64_t banco, int64_t agencia, int64_t conta, const QString &cedente)
{
    const auto achar = [&](const QString &condicao) {
        // Each attempt overwrites the caller's variable, which is therefore null when none
        // succeeds.
        caixaConta = PegarValorCampo("CAIXACONTA", "CODIGOCAIXACONTA", "CODIGOBANCO = :BANCO and " + condicao, {banco});
        return !caixaConta.IsNull();
    };
    const QString daAgencia = QString("NUMEROAGENCIA = %1 and ").arg(agencia);
    if (achar(daAgencia + QString("NUMEROCONTA = %1").arg(conta)))
        return true;
    QString codigo = Trim(cedente); // zeros only fill the place of a code, and alone would fit any account
    while (codigo.startsWith('0'))
        codigo.remove(0, 1);
    if (codigo.isEmpty())
        return false;

    // "1234567" becomes "123.4567"; a code with its point already in fourth place is kept.
    const QString pontuado = codigo.mid(3, 1) == "." ? codigo : codigo.left(3) + '.' + codigo.mid(3);
    // First the code with its point must begin the stored one at the same agency; then the code as
    // given may stand anywhere in it, at any agency of the bank.
    if (achar(daAgencia + CedenteComo("", pontuado, "%")) || achar(CedenteComo("%", codigo, "%")))
        return true;
    SetMensagem(Format("Verifique se o Banco: %d / Agência: %d / Conta: %d / Cedente: %s do arquivo estão configurados em "
                       "Cadastros/Conta Caixa.",
                       {banco, agencia, conta, pontuado}));
    return false;
}

void TnDestinoRemComRecord::Gravar(const TnRemessaRequest &pedido)
{
    // The three members are filled before GravarComRecord, whose steps read them instead of taking
    // arguments.
    Request = pedido;
    cdsRemessa = &DMRemessa().nClientDataSet;
    Map = &cdsRemessa->PegarMapper<TnRemessaMap>();
    GravarComRecord();
}

// ---- managers

TnGerente::TnGerente() { DMRemessa(); }

TnGerente::~TnGerente() { DestruirDM(ClasseRemessa, Instancia); }

TnDMClientDataSet &TnGerente::DMRemessa() const
{
    if (auto *modulo = CriarDM<TnDMClientDataSet>(ClasseRemessa, Instancia))
        return *modulo;
    FaltaDM(ClasseRemessa);
}

QString TnGerente::Texto(const QString &parametro) const { return npqPowerParam->Param(parametro).AsString(); }

void TnGerenteRemessa::Gerar()
{
    // Only the origin receives the parameters themselves; the destination gets its values in the
    // request.
    Origem->npqPowerParam = npqPowerParam;
    Origem->CfgDMRemessa(DMRemessa());
    Destino->CfgDMRemessa(DMRemessa());
    Origem->Gerar();
    // The values are matched by position with the fields of TnRemessaRequest, so a change of order
    // there must be repeated here. pTipo, for one, lands in ProducaoTeste.
    Destino->Gravar({Texto("pCodigoEscrit"), Texto("pData"), Texto("pMensagem"), Texto("pCaminhoArquivo"), Texto("pEmissaoBoleto"),
                     Texto("pNossoNumero"), Texto("pJuro"), Texto("pMulta"), Texto("pProtesto"), Texto("pProtestoDias"), Texto("pCarteira"),
                     Texto("pPostagemTitulo"), Texto("pTipoCobranca"), Texto("pEspecieTitulo"), Texto("pBxaDevolucao"),
                     Texto("pBxaDevolucaoDias"), Texto("pTipo"), npqPowerParam->Param("pContaCaixa").AsInteger(),
                     Texto("pPrefixoNossoNumero")});
}

void TnGerenteRetorno::Gerar()
{
    Destino->CfgDMRemessa(DMRemessa());
    Destino->Ler(Texto("pCodigoEscrit"), Texto("pCaminhoArquivo"), Texto("pTipoCobranca"), npqPowerParam->Param("pDataBaixa").AsDate());
}

}
