/*
 * Keeps the SPED codes and their periods, plus a lookup of codes with deletion switched off. For a
 * code, the same two conditions, a fixed group and a system origin, drive both the form's state
 * and the checks at saving, so that a save without a form is held to them too. The periods hang on
 * a code as a detail joined by CODIGOTABSPED.
 */
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nZovDMTABELASPED_U {

/// The codes of the SPED tables. Those that came with the system are locked.
class TnZovDMTABELASPED : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        TnFieldDefinicao &grupo = PegarDefinicao("CODIGOTABSPEDGRUPO");
        grupo.OnExit = [this](TField &) {
            // Leaving the field only complains while the row is being edited, so browsing over a
            // code of a fixed group raises nothing.
            if (nClientDataSet.Editando())
                ValidarGrupo();
        };
        grupo.OnFiltrarLink = [](const TField &, QString &condicao) {
            // Gives not in ('4.3.06', '4.3.08'): the join supplies the inner quotes, the literals
            // around it the outer ones.
            Add(condicao, "t_t.CODIGOTABSPEDGRUPO not in ('" + GruposFixos.join("', '") + "')", " and ");
        };
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnZovDMTABELASPEDVIGENCIA", "CODIGOTABSPED");
        // The detail has to exist before ConfigurarCampo decides whether it is shown.
        ConfigurarCampo(nullptr);
    }
    void ConfigurarCampo(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarCampo(campo);
        if (!Form())
            return;
        EdVisibleDetalhe("TnZovDMTABELASPEDVIGENCIA", Campo("TIPOREGISTRO").AsInteger() == 3 && !DeGrupoFixo());
        Form()->Anotar("CODIGOTABSPED", Bloqueado() ? "Bloqueado" : "", 255);
        ConfigurarActionForm({nActFExcluir, nActFAlterar, nActFGravar, nActFCancelar}, !Bloqueado());
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        ValidarGrupo();
        ValidarBloqueio();
    }

protected:
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        // Only the lock is checked for deletion; an unlocked code of a fixed group can go.
        ValidarBloqueio();
    }

private:
    /// Nobody adds codes to these.
    static inline const QStringList GruposFixos{"4.3.06", "4.3.08"};
    bool DeGrupoFixo() const { return GruposFixos.contains(Campo("CODIGOTABSPEDGRUPO").AsString()); }
    bool Bloqueado() const { return Campo("ORIGEMDADO").AsInteger() == 1; }
    void ValidarGrupo() const
    {
        if (DeGrupoFixo())
            throw EnField("CODIGOTABSPEDGRUPO", "Código do Grupo inválido! Selecione um código válido na consulta.");
    }
    void ValidarBloqueio() const
    {
        if (Bloqueado())
            throw Exception("Esse código não pode ser alterado ou excluído");
    }
};

class TnZovDCTABELASPED : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        HabilitaDesabilitaActions("actDataSetDelete", false);
    }
};

/// The periods of a code, which never overlap; an open end reaches forever.
class TnZovDMTABELASPEDVIGENCIA : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const TField &inicio = Campo("ESCRITURACAOINI"), &fim = Campo("ESCRITURACAOFIM");
        if (!fim.IsNull() && fim.AsDateTime() < inicio.AsDateTime())
            throw EnField(fim, "A data de término da escrituração não pode ser menor que a data de início escrituração");
        // Two periods overlap when each starts no later than the other ends. An open period from
        // 30/06/2024 meets one that ends that day; from 01/07/2024 it doesn't. In an edit the
        // row's stored start leaves the row itself out of the search, even if the start was just
        // changed; in an insert PROPRIA is null, which is distinct from any start.
        if (PegarTemRegistro("TABELASPEDVIGENCIA",
                             "CODIGOTABSPED = :CODIGO and ESCRITURACAOINI is distinct from :PROPRIA and ESCRITURACAOINI <= :FIM and "
                             "(ESCRITURACAOFIM is null or ESCRITURACAOFIM >= :INICIO)",
                             {Campo("CODIGOTABSPED").AsString(), nClientDataSet.State() == dsEdit ? inicio.OldValue() : Variant(),
                              fim.IsNull() ? EncodeDate(9999, 12, 31) : fim.AsDateTime(), inicio.AsDateTime()}))
            throw EnField(fim, "Já existe uma vigência no período informado!");
    }
};

N_CLASSE(TnZovDMTABELASPED);
N_CLASSE(TnZovDCTABELASPED);
N_CLASSE_COMO(TnZovDCTABELASPEDAjusteContribuicao, TnZovDCTABELASPED);
N_CLASSE(TnZovDMTABELASPEDVIGENCIA);

}
