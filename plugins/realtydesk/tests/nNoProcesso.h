#pragma once
#include "nDMPowerParamGrid.h"
#include "nAplicacaoDeTeste.h"
#include "nNoCadastro.h"
#include "nPessoaNoForm.h"
#include "nScheduler.h"

/// An agenda whose person saves every new appointment as it is proposed, under the number 41.
struct TnAgendaDeTeste : TnDM, IAgendaUsuario, TnScheduler {
    std::vector<TnCompromisso> Compromissos;
    int64_t Aberto = 0;
    TDateTime Dia, De, Ate;

    TnScheduler *cxScheduler() override { return this; }
    void CarregarPeriodo(TDateTime de, TDateTime ate) override { De = de, Ate = ate; }
    void CreateEventUsingDialog() override
    {
        TnCompromisso &novo = Compromissos.emplace_back();
        OnInitEvent(novo);
        novo.ID = 41;
        if (OnEventSaved)
            OnEventSaved(novo);
    }
    void EditEventUsingDialog(const TnCompromisso &compromisso) override { Aberto = compromisso.ID; }
    std::vector<TnCompromisso> VisibleEvents() const override { return Compromissos; }
    void SelecionarDia(TDateTime dia) override { Dia = dia; }

    /// "Caption|Location|CODIGOESCRIT=1|…" of the last one.
    QString Ultimo() const
    {
        QStringList partes = {Compromissos.back().Caption, Compromissos.back().Location};
        for (const auto &[nome, valor] : Compromissos.back().CustomFields)
            partes << nome + '=' + valor.AsString();
        return partes.join('|');
    }
};

/// Office 1 is chosen, and its processes are run by code or at their windows.
class NoProcesso : public ComJanelas<NoCadastro> {
protected:
    /// Runs what a test wants to do with each module that is shown in a window of its own.
    struct TnPessoa : TnRespostas {
        std::function<void(TnDM &)> NaJanela;
        bool ShowModal(TnDM &modulo) override
        {
            if (NaJanela)
                std::exchange(NaJanela, {})(modulo);
            return true;
        }
    };
    struct Teclado : PessoaNoForm {
        using PessoaNoForm::Letras, PessoaNoForm::Mostrar, PessoaNoForm::Tecla;
    };

    void SetUp() override
    {
        NoCadastro::SetUp();
        pessoa.emplace();
    }
    void TearDown() override
    {
        janela.reset();
        pessoa.reset();
        nDMConexao.CodigoUsuario = 0;
        NoCadastro::TearDown();
        if (ProcurarClasse("TnOrgDMAgendaUsuario"))
            nUnRegisterClass("TnOrgDMAgendaUsuario");
    }

    static TDateTime Dia(int dia) { return EncodeDate(2024, 3, dia); }
    static void Sql(std::initializer_list<const char *> comandos)
    {
        for (const char *comando : comandos)
            Executar(comando);
    }
    /// The rows of a select: "1|Ana; 2|Bia".
    static QString Ler(const QString &sql) { return Linhas(*nDMConexao.ExecuteQuery(sql), {}); }
    static QString Linhas(TnClientDataSet &dados, const QString &campos)
    {
        QStringList linhas;
        dados.ForEach([&] {
            QStringList valores;
            for (const QString &campo : campos.split(';', Qt::SkipEmptyParts))
                valores << dados[campo].AsString();
            for (int i = 0; campos.isEmpty() && i < dados.FieldCount(); ++i)
                valores << dados.Fields(i).AsString();
            linhas << valores.join('|');
        });
        return linhas.join("; ");
    }
    static TnAgendaDeTeste &InstalarAgenda()
    {
        nRegisterClass({"TnOrgDMAgendaUsuario", {}, FabricarDM<TnAgendaDeTeste>});
        return *CriarDM<TnAgendaDeTeste>("TnOrgDMAgendaUsuario");
    }

    /// With its parameters and its form, but no window. Another instance is another station.
    template <class T = TnDMPowerParamTab> static T &Preparar(const QString &classe, const TnValores &params, const QString &instancia = {})
    {
        T &processo = dynamic_cast<T &>(ExigirDM(classe, instancia));
        processo.NaoGravarIniParams = true;
        for (const auto &[nome, valor] : params)
            processo.Param(nome) = valor;
        processo.CriarForm();
        return processo;
    }
    template <class T = TnDMPowerParamTab> static T &Rodar(const QString &classe, const TnValores &params, const QString &instancia = {})
    {
        T &processo = Preparar<T>(classe, params, instancia);
        processo.Executar();
        return processo;
    }
    /// Types into the current row, or a new one, and posts it. After a refusal the person gives the row up.
    static QString Lancar(TnClientDataSet &dados, const TnValores &valores, bool nova = true)
    {
        QString recusa;
        try {
            nova ? dados.Append() : dados.Edit();
            for (const auto &[campo, valor] : valores)
                dados[campo] = valor;
            dados.Post();
        } catch (const Exception &erro) {
            recusa = erro.Message();
        }
        dados.Cancel();
        return recusa;
    }
    static QString Gravar(TnDMPowerParamTab &processo)
    {
        processo.GravarPeloUsuario();
        return processo.Mensagens.Texto().trimmed();
    }

    void Mostrar(TnDM &modulo) { janela = Teclado::Mostrar<TnFrmVisual>(modulo); }
    static void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = Qt::NoModifier) { Teclado::Tecla(tecla, com); }
    /// "\n" is Enter.
    static void Teclar(const QString &texto)
    {
        for (const QChar letra : texto)
            letra == '\n' ? Tecla(Qt::Key_Return) : Teclado::Letras(QString(letra).toUtf8().constData());
    }

    std::optional<TnPessoa> pessoa;
    std::unique_ptr<TnFrmVisual> janela;
};
