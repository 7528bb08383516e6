/*
 * Sets up two things: the matching configuration, limited to one per company, and the
 * reconciliation histories, which move to another table in the financial product. The
 * configuration module checks a row before it is saved and keeps the insert action in step with
 * what the table holds. The history modules share one switch, Financeiro, which decides both the
 * lookup and the SQL.
 */
#include "nDMClientDataSet.h"
#include "nPrograma.h"
#include "nUtilDB.h"

namespace nCtbDMCfgConciliacaoBancaria_U {

/// How a company's statements are matched and checked.
class TnCtbDMCfgConciliacaoBancaria : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // One of the two must stay on: with DATA "0" and VALOR "1" the row passes, with both "0"
        // it is refused.
        if (Campo("DATA").AsString() == "0" && Campo("VALOR").AsString() == "0")
            throw EnField("DATA", "Deve-se informar \"Sim\" para pelo menos uma das seguintes configurações: Data ou Valor");
        // Asked on insert only, since a row being edited would find itself in the table.
        if (nClientDataSet.State() == dsInsert && Configurada())
            throw Exception("Não é permitido cadastrar mais de uma configuração para a mesma empresa!");
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        OferecerInclusao();
    }

protected:
    void nClientDataSetAfterOpen() override { OferecerInclusao(); }
    void nClientDataSetAfterPost() override { OferecerInclusao(); }
    void nClientDataSetAfterDelete() override { OferecerInclusao(); }

private:
    // Active comes first, so that the company is not read from a closed dataset.
    bool Configurada() const
    {
        return nClientDataSet.Active()
            && PegarTemRegistro("CFGCONCILIACAOBANCARIA", "CODIGOEMPRESA = :EMPRESA", {Campo("CODIGOEMPRESA").AsInteger()});
    }
    void OferecerInclusao()
    {
        // Dataset events can come while there is no form; DepoisConfigurar calls this again once
        // there is one.
        if (Form())
            HabilitaDesabilitaActions("actDataSetInsert", !Configurada());
    }
};

/// The histories of the reconciliation. The financial product has a table of its own for them.
class TnCtbDCConcBancDef : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        if (!Financeiro())
            return;
        // Only the lookup changes; the field keeps its name, so the rest of the module works with
        // either table.
        TnFieldDefinicao &historico = PegarDefinicao("CODIGOHISTCTB");
        historico.Dicionario = "CODIGOHISTCTBFPR";
        historico.LinkLookupCadastro = "nCtbDMHistoricoCtbFpr";
        historico.LinkLookupDataSetNome = "nCtbDCHistoricoCtbFpr";
    }
    void PrepararSQL() override
    {
        TnDMClientDataSet::PrepararSQL();
        if (!Financeiro())
            return;
        // Works on the text the base call leaves, so it has to follow it. TableName changes along
        // with it, so that reading and writing name the same table.
        nClientDataSet.CommandText.replace("CONCBANCDEF", "FPRCBDEFINICAO");
        nClientDataSet.TableName = "FPRCBDEFINICAO";
    }

protected:
    // Virtual because both overrides above ask it: a subclass that widens the answer moves lookup
    // and table together.
    virtual bool Financeiro() const { return PegarProduto() == 2; }
};

class TnCtbDMConcBancDef : public TnCtbDCConcBancDef {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnCtbDCConcBancDef::DepoisConfigurar(form);
        if (EhCloud())
            CriarDetalhe("TnCtbDMConcBancDefCompl", "CODIGOHISTCTB");
    }

protected:
    // Wider than the base: besides product 2, either of the two modules is enough, whatever the
    // product.
    bool Financeiro() const override { return PegarProduto() == 2 || PegarModuloAtual() == npmnFin || PegarModuloAtual() == npmnFpr; }
};

N_CLASSE(TnCtbDMCfgConciliacaoBancaria);
N_CLASSE(TnCtbDMConcBancDef);
N_CLASSE(TnCtbDCConcBancDef);

}
