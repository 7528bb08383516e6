// What the municipalities' ISS systems ask for: systems, their versions, the fields of each version and their values.
#include "nDireitoModulo.h"
#include "nGridMasterDetail.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nZovDMSistemaISS_U {

/// Kept by the suite's maker; every other installation only reads it.
class TnConfiguracaoCentral : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        if (EhUsoInterno())
            return;
        // Outside internal use the actions that write are switched off and the internal codes
        // hidden. FindField is tested because not all the derived modules have both fields.
        nClientDataSet.AutoInsert = false;
        ConfigurarActionForm({nActFInserir, nActFExcluir, nActFGravar, nActFAlterar}, false);
        for (const char *codigo : {"CODIGOVERSAO", "CODIGOCAMPO"})
            if (TField *campo = nClientDataSet.FindField(codigo))
                campo->Visible = campo->Definicao.Visible = false;
    }

protected:
    void nClientDataSetBeforeInsert() override { ExigirUsoInterno(); }
    void nClientDataSetBeforeEdit() override { ExigirUsoInterno(); }
    void nClientDataSetBeforeDelete() override { ExigirUsoInterno(); }

private:
    // A second barrier behind the disabled actions: whatever starts an insert, edit or delete on
    // the data set is stopped here as well.
    static void ExigirUsoInterno()
    {
        if (!EhUsoInterno())
            Abort();
    }
};

class TnZovDMSistemaISS : public TnConfiguracaoCentral {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnConfiguracaoCentral::DepoisConfigurar(form);
        CriarDetalhe("TnZovDMVersaoISS", "CODIGOSISTEMA");
    }
};

class TnZovDMVersaoISS : public TnConfiguracaoCentral {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnConfiguracaoCentral::DepoisConfigurar(form);
        TnGridMasterDetail painel(form);
        painel.ConfigurarDetail("TnZovDMCampoVersaoISS", "CODIGOVERSAO", "Campos da Versão do ISS selecionada");
        painel.ConfigurarMaster(340);
    }
    void ValidarDado() override
    {
        // Numbers are given only to new rows, so an edit keeps its own, and before the base
        // validation, which then sees them filled in. CODIGOVERSAO runs across all systems, while
        // VERSAO counts within one: a system with versions 1 and 2 gets 3, whatever the code is.
        if (nClientDataSet.State() == dsInsert) {
            Campo("CODIGOVERSAO") = PegarProximoCodigo("VERSAOISS", "CODIGOVERSAO");
            Campo("VERSAO") = PegarProximoCodigo("VERSAOISS", "VERSAO", "CODIGOSISTEMA = :SISTEMA", {Campo("CODIGOSISTEMA").AsInteger()});
        }
        TnConfiguracaoCentral::ValidarDado();
    }
};

/// A row is a field's definition, which versions share, and its place in one version.
class TnZovDMCampoVersaoISS : public TnConfiguracaoCentral {
public:
    void DataModuleCreate() override
    {
        TnConfiguracaoCentral::DataModuleCreate();
        nClientDataSet.TableName = "CAMPOVERSAOISS";
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnConfiguracaoCentral::DepoisConfigurar(form);
        CriarDetalhe("TnZovDMCampoValoresISS", "CODIGOCAMPO;CODIGOVERSAO", "Valores Válidos Para o Campo (&L)"); // V is the versions'
        // Sets the first state of the detail just created; later changes of TIPOCAMPO come through
        // ConfigurarCampo.
        MostrarValores();
        // The master is required because the duplication reads its version and system from it.
        if (EhUsoInterno() && DmMaster())
            form.CriarToolButton("Duplicar campos da Versão Anterior", "Duplicar os campos e os valores da versão anterior", "Ctrl+D",
                                 [this] { DuplicarVersaoAnterior(); })
                .Name = "actDuplicar";
    }
    void ConfigurarCampo(TField *campo) override
    {
        TnConfiguracaoCentral::ConfigurarCampo(campo);
        if (Trata(campo, "TIPOCAMPO"))
            MostrarValores();
    }
    void ValidarDado() override
    {
        TnConfiguracaoCentral::ValidarDado();
        // Names are compared in capitals, so "Valor" and "VALOR" collide within a version. The
        // same name in another version is allowed, and the row's own field code is left out so
        // that an edit doesn't collide with itself.
        if (PegarTemRegistro("CAMPOVERSAOISS V join CAMPOISS C on C.CODIGOCAMPO = V.CODIGOCAMPO",
                             "V.CODIGOVERSAO = :VERSAO and V.CODIGOCAMPO <> :CAMPO and upper(C.NOME) = :NOME",
                             {Campo("CODIGOVERSAO").AsInteger(), Campo("CODIGOCAMPO").AsInteger(), Campo("NOME").AsString().toUpper()}))
            throw EnField("NOME", "Já existe um campo com o mesmo Nome Interno cadastrado para esta versão. Verifique");
    }

protected:
    void nClientDataSetNewRecord() override
    {
        Campo("CODIGOCAMPO") = PegarProximoCodigo("CAMPOISS", "CODIGOCAMPO");
        // ORDEM counts within the version, unlike the field code above, which is shared by all
        // versions.
        Campo("ORDEM") = PegarProximoCodigo("CAMPOVERSAOISS", "ORDEM", "CODIGOVERSAO = :VERSAO", {Campo("CODIGOVERSAO").AsInteger()});
    }
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        // Tells the provider that the row has been dealt with, since its columns belong to two
        // tables and are written here by hand.
        aplicado = true;
        if (linha.Kind == ukDelete) {
            // Only the field's place in this version goes. The definition in CAMPOISS stays,
            // because other versions may use it.
            LimpaRegistro("CAMPOVERSAOISS", "CODIGOCAMPO = :CAMPO and CODIGOVERSAO = :VERSAO",
                          {linha.NewValue("CODIGOCAMPO"), linha.NewValue("CODIGOVERSAO")});
            return;
        }
        // The definition is written before the row that refers to it by CODIGOCAMPO. Since
        // versions share it, an edit made in one version shows in the others too.
        Escrever(linha, "CAMPOISS",
                 "NOME;DESCRISAO;AJUDA;TIPOCAMPO;NOMECONSULTA;FORMATO;LOOKUPKEYFIELD;LOOKUPRESULTFIELD;TAGESPECIAL;CAPTIONSEPARADOR",
                 "CODIGOCAMPO");
        Escrever(linha, "CAMPOVERSAOISS", "ORDEM;TAMANHO;LANCAENTRADA;LANCASAIDA;LANCAENTRADARETIDA", "CODIGOCAMPO;CODIGOVERSAO");
    }

private:
    static void Escrever(const TnDelta &linha, const QString &tabela, const QString &colunas, const QString &chave)
    {
        // The key comes last because the update binds the "set" values first and the "where"
        // values after them; one list then fits both the insert and the update.
        const QStringList todas = SepararNomes(colunas + u';' + chave);
        VariantList valores;
        for (const QString &coluna : todas)
            valores.push_back(linha.NewValue(coluna));
        const auto iguais = [](const QString &nomes, const QString &ligacao) {
            // The names "ORDEM;TAMANHO" with the link ", " become "ORDEM = ?, TAMANHO = ?"; the
            // last name gets its mark from the end of the expression.
            return SepararNomes(nomes).join(" = ?" + ligacao) + " = ?";
        };
        if (linha.Kind == ukInsert)
            InsertRegistro(tabela, todas.join(", "), valores);
        else
            ExecutarSQLDireto(QString("update %1 set %2 where %3").arg(tabela, iguais(colunas, ", "), iguais(chave, " and ")), valores);
    }

    // Only the two types below have a list of values. Active is tested first, so a closed data set
    // hides the detail without its fields being read.
    void MostrarValores()
    {
        constexpr int Consulta = 4, Combo = 5;
        EdVisibleDetalhe("TnZovDMCampoValoresISS",
                         nClientDataSet.Active() && InIntArray(Campo("TIPOCAMPO").AsInteger(), {Consulta, Combo}));
    }

    void DuplicarVersaoAnterior()
    {
        ExigirDireitoEm(*this, ndAlterar);
        const int64_t versao = DmMaster()->Campo("CODIGOVERSAO").AsInteger();
        if (PegarTemRegistro("CAMPOVERSAOISS", "CODIGOVERSAO = :VERSAO", {versao}))
            throw Exception("Já existem campos cadastrados para esta versão, exlua os mesmos primeiro!");
        // The previous version is the one with the highest code below this one in the same system.
        // If a system has codes 12, 15 and 20, version 20 copies from 15. For the first version
        // max gives null, which is refused below.
        const Variant anterior = PegarValorCampo("VERSAOISS", "max(CODIGOVERSAO)", "CODIGOSISTEMA = :SISTEMA and CODIGOVERSAO < :VERSAO",
                                                 {DmMaster()->Campo("CODIGOSISTEMA").AsInteger(), versao});
        if (anterior.IsNull())
            throw Exception("Versão anterior não encontrada!");
        nClientDataSet.Cancel();
        // One column list serves both the insert and the select, so the two can't drift apart. The
        // cast gives the parameter a type, which Firebird can't infer for a bare one in a select
        // list.
        const auto copiar = [&](const char *tabela, const char *colunas, const char *condicao) {
            ExecutarSQLDireto(QString("insert into %1 (CODIGOVERSAO, %2) select cast(:NOVA as integer), %2 from %1 X "
                                      "where X.CODIGOVERSAO = :ANTERIOR %3")
                                  .arg(tabela, colunas, condicao),
                              {versao, anterior});
        };
        // Fields and values are copied together or not at all. Half a copy would also block a
        // second attempt, as the version would already have fields.
        TnTransacao transacao;
        copiar("CAMPOVERSAOISS", "CODIGOCAMPO, ORDEM, TAMANHO, LANCAENTRADA, LANCASAIDA, LANCAENTRADARETIDA", "");
        // Removing a field from a version deletes only its CAMPOVERSAOISS row, so values may
        // remain behind. The condition keeps those from being copied.
        copiar("CAMPOVALORESISS", "CODIGOCAMPO, DESCRISAO, VALOR, TIPOVALOR",
               "and X.CODIGOCAMPO in (select C.CODIGOCAMPO from CAMPOVERSAOISS C where C.CODIGOVERSAO = X.CODIGOVERSAO)");
        transacao.Commit();
        Refresh();
    }
};

class TnZovDMCampoValoresISS : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        // The permitted length belongs to the field selected in the master, so it is read again
        // each time the cell is entered. Without a master it is 0.
        PegarDefinicao("VALOR").OnEnter = [this](TField &valor) {
            valor.Definicao.MaxLength = DmMaster() ? int(DmMaster()->Campo("TAMANHO").AsInteger()) : 0;
            nClientDataSet.AvisarConfiguracao(valor);
        };
        // Hides the readable companion of each code, and only where the field returned is really a
        // description, so the code itself is never hidden here.
        for (const char *codigo : {"SIGLAESTADO", "CODIGOMUNIC"})
            if (TField &nome = CampoLegivel(Campo(codigo)); nome.Descreve)
                nome.Visible = nome.Definicao.Visible = false;
    }

protected:
    void nClientDataSetNewRecord() override { Campo("CODIGOVALOR") = PegarProximaSequence("GEN_CAMPOVALORESISS"); }
};

N_CLASSE(TnZovDMSistemaISS);
N_CLASSE(TnZovDMVersaoISS);
N_CLASSE(TnZovDMCampoVersaoISS);
N_CLASSE(TnZovDMCampoValoresISS);

}
