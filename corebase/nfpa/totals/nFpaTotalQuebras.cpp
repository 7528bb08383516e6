/*
 * Builds the tree of breaks by which the totals are grouped, and writes the rows that hang on it.
 * PegarIDQuebra turns a data row into a path of breaks, one for each entry of FNivelQuebra, and
 * adds those that don't exist yet. The writing methods then take a break and repeat their row for
 * it and each break above it, so a higher break holds its sums ready without adding up its
 * children. ProcessarSindical looks breaks up without creating them, and therefore has to run once
 * the tree is built.
 */
#include "nFpaDPListarFpaTotal_U.h"
#include "nDateUtil.h"
#include "nFpaSFuncoes_U.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFpaTabelas;

// The tree of breaks, and the rows that a break shares with all above it.
namespace nFpaDPListarFpaTotal_U {

static bool DoOrganograma(const QString &nivel) { return nivel.contains("ClassifOrgan", Qt::CaseInsensitive); }

// Cuts a dotted code to its first parts: "1.02.003" at level 2 gives "1.02". Level 0 means the
// whole code, and a code with fewer parts comes back as it is.
QString TnFpaDPListarFpaTotal::PegarClassif(const QString &classif, int64_t nivel)
{
    return nivel == 0 ? classif : classif.section(u'.', 0, nivel - 1);
}

// Levels count from 1, as in the breaks themselves; -1 means that the totals aren't broken by this
// field. Whole entries are compared, so one with a "[n]" suffix isn't found by its bare field
// name.
int TnFpaDPListarFpaTotal::PegarNivel(const QString &campo) const
{
    const auto nivel = std::ranges::find_if(FNivelQuebra, [&](const QString &nome) { return !nome.compare(campo, Qt::CaseInsensitive); });
    return nivel == FNivelQuebra.end() ? -1 : int(nivel - FNivelQuebra.begin()) + 1;
}

// Walks from the root down, one level at a time, with the break found or added at each level as
// the parent of the next. Returns the deepest one.
int64_t TnFpaDPListarFpaTotal::PegarIDQuebra(const TnClientDataSet &dados)
{
    int64_t pai = Raiz;
    for (int numero = 1; const QString &nivel : std::as_const(FNivelQuebra)) {
        // A field that is missing or null leaves this default, so rows without a value gather
        // under one break "0" instead of failing.
        QString codigo = nivel.contains("CodigoEmpresa", Qt::CaseInsensitive) ? QString::number(CodigoEmpresa) : "0";
        // An entry can carry a depth: "ClassifOrgan[2]" reads the field ClassifOrgan and keeps two
        // parts of its code. Without brackets the depth is 0 and the code stays whole.
        if (const TField *campo = dados.FindField(nivel.section(u'[', 0, 0)); campo && !campo->IsNull())
            codigo = PegarClassif(campo->AsString(), nivel.section(u'[', 1).remove(u']').toInt());
        if (!nivel.compare("NomeFunc", Qt::CaseInsensitive) || !nivel.compare("Chapeira", Qt::CaseInsensitive))
            codigo = dados["CodigoFuncContr"].AsString(); // namesakes are not one person
        // The parent is part of the key, so position 5 in branch 1 and position 5 in branch 2 are
        // two breaks. The lookup relies on cdsQuebraNivelCodigo showing the rows appended to
        // cdsQuebra; otherwise every call would add the path again.
        if (cdsQuebraNivelCodigo.FindKey({numero, codigo, pai})) {
            pai = cdsQuebraNivelCodigo["IDQuebra"].AsInteger();
        } else {
            // Numbering by the row count keeps the ids unique only as long as no break is deleted.
            const int64_t nova = cdsQuebra.RecordCount() + 1;
            cdsQuebra.AppendRecord({nova, DescricaoQuebra(nivel, codigo, dados), pai, numero, codigo});
            pai = nova;
        }
        ++numero;
    }
    // Leaves cdsQuebra on the break returned, since the rules read their break from its current
    // row.
    cdsQuebra.FindKey({pai});
    return pai;
}

QString TnFpaDPListarFpaTotal::DescricaoQuebra(const QString &nivel, const QString &codigo, const TnClientDataSet &dados) const
{
    // The text after "[" still has its closing bracket, which is why only the opening one is put
    // back.
    if (DoOrganograma(nivel))
        return "Organograma" + TemDados("[", nivel.section(u'[', 1)) + ": " + codigo + " - "
            + Ler(*ORGANOGRAMA, {CodigoEmpresa, dados["CodigoEstab"].AsVariant(), codigo}, "DESCRORGAN").AsString();

    const int64_t numero = VarToIntDef(codigo);
    // Code 7 is shown as 0007, while 0 and codes that aren't numbers keep their own text.
    const QString mostrado = numero >= 1 ? FormatFloat("0000", double(numero)) : codigo;
    const auto eh = [&](const char *campo) { return !nivel.compare(campo, Qt::CaseInsensitive); };
    const auto com = [&](const char *rotulo, const QString &nome) { return rotulo + mostrado + " - " + nome; };
    const auto inscrito = [](TnDataTable &tabela, const VariantList &chave, const char *nome) {
        return Ler(tabela, chave, nome).AsString() + " - CNPJ/CPF: " + Ler(tabela, chave, "INSCRFEDERAL").AsString();
    };
    const auto daEmpresa = [&](const QString &tabela, const char *semNome) {
        // The column names come from the level: CodigoLocalCtb is the key and DESCRLocalCtb the
        // description. A new level can use this only if its table follows the same pattern.
        const QString nome = ::PegarValorCampo(tabela, "DESCR" + nivel.mid(qstrlen("Codigo")), "CODIGOEMPRESA = ? and " + nivel + " = ?",
                                               {CodigoEmpresa, numero})
                                 .AsString();
        return nome.isEmpty() ? semNome : nome;
    };
    if (eh("CodigoFuncContr"))
        return "Empregado:" + mostrado;
    if (eh("NomeFunc"))
        return "Empregado:" + dados["NomeFunc"].AsString();
    if (eh("Chapeira"))
        return "Empregado:" + PreencherEsquerda(dados["Chapeira"].AsString(), 6) + " - " + dados["NomeFunc"].AsString();
    if (eh("CodigoEstab"))
        return com("Filial: ", inscrito(*ESTAB, {CodigoEmpresa, numero}, "NOMEESTAB"));
    if (eh("CodigoTipoContr"))
        return com("Tipo Contrato: ", Ler(*TIPOCONTRATO, {numero}, "DESCRTIPOCONTR").AsString());
    if (eh("CodigoCargo"))
        return com("Cargo: ", Ler(*CARGO, {numero}, "DESCRCARGO").AsString() + " - " + Ler(*CARGO, {numero}, "CBO").AsString());
    if (eh("CodigoEscala"))
        return com("Escala: ", ConverteMinutoEmHoraStr(Ler(*ESCALADataTabela, {numero}, "CARGAHORMENSAL").AsInteger(), "%h:%mm"));
    if (eh("CodigoOutEmp"))
        return com("Rateio: ", numero == 0 ? "Sem Rateio" : inscrito(*OUTRAEMPRESA, {numero}, "NOMEOUTEMP"));
    if (eh("CodigoLocalCtb"))
        return com("Local Contábil: ", daEmpresa("LOCALCONTABIL", "Sem Local Contábil"));
    if (eh("CodigoProfTipoAula"))
        return com("Tipo Aula: ", daEmpresa("PROFTIPOAULA", "Sem Tipo Aula"));
    // Levels without a label of their own show the name of the level, as in "0001 -
    // CodigoEmpresa".
    return com("", nivel);
}

// Makes the situation appear with a count of 0 in the break and above it; a row that is already
// there keeps its count.
void TnFpaDPListarFpaTotal::GravaSituacao(int64_t quebra, int64_t situacao)
{
    for (const int64_t id : AteARaiz(quebra))
        if (Garantir(cdsSituacao, {id, situacao}))
            Gravar(cdsSituacao, "QtdeFunc", 0);
}

// Adds 1 at each step up to the root, so it must be called once for each employee to be counted.
void TnFpaDPListarFpaTotal::AcumularSituacao(int64_t quebra, int64_t situacao)
{
    for (const int64_t id : AteARaiz(quebra)) {
        Garantir(cdsSituacao, {id, situacao});
        Somar(cdsSituacao, "QtdeFunc", 1);
    }
}

void TnFpaDPListarFpaTotal::GravaContrato(int64_t tipoContrato, int64_t quebra)
{
    for (const int64_t id : AteARaiz(quebra))
        if (Garantir(cdsTipoContrato, {id, tipoContrato}))
            Gravar(cdsTipoContrato, "CalculaINSSEmp", Ler(*TIPOCONTRATO, {tipoContrato}, "CALCULAINSSEMP"));
}

void TnFpaDPListarFpaTotal::InserirCETotal()
{
    // Twelfths of different employees don't add up.
    const bool avos = nFpaSFuncoes_U::EventoReferenciaAvos(cdsCE["CodigoProced"].AsInteger(), cdsCE["CodigoEstrut"].AsString());
    for (const int64_t id : AteARaiz(cdsCE["IDQuebra"].AsInteger())) {
        Garantir(cdsCETotal, {id, cdsCE["CodigoEvento"].AsVariant()});
        TnEdicao total(cdsCETotal);
        // The loop below still adds the current reference, so after clearing the total holds that
        // of the latest row alone: 12 followed by 5 leaves 5, not 17.
        if (avos)
            cdsCETotal["Referencia"].Clear();
        for (const char *campo : {"BASECALCULO", "REFERENCIA", "VALOR"})
            cdsCETotal[campo] = cdsCETotal[campo].AsFloat() + cdsCE[campo].AsFloat();
        total.Post();
    }
}

void TnFpaDPListarFpaTotal::InserirProvDesc()
{
    // Types 1, 2 and 5 are earnings; any other type lands among the deductions. The detail row is
    // copied whole, whereas the total lists receive just the key of break and event, once each.
    const bool provento = InIntArray(cdsCE["TipoEvento"].AsInteger(), {1, 2, 5});
    TnClientDataSet &lista = provento ? cdsProv : cdsDesc;
    lista.Append();
    SincronizeDataSetValues(cdsCE, lista);
    lista.Post();
    for (const int64_t id : AteARaiz(cdsCE["IDQuebra"].AsInteger()))
        Garantir(provento ? cdsProvTotal : cdsDescTotal, {id, cdsCE["CodigoEvento"].AsVariant()});
}

void TnFpaDPListarFpaTotal::ProcessarSindical()
{
    const int nivel = PegarNivel("CODIGOESTAB");
    for (DEBITOSINDICAL->First(); !DEBITOSINDICAL->Eof(); DEBITOSINDICAL->Next()) {
        // The key leaves out the parent, so the branch is found wherever it stands in the tree.
        // When the totals aren't broken by branch, the level is -1, nothing matches, and the debit
        // goes to the root.
        const bool temFilial = cdsQuebraNivelCodigo.FindKey({nivel, DEBITOSINDICAL->CODIGOESTAB.AsString()});
        cdsDebitoSindical.AppendRecord(
            {DEBITOSINDICAL->CHAVEDEBITOSIND.AsVariant(), temFilial ? cdsQuebraNivelCodigo["IDQuebra"].AsInteger() : Raiz});
    }
}

}
