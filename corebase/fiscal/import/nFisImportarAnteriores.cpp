// What an import replaces. Only headers are deleted; their rows fall with them.
#include "nDateUtil.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nFisContabilizacao.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisDocumentoCancelado.h"
#include "nFisImportarLinha.h"
#include "nDMControleUsuario_U.h"
#include "nFisSfuncoesDuplicatas_U.h"
#include "nSQLTexto.h"
#include "nServicoArquivoMorto.h"
#include "nUtil.h"

using nFisContabilizacao::TnContabilizacao;

namespace nFisDPImportarLctoFis_U {

namespace {

/// The rows that equal the current one in some columns.
void AcrescentarIguais(TFieldsWhere &onde, const TnClientDataSet &documento, const QStringList &colunas)
{
    for (const QString &coluna : colunas) {
        // A column may come as an expression. For "CODIGOPESSOA + 0" the field read is
        // CODIGOPESSOA, the text before the first space, while the whole expression goes into the
        // condition.
        const TField &campo = documento[coluna.section(u' ', 0, 0)];
        // Empty text is passed as a null Variant, so an empty series and a null one in the import
        // give the same condition.
        onde.Add(coluna, campo.AsString().isEmpty() ? Variant() : campo.AsVariant());
    }
}

/// Those of its month, and later ones that are the same document under another date. Numbers begin anew: an entry's issue tells them
/// apart, where it was keyed, and an exit's year. Columns that many documents share are compared with "+ 0": through their indexes
/// each document would walk all the others.
TFieldsWhere Iguais(const TnClientDataSet &documento, const QStringList &colunas)
{
    // For a document of 10 March 2024 the month runs from 1 to 31 March, and the year limit is 31
    // December 2024.
    const TDateTime data = documento["DATALCTOFIS"].AsDateTime(), ano = EncodeDate(YearOf(data), 12, 31);
    // The side is told by the key column. Withheld documents lack CHAVELCTOFISSAI and so take the
    // entry's rule.
    const bool saida = documento.FindField("CHAVELCTOFISSAI");
    TFieldsWhere onde;
    // An entry of 10 March 2024 issued on 8 March matches rows of March, later rows issued on 8
    // March even in another year, and later rows without an issue date up to 31 December 2024. An
    // exit of that day matches any later row up to 31 December.
    onde.Condicao = QString("DATALCTOFIS >= ? and (DATALCTOFIS <= ? or ")
        + (saida ? "DATALCTOFIS <= ?)" : "DATAEMISSAO = ? or (DATAEMISSAO is null and DATALCTOFIS <= ?))");
    // The values answer the question marks by position: start of month, end of month, the issue
    // date for entries, end of year, and then those of the compared columns. A change to the
    // condition has to keep this order.
    onde.Valores = {StartOfTheMonth(data), EndOfTheMonth(data)};
    if (!saida)
        onde.Valores.push_back(documento["DATAEMISSAO"].AsDateTime());
    onde.Valores.push_back(ano);
    AcrescentarIguais(onde, documento, colunas);
    return onde;
}

/// An entry of a later month that doesn't say its issue may be the same document or the supplier's next one of that number. Where it isn't
/// the only one that is found, it is left out of the condition. Answers their dates when nothing else was found either.
QStringList TirarIncertas(TFieldsWhere &onde, TnClientDataSet &achadas, const TnClientDataSet &documento, const QString &chaveNFe)
{
    const TDateTime mes = EndOfTheMonth(documento["DATALCTOFIS"].AsDateTime()).Data();
    QStringList dias;
    achadas.ForEach([&] {
        // A row is uncertain when it has no issue date, lies after the document's month and isn't
        // confirmed by an equal NFe key. An empty chaveNFe confirms nothing, so then the first two
        // tests decide.
        if (const TDateTime data = achadas["DATALCTOFIS"].AsDateTime().Data();
            achadas["DATAEMISSAO"].IsNull() && data > mes && (chaveNFe.isEmpty() || achadas["CHAVENFEENT"].AsString() != chaveNFe))
            dias << FormatDateTime("dd/mm/yyyy", data);
    });
    const int achou = achadas.RecordCount();
    // A single row is accepted as the same document even if uncertain, and the condition stays as
    // it was.
    if (dias.isEmpty() || achou == 1)
        return {};
    // The brackets matter: the condition may already hold an "or" between number and key, and the
    // new restriction must bind both halves. It keeps the rows that were not uncertain: those with
    // an issue date, those up to the end of the month, and those with the same key.
    onde.Condicao = "(" + onde.Condicao + ") and (DATAEMISSAO is not null or DATALCTOFIS <= ?";
    onde.Valores.push_back(mes);
    if (!chaveNFe.isEmpty()) {
        onde.Condicao += " or CHAVENFEENT = ?";
        onde.Valores.push_back(chaveNFe);
    }
    onde.Condicao += ")";
    // With three rows found and two uncertain, the third is replaced and nothing is answered. With
    // two of two uncertain, nothing is left to replace, and both dates go back for the caller's
    // warning.
    return achou == dias.size() ? dias : QStringList();
}

}

/// Those of months in the dead archive would be there twice after it comes back, and what a user may not key isn't imported either.
QString TnFisDPImportarLctoFis::PeriodoFechado(TDateTime data, bool duplicatas) const
{
    // An empty answer means that the period is open. Otherwise the text is the end of a sentence,
    // which ApresentarRecusa puts after the document's data.
    if (ServicoArquivoMorto().PeriodoCompactado(CodigoEmpresa, StartOfTheMonth(data)))
        return "em período que está no arquivo morto";
    const auto &usuario = nDMControleUsuario_U::ControleUsuario();
    QString limite = usuario.VerificarLimiteUsuarioLctoFis(CodigoEmpresa, CodigoEstab, data, data, false);
    // A document with duplicatas has to pass a second check, with the last argument true, and it
    // is made just when the first one found no limit.
    if (limite.isEmpty() && duplicatas)
        limite = usuario.VerificarLimiteUsuarioLctoFis(CodigoEmpresa, CodigoEstab, data, data, true);
    // The last character of the limit's message is cut off because ApresentarRecusa adds its own
    // full stop after the reason.
    return limite.isEmpty() ? limite : "fora do período liberado: " + limite.chopped(1);
}

void TnFisDPImportarLctoFis::RecusarPeriodosFechados()
{
    // Answers are kept by day and by whether there are duplicatas, since many documents share them
    // and PeriodoFechado asks the archive and the user's limits anew at each call. References into
    // a std::map stay valid as it grows, so the lambda can return one.
    std::map<std::pair<TDateTime, bool>, QString> motivos;
    const auto motivo = [&](const TnClientDataSet &documento, bool duplicatas) -> const QString & {
        const TDateTime data = documento["DATALCTOFIS"].AsDateTime().Data();
        const auto [achado, novo] = motivos.try_emplace({data, duplicatas});
        if (novo)
            achado->second = PeriodoFechado(data, duplicatas);
        return achado->second;
    };
    for (const TnLado *lado : {&entradas, &saidas}) {
        TnTabelaImportada &documento = lado->Cabecalho;
        // The walk goes by marks because RemoverDocumento deletes rows of this same table. A mark
        // whose row can't be reached any more is passed over.
        for (const auto marca : Marcas(documento)) {
            if (!documento.GotoBookmark(marca))
                continue;
            bool duplicatas = false;
            const QString colunas = "CODIGOEMPRESA;" + lado->CampoChave;
            // One matching row in the duplicatas table is enough to set the flag; the rows
            // themselves aren't used.
            ParaCadaLinha(lado->Duplicatas, colunas, ValoresDe(documento, colunas), [&] { duplicatas = true; });
            if (const QString &recusa = motivo(documento, duplicatas); !recusa.isEmpty()) {
                // The message reads the header, so it has to come before the removal.
                ApresentarRecusa(documento, recusa);
                RemoverDocumento(*lado);
            }
        }
    }
    for (const auto marca : Marcas(cdsLctoFisEntRetido)) // some come without an entry
        if (cdsLctoFisEntRetido.GotoBookmark(marca) && !motivo(cdsLctoFisEntRetido, false).isEmpty()) {
            // The reason was worked out in the condition above, so this second call reads it from
            // the map.
            ApresentarRecusa(cdsLctoFisEntRetido, motivo(cdsLctoFisEntRetido, false));
            cdsLctoFisEntRetido.Delete();
        }
}

/// Nobody can be asked here, as who keys a document is.
void TnFisDPImportarLctoFis::DesatualizarApuracoes()
{
    std::map<int64_t, std::pair<TDateTime, TDateTime>> estabs; ///< first and last day of their documents
    for (TnTabelaImportada *documentos : {&cdsLctoFisEnt, &cdsLctoFisSai, &cdsLctoFisEntRetido})
        if (TemLinhas(*documentos))
            documentos->ForEach([&] {
                const TDateTime data = (*documentos)["DATALCTOFIS"].AsDateTime().Data();
                // The first document of an establishment sets both ends to its own day, and later
                // ones widen the range. Documents of 5, 20 and 2 March end as 2 to 20 March.
                auto &[de, ate] = estabs.try_emplace((*documentos)["CODIGOESTAB"].AsInteger(), data, data).first->second;
                de = std::min(de, data);
                ate = std::max(ate, data);
            });
    auto &apuracao = nFisDMControleApuracao_U::ControleApuracao();
    for (const auto &[estab, dias] : estabs) {
        // The range limits the search for existing assessments, but the marking starts at the
        // first day and is given no end.
        if (!apuracao.TemAlgumaApuracao(CodigoEmpresa, estab, dias.first, dias.second))
            continue;
        apuracao.MarcarDesatualizadas(CodigoEmpresa, estab, dias.first);
        RegistrarAdvertencia(QString("Existem apurações no período importado já efetuadas. Será necessário reapurar os impostos do "
                                     "estabelecimento %1 a partir de %2.")
                                 .arg(QString::number(estab), FormatDateTime("dd/mm/yyyy", dias.first)));
    }
}

/// The same note may come in two files, and then agrees in all but its key. Others may share their number: one with IPI is several
/// documents, each with CFOPs of its own, and coupons are numbered by each printer.
void TnFisDPImportarLctoFis::RecusarRepetidas()
{
    for (const TnLado *lado : {&entradas, &saidas}) {
        TnTabelaImportada &documento = lado->Cabecalho;
        // For each document key, the set of its CFOP and rate pairs, such as "5102/18". A set
        // ignores the order of the lines and repeated pairs.
        std::map<int64_t, std::set<QString>> naturezas;
        if (TnClientDataSet &linhas = lado->PorCFOP; TemLinhas(linhas))
            linhas.ForEach([&] {
                naturezas[linhas[lado->CampoChave].AsInteger()].insert(linhas["CODIGOCFOP"].AsString() + '/'
                                                                       + linhas["ALIQIMPOSTO"].AsString());
            });
        // Two documents are the same when the joined header text and the set of pairs both agree.
        // Equal headers with "5102/18" in one and "5405/0" in the other both stay.
        std::set<std::pair<QString, std::set<QString>>> vistas;
        for (const auto marca : Marcas(documento)) {
            if (!documento.GotoBookmark(marca))
                continue;
            QStringList nota;
            // The document key and DATAHORALCTOFIS are left out because they may differ between
            // two copies of one note. Every other header column takes part, so a column added to
            // the table also counts.
            for (int i = 0; i < documento.FieldCount(); ++i)
                if (const TField &campo = documento.Fields(i); !InStrArray(campo.FieldName, {lado->CampoChave, "DATAHORALCTOFIS"}))
                    nota << campo.AsString();
            // Number 0 doesn't identify a note, so such documents are kept without comparison. For
            // the others emplace answers true the first time, which keeps the first copy and
            // removes later ones.
            if (documento["NUMERONF"].AsInteger() == 0
                || vistas.emplace(nota.join('|'), naturezas[documento[lado->CampoChave].AsInteger()]).second)
                continue;
            RegistrarAdvertencia(QString("A nota %1 veio mais de uma vez, e foi importada uma só.").arg(documento["NUMERONF"].AsString()));
            RemoverDocumento(*lado);
        }
    }
}

void TnFisDPImportarLctoFis::DeletarLctosAnteriores()
{
    // Refusals and repeated notes go first: what they remove from the import must not delete
    // anything stored.
    RecusarPeriodosFechados();
    RecusarRepetidas();
    Passo("Laçamentos anteriores - Exclusão Iniciada");
    try {
        // This one doesn't depend on DeletarAnteriores; it runs whenever the import brings such
        // rows.
        DeletarAnterioresLucroPresIncorpImobRet();
        if (DeletarAnteriores) {
            // An entry that can't be replaced leaves the import with its assets and withheld document, whose earlier ones stay.
            DeletarAnterioresLctoFisEnt();
            // Has to come after the entries. Its condition spares an asset whose entry is still
            // stored, so an entry about to be replaced would protect its old asset if it were
            // still there.
            DeletarAnterioresLctoBem();
            DeletarAnterioresLctoFisEntRetido();
            DeletarAnterioresLctoFisSai();
            DeletarAnterioresAtividadeMobiliaria();
            DeletarAnterioresEFDF100();
        }
    } catch (const std::exception &) {
        Passo("Laçamentos anteriores - Erro ao executar Exclusão");
        // The step is logged and the exception goes on, so the caller doesn't continue as if the
        // old rows were gone.
        throw;
    }
    Passo("Laçamentos anteriores - Exclusão Finalizada");
}

void TnFisDPImportarLctoFis::DeletarAnterioresLucroPresIncorpImobRet()
{
    if (!TemLinhas(cdsLucroPresIncorpImobRet))
        return;
    Passo("Excluindo laçamentos - Unidade Imobiliária Vendida (EFD 1800)");
    // The end is the latest of the two period dates and of the rows' own dates. A period of 1 to
    // 31 March with a row of 2 April clears up to 2 April, starting at the first day of
    // DataInicial's month.
    TDateTime ultima = std::max(DataInicial, DataFinal);
    cdsLucroPresIncorpImobRet.ForEach([&] { ultima = std::max(ultima, cdsLucroPresIncorpImobRet["DATALCTOFIS"].AsDateTime()); });
    // Just rows with ORIGEMDADO 3 are deleted; those of another origin in the same period stay.
    LimpaRegistro("EFDINCORPIMOBRET",
                  "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATALCTOFIS between :DE and :ATE and ORIGEMDADO = 3",
                  {CodigoEmpresa, CodigoEstab, StartOfTheMonth(DataInicial), ultima.Data()});
    Passo("Excluindo laçamentos - Unidade Imobiliária Vendida (EFD 1800): Excluídos com sucesso");
}

void TnFisDPImportarLctoFis::DeletarAnterioresEFDF100()
{
    if (!TemLinhas(cdsEFDF100DemaisDoc))
        return;
    // These rows have no document number, and two files may both count from 1: all must agree but the amounts.
    cdsEFDF100DemaisDoc.ForEach([&] {
        TFieldsWhere onde;
        for (const char *coluna :
             {"CODIGOEMPRESA", "CODIGOESTAB", "DATALCTOFIS", "SEQ", "INDOPER", "CODIGOPESSOA", "CODIGOPRODUTO", "DESCRICAO"}) {
            const TField &campo = cdsEFDF100DemaisDoc[coluna];
            onde.Add(coluna, campo.AsString().isEmpty() ? Variant() : campo.AsVariant());
        }
        LimpaRegistro("EFDF100DEMAISDOC", onde.Condicao, onde.Valores);
    });
}

void TnFisDPImportarLctoFis::DeletarAnterioresLctoBem()
{
    std::vector<VariantList> bens;
    // Assets in bensCancelados are cleared too, though they have no row of their own in cdsLctoBem
    // to be found by. The key of the map, the entry, isn't needed here.
    for (const auto &[entrada, bem] : bensCancelados)
        bens.push_back(bem);
    if (TemLinhas(cdsLctoBem))
        cdsLctoBem.ForEach([&] { bens.push_back(ValoresDe(cdsLctoBem, ColunasDoBem)); });
    if (bens.empty())
        return;
    Passo("Excluindo bens já integrados ao CIAP");
    // An entry is replaced under another date too, and would then give its credit twice. Those that are still there keep theirs.
    for (VariantList &bem : bens) {
        // Position of DATALCTOFIS among the values. ColunasDoBem has to follow the parameters
        // below: company, establishment, asset, number, date, supplier, species and series. The
        // start of the month and the end of the year are then appended as the last two.
        constexpr size_t Data = 4;
        const TDateTime data = bem[Data].AsDateTime();
        bem.push_back(StartOfTheMonth(data));
        bem.push_back(EncodeDate(YearOf(data), 12, 31));
        // Two ways to match: the same asset, number and date; or the same supplier, species and
        // series under another date between the start of the month and the end of the year,
        // provided no stored entry has that date. An asset of 10 March thus also clears one left
        // at 15 April by a replaced entry, but not one whose April entry remains. The coalesce
        // makes null and empty equal.
        LimpaRegistro("LCTOBEM",
                      "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DESCRBEM = :BEM and NUMERONF = :NUMERO "
                      "and (DATALCTOFIS = :DATA or (CODIGOPESSOA = :PESSOA "
                      "and coalesce(ESPECIENF, '') = coalesce(cast(:ESPECIE as varchar(60)), '') "
                      "and coalesce(SERIENF, '') = coalesce(cast(:SERIE as varchar(60)), '') and DATALCTOFIS between :MES and :ANO "
                      "and not exists (select 1 from LCTOFISENT E where E.CODIGOEMPRESA = LCTOBEM.CODIGOEMPRESA "
                      "and E.CODIGOESTAB = LCTOBEM.CODIGOESTAB and E.CODIGOPESSOA = LCTOBEM.CODIGOPESSOA and E.NUMERONF = LCTOBEM.NUMERONF "
                      "and E.DATALCTOFIS = LCTOBEM.DATALCTOFIS)))",
                      bem);
    }
    Passo("Bens já integrados ao CIAP excluídos com sucesso");
}

void TnFisDPImportarLctoFis::DeletarAnterioresLctoFisEntRetido()
{
    if (!TemLinhas(cdsLctoFisEntRetido))
        return;
    Passo("Excluindo laçamentos de entrada - retidos");
    TnContabilizacao contabilizacao(CodigoEmpresa);
    cdsLctoFisEntRetido.ForEach([&] {
        const TFieldsWhere onde =
            Iguais(cdsLctoFisEntRetido, {"CODIGOEMPRESA", "CODIGOESTAB + 0", "CODIGOPESSOA + 0", "NUMERONF", "ESPECIENF", "SERIENF"});
        // The postings are summed while the rows are still stored, since the same condition finds
        // nothing after the delete.
        contabilizacao.SomarRetidos(onde.Condicao, onde.Valores);
        LimpaRegistro("LCTOFISENTRETIDO", onde.Condicao, onde.Valores);
        // A withheld document isn't refused by itself as a header is: the exception ends the whole
        // deletion step.
        if (contabilizacao.Limitada())
            throw Exception("Os retidos de entrada já foram contabilizados em período fechado, ou limitado para este usuário.");
        contabilizacao.Excluir();
    });
    Passo("Laçamentos de entrada - retidos: excluídos com sucesso");
}

void TnFisDPImportarLctoFis::DeletarAnterioresLctoFisEnt()
{
    Passo("Excluindo laçamentos de entrada");
    DeletarDocumentos(entradas);
    Passo("Laçamentos de entrada excluídos com sucesso");
}

void TnFisDPImportarLctoFis::DeletarAnterioresLctoFisSai()
{
    Passo("Excluindo laçamentos de saída");
    DeletarDocumentos(saidas);
    Passo("Excluindo laçamentos de saída excluídos com sucesso");
}

namespace {

// The parameters follow the columns of ChaveDoRetido, whose values are passed to it; both have to
// change together.
const QString DoRetido = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENT = :CHAVE and NUMERONF = :NUMERO and ORIGEMDADO = 3";
constexpr char VinculoC113[] = "com vinculo no C113";
constexpr char ChaveDoRetido[] = "CODIGOEMPRESA;CHAVELCTOFISENT;NUMERONF";

}

/// The condition on the stored documents that the current one replaces.
TFieldsWhere TnFisDPImportarLctoFis::Anteriores(const TnLado &lado) const
{
    const TnClientDataSet &documento = lado.Cabecalho;
    // An exit is numbered by the establishment, while an entry's number belongs to its supplier,
    // so entries compare CODIGOPESSOA as well.
    QStringList emitente{"CODIGOESTAB + 0"};
    if (lado.Movimento == tmEntrada)
        emitente << "CODIGOPESSOA + 0";
    TFieldsWhere onde = Iguais(documento, emitente + QStringList{"CODIGOEMPRESA", "NUMERONF", "ESPECIENF", "SERIENF", "SUBSERIENF"});
    // With the option on and a key filled in, documents with the same NFe key are replaced too,
    // whatever their date, number or series. Establishment and, for entries, supplier must still
    // agree.
    if (const QString chave = "CHAVENFE" + lado.Sufixo; DeveAvaliarChaveImportacao && !documento[chave].AsString().isEmpty()) {
        TFieldsWhere pelaChave;
        AcrescentarIguais(pelaChave, documento, emitente + QStringList{"CODIGOEMPRESA + 0", chave});
        // The values of the second half are appended after those of the first, since they are
        // matched by position. Each half keeps its own brackets.
        onde.Condicao = "(" + onde.Condicao + ") or (" + pelaChave.Condicao + ")";
        onde.Valores.insert(onde.Valores.end(), pelaChave.Valores.begin(), pelaChave.Valores.end());
    }
    return onde;
}

/// Why these documents stay, and the current one isn't imported; empty when they may go.
QString TnFisDPImportarLctoFis::MotivoParaManter(const TnLado &lado, TnClientDataSet &anteriores, TnContabilizacao &contabilizacao) const
{
    const bool entrada = lado.Movimento == tmEntrada;
    bool algumaPaga = false;
    QString fechado;
    // The loop doesn't stop at the first reason. It also gathers the postings of each document and
    // of its duplicatas and withheld taxes, which DeletarDocumentos later takes out with Excluir.
    anteriores.ForEach([&] {
        const int64_t chave = anteriores[lado.CampoChave].AsInteger();
        algumaPaga |= nFisSfuncoes_U::VerificarPgtosDuplicLcto(CodigoEmpresa, chave, entrada);
        const TDateTime data = anteriores["DATALCTOFIS"].AsDateTime().Data();
        // The import's own date has already passed RecusarPeriodosFechados, so just documents
        // stored under another date are checked. The first closed period found is the one
        // reported.
        if (fechado.isEmpty() && data != lado.Cabecalho["DATALCTOFIS"].AsDateTime().Data())
            fechado = PeriodoFechado(data, false);
        contabilizacao.Somar(entrada ? "A" : "B", chave);
        contabilizacao.SomarDuplicatas(lado.Sufixo, chave);
        if (entrada)
            contabilizacao.SomarRetidos(DoRetido, ValoresDe(anteriores, ChaveDoRetido));
    });
    // One reason is given even when several apply: paid duplicatas come first, then a closed
    // period, then a limited posting.
    return algumaPaga               ? "com duplicatas já pagas"
        : !fechado.isEmpty()        ? "já lançada " + fechado
        : contabilizacao.Limitada() ? "já contabilizada em período fechado, ou limitado para este usuário"
                                    : QString();
}

void TnFisDPImportarLctoFis::DeletarDocumentos(const TnLado &lado)
{
    const bool entrada = lado.Movimento == tmEntrada;
    // One object serves the whole loop, so each document has to end in Excluir or Esquecer;
    // otherwise its postings would be counted with the next one's.
    TnContabilizacao contabilizacao(CodigoEmpresa);
    int contabilizados = 0;
    TnTabelaImportada &documento = lado.Cabecalho;
    for (const auto marca : Marcas(documento)) {
        if (!documento.GotoBookmark(marca))
            continue;
        TFieldsWhere onde = Anteriores(lado);
        // The lambda holds the condition by reference, so a second call reads with whatever
        // TirarIncertas added to it.
        const auto ler = [&] {
            return ExecutarSQL(QString("select * from %1 where %2 order by DATALCTOFIS").arg(documento.Tabela, onde.Condicao),
                               onde.Valores);
        };
        auto anteriores = ler();
        if (entrada && anteriores->RecordCount() > 1) {
            const QStringList incertas =
                TirarIncertas(onde, *anteriores, documento, DeveAvaliarChaveImportacao ? documento["CHAVENFEENT"].AsString() : QString());
            // Read again so that the reasons, the deletion and the steps after it all work on the
            // same documents, without the uncertain ones.
            anteriores = ler();
            if (!incertas.isEmpty())
                RegistrarAdvertencia(
                    QString("A nota %1 do fornecedor %2 não substituiu as de mesmo número que foram lançadas em %3, sem data de "
                            "emissão. Se uma delas é a mesma, exclua-a.")
                        .arg(documento["NUMERONF"].AsString(), documento["CODIGOPESSOA"].AsString(), incertas.join(", ")));
        }
        // Must precede the deletion: it looks up payments and postings by the keys of documents
        // that are still stored.
        QString motivo = MotivoParaManter(lado, *anteriores, contabilizacao);
        if (motivo.isEmpty() && !anteriores->IsEmpty()) {
            try {
                LimpaRegistro(documento.Tabela, onde.Condicao, onde.Valores);
            } catch (const EDatabaseError &erro) {
                // A document that others refer to in C113 can't be deleted; it is kept and the new
                // one refused. Any other database error goes on to the caller.
                if (!EhErroReferenciaC113(erro))
                    throw;
                motivo = VinculoC113;
            }
        }
        if (!motivo.isEmpty()) {
            ApresentarRecusa(documento, motivo);
            RemoverDocumento(lado);
            // Drops the postings gathered for a document that stays, which must not be taken out.
            contabilizacao.Esquecer();
            continue;
        }
        // A cancelled entry has to leave no amounts in withheld documents that survive the
        // replacement. Exits and entries that aren't cancelled do nothing here.
        const auto anularRetidos = [&](int64_t chave) {
            if (entrada && documento["CANCELADA"].AsString() == "1")
                ZerarRetidosDaEntrada(TnNotaDaEntrada::Ler(documento), chave);
        };
        // Without an earlier entry there is no key to give, so 0 is passed, and withheld documents
        // without a key are still found by the columns they repeat.
        if (anteriores->IsEmpty())
            anularRetidos(0);
        // The headers are already deleted, but this result was read before and still gives their
        // keys, numbers and dates.
        anteriores->ForEach([&] {
            if (entrada) {
                // The new import may have no withheld document in its place, and names its assets by the new date.
                LimpaRegistro("LCTOFISENTRETIDO", DoRetido, ValoresDe(*anteriores, ChaveDoRetido));
                if ((*anteriores)["DATALCTOFIS"].AsDateTime() != documento["DATALCTOFIS"].AsDateTime())
                    TnNotaDaEntrada::Ler(*anteriores).ExcluirBens();
            }
            // Comes after the deletion above, so just the withheld documents that it left, such as
            // those of another origin, are set to 0.
            anularRetidos((*anteriores)[lado.CampoChave].AsInteger());
        });
        contabilizados += contabilizacao.Excluir();
    }
    if (contabilizados)
        RegistrarAdvertencia(
            QString("%1 nota(s) já contabilizada(s) foram substituídas. Contabilize o período novamente.").arg(contabilizados));
}

bool TnFisDPImportarLctoFis::EhErroReferenciaC113(const std::exception &erro)
{
    const auto *recusa = dynamic_cast<const EDatabaseError *>(&erro);
    // Answers true just for a foreign key error on one of the four C113 constraints. Other
    // exceptions, including those that don't come from the database, give false.
    return recusa && recusa->Erro == EDatabaseError::ChaveEstrangeira
        && InStrArray(
               recusa->Objeto,
               {"FKLCTOFISENTC113LCTOENTREF", "FKLCTOFISENTC113LCTOSAIREF", "FKLCTOFISSAIC113LCTOENTREF", "FKLCTOFISSAIC113LCTOSAIREF"});
}

void TnFisDPImportarLctoFis::ApresentarMensagemErroReferenciaC113(const TnClientDataSet &cabecalho)
{
    ApresentarRecusa(cabecalho, VinculoC113);
}

void TnFisDPImportarLctoFis::ApresentarRecusa(const TnClientDataSet &cabecalho, const QString &motivo)
{
    // The seven texts go in one call, so a percent sign in a file name or reason isn't taken for a
    // place marker. The supplier is written for Movimento 1 alone.
    RegistrarErro(QString("Arquivo: %1.%2 Nota Fiscal Nro. %3 | Esp. %4 | Ser. %5 | Sub. %6 %7. Nota não importada.")
                      .arg(Arquivo, Movimento == 1 ? " Fornecedor " + cabecalho["CODIGOPESSOA"].AsString() : QString(),
                           cabecalho["NUMERONF"].AsString(), cabecalho["ESPECIENF"].AsString(), cabecalho["SERIENF"].AsString(),
                           cabecalho["SUBSERIENF"].AsString(), motivo));
}

bool TnFisDPImportarLctoFis::EhVinculado(const TnLado &lado, const TnTabelaImportada &dados)
{
    // Tables are recognised by their caption: for the entry side each one that contains
    // "cdsLctoFisEnt", the header included. Instalments are left out because they are tied to the
    // duplicata's key and not to the document's.
    return dados.Active() && &dados != &lado.Parcelas && dados.Caption.contains("cdsLctoFis" + lado.Sufixo, Qt::CaseInsensitive);
}

void TnFisDPImportarLctoFis::RemoverDocumento(const TnLado &lado)
{
    const QString colunas = "CODIGOEMPRESA;" + lado.CampoChave;
    // The key is copied before the loop, because the header it comes from is one of the rows
    // deleted there.
    const VariantList chave = ValoresDe(lado.Cabecalho, colunas);
    if (lado.Movimento == tmEntrada)
        RemoverBens(chave.back().AsInteger());
    for (TnTabelaImportada *dados : tabelas)
        if (EhVinculado(lado, *dados))
            ParaCadaLinha(*dados, colunas, chave, [&] {
                // Instalments go first, while the duplicata's row can still give the key that ties
                // them to it.
                if (dados == &lado.Duplicatas)
                    RemoverParcelas(lado, *dados);
                dados->Delete();
            });
}

void TnFisDPImportarLctoFis::RemoverParcelas(const TnLado &lado, const TnClientDataSet &duplicata)
{
    ParaCadaLinha(lado.Parcelas, lado.ChaveDuplicata, ValoresDe(duplicata, lado.ChaveDuplicata), [&] { lado.Parcelas.Delete(); });
}

void TnFisDPImportarLctoFis::DeletarAnterioresAtividadeMobiliaria()
{
    if (!TemLinhas(cdsUnidadeImobVendida))
        return;
    cdsUnidadeImobVendida.ForEach([&] {
        const VariantList venda = ValoresDe(cdsUnidadeImobVendida, "CODIGOEMPRESA;CODIGOESTAB;NUMCADIMOB;COMPRECEB");
        // The unit is remembered for DeletarAnterioresUnidadeMobiliaria, which has to run after
        // this method. The set keeps a unit once even if it has sales in several months.
        unidadesImob.insert({venda[0].AsInteger(), venda[1].AsInteger(), venda[2].AsInteger()});
        LimpaRegistro("EFDUNIDIMOBVENDIDA",
                      "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and NUMCADIMOB = :UNIDADE and COMPRECEB = :MES and ORIGEMDADO = 3",
                      venda);
    });
    Passo("Excluindo laçamentos - Unidade Imobiliária (EFD F200, F205, F210): Excluídos com sucesso");
}

void TnFisDPImportarLctoFis::DeletarAnterioresUnidadeMobiliaria()
{
    const QString daUnidade = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and NUMCADIMOB = :UNIDADE";
    // A unit is deleted just when no sale of it is left. One with a sale in another month, or of
    // another origin, stays.
    for (const auto &[empresa, estab, unidade] : unidadesImob)
        if (!PegarTemRegistro("EFDUNIDIMOBVENDIDA", daUnidade, {empresa, estab, unidade}))
            LimpaRegistro("EFDUNIDIMOBILIARIA", daUnidade + " and ORIGEMDADO = 3", {empresa, estab, unidade});
}

}
