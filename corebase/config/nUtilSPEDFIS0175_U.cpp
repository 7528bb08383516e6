/*
 * Turns the changed columns of a person's row into rows of SPEDFIS0175, each with a field number,
 * the day and the value held before the change. Atualizar walks the columns of the delta, gets the
 * number from PegaNumCampo, drops the changes that don't count and takes the old text from
 * ValorAnterior. Country and municipality are written as the codes that the state and municipality
 * caches give, not as the row holds them.
 */
#include "nUtilSPEDFIS0175_U.h"
#include "nDMCampos.h"
#include "nUtilDB.h"
#include "nUtilEstado_U.h"
#include "nUtilMunicipio_U.h"

using namespace nUtilEstado_U;
using namespace nUtilMunicipio_U;

namespace nUtilSPEDFIS0175_U {

namespace {

enum TnCampo0150 { Nenhum = 0, Pais = 4, CNPJ = 5, CPF = 6, Municipio = 8, Endereco = 10 };

// Searched from top to bottom by PegaNumCampo: the first entry whose text occurs anywhere in the
// column name wins, so ENDERECOPESSOA finds ENDERECO and gives 10.
constexpr struct {
    QStringView Coluna;
    int Numero;
} Campos[] = {
    {u"CODIGOPESSOA", 2},    {u"NOMEPESSOA", 3},          {u"SIGLAESTADO", Pais}, {u"INSCRFEDERAL", CNPJ},
    {u"INSCRESTAD", 7},      {u"CODIGOMUNIC", Municipio}, {u"SUFRAMA", 9},        {u"LOGRAD", Endereco},
    {u"ENDERECO", Endereco}, {u"NUMENDER", 11},           {u"COMPL", 12},         {u"BAIRRO", 13},
};

// A state that isn't found gives an empty text, so a change between two such states counts in
// Atualizar as no change of country.
QString PaisDoEstado(const Variant &estado)
{
    auto &estados = ControleEstado();
    return estados.EncontrarEstadoCustom("SIGLAESTADO;ESTADOBRASIL", {estado, "1"}) ? estados.GetValorCampo("CODIGOPAIS").AsString()
                                                                                    : QString();
}

QString ValorAnterior(const TnDelta &pessoa, const QString &coluna, int numero)
{
    const Variant estado = pessoa.OldValue("SIGLAESTADO");
    switch (numero) {
    case Pais: return PaisDoEstado(estado);
    // The old state goes with the old code, even when only one of the two has changed.
    case Municipio: {
        auto &municipios = ControleMunicipio();
        return municipios.EncontrarMunicipioSiglaEstadoCodMunic(estado.AsString(), pessoa.OldValue("CODIGOMUNIC").AsInteger())
            ? municipios.GetValorCampo("CODIGORAIS").AsString()
            : QString();
    }
    // Both columns share field 10, so the old address is written whole, whichever of them changed.
    case Endereco: return pessoa.OldValue("LOGRADPESSOA").AsString() + u' ' + pessoa.OldValue("ENDERECOPESSOA").AsString();
    default: return pessoa.OldValue(coluna).AsString();
    }
}

}

int PegaNumCampo(const TnDelta &pessoa, const QString &coluna)
{
    for (const auto &campo : Campos) {
        if (!coluna.contains(campo.Coluna, Qt::CaseInsensitive))
            continue;
        if (campo.Numero != CNPJ)
            return campo.Numero;
        // The new type of registration decides: 1 gives field 6, 2 gives field 5, and with another
        // type the change isn't recorded.
        const int64_t tipo = pessoa.NewValue("TIPOINSCR").AsInteger();
        return tipo == 1 ? CPF : tipo == 2 ? CNPJ : Nenhum;
    }
    return Nenhum;
}

int Atualizar(const TnDelta &pessoa, const TnDMCampos *cadastro)
{
    int gravados = 0;
    for (int i = 0; i < pessoa.DataSet.FieldCount(); ++i) {
        const QString &coluna = pessoa.DataSet.Fields(i).FieldName;
        if (!pessoa.Mudou(coluna) || (cadastro && !cadastro->EdEnabledField(coluna)))
            continue;
        const int numero = PegaNumCampo(pessoa, coluna);
        const VariantList chave{pessoa.NewValue("CODIGOPESSOA"), Date(), numero};
        if (numero == Pais && PaisDoEstado(pessoa.OldValue(coluna)) == PaisDoEstado(pessoa.NewValue(coluna)))
            continue; // another state of the same country
        // This also keeps street type and street of one update to a single row: the second column
        // finds the row that the first one wrote.
        if (numero == Nenhum
            || PegarTemRegistro("SPEDFIS0175", "CODIGOPESSOA = :PESSOA and DATAALTER = :DATA and NUMCAMPO = :CAMPO", chave))
            continue;
        InsertRegistro("SPEDFIS0175", "CODIGOPESSOA, DATAALTER, NUMCAMPO, VLRANTERIOR",
                       {chave[0], chave[1], chave[2], ValorAnterior(pessoa, coluna, numero).left(50)});
        ++gravados;
    }
    if (gravados > 0)
        AtualizarDM("TnArqDMSPEDFIS0175");
    return gravados;
}

}
