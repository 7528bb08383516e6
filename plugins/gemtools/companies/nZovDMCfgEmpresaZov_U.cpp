/*
 * Maintains a company's configuration and carries a change of the responsible partner into the
 * partner history. Validation asks for the date and keeps it in historico; the entry is written
 * only once the provider has updated the row. An import skips the questions and gets missing
 * people filled in.
 */
#include "nDialogos.h"
#include "nSocioHistoricoControle_U.h"
#include "nUtilDB.h"
#include "nZovDMDaEmpresa_U.h"

namespace nZovDMCfgEmpresaZov_U {

/// Who answers for a company, how its books are printed, and how it numbers customers, suppliers and products.
class TnZovDMCfgEmpresaZov : public nZovDMDaEmpresa_U::TnZovDMDaEmpresa {
public:
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;
    void LimparChaveConfig() override { ChaveConfig.clear(); }

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    int64_t Empresa() const { return Campo("CODIGOEMPRESA").AsInteger(); }
    bool ExisteGrupoProduto();
    void AvisarPorteDoMEI() const;
    void PrepararHistoricoSocio();

    bool temGrupos = false; ///< of the company in ChaveConfig
    nSocioHistoricoControle_U::TSocioHistoricoControle historico;
};

bool TnZovDMCfgEmpresaZov::ExisteGrupoProduto()
{
    // The answer is kept while the company stays the same; clearing ChaveConfig, as
    // LimparChaveConfig does, forces a new query. Groups added meanwhile are not noticed before
    // that.
    if (const QString empresa = QString::number(Empresa()); std::exchange(ChaveConfig, empresa) != empresa)
        temGrupos = PegarTemRegistro("GRUPOPRODUTO", "CODIGOEMPRESA = :EMPRESA", {Empresa()});
    return temGrupos;
}

void TnZovDMCfgEmpresaZov::ConfigurarCampo(TField *campo)
{
    TnZovDMDaEmpresa::ConfigurarCampo(campo);
    // The mask may be edited only while the company has no product groups.
    if (Trata(campo, "CODIGOEMPRESA"))
        EdEnabledField("MASCGRUPOPRODUTO", !ExisteGrupoProduto());
}

void TnZovDMCfgEmpresaZov::ConfigurarAutoValor(TField *campo)
{
    TnZovDMDaEmpresa::ConfigurarAutoValor(campo);
    if (!nClientDataSet.Editando())
        return;
    if (Importacao()) {
        for (const char *contador : {"CONTADORRESPCNPJ", "CONTADORRESPPREENCHFEDERAL"})
            if (Campo(contador).IsNull())
                Campo(contador) = PegarValorCampo("CONTADOR", "min(CODIGOCONT)");
        // Fills only what is null. With partners 6 and 7 in the company the smallest code, 6, is
        // taken; without any, min yields null and the field stays empty.
        if (TField &socio = Campo("SOCIORESPCNPJ"); socio.IsNull())
            socio = PegarValorCampo("SOCIO", "min(CODIGOSOCIO)", "CODIGOEMPRESA = :EMPRESA", {Empresa()});
    }
    // Turning this on turns the other on too; turning it off leaves the other as it is.
    if (Trata(campo, "USAGRUPESSOAPADRAO") && Campo("USAGRUPESSOAPADRAO").AsBoolean())
        Campo("USAPESSOACONTACTBAUTO") = "1";
}

void TnZovDMCfgEmpresaZov::ValidarDado()
{
    TnZovDMDaEmpresa::ValidarDado();
    const TField &contador = Campo("CONTADORRESPPREENCHFEDERAL");
    // Looks for a row that breaks the rule, so a code that CONTADOR doesn't have is not refused
    // here.
    if (PegarTemRegistro("CONTADOR", "CODIGOCONT = :CONTADOR and TIPOINSCR <> 1", {contador.AsInteger()}))
        throw EnField(contador,
                      "Informe um contador pessoa física pois os arquivos da Receita Federal somente aceitam CPF como "
                      "responsável pelo preenchimento.");
    // Cleared before an import returns, or a date from an earlier save would be written again with
    // this row.
    historico = {};
    if (Importacao())
        return;
    AvisarPorteDoMEI();
    PrepararHistoricoSocio();
}

void TnZovDMCfgEmpresaZov::AvisarPorteDoMEI() const
{
    constexpr int MicroEmpreendedor = 4;
    // Only informs; the save goes on.
    if (Campo("TIPOENQUAD").AsInteger() == MicroEmpreendedor
        && PegarTemRegistro("CFGEMPRESAFPAOPCAO", "CODIGOEMPRESA = :EMPRESA and PORTEEMP <> '1'", {Empresa()}))
        nMessageDlg("Quando a opção para o Enquadramento na Junta Comercial for 'Micro Empreendedor Individual', deve configurar no módulo "
                    "Folha de Pagamento para o Porte da Empresa como '1 - Não Optante / Anexo IV do Super Simples'.",
                    mtInformation, {"ok"});
}

void TnZovDMCfgEmpresaZov::PrepararHistoricoSocio()
{
    const TField &socio = Campo("SOCIORESPCNPJ");
    if (socio.OldValue() == socio.NewValue())
        return;
    historico.CodigoEmpresa = Empresa();
    historico.CodigoSocio = socio.AsInteger();
    TDateTime proposta;
    if (socio.OldValue().IsNull()) // the first one, as a rule, since becoming a partner
        proposta =
            PegarValorCampo("SOCIO", "DATAINICIOSOCIO", "CODIGOEMPRESA = :EMPRESA and CODIGOSOCIO = :SOCIO", {Empresa(), socio.AsInteger()})
                .AsDateTime();
    historico.ValidarDataInicialAlteracao(historico.RetornarDataInicialAlteracao(proposta)); // without a date the row is saved all the same
}

void TnZovDMCfgEmpresaZov::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnZovDMDaEmpresa::nDataSetProviderAfterUpdateRecord(linha);
    // An empty date means that the partner didn't change, that no date was given or that the row
    // is an import; then no history is written.
    if (linha.Kind != ukDelete && historico.DataInicialAlteracao)
        historico.GravarHistoricoSocio(historico.DataInicialAlteracao);
}

N_CLASSE(TnZovDMCfgEmpresaZov);

}
