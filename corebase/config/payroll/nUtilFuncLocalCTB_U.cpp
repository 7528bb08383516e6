/*
 * Keeps an employee's dated accounting places in FUNCLOCALCTB behind one shared object. Reads take
 * the newest row up to the date and are cached by company, contract and date. Writes first move
 * that same key, drop the cache and check the history, so the next read goes back to the table; a
 * write alone leaves CodigoLocalCTB and LocalCtbRateio as they were.
 */
#include "nUtilFuncLocalCTB_U.h"
#include "nDialogos.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nUtilFuncLocalCTB_U {

namespace {
const QString DoContrato = "CODIGOEMPRESA = :EMPRESA and CODIGOFUNCCONTR = :CONTRATO";
}

TnUtilFuncLocalCtb &ControleFuncLocalCtb() { return TnSingleton<TnUtilFuncLocalCtb>::GetInstance(); }

void TnUtilFuncLocalCtb::SetDataOpcao(TDateTime nova)
{
    data = nova;
    CarregarDados();
}

void TnUtilFuncLocalCtb::CarregarDados()
{
    const std::tuple chave(CodigoEmpresa, CodigoFuncContr, data);
    if (carregada == chave)
        return;
    // With rows of 01/01/2020 and 01/07/2020, the date 30/06/2020 reads the first. The condition
    // stands twice in the text, yet each name takes one value, in the order of first appearance.
    const Variant linha = PegarValorCampo(
        "FUNCLOCALCTB", "CODIGOLOCALCTB, LOCALCTBRATEIO",
        QString("%1 and DATAOPCAO = (select max(DATAOPCAO) from FUNCLOCALCTB where %1 and DATAOPCAO <= :DATA)").arg(DoContrato),
        {CodigoEmpresa, CodigoFuncContr, data.Data()});
    CodigoLocalCTB = linha[0].AsInteger();
    LocalCtbRateio = int(linha[1].AsInteger());
    // Stored last, so that a read that raises leaves the key unmatched and the next call tries
    // again.
    carregada = chave;
}

bool TnUtilFuncLocalCtb::TemHistorico(const QString &comparacao) const
{
    return PegarTemRegistro("FUNCLOCALCTB", QString("%1 and DATAOPCAO %2 :DATA").arg(DoContrato, comparacao),
                            {CodigoEmpresa, CodigoFuncContr, data.Data()});
}

void TnUtilFuncLocalCtb::ValidarDado(bool novo) const
{
    const auto recusar = [this](const QString &texto) {
        nShowMessage(texto.arg(CodigoFuncContr));
        Abort();
    };
    if (VerificarHistoricoPosterior())
        recusar("Existe histórico em Data Superior para o Funcionário %1. Verifique!");
    // An update skips this check, as the row it changes has that very date.
    if (novo && VerificarHistoricoMesmaData())
        recusar("Existe histórico com a mesma Data para o Funcionário %1. Verifique!");
}

void TnUtilFuncLocalCtb::Preparar(int64_t empresa, int64_t contrato, TDateTime dataOpcao, bool novo)
{
    CodigoEmpresa = empresa;
    CodigoFuncContr = contrato;
    // Set directly, since SetDataOpcao would also read the row in force before the write.
    data = dataOpcao;
    carregada.reset();
    ValidarDado(novo);
}

void TnUtilFuncLocalCtb::GerarNovoHistorico(int64_t empresa, int64_t contrato, int64_t local, int rateio, TDateTime dataOpcao)
{
    Preparar(empresa, contrato, dataOpcao, true);
    InsertRegistro("FUNCLOCALCTB", "CODIGOEMPRESA, CODIGOFUNCCONTR, DATAOPCAO, CODIGOLOCALCTB, LOCALCTBRATEIO",
                   {empresa, contrato, dataOpcao.Data(), local, rateio});
}

void TnUtilFuncLocalCtb::AtualizarHistorico(int64_t empresa, int64_t contrato, int64_t local, int rateio, TDateTime dataOpcao)
{
    Preparar(empresa, contrato, dataOpcao, false);
    const QString comando = "update FUNCLOCALCTB set CODIGOLOCALCTB = :LOCAL, LOCALCTBRATEIO = :RATEIO where %1 and DATAOPCAO = :DATA";
    // A zero result is taken to mean that no row has exactly this date.
    if (!ExecutarSQLDireto(comando.arg(DoContrato), {local, rateio, empresa, contrato, dataOpcao.Data()}))
        throw Exception(QString("O Funcionário %1 não tem histórico nesta Data.").arg(contrato));
}

}
