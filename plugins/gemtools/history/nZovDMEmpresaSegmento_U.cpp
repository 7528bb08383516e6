/*
 * Keeps the segment a company is classified under from each start date and can pass it on to the
 * client records tied to that company. The base class guards the opening, and the derived one
 * validates the row, asks its questions and writes to the clients. The answer about the clients
 * travels in comClientes: the hook before the post sets it, and the hook after the row's update
 * reads it.
 */
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nUtilDB.h"
#include "nZovDireitoUsuario.h"

namespace nZovDMEmpresaSegmento_U {

// Shared by the test for clients and the query that walks them, so both mean the same people. The
// inner join leaves out persons without a client record, and callers depend on the aliases PF and
// CL.
constexpr char Clientes[] = "PESSOAFINANCEIRO PF join PESSOAFINCLIENTE CL on CL.CODIGOPESSOAFIN = PF.CODIGOPESSOAFIN";

class TnZovDCEmpresaSegmento : public TnDMClientDataSet {
protected:
    void nClientDataSetBeforeOpen() override
    {
        if (!PodeVisualizarSegmentacao())
            throw Exception("Usuário sem direito de visualizar a segmentação de clientes.");
    }
};

/// How the office classifies a company from each date on; on request its client records follow.
class TnZovDMEmpresaSegmento : public TnZovDCEmpresaSegmento {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const bool nova = nClientDataSet.State() == dsInsert;
        // Company, start date and establishment together must be unique.
        if (ExisteSegmentacao(nova))
            throw Exception("Já existe configuração cadastrada para a Empresa, Data Inicial Segmentação e Filial informada.");
        Campo("CODIGOUSUARIO") = nDMConexao.CodigoUsuario;
        Campo("DATAHORAALTERACAO") = PegarDataServidor(false);
        // Only a new row can prompt this. With a segment already starting on 1 June, one entered
        // for 1 March asks first. The dialog returns the button's index, so 0 is "Sim" and
        // anything else aborts.
        if (nova && ExisteSegmentacaoPosterior()
            && nMessageDlg("Este lançamento é retroativo, sendo que existem registros de segmentação com data posterior a informada, "
                           "deseja prosseguir?",
                           mtConfirmation, {"Sim", "Não"})
                != 0)
            Abort();
    }

protected:
    void nClientDataSetBeforePost() override
    {
        // Assigned on each post, so a "Sim" given for one row can't carry over to the next. A
        // company without clients gets false and no question.
        comClientes = PegarTemRegistro(Clientes, "PF.CODIGOEMPRESA = :EMPRESA", {Empresa()})
            && nMessageDlg("Deseja atualizar também, as informações do Cliente?", mtWarning, {"Sim", "Não"}) == 0;
    }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        if (linha.Kind != ukDelete && comClientes)
            AtualizarSegmentacaoClientes(linha);
    }

private:
    int64_t Empresa() const { return Campo("CODIGOEMPRESA").AsInteger(); }
    bool ExisteSegmentacao(bool nova) const
    {
        TFieldsWhere onde;
        for (const char *coluna : {"CODIGOEMPRESA", "DATAINICIOSEGMENTO", "CODIGOESTAB"})
            onde.Add(coluna, Campo(coluna).AsVariant());
        if (!nova) {
            // On an edit the stored row would match itself, so its own SEQ is left out.
            onde.Condicao += " and SEQ <> ?";
            onde.Valores.push_back(Campo("SEQ").AsInteger());
        }
        return PegarTemRegistro("EMPRESASEGMENTO", onde.Condicao, onde.Valores);
    }
    bool ExisteSegmentacaoPosterior() const
    {
        return PegarTemRegistro("EMPRESASEGMENTO", "CODIGOEMPRESA = :EMPRESA and DATAINICIOSEGMENTO > :INICIO",
                                {Empresa(), Campo("DATAINICIOSEGMENTO").AsDateTime()});
    }
    static void AtualizarSegmentacaoClientes(const TnDelta &linha)
    {
        const auto clientes = ExecutarSQL(QString("select PF.CODIGOPESSOAFIN from %1 where PF.CODIGOEMPRESA = :EMPRESA").arg(Clientes),
                                          {linha.NewValue("CODIGOEMPRESA")});
        for (; !clientes->Eof(); clientes->Next()) {
            const VariantList valores{linha.NewValue("CODIGOSEGMENTO").AsInteger(), linha.NewValue("OBSERVACAOSEGMENTO").AsString(),
                                      clientes->Fields(0).AsVariant(), linha.NewValue("DATAINICIOSEGMENTO")};
            // The update goes first, and the insert runs only when it reports that nothing was
            // changed. Both statements take their parameters in the same order, which lets one
            // list serve them; keep the orders alike.
            if (!ExecutarSQLDireto("update PESSOAFINCLIENTESEGMENTO set CODIGOSEGMENTO = :SEGMENTO, OBSERVACAOSEGMENTO = :OBSERVACAO "
                                   "where CODIGOPESSOAFIN = :PESSOA and DATAINICIOSEGMENTO = :INICIO",
                                   valores))
                InsertRegistro("PESSOAFINCLIENTESEGMENTO", "CODIGOSEGMENTO, OBSERVACAOSEGMENTO, CODIGOPESSOAFIN, DATAINICIOSEGMENTO",
                               valores);
        }
    }

    bool comClientes = false; ///< the answer for the row that is being saved
};

N_CLASSE(TnZovDCEmpresaSegmento);
N_CLASSE(TnZovDMEmpresaSegmento);

}
