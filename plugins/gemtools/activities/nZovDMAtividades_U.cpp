/*
 * Validates the codes of four registries before they are saved: a legal nature by its length, a
 * federal activity by its count of digits, and a state or municipal one by a mask read from the
 * database. The last two share a template, which takes table, fields and message from a constant
 * and reads the mask again when the row's state or municipality changes.
 */
#include "nDMClientDataSet.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"
#include "nZovSMensagens.h"

/// The legal natures of companies and their activities, as the Union, the states and the municipalities number them.
namespace nZovDMAtividades_U {

class TnZovDMNaturJuridica : public TnDMClientDataSet {
public:
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        if (EhCloud())
            Campo("CODIGONATURJURID").DisplayFormat = "900,0";
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        if (Campo("CODIGONATURJURID").AsString().size() != 4)
            throw EnField("CODIGONATURJURID", nZovSCodigoNaturezaJurInvalido);
    }
};
N_CLASSE(TnZovDMNaturJuridica);

/// A class has five digits, a subclass seven.
class TnZovDMAtivFederal : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        // Establishments name a code with its signs, however it was typed here.
        Campo("CODIGOATIVFEDERAL").OnSetText = [](TField &codigo, const QString &texto) {
            // Blank text becomes null instead of going through the mask.
            codigo = texto.trimmed().isEmpty() ? Variant() : Variant(FormatarConteudoMascara(texto, Mascara));
        };
    }
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        if (EhCloud())
            PegarDefinicao("CODIGOATIVFEDERAL").EditMask = Mascara;
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // Counts digits without signs or blanks: "0111" has four and is refused, "0111-3" has five
        // and passes, "0111-3/0" has six and is refused, "0111-3/01" has seven and passes.
        const qsizetype tamanho = RemoveEditFormat(Campo("CODIGOATIVFEDERAL").AsString(), Mascara).remove(u' ').size();
        if (tamanho <= 4 || tamanho == 6)
            throw EnField("CODIGOATIVFEDERAL", nZovSCodAtivFederalInvalido);
    }

private:
    static constexpr char Mascara[] = "9000-0/00";
};
N_CLASSE(TnZovDMAtivFederal);

/// The state or municipality that gives an activity code its mask.
struct TnUnidade {
    const char *Tabela, *Chave, *Mascara, *Codigo, *Recusa;
};
// Constants at namespace scope have the static storage that a reference template argument
// requires.
constexpr TnUnidade Estado{"ESTADO", "SIGLAESTADO", "MASCATIVESTAD", "CODIGOATIVESTAD", nZovSCodigoAtivEstadualInvalido};
constexpr TnUnidade Municipio{"MUNICIPIO", "SIGLAESTADO;CODIGOMUNIC", "MASCATIVMUNIC", "CODIGOATIVMUNIC", nZovSCodigoAtivMunicipalInvalido};

template <const TnUnidade &Unidade> class TnZovDMAtividadeLocal : public TnDMClientDataSet {
public:
    // An empty key makes the next ConfigurarAutoFormato read the mask again.
    void LimparChaveConfig() override { ChaveConfig.clear(); }
    void ConfigurarAutoFormato(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarAutoFormato(campo);
        TFieldsWhere onde;
        QString chave;
        for (const QString &parte : SepararNomes(Unidade.Chave)) {
            onde.Add(parte, Campo(parte).AsVariant());
            chave += Campo(parte).AsString() + u';';
        }
        // The key, such as "SC;1;", is stored and compared in one step, so the database is asked
        // only when it changes.
        if (std::exchange(ChaveConfig, chave) != chave)
            PegarDefinicao(Unidade.Codigo).EditMask =
                PrepararMascara(PegarValorCampo(Unidade.Tabela, Unidade.Mascara, onde.Condicao, onde.Valores).AsString());
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        ConfigurarAutoFormato(nullptr); // an import has not come by it
        // The check reads the mask that the call above put in the definition; with "99-99", "12-3"
        // is refused and "12-34" passes.
        if (const TField &codigo = Campo(Unidade.Codigo); !ValidarConteudoMascara(codigo.AsString(), codigo.Definicao.EditMask))
            throw EnField(codigo, Unidade.Recusa);
    }
};
N_CLASSE_COMO(TnZovDMAtivEstadual, TnZovDMAtividadeLocal<Estado>);
N_CLASSE_COMO(TnZovDMAtivMunic, TnZovDMAtividadeLocal<Municipio>);

}
