/*
 * Finds the report and sequence files of each module, turns their names into menu entries and runs
 * the one chosen. The folders are searched again at each call, since no list is kept. Running an
 * entry creates its processes and checks rights, then hands them to a print run that asks for all
 * the parameters before it prints the first report. A sequence does the same with several reports
 * and shares the questions that they have in common.
 */
#include "nArquivosRelatorio.h"
#include "nDialogos.h"
#include "nDirDados.h"
#include "nDireitoModulo.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "npqUtil.h"
#include <QDirIterator>

namespace {

// These masks drive the search and also decide in EhSequencia how a file is run.
const QStringList DeRelatorios{"*.nrw", "*.nrl"}, DeSequencias{"*.nrs", "*.nrk"};

/// Each folder with the masks of its files.
std::vector<std::pair<QString, QStringList>> Pastas()
{
    std::vector<std::pair<QString, QStringList>> pastas;
    // Packages come first, and RelatoriosDoPrograma keeps the first report of a name, so within a
    // module theirs win over those of the disk.
    for (const QString &pacote : PacotesAbertos())
        pastas.emplace_back(QString(":/%1/Relatorio").arg(pacote), DeRelatorios);
    // Two settings may name the same folder, whose files would then be listed twice. The masks are
    // part of the comparison, so one folder can serve both reports and sequences.
    const auto incluir = [&](const QString &nome, const QStringList &mascaras) {
        if (const std::pair pasta{nome, mascaras}; !std::ranges::count(pastas, pasta))
            pastas.push_back(pasta);
    };
    for (const auto &[tipo, mascaras] : {std::pair{"Relatorio", DeRelatorios}, {"RelatorioSeq", DeSequencias}}) {
        incluir(PastaDeRelatorios(tipo), mascaras);
        incluir(PastaDeRelatorios(QString("Usu") + tipo), mascaras);
        incluir(PegarDiretorioArqProg() + "Usuario/" + tipo, mascaras); // where people's own files were before
    }
    return pastas;
}

std::vector<TnArquivoRelatorio> RelatoriosDoPrograma()
{
    std::vector<TnArquivoRelatorio> relatorios;
    // A name found again in a later folder or module is dropped. The order of the modules, and
    // then that of Pastas, decides which file stays.
    for (const TnPerModulo modulo : ModulosAtivos())
        for (const TnArquivoRelatorio &arquivo : ArquivosDeRelatorio(modulo))
            if (!arquivo.EhSequencia() && !std::ranges::count(relatorios, arquivo.Nome, &TnArquivoRelatorio::Nome))
                relatorios.push_back(arquivo);
    return relatorios;
}

QStringList Linhas(const QString &arquivo)
{
    QStringList linhas;
    // Trimming also removes the carriage return of files with Windows line ends. Blank lines don't
    // count, so the first line of a report is its first line with text.
    for (const QString &linha : LerArquivo(arquivo).split(u'\n'))
        if (!linha.trimmed().isEmpty())
            linhas << linha.trimmed();
    return linhas;
}

/// Reports that are asked for together and then printed in their order.
class TnTiragem {
public:
    void Add(TnDMPtr<TnDMPowerParam> processo, const std::function<bool(const QString &alias)> &agrupar)
    {
        // The run keeps the processes because the lists of fields point into them; they must live
        // until ShowReport is done.
        TnItem &item = itens.emplace_back(TnItem{std::move(processo)});
        // Invisible parameters aren't asked for and keep the values that the process gave them.
        for (int i = 0; i < item.Processo->GetCount(); ++i)
            if (TField &campo = item.Processo->GetParams(i).Campo; campo.Definicao.Visible)
                (agrupar(campo.FieldName) ? agrupados : item.Proprios).push_back(&campo);
    }

    void Executar(const QString &titulo)
    {
        // Everything is asked before anything is printed, so giving up at the last dialog still
        // leaves no report half of a sequence.
        if (!Perguntar(agrupados, titulo))
            return;
        for (const TnItem &item : itens)
            if (!Perguntar(item.Proprios, item.Processo->Caption()))
                return;
        for (const TnItem &item : itens)
            ShowReport(*item.Processo);
    }

private:
    /// Parameters of one name are one question, put as the first of them is.
    static bool Perguntar(const std::vector<TField *> &campos, const QString &titulo)
    {
        // Nothing to ask counts as agreement, and no dialog appears.
        if (campos.empty())
            return true;
        // The person answers in a copy. The parameters of the processes change only after the
        // dialog is accepted.
        TnpqPowerParam pedido;
        for (const TField *campo : campos) {
            if (!pedido.ParamExists(campo->FieldName))
                Repetir(*campo, pedido);
            // One report that requires the parameter is enough: optional in the first and required
            // in the second makes the shared question required.
            pedido.Campo(campo->FieldName).Required |= campo->Required;
        }
        if (!SolicitarParametros(pedido, titulo))
            return false;
        // The single answer goes to each field of that name, whichever process it belongs to.
        for (TField *campo : campos)
            TnpqParamItem(*campo).SetValue(pedido.Campo(campo->FieldName).AsVariant());
        return true;
    }

    static void Repetir(const TField &campo, TnpqPowerParam &pedido)
    {
        static const QStringList tipos{"TnStringField", "TnSmallIntField", "TnIntegerField",     "TnLargeIntField",
                                       "TnFMTBCDField", "TnFloatField",    "TnDateField",        "TnTimeField",
                                       "TnMemoField",   "TnBlobField",     "TnSQLTimeStampField"};
        // Looks for the type name that TipoDaColuna turns into the field's DataType. A type that
        // isn't in the list is asked for as text.
        const auto tipo = std::ranges::find(tipos, campo.DataType, TipoDaColuna);
        const TnpqParamItem copia = pedido.AddParam(
            campo.FieldName,
            {{"Tipo", tipo == tipos.end() ? tipos.front() : *tipo}, {"Size", campo.Size}, {"Precision", campo.DecimalCount}});
        copia.Campo.DisplayLabel = campo.DisplayLabel;
        copia.Campo.DisplayFormat = campo.DisplayFormat;
        copia.Campo.Definicao = campo.Definicao;
        // The dialog opens with the value that the first field of this name already has.
        copia = campo.AsVariant();
    }

    struct TnItem {
        TnDMPtr<TnDMPowerParam> Processo;
        // The visible parameters that are asked for under this report's own caption.
        std::vector<TField *> Proprios;
    };
    std::vector<TnItem> itens;
    // Those of all the reports together, in the order they were added; the first of a name gives
    // the question its label and format.
    std::vector<TField *> agrupados;
};

}

// QDir::match ignores case, so "X.NRS" is a sequence too.
bool TnArquivoRelatorio::EhSequencia() const { return QDir::match(DeSequencias, QFileInfo(Arquivo).fileName()); }

TnDMPtr<TnDMPowerParam> TnArquivoRelatorio::CriarProcesso() const
{
    if (!PodeSalvoProibido(Action(), ndLer)) // its process has a right of its own, asked below
        throw Exception(QString("Você não tem o direito de emitir \"%1\".").arg(Caption));
    // An empty file gives an empty process name here, not an access beyond the list.
    auto processo = CriarDMNovo<TnDMPowerParam>(Linhas(Arquivo).value(0));
    if (!processo)
        throw Exception(
            QString("O relatório \"%1\" não está disponível: falta o processo que o arquivo \"%2\" indica.").arg(Nome, Arquivo));
    ExigirDireitoEm(*processo, ndLer);            // anybody can write such a file
    processo->Action = MainAction(Action().Name); // the costs of its pages go by the entry
    return processo;
}

void TnArquivoRelatorio::Executar() const
{
    TnTiragem tiragem;
    // With nothing grouped, a single report has just one dialog, titled with the caption of its
    // process.
    if (!EhSequencia())
        tiragem.Add(CriarProcesso(), [](const QString &) { return false; });
    else
        for (const TnItemSequencia &item : LerSequencia(Arquivo)) {
            // A missing report or right in any line of the sequence throws here, before the first
            // question.
            auto processo = CriarRelatorio(item.Relatorio);
            ExigirDireitoEm(*processo, ndLer);
            tiragem.Add(std::move(processo), [&](const QString &alias) { return !InStrArray(alias, item.NaoAgrupados); });
        }
    tiragem.Executar(Caption);
}

TnAction TnArquivoRelatorio::Action() const
{
    // Builds the menu path. A report in folders A and B gets "100 Relatórios\A\B"; a sequence goes
    // under its own branch, with "100 " before each level.
    QString categoria = EhSequencia() ? "100 Relatórios\\100 -Seqüências" : "100 Relatórios";
    for (const QString &pasta : Pastas)
        categoria += (EhSequencia() ? "\\100 " : "\\") + pasta;
    // The action holds a copy of this object, which is usually a passing element of a list. Errors
    // are shown here and don't reach the menu's caller.
    const auto executar = [arquivo = *this](TnAction &) {
        try {
            TnArquivoRelatorio(arquivo).Executar(); // the menu may be made anew while a dialog waits
        } catch (const std::exception &erro) {
            nShowException(erro);
        }
    };
    // The name begins with "act", three letters that ProcurarRelatorio cuts off again; change both
    // together.
    return {.Category = categoria,
            .Caption = Caption.isEmpty() ? Nome : Caption,
            .Name = PegarValidIdent("act" + Nome),
            .OnExecute = executar,
            .MenuIndex = Posicao,
            .DadoAdicional = Arquivo};
}

TnArquivoRelatorio ExtrairPart(const QString &arquivo)
{
    QStringList palavras = QFileInfo(arquivo).baseName().split(u' ', Qt::SkipEmptyParts);
    // With three words or more the first is taken as the position even if it isn't a number, and
    // then counts as 0. "10 Balancete Balancete Mensal.nrw" gives 10, "Balancete" and "Balancete
    // Mensal"; "Balancete Mensal.nrw" gives 0, "Balancete" and "Mensal".
    const int posicao = palavras.size() >= 3 ? palavras.takeFirst().toInt() : 0;
    return {arquivo, posicao, palavras.value(0), palavras.mid(1).join(u' ')};
}

QString PastaDeRelatorios(const QString &chave)
{
    // A path in the settings wins. Otherwise "UsuRelatorio" becomes "Relatorio" in the data
    // folder, and a key without "Usu" is a folder beside the program.
    const QString dita = CriarINIProduto().Ler("PowerCaminhos", chave).trimmed();
    return QDir::cleanPath(!dita.isEmpty()               ? dita
                               : chave.startsWith("Usu") ? PegarDirDados() + chave.mid(3)
                                                         : PegarDiretorioArqProg() + chave);
}

QString PastaDoModulo(TnPerModulo modulo) { return CodigoModulo(modulo).mid(3); }

std::vector<TnArquivoRelatorio> ArquivosDeRelatorio(TnPerModulo modulo)
{
    std::vector<TnArquivoRelatorio> arquivos;
    for (const auto &[raiz, mascaras] : Pastas()) {
        const QDir pasta(raiz + u'/' + PastaDoModulo(modulo));
        QStringList nomes;
        for (QDirIterator busca(pasta.path(), mascaras, QDir::Files, QDirIterator::Subdirectories); busca.hasNext();)
            nomes << busca.next();
        // The iterator promises no order. Sorting makes the list, and so the choice among files of
        // one name in a folder, the same each time.
        nomes.sort();
        for (const QString &nome : nomes) {
            TnArquivoRelatorio arquivo = ExtrairPart(nome);
            // "A/B/3 Fech Mensal Final.nrs" leaves the levels A and B once the file's own name is
            // removed. "UsoInterno" hides a file at whichever of these levels it stands.
            arquivo.Pastas = pasta.relativeFilePath(nome).split(u'/');
            arquivo.Pastas.removeLast();
            if (!InStrArray("UsoInterno", arquivo.Pastas))
                arquivos.push_back(std::move(arquivo));
        }
    }
    return arquivos;
}

std::optional<TnArquivoRelatorio> ProcurarRelatorio(const QString &nome)
{
    for (const TnArquivoRelatorio &relatorio : RelatoriosDoPrograma())
        if (InStrArray(nome, {relatorio.Nome, relatorio.Action().Name.mid(3)}))
            return relatorio;
    return {};
}

std::vector<TnAction> PegarListaActions()
{
    std::vector<TnAction> acoes;
    for (const TnArquivoRelatorio &relatorio : RelatoriosDoPrograma())
        acoes.push_back(relatorio.Action());
    return acoes;
}

std::vector<TnItemSequencia> LerSequencia(const QString &arquivo)
{
    std::vector<TnItemSequencia> itens;
    // Only the first "=" separates. "Balancete=pDataInicial;pDataFinal" keeps those two parameters
    // apart, and "Balancete" alone leaves all of them grouped.
    for (const QString &linha : Linhas(arquivo))
        itens.push_back({linha.section(u'=', 0, 0), SepararNomes(linha.section(u'=', 1))});
    return itens;
}

void GravarSequencia(const std::vector<TnItemSequencia> &itens, const QString &arquivo)
{
    QString texto;
    // Must stay in the form that LerSequencia reads, one report to a line.
    for (const TnItemSequencia &item : itens)
        texto += item.Relatorio + TemDados("=", item.NaoAgrupados.join(u';')) + u'\n';
    GravarArquivo(texto, arquivo);
}
