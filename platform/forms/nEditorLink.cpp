#include "nConsultar.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nEditorTexto.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFrmVisual.h"
#include "nSelecao.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include <QHBoxLayout>
#include <QLabel>

namespace {

QStringList Nomes(const QString &lista)
{
    QStringList nomes;
    for (const QString &nome : lista.split(u';', Qt::SkipEmptyParts))
        nomes << nome.trimmed();
    return nomes;
}

/// One line that ends in "…" where the room ends, with the whole text as its hint.
class TnDescricao final : public QLabel {
public:
    explicit TnDescricao(QWidget *pai) : QLabel(pai)
    {
        setTextFormat(Qt::PlainText);
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    }
    void Mostrar(const QString &texto, const QColor &cor)
    {
        inteiro = texto;
        setToolTip(texto);
        QPalette tinta = palette();
        if (tinta.color(QPalette::WindowText) != cor) {
            tinta.setColor(QPalette::WindowText, cor);
            setPalette(tinta);
        }
        Caber();
    }

protected:
    void resizeEvent(QResizeEvent *) override { Caber(); }

private:
    void Caber() { setText(fontMetrics().elidedText(inteiro, Qt::ElideRight, width())); }
    QString inteiro;
};

class TnEditorLink final : public TnEditorTexto {
public:
    explicit TnEditorLink(TnFraControle &dono) : TnEditorTexto(dono)
    {
        CriarBotao(QStringLiteral("buscar"), QStringLiteral("Pesquisar (F4)"), [this] { Abrir(); });
        if (!Cadastro().isEmpty())
            edit->setToolTip((campo.Definicao.Hint + QStringLiteral("\nF4 pesquisa; Shift+F4 abre o cadastro.")).trimmed());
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

    void Esquecer() override { descrito.reset(); }

    void Gravar() override
    {
        const QString texto = edit->text().trimmed();
        if (campo.OnSetText || texto.isEmpty() || campo.Definicao.LinkLookupMultiSelecao) {
            campo.SetText(texto);
            return;
        }
        const Variant codigo = dono.Modulo().BuscarCodigo(campo, texto);
        int64_t numero;
        if (campo.DataType <= ftFMTBcd && !TryStrToInt(codigo.AsString(), numero)) {
            // A name was typed where a number stands: the person chooses among the rows that have it.
            if (!Pesquisar(texto))
                throw EConvertError(QStringLiteral("Nenhum registro de \"%1\" foi escolhido para \"%2\".").arg(campo.Caption(), texto));
            return;
        }
        campo.SetText(codigo.AsString());
    }

    void Abrir() override
    {
        if (TemBotaoProprio())
            TnEditorTexto::Abrir();
        else if (dono.Editavel() && Pesquisar({}))
            dono.Desistir(); // what was typed before gives way to the choice
    }

    void AbrirCadastro() override
    {
        int64_t numero;
        if (const QString texto = edit->text().trimmed(); texto.isEmpty() || TryStrToInt(texto, numero)) {
            if (!dono.Confirmar())
                return;
        } else {
            dono.Desistir(); // the name of something that isn't there yet
        }
        auto cadastro = CriarDMNovo<TnDMClientDataSet>(Cadastro());
        if (!cadastro)
            throw Exception(QStringLiteral("O cadastro de \"%1\" não está disponível.").arg(campo.Caption()));
        TnFormulario &form = cadastro->CriarForm();
        const VariantList chave = ChaveDoLink();
        // Without a code the person wants a new row, and comes back with its code.
        const bool nova = dono.Editavel() && (chave.empty() || !cadastro->BuscarRegistro(chave));
        form.FormInsercao = form.FecharAfterPost = nova;
        MostrarModal(*cadastro, dono.window());
        if (nova && !cadastro->ChaveGravada().empty()) {
            VariantList valores;
            for (const QString &coluna : Chaves())
                valores.push_back(cadastro->Campo(coluna).AsVariant());
            Tomar(valores);
        }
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
        const QString nome = Definicao().LinkDirecionaCadastro.isEmpty() ? Definicao().LinkLookupCadastro : Definicao().LinkDirecionaCadastro;
        return ProcurarClasse(nome) ? nome : QString();
    }
    /// The fields here that name the row, and the columns there.
    QStringList Proprias() const { return Definicao().LinkKeyFields.isEmpty() ? QStringList{campo.FieldName} : Nomes(Definicao().LinkKeyFields); }
    QStringList Chaves() const { return Definicao().LinkLookupKeyFields.isEmpty() ? Proprias() : Nomes(Definicao().LinkLookupKeyFields); }
    bool EhEste(const QString &nome) const { return !nome.compare(campo.FieldName, Qt::CaseInsensitive); }

    Variant Parte(const QString &nome) const
    {
        const TField *outro = campo.DataSet().FindField(nome);
        return outro ? outro->AsVariant() : Selecao().Param(nome);
    }
    VariantList ChaveDoLink() const
    {
        VariantList chave;
        for (const QString &nome : Proprias()) {
            chave.push_back(Parte(nome));
            if (chave.back().IsNull())
                return {};
        }
        return chave;
    }

    /// Lets the person choose a row; the other parts of its key narrow the choice where they are known.
    bool Pesquisar(const QString &texto)
    {
        const QStringList proprias = Proprias(), chaves = Chaves();
        TnPedidoConsulta pedido;
        pedido.Texto = texto;
        pedido.MultiSelecao = Definicao().LinkLookupMultiSelecao;
        for (qsizetype i = 0; i < proprias.size() && i < chaves.size(); ++i)
            if (const Variant valor = Parte(proprias[i]); !EhEste(proprias[i]) && !valor.IsNull())
                Add(pedido.Filtrar, QStringLiteral("t_t.%1 = %2").arg(chaves[i], ValorParaSQL(valor)), QStringLiteral(" and "));
        if (Definicao().OnFiltrarLink)
            Definicao().OnFiltrarLink(campo, pedido.Filtrar);
        Variant escolhidos = pedido.MultiSelecao || ChaveDoLink().empty() ? Variant() : Variant(ChaveDoLink());
        if (!Consultar(Definicao().LinkLookupDataSetNome, chaves.join(u';'), escolhidos, pedido))
            return false;
        Tomar(escolhidos.AsList());
        return true;
    }

    /// The values of the linked row's key become those of the fields here.
    void Tomar(const VariantList &valores)
    {
        const QStringList proprias = Proprias();
        TnClientDataSet &dados = campo.DataSet();
        dados.Edit();
        Variant codigo;
        for (size_t i = 0; i < valores.size() && i < size_t(proprias.size()); ++i) {
            TField *parte = dados.FindField(proprias[qsizetype(i)]);
            if (EhEste(proprias[qsizetype(i)]))
                codigo = valores[i];
            else if (parte && !(parte->AsVariant() == valores[i]) && dono.Modulo().PodeAlterarEnabled(*parte))
                *parte = valores[i];
        }
        if (codigo.IsNull()) // one text holds the whole key
            codigo = Juntar(valores);
        campo.SetValue(codigo);
        if (Definicao().OnChange)
            Definicao().OnChange(campo);
    }

    /// "10_7;10_8": the parts of a key joined by "_", several keys by ";".
    static QString Juntar(const VariantList &valores)
    {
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
        const VariantList chave = ChaveDoLink();
        if (descrito == chave)
            return;
        descrito = chave;
        if (campo.IsNull() || campo.AsString().contains(u';')) {
            descricao->Mostrar({}, Estilo::TextoFraco);
            return;
        }
        const QStringList colunas = Nomes(Definicao().LinkLookupResultField);
        Variant valores;
        try {
            valores = dono.Modulo().EdFindValueDataSetLookup(campo.FieldName, colunas.join(u';'));
        } catch (const std::exception &erro) {
            descricao->Mostrar(MensagemDe(erro), Estilo::Erro);
            return;
        }
        if (valores.IsNull() && !chave.empty() && dono.Modulo().EdFindValueDataSetLookup(campo.FieldName, {}).IsNull()) {
            descricao->Mostrar(QStringLiteral("não cadastrado"), Estilo::Erro);
            return;
        }
        QString texto;
        for (qsizetype i = 0; i < colunas.size(); ++i) {
            const Variant &valor = valores[size_t(i)];
            Add(texto, valor.Kind() == Variant::Real ? FormatFloat(QStringLiteral("#,##0.00"), valor.AsFloat()) : Dicionario().PegarNomeValores(colunas[i], valor).trimmed(), QStringLiteral(" · "));
        }
        descricao->Mostrar(texto, Estilo::TextoFraco);
    }

    TnDescricao *descricao = nullptr;
    std::optional<VariantList> descrito; ///< the key whose description is shown
};

}

std::unique_ptr<TnEditor> CriarEditorLink(TnFraControle &dono) { return std::make_unique<TnEditorLink>(dono); }

bool EhDoProprioCadastro(const TnFraControle &dono)
{
    const auto *modulo = dynamic_cast<const TnDMClientDataSet *>(&dono.Modulo());
    const TnClasse *consulta = ProcurarClasse(dono.Campo().Definicao.LinkLookupDataSetNome);
    return modulo && consulta && ProcurarClasse(modulo->CadCons()) == consulta
        && Nomes(modulo->ChavePrimaria()).contains(dono.Campo().FieldName, Qt::CaseInsensitive);
}
