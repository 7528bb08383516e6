/*
 * Checks the declared classes of the opened plug-ins against each other, the database and the
 * access rules. The fixture opens the packages and collects the classes that declarations name but
 * nothing declares; the first test compares these both ways with a list read from a file. The
 * other tests walk nClassList(), create fresh modules for the classes that concern them and report
 * failures by class. Three of them also require a minimum number of cases, so that a filter that
 * matches nothing can't pass.
 */
#include "nCadastrosDeTeste.h"
#include "nConferencia.h"
#include "nDMPowerParamGrid.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nLogDB.h"
#include "nUsuarioLimitado.h"
#include "nUtil.h"
#include <QRegularExpression>
#include <QScopedValueRollback>

namespace {

/// Classes of the wider suite that declarations name.
QStringList ClassesDeFora()
{
    QFile arquivo(SUITE_DE_FORA);
    EXPECT_TRUE(arquivo.open(QIODevice::ReadOnly));
    // Drops empty lines and those that begin with #, as the pattern needs a first character other
    // than #.
    return QString::fromUtf8(arquivo.readAll()).split('\n').filter(QRegularExpression("^[^#]"));
}

/// All plug-ins, or those that the variable SUITE_PLUGINS names: then the classes of the others aren't missed.
class Declaracoes : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // realtydict is opened in either case. A SUITE_PLUGINS that is set but empty leaves it
        // alone, because empty parts are skipped.
        AbrirPacotes(("realtydict " + qEnvironmentVariable("SUITE_PLUGINS", SUITE_PLUGINS)).split(' ', Qt::SkipEmptyParts));
    }
    // Records each missing class, even an expected one, since the first test later looks for the
    // listed classes in faltam. A fault without a class name fails at once; one with a name fails
    // only when all plug-ins are open and the list lacks it.
    void Contar(const std::vector<TnFalhaDeclaracao> &falhas)
    {
        for (const TnFalhaDeclaracao &falha : falhas) {
            faltam << falha.Classe;
            if (falha.Classe.isEmpty() || (todos && !deFora.contains(falha.Classe, Qt::CaseInsensitive)))
                ADD_FAILURE() << falha.Texto.toStdString();
        }
    }
    const bool todos = !qEnvironmentVariableIsSet("SUITE_PLUGINS");
    const QStringList deFora = ClassesDeFora();
    QStringList faltam;
};

}

TEST_F(Declaracoes, OfEveryPlugInHoldTogether)
{
    Contar(ConferirDicionario());
    for (const auto &classe : nClassList())
        Contar(ConferirDeclaracao(*classe));
    // The list must not go stale: a class on it that wasn't missing fails here. With a subset of
    // plug-ins the loop runs over an empty list.
    for (const QString &classe : todos ? deFora : QStringList())
        EXPECT_TRUE(faltam.contains(classe, Qt::CaseInsensitive)) << classe.toStdString() << " exists here, or nothing names it";
}

TEST_F(Declaracoes, CanBeReadByAUserWhoIsLimitedToACompany)
{
    CriarEmpresa(1);
    CriarEmpresa(2);
    CriarEstabelecimento(1, 2);
    EntrarSemDireitos({});
    Executar("update USUARIO set FILTROEMPRESA = 'CodigoEmpresa = 1 and CodigoEstab = 2'");
    int limitadas = 0;
    for (const auto &classe : nClassList())
        if (classe->Declaracao.CommandText.contains("CODIGOEMPRESA", Qt::CaseInsensitive) && classe->Declaracao.TipoObjeto < 3)
            try {
                const auto modulo = CriarDMNovo<TnDMClientDataSet>(classe->Nome);
                modulo->PrepararSQL();
                // A query counts as limited if it holds " is null or "; the bool adds 0 or 1.
                limitadas += modulo->nClientDataSet.CommandText.contains(" is null or ");
                ConexaoDe(classe->Declaracao).Preparar(modulo->nClientDataSet.CommandText);
            } catch (const Exception &erro) {
                ADD_FAILURE() << classe->Nome.toStdString() << ": " << erro.Message().toStdString();
            }
    EXPECT_GT(limitadas, 100);
    nDMConexao.CodigoUsuario = 0;
}

TEST_F(Declaracoes, NoTwoColumnsOfAGridHaveOneTitle)
{
    for (const auto &classe : nClassList()) {
        const TnTipoForm form = classe->Declaracao.TipoForm;
        if (form == ntfCadScrollBox || form == ntfCadPage || form == ntfCadPersonalizado)
            continue; // there they stand in groups
        if (InStrArray(classe->Nome, {"TnZovDPAgruparPessoasGeral", "TnMobDPConsultaPlacaImovel"}))
            continue; // each belongs to the column before it
        const TnDMPtr<> modulo = CriarDMNovo(classe->Nome);
        auto *registro = dynamic_cast<TnDMClientDataSet *>(modulo.get());
        auto *grade = dynamic_cast<TnDMPowerParamGrid *>(modulo.get());
        if (!registro && !grade)
            continue;
        const TnClientDataSet &dados = registro ? registro->nClientDataSet : grade->nClientDataSet;
        std::map<QString, QString> titulos;
        for (int i = 0; i < dados.FieldCount(); ++i)
            if (const TField &campo = dados.Fields(i); campo.Visible && campo.Definicao.Visible && campo.DataType != ftBlob) {
                // emplace keeps the first field of a title, so outro names it when a later one
                // collides. Titles are compared in lower case: Valor and VALOR are the same.
                const auto [outro, novo] = titulos.emplace(campo.Caption().toLower(), campo.FieldName);
                EXPECT_TRUE(novo) << classe->Nome.toStdString() << ": " << campo.Caption().toStdString() << " is "
                                  << outro->second.toStdString() << " and " << campo.FieldName.toStdString();
            }
    }
}

TEST_F(Declaracoes, WhoeverHasACpfIsFoundByItsDigits)
{
    int links = 0;
    for (const auto &classe : nClassList()) {
        const TnDMPtr<> modulo = CriarDMNovo(classe->Nome);
        const auto *campos = dynamic_cast<TnDMCampos *>(modulo.get());
        for (int i = 0; campos && i < campos->Dados().FieldCount(); ++i) {
            const TField &campo = campos->Dados().Fields(i);
            const TnClasse *consulta = ProcurarClasse(campo.Definicao.LinkLookupDataSetNome);
            static const QRegularExpression cpf("\\bINSCR?FEDERAL\\b", QRegularExpression::CaseInsensitiveOption);
            // Only the select list, up to the first " from ", is searched, since a CPF column used
            // just in a join or condition isn't returned by the query.
            if (!consulta || campo.DataType >= ftString || campo.Definicao.LinkLookupMultiSelecao
                || !consulta->Declaracao.CommandText.section(" from ", 0, 0, QString::SectionCaseInsensitiveSeps).contains(cpf))
                continue;
            ++links;
            QString coluna, texto = "52998224725";
            if (campo.Definicao.OnPesquisarLink)
                campo.Definicao.OnPesquisarLink(coluna, texto);
            // Without a handler coluna stays empty and the check fails. With one, the eleven
            // digits must come back as 529.982.247-25 and coluna must name the CPF column.
            EXPECT_TRUE(coluna.contains(cpf) && texto == "529.982.247-25")
                << classe->Nome.toStdString() << ' ' << campo.FieldName.toStdString();
        }
    }
    EXPECT_GT(links, 50);
}

TEST_F(Declaracoes, NoProcessTakesACompanyThatIsKeptFromItsUser)
{
    const QScopedValueRollback produto(Programa().Produto, 0); // in the other one some of these codes are an office's
    CriarEmpresa(1);
    CriarEmpresa(2);
    EntrarSemDireitos({});
    Executar("update USUARIO set FILTROEMPRESA = 'CodigoEmpresa = 1'");
    TnRespostas respostas;
    int processos = 0;
    // Both branches of the conditional give a temporary, which the range-for keeps alive for its
    // loop. It is empty for classes whose TipoObjeto isn't 3.
    for (const auto &classe : nClassList())
        for (const auto &declarado :
             classe->Declaracao.TipoObjeto == 3 ? classe->Declaracao.Fields : decltype(classe->Declaracao.Fields)()) {
            static const QRegularExpression empresa("(CodigoEmpresa|CodigoEmp(Orig|Dest)|CodigoEmpresa(Orig|Dest)[a-z]*|InclusionEmpresa)$",
                                                    QRegularExpression::CaseInsensitiveOption);
            if (!declarado.Nome.contains(empresa))
                continue;
            // A new process for each field keeps the company set for one field from causing the
            // refusal of the next.
            const auto processo = CriarDMNovo<TnDMPowerParam>(classe->Nome);
            const bool motor = processo && processo->IgnorarLookup();
            if (!processo || (motor && classe->Declaracao.Menus.empty()))
                continue; // its caller has checked them
            if (motor)
                processo->CriarForm(); // the menu offers it too
            ++processos;
            // Company 1 alone is allowed. A text field gets the range 1..3, which starts inside
            // the filter and leaves it; a number gets 2.
            processo->Param(declarado.Nome) = processo->Campo(declarado.Nome).DataType == ftString ? Variant("1..3") : Variant(2);
            QString recusa = "nada";
            try {
                processo->Executar();
            } catch (const std::exception &erro) {
                recusa = MensagemDe(erro);
            }
            EXPECT_TRUE(recusa.contains("não está liberada"))
                << classe->Nome.toStdString() << ' ' << declarado.Nome.toStdString() << ": " << recusa.toStdString();
        }
    EXPECT_GT(processos, 50);
    nDMConexao.CodigoUsuario = 0;
}
