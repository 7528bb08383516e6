/*
 * Defines the empty data set for the guide of union contributions. The constructor is all there
 * is: it walks a table of names and widths, adds a text field for each entry and then creates the
 * data set. No value is set or checked here, so whoever writes a row must deliver dates and
 * amounts already formatted. Forms find the fields by name, which makes each name part of the
 * contract with them.
 */
#include "nGRCS_U.h"

namespace nGRCS_U {

// The number in a name isn't a key. Several fields can share one, as the four one-character fields
// of Valor30 or the three of Valor32 do, and DescrImposto and CodigoEmpresa have none. Some data
// of the establishment also appear more than once with different widths: its address has 65
// characters in Valor1EnderEstab but 55 in Valor18EnderEstab, so a text of 60 fits the first and
// exceeds the second. Check the width of each field before copying a value from one to another.
TnOrigemGRCS::TnOrigemGRCS()
{
    // The names are those that the printed forms ask for, misspelt or not.
    constexpr std::pair<const char *, int> campos[] = {{"DescrImposto", 100},
                                                       {"Valor1CPFCNPJ", 18},
                                                       {"Valor1NomeEmpresa", 100},
                                                       {"Valor1EnderEstab", 65},
                                                       {"Valor1BairroEstab", 30},
                                                       {"Valor1CEPEstab", 10},
                                                       {"Valor1NomeMunicEstab", 35},
                                                       {"Valor1SiglaEstadoEstab", 2},
                                                       {"Valor3CPFCNPJEstab", 18},
                                                       {"Valor4DataVencimento", 10},
                                                       {"Valor5Compet", 7},
                                                       {"Valor6NomeSind", 50},
                                                       {"Valor7CodigoEntid", 15},
                                                       {"Valor8EnderSind", 55},
                                                       {"Valor9NumeroSind", 10},
                                                       {"Valor10ComplSind", 20},
                                                       {"Valor11CNPJSind", 18},
                                                       {"Valor12BairroSind", 30},
                                                       {"Valor13CEPSind", 10},
                                                       {"Valor14NomeMunicSind", 35},
                                                       {"Valor15SiglaEstadoSind", 2},
                                                       {"Valor16NomeEmpresa", 100},
                                                       {"Valor17CodigoEstabSind", 10},
                                                       {"Valor18EnderEstab", 55},
                                                       {"Valor19NumeroEstab", 10},
                                                       {"Valor20ComplEstab", 20},
                                                       {"Valor21DataInicioAtiv", 10},
                                                       {"Valor22CEPEstab", 10},
                                                       {"Valor23NomeMunicEstab", 30},
                                                       {"Valor24BairroEstab", 30},
                                                       {"Valor25SiglaEstdoEstab", 2},
                                                       {"Valor26AtivFederal", 170},
                                                       {"Valor27CodigoAtivFederal", 9},
                                                       {"Valor28CodigoAtivSind", 7},
                                                       {"Valor29CBO", 10},
                                                       {"Valor30TipoEstabUnico", 1},
                                                       {"Valor30TipoEstabPrinc", 1},
                                                       {"Valor30TipoEstabFilial", 1},
                                                       {"Valor30TipoEstabOut", 1},
                                                       {"Valor31NumeroEstabEmp", 5},
                                                       {"Valor32EstabEmpreg", 1},
                                                       {"Valor32AtunomoLiberal", 1},
                                                       {"Valor32Empregados", 1},
                                                       {"Valor33CapitalSocial", 18},
                                                       {"Valor34TotalEmpresa", 18},
                                                       {"Valor35TotalEstab", 18},
                                                       {"Valor36CapitalEstab", 18},
                                                       {"Valor37ValorBaseCalcContrib", 18},
                                                       {"Valor38NumContrib", 18},
                                                       {"Valor39TotalRem", 18},
                                                       {"Valor40TotalFunc", 18},
                                                       {"Valor41NumNaoContrib", 18},
                                                       {"Valor42ValorContrib", 18},
                                                       {"Valor43ValorMulta", 18},
                                                       {"Valor44ValorJuros", 18},
                                                       {"Valor45ValorCorrecao", 18},
                                                       {"Valor46ValorTotal", 18},
                                                       {"Valor47Local", 35},
                                                       {"Valor47SiglaEstadoLocal", 35},
                                                       {"Valor48DataEmissao", 10},
                                                       {"CodigoEmpresa", 10}};
    // The order of the table becomes the order of the fields. Since amounts are texts too, they
    // can't be summed as they stand, and sorting by them would compare characters: 9,00 would come
    // after 10,00. Even CodigoEmpresa is a text of 10 characters here, whereas other guides
    // declare it as an integer.
    for (const auto &[nome, tamanho] : campos)
        cdsDados->AddField(nome, ftString, tamanho);
    // The fields have to be complete before this call, because the data set takes its structure
    // from them. An additional field therefore belongs in the table above and not after this line.
    cdsDados->CreateDataSet();
}

}
