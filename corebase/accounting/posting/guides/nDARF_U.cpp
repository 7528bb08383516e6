/*
 * Declares the fields of the federal tax guide and finds the clients that share a CNPJ root. The
 * constructor creates both data sets, so rows can be written as soon as the object exists.
 */
#include "nDARF_U.h"
#include "nUtilDB.h"

namespace nDARF_U {

TnOrigemDARF::TnOrigemDARF()
{
    Declarar("VALOR1NOME;VALOR1TELEFONE;VALOR2;VALOR3;VALOR4;VALOR5;VALOR6;VALOR7;VALOR8;VALOR9;VALOR10", ftString, 100);
    Declarar("OBSERVACAO", ftString, 600);
    Declarar("TEXTOCOMPL0;TEXTOCOMPL1;TEXTOCOMPL2", ftString, 100);
    Declarar("CODIGOCLIENTE", ftInteger);
    Declarar("SERIEENUMERO", ftString, 10);
    Declarar("CODIGOEMPRESA;CODIGOIMPOSTO;CODIGOESCRIT;VARIACAOIMPOSTO", ftInteger);
    Declarar("DATAEMISSAO;DATAVENCIMENTO", ftTimeStamp);
    Declarar("CODIGOESTAB;TIPOINSCR", ftInteger);
    Declarar("INSCRFEDERAL", ftString, 100);
    cdsDados->CreateDataSet();

    cdsMatrizFilial.FieldDefs = {{"CODIGOCLIENTE", ftInteger}, {"CODIGOCLIENTEOLD", ftInteger}};
    cdsMatrizFilial.nLogChanges = false;
    cdsMatrizFilial.CreateDataSet();
    cdsMatrizFilial.SetIndexFieldNames("CODIGOCLIENTE");
}

void TnOrigemDARF::ConfigClienteMatrizFilial(const QString &inscrFederal, int64_t cliente)
{
    if (!clientes) {
        // The first 10 characters of a punctuated number are its root: 12.345.678/0001-90 gives
        // 12.345.678. The argument is cut to the same length below, so both sides must keep their
        // punctuation.
        clientes = ExecutarSQL("select CODIGOCLIENTE, cast(SUBSTR(INSCRFEDERAL, 1, 10) as varchar(10)) INSCRFEDERAL from CLIENTE "
                               "where TIPOINSCR = 2 order by 2, 1");
        clientes->SetIndexFieldNames("INSCRFEDERAL;CODIGOCLIENTE");
    }
    cdsMatrizFilial.EmptyDataSet();
    if (inscrFederal.isEmpty()) // clients without a number have nothing to do with each other
        return;
    // The range needs the index set above, whose first field is the root. The client itself is
    // left out.
    for (clientes->SetRange({inscrFederal.left(10)}); !clientes->Eof(); clientes->Next())
        if (const int64_t outro = clientes->Fields(0).AsInteger(); outro != cliente)
            cdsMatrizFilial.AppendRecord({cliente, outro});
}

}
