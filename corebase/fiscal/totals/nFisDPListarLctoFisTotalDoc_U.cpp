// The documents of the totals engine, and the passes that keep them and their tax lines together.
#include "nFisDPListarLctoFisTotal_U.h"
#include "nFisSQLRegimeCaixa.h"
#include "nFisSfuncoesFiltros_U.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"

namespace nFisDPListarLctoFisTotal_U {

namespace {
// Needs the documents under the alias L. Being an inner join, it drops documents whose person
// isn't in PESSOA.
const char *const JuntarPessoa = " join PESSOA PES on PES.CODIGOPESSOA = L.CODIGOPESSOA";
// The order of the key that AcharDocumento and VerificarIntegridadeDoc search with.
const char *const PorDocumento = "Origem;ChaveLctoFis";
/// Groupings by what only documents know.
constexpr int PorHistorico = 6, PorModelo = 10;
}

// ---- statements

QString TnFisDPListarLctoFisTotal::ColunasDoc(const QString &lado, bool reduzido) const
{
    const bool saida = lado == "SAI";
    // The first three columns are read by position in ListarDocumentos and the rest by name, so
    // new ones go after them. State and town come twice: the first pair helps decide the origin,
    // the second is stored as keyed. The distinct undoes the repetition that joins with lines and
    // payments cause.
    QString colunas = "select distinct L.CHAVELCTOFIS" + lado
        + ", L.SIGLAESTADOORIGEM, L.CODIGOMUNICORIGEM, L.CODIGOPESSOA, L.DATALCTOFIS, L.CODIGOMUNICORIGEM CODIGOMUNICORIGEMLCTO, L.SIGLAESTADOORIGEM SIGLAESTADOORIGEMLCTO, "
          "L.VALORCONTABIL, "
        + (saida ? "L.SIGLAESTADODESTINO, L.CONTRIBUINTE" : "nullif(L.SIGLAESTADODESTINO, '') SIGLAESTADODESTINO");
    if (ListarHistorico || TipoTotal == PorHistorico)
        colunas += ", L.CODIGOHISTFIS";
    // The short form leaves out the document's own data, except the model when totals are grouped
    // by it.
    if (reduzido)
        return TipoTotal == PorModelo ? colunas + ", L.CDMODELO" : colunas;
    return colunas
        + ", L.NUMERONF, L.ESPECIENF, L.SERIENF, L.SUBSERIENF, L.CODIGOTIPODCTOSINTEGRA, L.CANCELADA, L.EMITENTENF, L.CDMODELO, "
          "L.CDSITUACAO, "
        + (saida ? "L.NUMERONFFINAL" : "L.DATAEMISSAO") + (ListarHistorico ? ", L.COMPLHIST" : "");
}

QString TnFisDPListarLctoFisTotal::FiltrosDoc(const QString &lado) const
{
    QString filtros = FiltroInclusion("L.CODIGOUSUARIO", CodigoUsuario) + FiltroInclusion("L.CODIGOPESSOA", FFiltroPessoa);
    if (!Especie.isEmpty())
        filtros += " and " + ValorParaSQL("L.ESPECIENF", "=", Especie);
    // This filter names the models to leave out. Null is tested apart because in SQL the negation
    // of a comparison with null isn't true, and exits without a model would be lost.
    if (lado == "SAI" && !FFiltroModelo.isEmpty())
        filtros += " and (L.CDMODELO is null or not " + FilterInterval("L.CDMODELO", FFiltroModelo, false, ntiTexto) + ")";
    return filtros;
}

QString TnFisDPListarLctoFisTotal::SQLDocumentos(const QString &lado, bool reduzido) const
{
    return ColunasDoc(lado, reduzido) + " from LCTOFIS" + lado + " L" + (reduzido ? "" : JuntarPessoa) + Periodo("L") + FiltrosDoc(lado)
        + FiltroPagto("L");
}

/// Only exits that don't count by their dates count by their payments.
QString TnFisDPListarLctoFisTotal::GetSqlDocRegimeCaixa(bool reduzido) const
{
    // The period applies to the payment date, not to the document's. An exit with three payments
    // in it would come three times but for the distinct.
    return ColunasDoc("SAI", reduzido)
        + " from LCTOFISSAI L join LCTOFISSAICFOP C on C.CODIGOEMPRESA = L.CODIGOEMPRESA and C.CHAVELCTOFISSAI = L.CHAVELCTOFISSAI"
        + nFisSQLRegimeCaixa::JuntarPagamentos("SAI", "L") + JuntarPessoa + " where"
        + nFisSfuncoes_U::MontarFiltroSQLEmpDataLctoFis("L", CodigoEmpresa, CodigoEstab, DataInicial, DataFinal, "PG.DATAPGTO") // no hours
        + FiltrosDoc("SAI") + FiltroOutroPagto("L");
}

QString TnFisDPListarLctoFisTotal::GetSqlDoc(bool reduzido) const
{
    // A plain union, so a document that both halves bring with the same columns is listed once.
    return (DeveCalcularRegimeCaixa ? GetSqlDocRegimeCaixa(reduzido) + " union " : QString()) + GetSqlDocNormal(reduzido);
}

// ---- listing

void TnFisDPListarLctoFisTotal::ListarDocumentos(const QString &origem, const QString &sql)
{
    // The key and the origin as keyed come first; the other columns have fields of their names.
    const auto lidos = ExecutarSQL(sql);
    // Pairs the columns read with their destinations once, before the loop. The pointers follow
    // the current row of each set, so the copy needs no search by name.
    std::vector<std::pair<const TField *, TField *>> pares{{&lidos->Fields(0), &doc.ChaveLctoFis.Field()}};
    for (int i = 3; i < lidos->FieldCount(); ++i)
        pares.emplace_back(&lidos->Fields(i), &cdsDocFiscal[lidos->Fields(i).FieldName]);
    const bool entrada = origem == "A", comPessoas = ChecarProcessarPessoa();
    // The people are gathered first and loaded together, before the loop looks them up.
    // CampoAdicional 2 needs them as well, for the name that CopiarDoDocumento puts in the lines.
    if (comPessoas || CampoAdicional == 2) {
        std::set<int64_t> pessoas;
        lidos->EmTodas([&] { pessoas.insert((*lidos)["CODIGOPESSOA"].AsInteger()); });
        CarregarPessoas(pessoas);
    }

    ParaCada(*lidos, DoLado("Lcto", origem), [&] {
        cdsDocFiscal.Append();
        doc.Origem = origem;
        doc.CodigoEstab = CodigoEstab;
        for (const auto &[lido, campo] : pares)
            if (!lido->IsNull())
                *campo = *lido;
        // DefinirOrigem has to come first, because the filters test the state and town it sets,
        // which may be the person's. A refused document is cancelled before being posted and
        // leaves no row.
        if (!DefinirOrigem(entrada, lidos->Fields(1), lidos->Fields(2), comPessoas)
            || (!FFiltroEstado.isEmpty() && !CheckInInclusionCache(doc.SiglaEstadoOrigem.AsString(), FFiltroEstado, ntiTexto))
            || (!FFiltroMunic.isEmpty() && !CheckInInclusionCache(doc.CodigoMunicOrigem.AsInteger(), FFiltroMunic))) {
            cdsDocFiscal.Cancel();
            return;
        }
        if (const int64_t historico = doc.CodigoHistFis.AsInteger())
            ProcurarHistoricoFis(historico);
        cdsDocFiscal.Post();
    });
}

/// A document comes from where its person lives or, with UsaEstadoOrigemSaida, from where it says itself. False when the person
/// isn't wanted.
bool TnFisDPListarLctoFisTotal::DefinirOrigem(bool entrada, const TField &estado, const TField &munic, bool comPessoas)
{
    const bool temEstado = !estado.AsString().isEmpty();
    // A person that isn't found falls through to the rules below, which use the document alone.
    if (comPessoas && ProcurarPessoa(doc.CodigoPessoa.AsInteger())) {
        const bool estadoProprio = UsaEstadoOrigemSaida && temEstado;
        doc.SiglaEstadoOrigem = (estadoProprio ? estado : cdsPessoa["SIGLAESTADO"]).AsVariant();
        // A document that names its state alone may come from the person's town.
        const bool daPessoa = !estadoProprio || (munic.AsInteger() == 0 && estado.AsString() == cdsPessoa["SIGLAESTADO"].AsString());
        // A document with state SP and town 0 takes the town of a person from SP; if the person is
        // from RJ, the town stays 0, so that state and town don't contradict each other.
        doc.CodigoMunicOrigem = (daPessoa ? cdsPessoa["CODIGOMUNIC"] : munic).AsVariant();
        return !ListarAgropecuario || cdsPessoa["PRODUTRURAL"].AsString() == "1";
    }
    // An entry without a person found takes just the state; its town isn't filled here.
    if (entrada && temEstado) {
        doc.SiglaEstadoOrigem = estado.AsVariant();
    } else if (!entrada && !comPessoas && UsaEstadoOrigemSaida) {
        doc.SiglaEstadoOrigem = estado.AsVariant();
        doc.CodigoMunicOrigem = munic.AsVariant();
    }
    return true;
}

// ---- a line and its document

bool TnFisDPListarLctoFisTotal::AcharDocumento(const Variant &origem, int64_t chave)
{
    // The current document is tried first, since lines sorted by document repeat it. Otherwise the
    // search needs cdsDocFiscal indexed by PorDocumento. When it fails, the fields of doc can't be
    // taken as the line's.
    return (doc.ChaveLctoFis.AsInteger() == chave && doc.Origem.AsVariant() == origem) || cdsDocFiscal.FindKey({origem, chave});
}

/// Leaves the line in edition.
void TnFisDPListarLctoFisTotal::CopiarDoDocumento()
{
    // cdsDocFiscal must already be on the document of the current line, as AcharDocumento leaves
    // it.
    cdsImposto.Edit();
    imposto.DataLctoFis = doc.DataLctoFis;
    if (CampoAdicional == 1 || CampoAdicional == 3)
        imposto.NumeroNF = doc.NumeroNF;
    if (CampoAdicional == 2 && ProcurarPessoa(doc.CodigoPessoa.AsInteger()))
        imposto.NomePessoa = cdsPessoa["NOMEPESSOA"].AsVariant();
}

void TnFisDPListarLctoFisTotal::SincronizaDadosImposto()
{
    CopiarDoDocumento();
    cdsImposto.Post();
}

void TnFisDPListarLctoFisTotal::MarcarDocumento()
{
    // Flag 1 means that some line still needs the document. Testing it first spares an edition for
    // each further line.
    if (doc.Flag.AsInteger() == 1)
        return;
    cdsDocFiscal.Edit();
    doc.Flag = 1;
    cdsDocFiscal.Post();
}

// ---- integrity

bool TnFisDPListarLctoFisTotal::ChecarFiltroIntegridade() const
{
    // The passes matter when something may have removed lines or documents apart from each other,
    // or when there are no totals. The four filters are joined just to test whether one of them is
    // filled.
    return ControleDados != 1
        && (TipoTotal == 0 || FFiltroAliquota || OnFiltrarRegistro
            || !(FFiltroPessoa + FFiltroEstado + FFiltroMunic + FFiltroCFOP).isEmpty());
}

/// With totals, making them does the marking.
void TnFisDPListarLctoFisTotal::VerificarIntegridadeImp()
{
    if (!ChecarFiltroIntegridade() || TipoTotal != 0)
        return;
    cdsDocFiscal.SetIndexFieldNames(PorDocumento);
    for (TnClientDataSet *linhas : {&cdsImposto, &cdsPISCOFINS}) {
        linhas->SetIndexFieldNames(PorDocumento);
        const TField &origem = (*linhas)["Origem"], &chave = (*linhas)["ChaveLctoFis"];
        Percorrer(*linhas, "VerificarIntegridadeImp...", [&] {
            // The search places doc on the line's document, which the filter, the copy and the
            // marking after it rely on. A line goes when its document was refused or when it fails
            // the filter itself.
            if (!AcharDocumento(origem.AsVariant(), chave.AsInteger()) || !ValidarFiltro(*linhas)) {
                linhas->Delete();
                // True tells Percorrer that the row was deleted, so the cursor is already on the
                // next one.
                return true;
            }
            if (linhas == &cdsImposto)
                SincronizaDadosImposto();
            // Marks come from the lines that stay, so this pass must precede
            // VerificarIntegridadeDoc, which deletes the documents without one.
            MarcarDocumento();
            return false;
        });
    }
}

void TnFisDPListarLctoFisTotal::VerificarIntegridadeDoc()
{
    if (!ChecarFiltroIntegridade())
        return;
    // FindKey below passes origin and key, so both sets need this index while documents are being
    // removed.
    cdsImposto.SetIndexFieldNames(PorDocumento);
    cdsPISCOFINS.SetIndexFieldNames(PorDocumento);
    Percorrer(cdsDocFiscal, "VerificarIntegridadeDoc...", [this] {
        if (doc.Flag.AsInteger() != 0)
            return false;
        // FindKey finds one line at a time, hence the loop until none is left. The lines go before
        // the document because their key is read from it.
        for (TnClientDataSet *linhas : {&cdsImposto, &cdsPISCOFINS})
            while (linhas->FindKey({doc.Origem.AsVariant(), doc.ChaveLctoFis.AsVariant()}))
                linhas->Delete();
        cdsDocFiscal.Delete();
        return true;
    });
    cdsImposto.SetIndexFieldNames({});
    cdsPISCOFINS.SetIndexFieldNames({});
}

}
