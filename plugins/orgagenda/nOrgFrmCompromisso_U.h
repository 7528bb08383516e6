#pragma once
#include "nEditorCompromisso.h"
#include "nOrgAgenda_U.h"

namespace nOrgFrmCompromisso_U {

/// Those of the real-estate product; they are added once.
void IncluirRotulos();

/// Adds the links of an appointment that the running product has, under the names of their columns: the contact, or the person,
/// the office and the property. The office is the chosen one, and isn't shown.
void CriarControlesDeLinks(TnpqPowerParam &params, const TnClientDataSet &compromissos);
void SetarCodigoEscrit(TnpqPowerParam &params);

/// "3..5;8" is for user 3, and further for "4..5;8".
struct TnDestinos {
    int64_t Primeiro;
    QString Outros;
};
/// Raises EConvertError for a text that is no list of codes.
TnDestinos SepararDestinos(const QString &texto);

/// The editor of the users' agenda: whom an appointment is for, what it is about, and whether it is concluded.
class TnOrgFrmCompromisso : public TnEditorCompromisso {
public:
    explicit TnOrgFrmCompromisso(const nOrgAgenda_U::TnOrgAgenda &agenda) : agenda(agenda) {}
    bool Editar(const TnCompromisso &compromisso, const std::function<bool(TnCompromisso &)> &gravar) override;
    void npqPowerParamParamChange(TnpqParamItem item) override;

    void DepoisCriarFiltroCODIGOPESSOAFIN(QString &filtro) const;

protected:
    void CriarControles() override;
    void IsValid() override;
    void UpdateEventValuesFromControls(TnCompromisso &compromisso) override;

private:
    void CriarControleUsuario();
    void ImobCriarControleTipoPessoa();
    void ControlChange(const QString &destinos);
    TnDestinos Destinos() const;
    void ExigirForaDoGrupo(int64_t usuario) const;

    const nOrgAgenda_U::TnOrgAgenda &agenda;
};

}
