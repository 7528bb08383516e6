#include "nFprListaCds.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

using namespace nFprEntidadeObserver;

namespace nFprListaCds {

namespace {

TnUtilitario<TListaCds> instancia;

void Ler(TnClientDataSet &dados, const QString &sql, int64_t codigoEscrit)
{
    dados.Close();
    dados.CommandText = sql;
    dados.Params = {codigoEscrit};
    dados.Open();
}

}

TListaCds &TListaCds::GetInstance() { return CriarUtilitarios(instancia); }

bool TListaCds::ExisteObjeto() { return instancia.Objeto != nullptr; }

TListaCds::TListaCds() { SujeitoContaBanc().Attach(*this); }

TListaCds::~TListaCds() { SujeitoContaBanc().Detach(*this); }

void TListaCds::CarregarCheque(int64_t codigoEscrit)
{
    Ler(cdsCheque, "select * from FPRCHEQUE where CODIGOESCRIT = :ESCRIT", codigoEscrit);
    escritCheque = codigoEscrit;
}

void TListaCds::ProcessarCdsCheque() { cdsCheque.SetIndexFieldNames("CODIGOCONTABANC;NUMEROCHEQUE"); }

void TListaCds::CarregarContaBanc(int64_t codigoEscrit)
{
    Ler(cdsContaBanc,
        "select C.CODIGOCONTABANC, C.DSCONTABANC, C.NRCONTABANC, C.DGCONTABANC, C.PADRAO, C.CODIGOAGENCIABANC, A.NRAGENCIA, A.CODIGOBANCO "
        "from PESSOACONTABANC C left join AGENCIABANC A on A.CODIGOAGENCIABANC = C.CODIGOAGENCIABANC where C.CODIGOPESSOAFIN = :ESCRIT",
        codigoEscrit);
    escritContaBanc = codigoEscrit;
}

void TListaCds::ProcessarCdsContaBanc() { cdsContaBanc.SetIndexFieldNames("CODIGOCONTABANC"); }

TListaCds::TnConta TListaCds::Conta(int64_t codigoConta)
{
    const Variant conta = PegarValorCampo("FPRCONTA", "DESCRCONTA, MODALIDADECONTA", "CODIGOCONTA = :CONTA", {codigoConta});
    return {conta[0].AsString(), nFprTipos::TModalidadeConta(conta[1].AsInteger())};
}

void TListaCds::Atualizar(const TnSujeitoContaBanc &sujeito)
{
    if (!cdsContaBanc.Active() || sujeito.CodigoPessoaFin != escritContaBanc)
        return;
    CarregarContaBanc(escritContaBanc);
    ProcessarCdsContaBanc();
}

void TListaCds::Atualizar(const TnSujeitoContaRecPag &sujeito)
{
    if (sujeito.CodigoEscrit == escritCheque)
        cdsCheque.Close();
}

}
