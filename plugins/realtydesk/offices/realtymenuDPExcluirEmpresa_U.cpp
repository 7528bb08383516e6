#include "realtymenuDPExcluirEmpresa_U.h"
#include "nDialogos.h"
#include "nEstruturaSQL.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"

namespace realtymenuDPExcluirEmpresa_U {
namespace {

/// Answers whether the database let all rows of the office go.
bool ExcluirDe(const QString &tabela, const Variant &escrit)
{
    try {
        LimpaRegistro(tabela, "CODIGOESCRIT = :ESCRIT", {escrit});
    } catch (const EDatabaseError &erro) {
        if (ErroBanco(erro) != EDatabaseError::ChaveEstrangeira)
            throw;
        return false;
    }
    return true;
}

/// Every table that has the office's code.
QStringList TabelasDoEscritorio()
{
    const TTipoCon tipo = nDMConexao.PegarTipoCon();
    const auto tabelas =
        ExecutarSQL(QString("select C.TAB_KEY from (%1) C join (%2) T on T.TAB_KEY = C.TAB_KEY where C.FLD = 'CODIGOESCRIT'")
                        .arg(PegarEstruturaSQL(neColunas, tipo), PegarEstruturaSQL(neTabelas, tipo)));
    QStringList nomes;
    tabelas->ForEach([&] { nomes << tabelas->Fields(0).AsString().trimmed(); });
    return nomes;
}

}

void TnMobDPExcluirEmpresa::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    if (EhUsoInterno() && !ModoTeste())
        GravarArquivo(TabelasDoEscritorio().join(u'\n'), PegarDirTemp() + ClassName() + ".txt");
}

void TnMobDPExcluirEmpresa::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    if (EhUsoInterno())
        form.CriarToolButton("Exportar", "Exportar (EhUsoInterno)", "Ctrl+E", [this] { Exportar(); }, "arquivo");
}

void TnMobDPExcluirEmpresa::Exportar() const
{
    const QString pasta = SelecionarDiretorio("Exportar");
    if (pasta.isEmpty())
        return;
    QStringList quantias;
    for (const QString &tabela : TabelasDoEscritorio()) {
        const auto linhas =
            ExecutarSQL(QString("select * from %1 where CODIGOESCRIT = :ESCRIT").arg(tabela), {Param("CodigoEscrit").AsInteger()});
        quantias << QString("%1: %2").arg(tabela).arg(linhas->RecordCount());
        if (linhas->IsEmpty())
            continue;
        QStringList nomes;
        for (int i = 0; i < linhas->FieldCount(); ++i)
            nomes << linhas->Fields(i).FieldName;
        QStringList texto{nomes.join(", ")};
        linhas->ForEach([&] {
            VariantList valores;
            for (const QString &nome : nomes)
                valores.push_back((*linhas)[nome].AsVariant());
            texto << ValorParaSQL(valores);
        });
        GravarArquivo(texto.join(u'\n'), pasta + u'/' + tabela + ".txt");
    }
    GravarArquivo(quantias.join(u'\n'), pasta + "/_Count.txt");
}

void TnMobDPExcluirEmpresa::Executar()
{
    TnDMPowerParam::Executar();
    if (nMessageDlg("Você excluirá todos os dados desta empresa DE TODOS OS MÓDULOS. Esta operação é irreversível. Confirma??",
                    mtConfirmation, {"Sim excluir ", "Não excluir"}, 1)
        != 0)
        return;
    if (nMessageDlg(
            "**** Muita atenção ****\r\nEsta operação é irreversível. Se não houver realmente mais necessidade destes dados EM TODOS OS MÓDULOS. Confirme!!!",
            mtConfirmation, {"Cancelar", "Confirmar"})
        != 1)
        return;

    const Variant escrit = Param("CodigoEscrit").AsInteger();
    // An addendum refers to another inspection of its own table.
    UpDateValorCampo("IMOVELVISTORIA", "CODIGOVISTORIAADENDO", {}, "CODIGOESCRIT = :ESCRIT", {escrit});
    // A table's rows go once no other table refers to them.
    for (QStringList tabelas = TabelasDoEscritorio(); !tabelas.isEmpty();)
        if (tabelas.removeIf([&](const QString &tabela) { return ExcluirDe(tabela, escrit); }) == 0)
            throw Exception(QString("A empresa não pode ser excluída: outros cadastros dependem de %1.").arg(tabelas.join(", ")));
    for (const char *classe : {"TnMobDCEscritorio", "TnMobDCEMPRESA", "TnMobDMEMPRESA"})
        AtualizarDM(QString(classe));
    Campo("CodigoEscrit").Clear();
    if (Selecao().Param("CodigoEscrit") == escrit)
        Selecao().Remover("CodigoEscrit");
    if (Selecao().ConfigurarVisual)
        Selecao().ConfigurarVisual();
}

N_CLASSE(TnMobDPExcluirEmpresa);

}
