/*
 * Lets a user tie reports to the portal's categories, and resolves the stored category ids into
 * descriptions for display. The editing module loads both type lists before its form is set up and
 * keeps only the report's numeric code in the row. The code is picked from a catalogue of the
 * report files, which is built on first use, kept as long as the module lives, and serves the
 * picker, the note beside the code and the current position alike. The list module loads its
 * descriptions before its data set opens, because the calculated fields read them for each row.
 */
#include "nArquivosRelatorio.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtilPelvo.h"

using namespace nUtilPelvo;

namespace nZovDMPelvoCategoria_U {

/// The portal's categories under which a report is filed.
class TnZovDMPelvoCategoria : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        PegarDefinicao("CODIGOOBJETO").OnButtonClick = [this](TField &codigo) { EscolherRelatorio(codigo); };
    }

    void AntesConfigurar(TnFormulario &) override
    try {
        // An error is shown and goes no further. When the first list fails the second is not
        // tried, and both fields keep the definitions they had.
        PegarDefinicao("CATEGORIA").NomesValores = PegarTipos(true, false);
        PegarDefinicao("DORVIK").NomesValores = PegarTipos(false, true);
    } catch (const Exception &erro) {
        nShowException(erro);
    }

    void ConfigurarCampo(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarCampo(campo);
        // Form() is asked first, so that without a form the catalogue is not built just for a
        // note.
        if (Form() && Trata(campo, "CODIGOOBJETO"))
            Form()->Anotar("CODIGOOBJETO", Descricao());
    }

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // One of the two is enough, and both may be filled in.
        if (Campo("CATEGORIA").AsString().isEmpty() && Campo("DORVIK").AsString().isEmpty())
            throw EnField("CATEGORIA", "Obrigatório informar uma Categoria Pelvo ou Dorvik");
    }

private:
    // Two parallel lists: Linhas[i] is the text of the report whose code is Codigos[i], so they
    // must grow together.
    struct TnCatalogo {
        QStringList Linhas; ///< in order
        std::vector<int64_t> Codigos;
    };

    const TnCatalogo &Catalogo()
    {
        if (catalogo)
            return *catalogo;
        AnotarPastas();
        // The set sorts by text and drops an entry only when text and code are both equal.
        std::set<std::pair<QString, int64_t>> relatorios;
        for (int modulo = FnPerModuloLow; modulo <= FnPerModuloHigh; ++modulo)
            if (!CodigoModulo(TnPerModulo(modulo)).isEmpty())
                for (const TnArquivoRelatorio &arquivo : ArquivosDeRelatorio(TnPerModulo(modulo)))
                    relatorios.emplace(
                        QString("%1\\%2 (%3)").arg(STR_nPerModulo(modulo), arquivo.Action().Caminho().join(u'\\'), arquivo.Nome),
                        CodigoObjetoPelvo("act" + arquivo.Nome));
        // Filled only after the search, so that an exception while collecting leaves it empty and
        // the next call searches again.
        catalogo.emplace();
        for (const auto &[linha, codigo] : relatorios) {
            catalogo->Linhas << linha;
            catalogo->Codigos.push_back(codigo);
        }
        return *catalogo;
    }

    /// So that an administrator finds in the settings where reports are looked for.
    static void AnotarPastas()
    {
        // Only missing keys are written; a folder already configured stays.
        TnINI ini = CriarINIProduto();
        for (const char *chave : {"Relatorio", "UsuRelatorio", "RelatorioSeq", "UsuRelatorioSeq"})
            if (!ini.Existe("PowerCaminhos", chave))
                ini.Gravar("PowerCaminhos", chave, PastaDeRelatorios(chave));
    }

    /// Of the row's report in the catalogue, or -1.
    int Posicao()
    {
        const auto &codigos = Catalogo().Codigos;
        const auto achado = std::ranges::find(codigos, Campo("CODIGOOBJETO").AsInteger());
        return achado == codigos.end() ? -1 : int(achado - codigos.begin());
    }

    QString Descricao()
    {
        // A code that is not in the catalogue has position -1, for which value() gives the "not
        // found" text.
        return Campo("CODIGOOBJETO").IsNull() ? QString() : Catalogo().Linhas.value(Posicao(), " *** não encontrado ***");
    }

    void EscolherRelatorio(TField &codigo)
    {
        if (Catalogo().Linhas.isEmpty() || !PodeAlterarEnabled(codigo))
            return;
        // A negative answer means nothing was chosen, and the row is then not put into edit.
        if (const int escolhido = nInputQueryListBox("Selecione um relatório:", Catalogo().Linhas, Posicao()); escolhido >= 0) {
            nClientDataSet.Edit();
            codigo = Catalogo().Codigos[size_t(escolhido)];
        }
    }

    std::optional<TnCatalogo> catalogo;
};

class TnZovDCPelvoCategoria : public TnDMClientDataSet {
protected:
    void nClientDataSetBeforeOpen() override
    try {
        pelvo = PegarTiposDic(false, false);
        dorvik = PegarTiposDic(false, true);
    } catch (const Exception &erro) {
        nShowException(erro); // the rows can be chosen without their descriptions
    }

    void nClientDataSetCalcFields() override
    {
        // An id without a known description leaves its DESC_ column as it is.
        for (const auto &[coluna, descricoes] : {std::pair{"CATEGORIA", &pelvo}, {"DORVIK", &dorvik}})
            if (const auto achada = descricoes->find(Campo(coluna).AsString()); achada != descricoes->end())
                Campo(QString("DESC_") + coluna) = achada->second;
    }

private:
    std::map<QString, QString> pelvo, dorvik;
};

N_CLASSE(TnZovDMPelvoCategoria);
N_CLASSE(TnZovDCPelvoCategoria);

}
