#pragma once
#include "nControleDireitoUsuario.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"

namespace nZovDMGrupoUsuario_U {

/// A group of users with its rights, which are edited, saved and cancelled with its row.
class TnZovDMGrupoUsuario : public TnDMClientDataSet {
public:
    /// Of the current group.
    const TnDireitosDoGrupo &Direitos() const { return direitos; }
    /// Puts the row in edition.
    void SetDireito(const TnAction &acao, int direito);
    /// Saves rights of a group by the names of their actions. A group or a name that isn't there is ignored.
    void SetarDireitos(int64_t grupo, const std::map<QString, int> &valores);
    /// Asks the client central for its permissions, unless they are known.
    void BuscarPermissoesDaCentral();
    /// Three lists of the actions, in the temporary folder.
    void ExportarDireitos() const;

    std::function<void()> AoMudarDireitos; ///< for the form

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    void nClientDataSetAfterScroll() override;
    void nClientDataSetAfterInsert() override { Carregar(); }
    void nClientDataSetAfterCancel() override { Carregar(); }
    void nClientDataSetAfterRefresh() override { Carregar(); }
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterDelete() override { nClientDataSetAfterPost(); }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    void Carregar();

    TnDireitosDoGrupo direitos;
    int64_t carregado = 0;
};

/// The users of one group, which is chosen above them.
class TnZovDMUsuarioGrupoUsu : public TnDMClientDataSet {
public:
    TnpqPowerParam Seletor; ///< has pCodigoGrupoUsuario

    int64_t MostrarCodigoGrupo() const { return Seletor.Param("pCodigoGrupoUsuario").AsInteger(); }
    QString MostrarDescrGrupo() const;

    void DataModuleCreate() override;
    void AntesConfigurar(TnFormulario &form) override;
    void DoMontarFiltro(QString &condicao) const override;

protected:
    void nClientDataSetBeforeInsert() override;
    void nClientDataSetNewRecord() override;
    void nClientDataSetBeforeEdit() override;
    void nClientDataSetBeforeDelete() override { nClientDataSetBeforeEdit(); }
    void nClientDataSetAfterPost() override { DireitoUsuario().Atualizar(); }
    void nClientDataSetAfterDelete() override { DireitoUsuario().Atualizar(); }
};

}
