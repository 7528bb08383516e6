/*
 * Finds a report by name, gives it parameters, runs it and hands its rows to the output. A name
 * leads to a registered class or, failing that, to a report file, and either gives a process. The
 * process is run before its datasets are read, except where the caller brings the rows; then it
 * only supplies the head. Modules reach this code through an executor that is installed when the
 * program starts.
 */
#include "npqUtil.h"
#include "nArquivosRelatorio.h"
#include "nDMClientDataSet.h"
#include "nDMReport.h"
#include "nDateUtil.h"
#include "nSelecao.h"
#include "nUtil.h"

namespace {

QString ClasseDoRelatorio(const QString &nome)
{
    // A registered class of exactly this name comes first. Otherwise "zIriRRX" loses its first
    // four letters and becomes "TnMobRRX".
    return !ProcurarClasse(nome) && nome.startsWith("zIri", Qt::CaseInsensitive) ? "TnMob" + nome.mid(4) : nome;
}

TnDMPtr<TnDMPowerParam> Preparar(const QString &nome, const TnParamsRelatorio &parametros)
{
    TnDMPtr<TnDMPowerParam> processo = CriarRelatorio(nome);
    for (const auto &[alias, valor] : parametros)
        processo->Param(alias) = valor;
    return processo;
}

// Takes the report by value, since it sets the name that was asked for and the output needs one
// that it can change.
void Emitir(TnRelatorio relatorio, const QString &nome, const TnDestinoRelatorio &destino)
{
    relatorio.Nome = nome;
    EmitirRelatorio(relatorio, destino);
}

/// One that the module offers and nobody declares is the module's own rows.
void ExecutarDoModulo(TnDM &modulo, const QString &nome)
{
    if (!ProcurarClasse(ClasseDoRelatorio(nome)) && modulo.PegarRelatorios().contains(nome, Qt::CaseInsensitive))
        return Emitir(RelatorioDoModulo(modulo), nome, {});
    const TnDMPtr<TnDMPowerParam> processo = CriarRelatorio(nome);
    for (const auto &[alias, valor] : modulo.PegarParamRelatorios())
        if (processo->ParamExists(alias)) // the same values go to all of its reports
            processo->Param(alias) = valor;
    ShowReport(*processo);
}

// The constant itself isn't used; its initialisation puts the function in place before anybody
// asks for a report.
[[maybe_unused]] const bool instalado = (ExecutorRelatorio = ExecutarDoModulo);

}

QString TituloDoRelatorio(const TnDM &modulo, const QString &nome)
{
    const TnClasse *classe = ProcurarClasse(ClasseDoRelatorio(nome));
    return classe ? classe->Declaracao.Caption : modulo.Caption();
}

TnDMPtr<TnDMPowerParam> CriarRelatorio(const QString &nome)
{
    auto processo = CriarDMNovo<TnDMPowerParam>(ClasseDoRelatorio(nome));
    if (processo)
        return processo;
    if (const auto arquivo = ProcurarRelatorio(nome))
        return arquivo->CriarProcesso();
    throw Exception(QString("O relatório \"%1\" não está disponível.").arg(nome));
}

TnRelatorio CabecalhoDoModulo(TnDM &modulo)
{
    // The cast gives null for a module that isn't a process with parameters, and the head then has
    // none from there.
    TnRelatorio relatorio(modulo.Caption(), dynamic_cast<TnpqPowerParam *>(&modulo));
    relatorio.Nome = modulo.ClassName().mid(1);
    relatorio.Modulo = &modulo;
    // A list has the days that are chosen for the program. A process names its own.
    if (relatorio.Parametros.isEmpty())
        for (const QString &chave : SepararNomes(modulo.PegarVerificaSelecao()))
            for (const auto &[fim, nome] : {std::pair("_MAIORIGUAL", "Data Inicial"), {"_MENORIGUAL", "Data Final"}})
                if (chave.endsWith(QString(fim), Qt::CaseInsensitive) && Selecao().Tem(chave))
                    relatorio.Parametros << QString("%1: %2").arg(nome, FormatDateTime("dd/mm/yyyy", Selecao().Param(chave).AsDateTime()));
    return relatorio;
}

TnRelatorio RelatorioDoModulo(TnDM &modulo)
{
    TnRelatorio relatorio = CabecalhoDoModulo(modulo);
    std::vector<const TnClientDataSet *> impressos;
    const auto incluir = [&](TnClientDataSet *dados, const QString &titulo = {}) {
        // A module may pass several of the casts below and show one dataset in more than one
        // place; each dataset is printed once. One without fields has no columns to print.
        if (!dados || dados->FieldCount() == 0 || std::ranges::count(impressos, dados))
            return;
        impressos.push_back(dados);
        relatorio.AddTabela(*dados).Titulo = titulo;
    };
    if (auto *cadastro = dynamic_cast<TnDMClientDataSet *>(&modulo))
        incluir(&cadastro->nClientDataSet);
    if (auto *paginado = dynamic_cast<TnDMPowerParamTab *>(&modulo))
        for (const auto &aba : paginado->Abas())
            if (aba->Visible && aba->Grade && !aba->Modulo && !aba->Navegador)
                incluir(aba->Grade->DataSet, aba->Caption);
    if (auto *processo = dynamic_cast<TnDMPowerParamGrid *>(&modulo))
        incluir(processo->nDBGrid.DataSet);
    // A dataset without rows still counts as a table, so this is raised only if none had fields.
    if (relatorio.Tabelas.empty())
        throw Exception(QString("\"%1\" não tem dados para imprimir.").arg(relatorio.Titulo));
    return relatorio;
}

void ShowReport(TnDMPowerParam &processo, const TnDestinoRelatorio &destino)
{
    // Must come first, as the report copies the rows that the grids have at that moment.
    processo.Executar();
    TnRelatorio relatorio = RelatorioDoModulo(processo);
    EmitirRelatorio(relatorio, destino);
}

void ShowReport(const QString &nome, const TnParamsRelatorio &parametros, const TnDestinoRelatorio &destino)
{
    const auto processo = Preparar(nome, parametros);
    processo->Executar();
    Emitir(RelatorioDoModulo(*processo), nome, destino);
}

void ShowReport(const QString &nome, TnClientDataSet &cursor, const TnParamsRelatorio &parametros, const TnDestinoRelatorio &destino)
{
    const auto processo = Preparar(nome, parametros);
    // The process isn't run here. It must still live until the report is out, because the report
    // keeps a pointer to it.
    TnRelatorio relatorio = CabecalhoDoModulo(*processo);
    relatorio.AddTabela(cursor);
    Emitir(std::move(relatorio), nome, destino);
}
