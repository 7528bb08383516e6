#pragma once
#include "nDMPowerParam.h"

namespace nConfigParam_U {

/// Where an import takes its documents from.
enum TnTipoImportacao : uint8_t {
    TpIndefinido = 0,
    TpUnicoArquivo = 1,
    TpVariosArquivos = 2,
    TpBD = 3,
    TpSiteReceita = 4,
    TpSiteSEFAZRS = 5,
    TpSiteSEFAZSC = 6,
    TpPEmpresas = 7,
    TpSBSistemas = 8,
    TpMirvaneVYK = 9,
    TpSiteSEFAZES = 10,
    TpWebServiceRS = 11,
    TpSiteSEFAZMT = 12,
    TpSiteSEFAZSP = 13,
    TpWebServiceSC = 14,
};

/// Base of the objects that adjust the parameters of one kind of process while they are filled in: for a person in the
/// process itself, or in the list of a scheduled job. There the parameters of several processes stand in one set, named
/// "pDatazsepzTnFisDPImportar"; descendants use the plain names in both cases.
///     void TnConfigImportar::ConfiguraParam(TnpqPowerParam &params, TnpqParamItem item)
///     {
///         TnConfigParam::ConfiguraParam(params, item);
///         if (CompararAlias(item.Alias(), "pTipo"))
///             SetRequiredEnabledField("pData", item.AsInteger() == 1);
///     }
class TnConfigParam {
public:
    virtual ~TnConfigParam() = default;

    TnTipoImportacao TipoLocal = TpIndefinido;

    /// A parameter has changed. Overrides call the inherited operation first; from then on the object works on this set.
    virtual void ConfiguraParam(TnpqPowerParam &params, TnpqParamItem item);
    /// A parameter is about to be shown: its list of choices can be filled. Inherited first as well.
    virtual void ConfigurarFieldDef(TnpqPowerParam &params, TnpqParamItem item, TnFieldDefinicao &definicao);
    virtual void ValidarDadoImportacao() {}

    bool EhClasseJobs() const;
    /// The parameter's name in the present set.
    QString GetNomeAlias(const QString &campo) const;
    /// The process that a parameter belongs to.
    QString GetNomeClasse(const QString &alias) const;
    /// Letter for letter …
    bool CompararAlias(const QString &alias, const QString &campo) const { return alias == GetNomeAlias(campo); }
    /// … or in any letter case, 0 when equal.
    int GetCompararText(const QString &alias, const QString &campo) const
    {
        return alias.compare(GetNomeAlias(campo), Qt::CaseInsensitive);
    }

    bool GetParamExiste(const QString &campo) const { return npqPowerParam().ParamExists(GetNomeAlias(campo)); }
    TnpqParamItem GetParamControl(const QString &campo) const { return npqPowerParam().Param(GetNomeAlias(campo)); }
    /// The parameter on the form; nothing when the set doesn't have it.
    TField *GetFindFieldControl(const QString &campo) const { return npqPowerParam().EdFindFieldControl(GetNomeAlias(campo)); }
    Variant GetControlValue(const QString &campo) const { return GetParamControl(campo).Campo.AsVariant(); }
    bool SetEnabledField(const QString &campo, bool sim) { return npqPowerParam().EdEnabledField(GetNomeAlias(campo), sim); }
    bool SetRequiredField(const QString &campo, bool sim) { return npqPowerParam().EdRequiredField(GetNomeAlias(campo), sim); }
    bool SetVisibleField(const QString &campo, bool sim) { return npqPowerParam().EdVisibleField(GetNomeAlias(campo), sim); }
    void SetFocusedField(const QString &campo) { npqPowerParam().EdFocusedField(GetNomeAlias(campo)); }
    /// Both; nothing is enabled where the parameter can't be required. Answers whether both were done.
    bool SetRequiredEnabledField(const QString &campo, bool sim);

    /// Documents of this source are entered under a date that the person chooses.
    bool HabilitaDataLcto() const;

    // An import that runs on the jobs server sees that machine's folders.
    QString GetServidorJobs() const;
    QString GetCaptionNomePasta() const;
    QString GetHintNomePasta() const;
    QString GetCaptionCaminhoArq() const;
    QString GetHintCaminhoArq() const;

protected:
    /// The set handed in last.
    TnpqPowerParam &npqPowerParam() const;

private:
    void Assumir(TnpqPowerParam &params, const TnpqParamItem &item);
    TnpqPowerParam *conjunto = nullptr;
    QString nomeClasse;
};

}
