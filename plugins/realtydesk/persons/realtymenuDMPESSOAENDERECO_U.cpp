/*
 * Keeps the rules for the rows of PESSOAENDERECO, several of which depend on PegarProduto. A new
 * row gives up the flags that another address already holds, and ValidarDado checks it before it
 * is saved. Once the table has changed, a deleted row hands on its flags and an inserted one may
 * make the person a customer. The checks query the database, so they compare with what is stored
 * there and not with edits still open elsewhere.
 */
#include "realtymenuDMPESSOAENDERECO_U.h"
#include "nExcecoes.h"
#include "nFinSFuncoes_U.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "zIriTipos.h"

using namespace zIriTipos;

namespace realtymenuDMPESSOAENDERECO_U {

namespace {

int TipoInscricao(const Variant &pessoa)
{
    return int(PegarValorCampo("PESSOAFINANCEIRO", "TIPOINSCFEDERAL", "CODIGOPESSOAFIN = :PESSOA", {pessoa}).AsInteger());
}

// Product 2 goes by the country and product 0 by the state's flag; elsewhere any state will do.
// The inner joins make an address without a municipality or state count as foreign.
bool EhBrasileiro(int64_t endereco)
{
    const char *brasileiro = PegarProduto() == 2 ? " and E.CODIGOPAIS = 1058" : PegarProduto() == 0 ? " and E.ESTADOBRASIL = '1'" : "";
    return PegarTemRegistro(
        "ESTADO E join MUNICIPIO M on M.SIGLAESTADO = E.SIGLAESTADO join ENDERECO EN on EN.CODIGOMUNICIPIO = M.CODIGOMUNICIPIO",
        QString("EN.CODIGOENDERECO = :ENDERECO") + QString(brasileiro), {endereco});
}

}

void TnMobDMPESSOAENDERECO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // ValidarEndereco turns the number into an integer under this product.
    if (PegarProduto() == 0)
        PegarDefinicao("NRENDERECO").ValidChars = "0123456789";
}

void TnMobDMPESSOAENDERECO::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    // No field has changed yet, so a row without a kind starts with NOMEEMPRESA hidden.
    ConfigurarCampo(nullptr);
}

void TnMobDMPESSOAENDERECO::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (!Trata(campo, "TIPOENDERECO") || Importacao())
        return;
    // Where a natural person works. A row without a kind counts as a home, but one whose kind was just emptied may be either.
    const TField &tipo = Campo("TIPOENDERECO");
    const bool trabalho = tipo.IsNull() ? campo != nullptr : tipo.AsInteger() != teResidencial && tipo.AsInteger() != teCobranca;
    EdVisibleField("NOMEEMPRESA", trabalho && DmMaster() && DmMaster()->Campo("TIPOINSCFEDERAL").AsInteger() != ifCNPJ);
}

void TnMobDMPESSOAENDERECO::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    // This needs the person to be known already. If CODIGOPESSOAFIN is filled in later, the flags
    // keep their initial values and ValidarEndereco has to refuse them.
    for (const char *unico : {"PADRAO", "CORRESPODENCIA"})
        if (OutroTem(unico))
            Campo(unico) = "0";
}

void TnMobDMPESSOAENDERECO::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    if (!Importacao())
        ValidarEndereco();
}

void TnMobDMPESSOAENDERECO::ValidarEndereco()
{
    const bool padrao = Campo("PADRAO").AsString() == "1";
    if (padrao && OutroTem("PADRAO"))
        throw EnField(Campo("PADRAO"), "Já existe um endereço padrão cadastrado!");
    if (Campo("CORRESPODENCIA").AsString() == "1" && OutroTem("CORRESPODENCIA")) {
        // Cleared before the refusal, so that simply saving again succeeds. PADRAO above is left
        // for the user to decide.
        Campo("CORRESPODENCIA") = "0";
        throw EnField(Campo("CORRESPODENCIA"), "Já existe um endereço de correspondência cadastrado!");
    }
    if (PegarProduto() == 0) {
        TField &numero = Campo("NRENDERECO");
        int64_t valor = 0;
        // An empty number becomes 0. "12A" fails to convert, and 9999999999 converts but doesn't
        // survive the cast to int, so both are refused.
        if (numero.AsString().trimmed().isEmpty())
            numero = "0";
        else if (!TryStrToInt(numero.AsString(), valor) || valor != int(valor)) // other tables have it as a number
            throw EnField(numero, "O número informado não pode ser convertido para inteiro.");
    }
    if (Campo("TIPOENDERECO").AsInteger() == teCobranca && ExisteEnderecoCobranca())
        throw EnField(Campo("TIPOENDERECO"), "Já existe um endereço de cobrança para esta pessoa.");
    // Product 2 checks the country of each address, the others that of the default one only.
    if (PegarProduto() != 2 && !padrao)
        return;
    const bool exterior = PegarTipoInscrPessoaFin() == ifExterior;
    // Equal means wrong: a foreign person (true) with a Brazilian address (true), or a Brazilian
    // person (false) with a foreign address (false).
    if (EstadoEnderecoEhBrasileiro() == exterior)
        throw EnField(Campo("CODIGOENDERECO"),
                      exterior ? "O endereço deve pertencer a um estado estrangeiro" : "O endereço deve pertencer a um estado brasileiro");
}

bool TnMobDMPESSOAENDERECO::OutroTem(const char *campo) const
{
    // SEQ leaves out the row itself, which may therefore be saved again with its own flag. The
    // column name is pasted into the text because a parameter can only stand for a value.
    return PegarTemRegistro("PESSOAENDERECO", QString("CODIGOPESSOAFIN = :PESSOA and %1 = '1' and SEQ <> :SEQ").arg(QString(campo)),
                            {Campo("CODIGOPESSOAFIN").AsInteger(), Campo("SEQ").AsInteger()});
}

int TnMobDMPESSOAENDERECO::PegarTipoInscrPessoaFin() const { return TipoInscricao(Campo("CODIGOPESSOAFIN").AsInteger()); }

bool TnMobDMPESSOAENDERECO::EstadoEnderecoEhBrasileiro() const { return EhBrasileiro(Campo("CODIGOENDERECO").AsInteger()); }

bool TnMobDMPESSOAENDERECO::ExisteEnderecoCobranca() const
{
    return PegarTemRegistro("PESSOAENDERECO", "CODIGOPESSOAFIN = :PESSOA and TIPOENDERECO = :TIPO and SEQ <> :SEQ",
                            {Campo("CODIGOPESSOAFIN").AsInteger(), teCobranca, Campo("SEQ").AsInteger()});
}

void TnMobDMPESSOAENDERECO::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    using namespace nFinSFuncoes_U;
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    const int64_t pessoa = linha.NewValue("CODIGOPESSOAFIN").AsInteger();
    if (linha.Kind == ukDelete)
        PassarAdiante(linha);
    // Only an insert makes a customer, and only while the person has none; a later edit that sets
    // PADRAO doesn't.
    if (PegarProduto() == 2 || linha.Kind != ukInsert || !PessoaFinTemEnderecoPadrao(pessoa) || !PessoaFinNaoTemCliFor(pessoa))
        return;
    const int64_t cliente = InserirCliForByPessoaFinanceiro(pessoa);
    if (cliente != 0 && UpDateValorCampo("PESSOAFINANCEIRO", "CODIGOPESSOA", cliente, "CODIGOPESSOAFIN = :PESSOA", {pessoa}) > 0)
        DepoisDeGravar([] {
            for (const char *classe : {"TnZovDCPessoa", "TnMobDMPESSOA"})
                AtualizarDM(QString(classe));
        });
}

void TnMobDMPESSOAENDERECO::PassarAdiante(const TnDelta &excluida)
{
    // Runs after the deletion, so the queries below find only the addresses that are left.
    const Variant pessoa = excluida.OldValue("CODIGOPESSOAFIN");
    const bool exterior = TipoInscricao(pessoa) == ifExterior;
    const auto restantes =
        ExecutarSQL("select SEQ, CODIGOENDERECO from PESSOAENDERECO where CODIGOPESSOAFIN = :PESSOA order by SEQ", {pessoa});
    bool passou = false;
    for (const QString unico : {"PADRAO", "CORRESPODENCIA"}) {
        if (excluida.OldValue(unico).AsString() != "1"
            || PegarTemRegistro("PESSOAENDERECO", QString("CODIGOPESSOAFIN = :PESSOA and %1 = '1'").arg(unico), {pessoa}))
            continue;
        // Both flags walk the same result, so each starts again at the top.
        restantes->First();
        // The default must suit the person's country, as in ValidarEndereco; the letters may go to
        // any address.
        while (!restantes->Eof() && unico == "PADRAO" && EhBrasileiro((*restantes)["CODIGOENDERECO"].AsInteger()) == exterior)
            restantes->Next();
        // No address suits, so the person is left without a default.
        if (restantes->Eof())
            continue;
        UpDateValorCampo("PESSOAENDERECO", unico, "1", "CODIGOPESSOAFIN = :PESSOA and SEQ = :SEQ",
                         {pessoa, (*restantes)["SEQ"].AsVariant()});
        passou = true;
    }
    // The update went straight to the table, so the open rows have to be fetched again to show the
    // flag.
    if (passou)
        DepoisDeGravar([this, pessoa] { FetchRegistros("t_t.CODIGOPESSOAFIN = :PESSOA", {pessoa}); });
}

N_CLASSE(TnMobDMPESSOAENDERECO);

}
