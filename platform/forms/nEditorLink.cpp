/*
 * Edits a field that refers to a row of another table, by its code, by a part of its name, through
 * a search list or through the registry of that table. TnLinkCampo tells which columns and fields
 * make up the link and looks up what was typed; a chosen or newly registered row reaches the
 * record through Tomar. Outside grid cells a label beside the input describes the row. That
 * description is remembered by key, so whatever may change the linked row has to call Esquecer
 * before Mostrar. After such changes the other link editors of the window get a chance to look for
 * their missing rows again.
 */
#include "nConsultar.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nEditorTexto.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFrmVisual.h"
#include "nSelecao.h"
#include "nSQLTexto.h"
#include "nDica.h"
#include "nUtil.h"
#include <QHBoxLayout>
#include <QLabel>
#include <QPointer>

namespace {

/// One line that ends in "…" where the room ends, with the whole text as its hint.
class TnDescricao final : public QLabel {
public:
    explicit TnDescricao(QWidget *pai) : QLabel(pai)
    {
        setTextFormat(Qt::PlainText);
        // The label takes the width that is left over. If its text counted for the width, each
        // shortening in Caber would change the room that it was measured for.
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    }
    void Mostrar(const QString &texto, const QColor &cor)
    {
        inteiro = texto;
        setToolTip(Dica(texto));
        QPalette tinta = palette();
        // Setting a palette makes Qt update the widget, so it is done only when the colour really
        // changes.
        if (tinta.color(QPalette::WindowText) != cor) {
            tinta.setColor(QPalette::WindowText, cor);
            setPalette(tinta);
        }
        Caber();
    }

protected:
    void resizeEvent(QResizeEvent *) override { Caber(); }

private:
    // Shortens the whole text anew and not the one shown, so that a wider label gets back what was
    // cut off.
    void Caber() { setText(fontMetrics().elidedText(inteiro, Qt::ElideRight, width())); }
    QString inteiro;
};

class TnEditorLink final : public TnEditorTexto {
public:
    explicit TnEditorLink(TnFraControle &dono) : TnEditorTexto(dono)
    {
        CriarBotao("buscar", "Pesquisar (F4)", [this] { Abrir(); });
        if (!Cadastro().isEmpty())
            edit->setToolTip((campo.Definicao.Hint + "\nF4 pesquisa; Shift+F4 abre o cadastro.").trimmed());
        // In a grid cell there is no room for a description: descricao stays null there, and the
        // methods below test it. Elsewhere the input gets a fixed width and the description
        // stretches over the rest, which needs the owner's layout to be a QHBoxLayout.
        if (!dono.NaCelula()) {
            descricao = new TnDescricao(&dono);
            edit->setFixedWidth(TnEditorTexto::Medida().Largura);
            static_cast<QHBoxLayout *>(dono.layout())->addWidget(descricao, 1);
        }
    }

    void Mostrar() override
    {
        TnEditorTexto::Mostrar();
        if (descricao)
            Descrever();
    }

    // Makes the next Mostrar look the description up even if the key is the same.
    void Esquecer() override { descrito.reset(); }

    void Gravar() override
    {
        const QString texto = edit->text().trimmed();
        // These texts go to the field as they are: one with a reading of its own, an empty one
        // that clears the link, and a list of several codes, which can't be looked up as one row.
        if (campo.OnSetText || texto.isEmpty() || campo.Definicao.LinkLookupMultiSelecao) {
            campo.SetText(texto);
            return;
        }
        // A code is stored without a search for its row, and a missing row shows up in the
        // description. A name that leads to one key brings that key. Otherwise the person chooses
        // from the rows that fit, and a refusal throws before the field is changed.
        const TnLinkCampo::TnAchado achado = TnLinkCampo(campo).Buscar(texto);
        if (achado.EhCodigo)
            campo.SetText(texto);
        else if (!achado.Chave.empty())
            Tomar(achado.Chave);
        else if (!Pesquisar(texto, achado.Condicao)) {
            edit->selectAll(); // to be typed anew
            throw EConvertError(QString("Nenhum registro de \"%1\" foi escolhido para \"%2\".").arg(campo.Caption(), texto));
        }
    }

    void Abrir() override
    {
        if (TemBotaoProprio()) {
            TnEditorTexto::Abrir();
        } else if (dono.Editavel()) {
            if (PesquisarDigitado()) {
                dono.Desistir(); // what was typed before gives way to the choice
                Avisar();
                OutrosReaparecem();
            }
            // Also after a search that was given up, so that a new code replaces the old one
            // instead of being added to it.
            if (!Definicao().LinkLookupMultiSelecao)
                edit->selectAll(); // what is typed next takes its place
        }
    }

    void AbrirCadastro() override
    {
        int64_t numero;
        // A number or nothing may be stored before the registry opens. Any other text is a name,
        // and confirming it would open a search for a row that the person is about to create.
        if (const QString texto = edit->text().trimmed(); texto.isEmpty() || TryStrToInt(texto, numero)) {
            if (!dono.Confirmar())
                return;
        } else {
            dono.Desistir(); // the name of something that isn't there yet
        }
        auto cadastro = CriarDMNovo<TnDMClientDataSet>(Cadastro());
        if (!cadastro)
            throw Exception(QString("O cadastro de \"%1\" não está disponível.").arg(campo.Caption()));
        // The other parts of the link by upper-case column name, without the part that this field
        // itself holds. For a district within a municipality this is the municipality.
        std::map<QString, QString> partes;
        const TnLinkCampo link(campo);
        for (qsizetype i = 0; i < link.Colunas.size(); ++i)
            if (i != link.Propria)
                partes[link.Colunas[i].toUpper()] = link.Parte(i).AsString();
        TrabalharPara(*cadastro, partes);
        TnFormulario &form = cadastro->CriarForm();
        const VariantList chave = ChaveNo(*cadastro);
        // Without a code the person wants a new row, and comes back with its code.
        const bool nova = dono.Editavel() && (std::ranges::any_of(chave, &Variant::IsNull) || !cadastro->BuscarRegistro(chave));
        form.FormInsercao = form.FecharAfterPost = nova;
        // The new municipality is one of the chosen state.
        TnClientDataSet &novos = cadastro->nClientDataSet;
        // The registry's former handler runs first, so its own defaults win: only fields that are
        // still null take a part of the link. The own part is left out, as it is the code that the
        // new row has yet to get. The handler holds its own TnLinkCampo and doesn't rely on the
        // local one.
        novos.OnNewRecord = [link = TnLinkCampo(campo), antes = novos.OnNewRecord](TnClientDataSet &cds) {
            antes(cds);
            const VariantList partes = link.Chave();
            for (size_t i = 0; i < partes.size(); ++i)
                if (TField *parte = cds.FindField(link.Colunas[qsizetype(i)]);
                    parte && int(i) != link.Propria && parte->IsNull() && !partes[i].IsNull())
                    *parte = partes[i];
        };
        // The modal window runs an event loop in which the owner of this editor may be destroyed,
        // and the editor with it. After it closes no member may be touched before this check.
        const QPointer<QWidget> aqui(&dono);
        MostrarModal(*cadastro, dono.window());
        if (!aqui)
            return; // its cell has closed meanwhile
        if (nova && !cadastro->ChaveGravada().empty()) {
            VariantList valores;
            // The values must come in the order of the link's columns, as Tomar goes by position.
            // A column that the registry doesn't have gives a null and keeps its place.
            for (const QString &coluna : TnLinkCampo(campo).Colunas) {
                const TField *parte = cadastro->Dados().FindField(coluna);
                valores.push_back(parte ? parte->AsVariant() : Variant());
            }
            Tomar(valores);
            dono.Modulo().DepoisInserirLinkNaoEncontrado(campo);
            Avisar();
        }
        // Needed even if no row was taken: an existing row may have got another name while its key
        // stayed the same.
        Esquecer();
        Mostrar();
        OutrosReaparecem();
    }

    void Reaparecer() override
    {
        // Clears the mark at once, so that editors without a missing row do nothing here. If the
        // row is still missing, Descrever sets the mark again.
        if (!std::exchange(falta, false))
            return;
        Esquecer();
        Mostrar();
    }

    TnFraControle::TnMedida Medida() const override
    {
        TnFraControle::TnMedida medida = TnEditorTexto::Medida();
        if (descricao) {
            medida.Largura += 240;
            medida.Cresce = true;
        }
        return medida;
    }

private:
    const TnFieldDefinicao &Definicao() const { return campo.Definicao; }
    QString Cadastro() const
    {
        // The registry to go to has precedence over that of the lookup. A name without a known
        // class gives an empty text, and then the hint doesn't promise Shift+F4.
        const QString nome =
            Definicao().LinkDirecionaCadastro.isEmpty() ? Definicao().LinkLookupCadastro : Definicao().LinkDirecionaCadastro;
        return ProcurarClasse(nome) ? nome : QString();
    }
    void Avisar()
    {
        if (Definicao().OnChange)
            Definicao().OnChange(campo);
    }

    /// Other fields may have been waiting for a row that has just been registered.
    void OutrosReaparecem()
    {
        // Goes through the whole window, since the waiting fields may lie in other panels or
        // grids.
        for (QWidget *outro : dono.window()->findChildren<QWidget *>())
            if (auto *controle = dynamic_cast<TnFraControle *>(outro))
                controle->Reaparecer();
    }

    /// The registry's own key may be shorter than the link's: a district is looked up within its municipality.
    VariantList ChaveNo(const TnDMClientDataSet &cadastro) const
    {
        const TnLinkCampo link(campo);
        const VariantList partes = link.Chave();
        const QStringList colunas = SepararNomes(cadastro.ChavePrimaria());
        // With as many columns as the link, the key is taken as it is, in the link's order.
        if (size_t(colunas.size()) == partes.size())
            return partes;
        VariantList chave;
        // Picks the parts by column name, without regard to case. A registry keyed by the district
        // alone gets one value out of a link of municipality and district. A column that the link
        // doesn't know becomes null, which AbrirCadastro takes for a row without a code.
        for (const QString &coluna : colunas) {
            const auto parte = std::ranges::find(link.Colunas, coluna.toUpper(), [](const QString &nome) { return nome.toUpper(); });
            chave.push_back(parte == link.Colunas.end() ? Variant() : partes[size_t(parte - link.Colunas.begin())]);
        }
        return chave;
    }

    /// F4: the list stands on the row that the field has, or on the one that is being typed. Enter takes it.
    bool PesquisarDigitado()
    {
        const TnLinkCampo link(campo);
        const QString texto = edit->text().trimmed();
        // Several choices or an emptied input have no single row to stand on, so the full list
        // opens.
        if (Definicao().LinkLookupMultiSelecao || (dono.Digitando() && texto.isEmpty()))
            return Pesquisar({});
        if (!dono.Digitando()) // 0 stands for all or for none, and has no row to be looked for
            return Pesquisar(campo.AsString() == u"0" ? QString() : campo.AsString(), {}, link.Chave());
        const TnLinkCampo::TnAchado achado = link.Buscar(texto);
        VariantList chave = achado.Chave;
        // A typed code is only the own part of the key; the other parts come from their fields.
        // With municipality 10 in the record and 7 typed, the list looks for 10 and 7.
        if (achado.EhCodigo && link.Propria >= 0) {
            chave = link.Chave();
            chave[size_t(link.Propria)] = texto;
        }
        return Pesquisar(texto, achado.Condicao, chave);
    }

    /// Lets the person choose a row, of all that are offered or of those that satisfy the condition.
    bool Pesquisar(const QString &texto, const QString &achados = {}, const VariantList &chave = {})
    {
        const TnLinkCampo link(campo);
        const TnPedidoConsulta pedido{
            .Filtrar = link.Restricao(), .Achados = achados, .Texto = texto, .MultiSelecao = Definicao().LinkLookupMultiSelecao};
        // Goes in as the row to stand on and comes back as the choice. It starts as null when the
        // key is empty or incomplete or several rows may be chosen, as a plain value for one
        // column and as a list for more.
        Variant escolhidos = pedido.MultiSelecao || std::ranges::any_of(chave, &Variant::IsNull) || chave.empty() ? Variant()
            : chave.size() == 1                                                                                   ? chave.front()
                                                                                                                  : Variant(chave);
        if (!Consultar(Definicao().LinkLookupDataSetNome, link.Colunas.join(u';'), escolhidos, pedido))
            return false;
        // With one column the choice is a plain value and is wrapped here, because Tomar expects
        // one value for each field of the link.
        Tomar(link.Colunas.size() == 1 ? VariantList{escolhidos} : escolhidos.AsList());
        return true;
    }

    /// The values of the linked row's key become those of the fields here.
    void Tomar(const VariantList &valores)
    {
        Esquecer(); // the row may have been registered on the way
        const TnLinkCampo link(campo);
        TnClientDataSet &dados = campo.DataSet();
        dados.Edit();
        for (qsizetype i = 0; i < link.Campos.size(); ++i) {
            // Null for the own part, which is set at the end. A negative Propria means that the
            // field holds the whole key joined together, so then no other field is filled.
            TField *parte = i == link.Propria || link.Propria < 0 ? nullptr : dados.FindField(link.Campos[i]);
            Variant valor = valores[size_t(i)];
            if (parte && !parte->IsNull() && (Definicao().LinkLookupPreferencia || Definicao().LinkLookupMultiSelecao))
                continue; // it only said where to look first, or holds for all the chosen rows
            if (parte && Definicao().LinkLookupMultiSelecao && !valor.IsNull()) {
                // Of several chosen rows a part is stored only if they share it: "10;10" gives 10,
                // while "10;11" leaves the field as it was.
                QStringList valoresDela = valor.AsString().split(u';');
                if (valoresDela.removeDuplicates(); valoresDela.size() > 1)
                    continue;
                valor = valoresDela.front();
            }
            // An equal value isn't written again, which would count as a change, and a field that
            // the module keeps closed is left alone.
            if (parte && !valor.IsNull() && !(parte->AsVariant() == valor) && dono.Modulo().PodeAlterarEnabled(*parte))
                *parte = valor;
        }
        // Set last, so that whatever reacts to this field finds the other parts already filled.
        campo.SetValue(link.Propria < 0 ? Variant(Juntar(valores)) : valores[size_t(link.Propria)]);
    }

    /// "10_7;10_8": the parts of a key joined by "_", several keys by ";".
    static QString Juntar(const VariantList &valores)
    {
        // Each value holds one column for all the chosen rows, and here columns become rows:
        // "10;10" and "7;8" give "10_7;10_8". The first column decides how many keys there are; a
        // shorter one fills up with empty parts.
        std::vector<QStringList> colunas;
        for (const Variant &valor : valores)
            colunas.push_back(valor.AsString().split(u';'));
        QStringList chaves;
        for (qsizetype i = 0; !colunas.empty() && i < colunas.front().size(); ++i) {
            QStringList partes;
            for (const QStringList &coluna : colunas)
                partes << coluna.value(i);
            chaves << partes.join(u'_');
        }
        return chaves.join(u';');
    }

    void Descrever()
    {
        const VariantList chave = TnLinkCampo(campo).Chave();
        if (descrito == chave)
            return;
        // Remembered before the search, so that a search that fails isn't repeated at each Mostrar
        // with the same key.
        descrito = chave;
        // Nothing, several codes or a range such as "1..5" can't be described by one row, so the
        // label is emptied.
        if (const QString codigo = campo.AsString();
            codigo.isEmpty() || codigo.contains(u';') || (campo.Definicao.LinkLookupMultiSelecao && codigo.contains(".."))) {
            descricao->Mostrar({}, Estilo::TextoFraco);
            return;
        }
        try {
            const QString texto = TnLinkCampo(campo).Texto();
            // A null text means that no row was found, unlike an empty description. While other
            // parts of the key are null that proves nothing, unless they only say where to look
            // first.
            falta = texto.isNull() && (campo.Definicao.LinkLookupPreferencia || std::ranges::none_of(chave, &Variant::IsNull));
            descricao->Mostrar(falta ? "não cadastrado" : texto, falta ? Estilo::Erro : Estilo::TextoFraco);
        } catch (const EConvertError &) { // letters in a list of numbers
            // Errors end up in the label instead of travelling on, so that a record with a bad
            // code can still be shown and corrected.
            descricao->Mostrar("não é um código; F4 pesquisa", Estilo::Erro);
        } catch (const std::exception &erro) {
            descricao->Mostrar(MensagemDe(erro), Estilo::Erro);
        }
    }

    // A child of the owner, which deletes it; null in a grid cell.
    TnDescricao *descricao = nullptr;
    std::optional<VariantList> descrito; ///< the key whose description is shown
    bool falta = false;                  ///< … which says that there is no such row
};

}

std::unique_ptr<TnEditor> CriarEditorLink(TnFraControle &dono) { return std::make_unique<TnEditorLink>(dono); }

// Tells whether a field of a registry's own key has a link to the same query that the registry
// itself uses, so that it would look up the very rows being registered. The test of consulta
// matters: two unknown classes would both be null and pass for equal.
bool EhDoProprioCadastro(const TnFraControle &dono)
{
    const auto *modulo = dynamic_cast<const TnDMClientDataSet *>(&dono.Modulo());
    const TnClasse *consulta = ProcurarClasse(dono.Campo().Definicao.LinkLookupDataSetNome);
    return modulo && consulta && ProcurarClasse(modulo->CadCons()) == consulta
        && SepararNomes(modulo->ChavePrimaria()).contains(dono.Campo().FieldName, Qt::CaseInsensitive);
}
