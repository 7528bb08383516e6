// The client dataset: from a statement to its fields and rows.
#include "nClientDataSet.h"
#include "nCripto.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include <QRegularExpression>

void TnClientDataSet::CriarCampos()
{
    const auto &colunas = resultado->Comando().Colunas();
    // A field stays the same object from one opening to the next, for whoever holds it. Repeated names belong to
    // successive fields. Those that an earlier statement brought and this one doesn't, go.
    std::vector<TField *> doComando;
    // Each field can be taken once, so two result columns with the same name find two different
    // fields.
    std::vector<bool> usado(campos.size());
    const auto procurar = [&](const QString &nome) -> TField * {
        for (size_t i = 0; i < usado.size(); ++i)
            if (!usado[i] && !campos[i]->Calculado && !campos[i]->FieldName.trimmed().compare(nome, Qt::CaseInsensitive)) {
                usado[i] = true;
                return campos[i].get();
            }
        return nullptr;
    };
    for (const TnColunaBanco &coluna : colunas)
        doComando.push_back(procurar(coluna.Nome.trimmed()));
    bool mudou = false;
    for (size_t i = 0; i < usado.size(); ++i)
        if (!usado[i] && campos[i]->doResultado) {
            // This also drops the entry of a remaining field with the same name; the loop below
            // enters the remaining fields again.
            porNome.erase(campos[i]->FieldName.trimmed().toUpper());
            campos[i].reset();
            mudou = true;
        }
    if (mudou) {
        std::erase(campos, nullptr);
        // Without one field the columns behind it move up: if column 1 of 0, 1 and 2 goes, the
        // field of column 2 now has column 1. The columns are rebuilt empty, so this must happen
        // before rows are loaded.
        dados->Colunas.clear();
        for (const auto &campo : campos) {
            campo->coluna = int(dados->Colunas.size());
            dados->Colunas.emplace_back(campo->DataType, campo->DecimalCount);
            porNome.emplace(campo->FieldName.trimmed().toUpper(), campo.get());
        }
    }
    // destinos[i] is the memory column that receives result column i. CarregarPacote relies on it
    // for each cell it stores and for finding key values in the result.
    destinos.clear();
    for (size_t i = 0; i < colunas.size(); ++i) {
        const TnColunaBanco &coluna = colunas[i];
        if (!doComando[i]) {
            doComando[i] = &NovoCampo(coluna.Nome, coluna.Tipo, coluna.Tamanho, coluna.Decimais);
            doComando[i]->doResultado = true;
        }
        doComando[i]->Tabela = coluna.Tabela;
        doComando[i]->Origem = coluna.Campo;
        destinos.push_back(doComando[i]->coluna);
    }
    PlanejarRemotos();
}

// Decides which blobs can be fetched one by one when they are read, instead of along with the
// rows. That needs a table that the statement names once and all of its key columns among the
// fields; other blobs are loaded with their row. The lookahead in the expression keeps a prefix
// such as SOCIO.NOME from counting as another mention of the table.
void TnClientDataSet::PlanejarRemotos()
{
    dados->ColunasRemotas.clear();
    for (const auto &campo : campos) {
        // Of a table that is named twice, the key may be that of another row.
        if (campo->DataType != ftBlob || campo->Tabela.isEmpty()
            || CommandText.count(QRegularExpression("\\b" + QRegularExpression::escape(campo->Tabela) + "\\b(?!\\.)",
                                                    QRegularExpression::CaseInsensitiveOption))
                != 1)
            continue;
        const QStringList nomes = Conexao->PegarChavePrimaria(campo->Tabela);
        // The join puts the comparison between the names: for a key of A and B the condition
        // becomes "A" = ? and "B" = ?, with parameters in the order of the key.
        TnDados::TnColunaRemota remota{
            QString("select \"%1\" from \"%2\" where \"%3\" = ?").arg(campo->Origem, campo->Tabela, nomes.join("\" = ? and \""))};
        for (const QString &nome : nomes)
            if (const auto parte =
                    std::ranges::find_if(campos, [&](const auto &c) { return c->Tabela == campo->Tabela && c->Origem == nome; });
                parte != campos.end())
                remota.Chave.push_back((*parte)->coluna);
        // An incomplete key could fit several rows: if it has two columns and only one is among
        // the fields, 1 differs from 2 and no plan is made.
        if (!nomes.isEmpty() && qsizetype(remota.Chave.size()) == nomes.size())
            dados->ColunasRemotas[campo->coluna] = std::move(remota);
    }
}

// A remote cell holds only a position in dados->Remotos, where the key values of its row were kept
// at loading. They are the parameters of the statement planned for the column; if the row is no
// longer found, the result is an empty byte array.
Variant TnClientDataSet::Ler(int coluna, const TnCelula &celula) const
{
    if (celula.Nula || !celula.Texto.Remoto())
        return dados->Colunas[size_t(coluna)].ParaVariant(celula);
    TnSQLPreparado leitura = Conexao->Preparar(dados->ColunasRemotas.at(coluna).Comando);
    leitura.Params(dados->Remotos.at(size_t(celula.Texto.Identificacao())).Chave).Abrir();
    return leitura.Buscar() ? leitura.Valor().AsBytes() : QByteArray();
}

// KeyFields goes before the primary key of the first field's table. Names without a field are left
// out, so the list may be shorter than the key, or empty. With KeyFields empty there must be at
// least one field.
std::vector<TField *> TnClientDataSet::CamposDaChave() const
{
    std::vector<TField *> chave;
    const QStringList nomes = KeyFields.isEmpty() && !campos.front()->Tabela.isEmpty() ? Conexao->PegarChavePrimaria(campos.front()->Tabela)
                                                                                       : KeyFields.split(u';', Qt::SkipEmptyParts);
    for (const QString &nome : nomes)
        if (TField *campo = FindField(nome))
            chave.push_back(campo);
    return chave;
}

// The statement is prepared but not run: its column descriptions are enough to create the fields,
// and the dataset stays closed.
void TnClientDataSet::PrepararCampos()
{
    Exigir(!Active(), "O conjunto de dados já está aberto.");
    resultado = std::make_unique<TnSQLPreparado>(Conexao->Preparar(CommandText));
    CriarCampos();
    resultado.reset();
}

namespace {

/// Each long text is asked for by itself: a few rows are enough to begin with.
int Pacote(const TnClientDataSet &dados)
{
    // PacketRecords of 200 becomes 50 and 20 stays 20. A negative value passes through the minimum
    // and still means no limit to CarregarPacote.
    constexpr int ComTextosLongos = 50;
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (dados.Fields(i).DataType == ftMemo)
            return std::min(dados.PacketRecords, ComTextosLongos);
    return dados.PacketRecords;
}

}

void TnClientDataSet::Open()
{
    if (Active())
        return;
    if (BeforeOpen)
        BeforeOpen(*this);
    if (CommandText.isEmpty()) {
        CreateDataSet();
    } else {
        resultado = std::make_unique<TnSQLPreparado>(Conexao->Preparar(CommandText));
        try {
            // The database would read every row to find that none fits.
            const bool soColunas = NuncaTemLinhas(CommandText);
            if (!soColunas)
                resultado->Params(Params).Abrir();
            // This comes before the first packet, because CarregarPacote needs destinos and the
            // planned remote columns. For a statement that never has rows, the prepared one
            // already describes the columns.
            CriarCampos();
            if (soColunas)
                resultado.reset();
            // Inside a transaction all rows come at once: its end would cut the result off.
            if (resultado)
                CarregarPacote(PacketRecords < 0 || Conexao->InTransaction() ? -1 : Pacote(*this));
        } catch (...) {
            Desligar();
            throw;
        }
        Ligar();
    }
    First();
    if (AfterOpen)
        AfterOpen(*this);
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::DadosMudaram);
}

namespace {

/// One text that can't be deciphered must not keep the others from being read.
QString Decifrado(const QString &texto)
{
    try {
        return DeCripto(texto);
    } catch (const Exception &) {
        return texto;
    }
}

/// Rows that were read already, by their keys.
class TnJaLidas {
public:
    std::vector<TField *> Chave;

    void Contar(const auto &valor) { ++quantas[Texto(valor)]; }
    // Each hit uses up one of the rows counted: a key counted twice answers true, true and then
    // false. When nothing was counted, the key text isn't even built.
    bool Tem(const auto &valor) { return !quantas.empty() && quantas[Texto(valor)]-- > 0; }

private:
    QString Texto(const auto &valor) const
    {
        QString texto;
        // The zero character ends each part, so that the keys "1", "23" and "12", "3" give
        // different texts.
        for (const TField *campo : Chave)
            texto += valor(*campo).AsString() + QChar(0);
        return texto;
    }
    std::map<QString, int> quantas;
};

/// Whether a cell goes into the column as it comes.
bool MesmoFormato(const TnColunaBanco &de, const TnColunaMem &para)
{
    // The range test relies on the integer types standing together in TnFieldType, from ftSmallint
    // to ftLargeint. Between integers the width doesn't matter; otherwise type and scale must
    // agree, so a value with 2 decimals is converted for a column with 4.
    const auto inteiro = [](TnFieldType tipo) { return tipo >= ftSmallint && tipo <= ftLargeint; };
    return (para.Tipo() == de.Tipo && para.Escala() == de.Decimais) || (inteiro(para.Tipo()) && inteiro(de.Tipo));
}

}

// Stores up to limite rows, or the rest if it is negative, and drops resultado once the end is
// reached; from then on calls return false at once. The rows aren't entered in a filter's view
// here: the callers do that with IncluirNaVisao or RefazerVisao.
bool TnClientDataSet::CarregarPacote(int limite)
{
    if (!resultado)
        return false;
    TnJaLidas presentes;
    if (!resultado->Vigente()) { // a new connection knows nothing of the result: it is read again, to its end
        presentes.Chave = CamposDaChave();
        // Key fields that the statement doesn't bring have no value in the new rows, so they can't
        // take part in the comparison.
        std::erase_if(presentes.Chave, [&](const TField *campo) { return !std::ranges::count(destinos, campo->coluna); });
        resultado->Params(Params).Abrir();
        // Deleted rows are counted too; otherwise the second reading would bring them back.
        for (uint32_t outra = 0; outra < dados->Total(); ++outra)
            presentes.Contar([&](const TField &campo) { return Coluna(campo).Valor(outra); });
        limite = -1;
    }
    TnComando &comando = resultado->Comando();
    const auto &colunas = comando.Colunas();
    const auto &celulas = comando.Linha();
    // How a column is stored is settled once per packet, not again for each cell.
    std::vector<bool> direta(colunas.size()), cifrada(colunas.size());
    for (const auto &campo : campos)
        if (campo->Definicao.Criptografar)
            for (size_t i = 0; i < colunas.size(); ++i)
                cifrada[i] = cifrada[i] || destinos[i] == campo->coluna;
    for (size_t i = 0; i < colunas.size(); ++i)
        direta[i] = MesmoFormato(colunas[i], dados->Colunas[size_t(destinos[i])]);
    const auto binario = [&](size_t i) {
        const auto remota = dados->ColunasRemotas.find(destinos[i]);
        if (remota == dados->ColunasRemotas.end())
            return TnTextoCurto(comando.Valor(i).AsBytes());
        // The cell keeps only the position of this entry: with three entries already there, the
        // new one is number 3. The key values must be taken now, while the result still stands on
        // this row.
        auto &remoto = dados->Remotos.emplace_back(TnDados::TnValorRemoto{celulas[i].Numero});
        for (const int parte : remota->second.Chave)
            remoto.Chave.push_back(comando.Valor(size_t(std::ranges::find(destinos, parte) - destinos.begin())));
        return TnTextoCurto::NoBanco(int64_t(dados->Remotos.size()) - 1);
    };
    int lidas = 0;
    for (; limite < 0 || lidas < limite; ++lidas) {
        if (!resultado->Buscar()) {
            resultado.reset();
            break;
        }
        if (presentes.Tem(
                [&](const TField &campo) { return comando.Valor(size_t(std::ranges::find(destinos, campo.coluna) - destinos.begin())); }))
            continue;
        const uint32_t nova = dados->CarregarLinha();
        for (size_t i = 0; i < colunas.size(); ++i) {
            const TnCelulaBanco &celula = celulas[i];
            if (celula.Nula)
                continue;
            TnColunaMem &destino = dados->Colunas[size_t(destinos[i])];
            // Enciphered columns are tested first: their text may have the column's own format and
            // would otherwise be stored undeciphered.
            if (cifrada[i])
                destino.Gravar(nova, TnColunaMem::Converter(destino.Tipo(), destino.Escala(), 0, Decifrado(comando.Valor(i).AsString())));
            else if (!direta[i])
                destino.Gravar(nova, TnColunaMem::Converter(destino.Tipo(), destino.Escala(), 0, comando.Valor(i)));
            else if (colunas[i].Tipo == ftBlob && !celula.Texto.data())
                destino.GravarTexto(nova, binario(i));
            else if (destino.EhTexto())
                destino.GravarTexto(nova, TnTextoCurto(celula.Texto));
            else
                destino.GravarNumero(nova, celula.Numero);
        }
    }
    // Needed after the last row: CarregarLinha is called for each row, and the rows are included
    // together only here.
    dados->IncluirCarregadas();
    return lidas > 0;
}

bool TnClientDataSet::GetNextPacket()
{
    // The total before loading is the number of the first new row, so that IncluirNaVisao can tell
    // the new rows from the old ones.
    const uint32_t primeira = dados->Total();
    const bool vieram = CarregarPacote(Pacote(*this));
    if (vieram) {
        IncluirNaVisao(primeira);
        Avisar(&TnObservadorDados::DadosMudaram);
    }
    return vieram;
}

void TnClientDataSet::FetchAll()
{
    const uint32_t primeira = dados->Total();
    if (resultado && CarregarPacote(-1)) {
        IncluirNaVisao(primeira);
        Avisar(&TnObservadorDados::DadosMudaram);
    }
}

void TnClientDataSet::Close()
{
    if (!Active())
        return;
    if (Editando())
        Cancel();
    if (BeforeClose)
        BeforeClose(*this);
    if (dados->Cursores().size() > 1) {
        // Other cursors go on with the rows.
        dados->Desregistrar(this);
        // The new data gets the same columns without rows, so the column numbers in the fields
        // remain valid while the other cursors keep the old object.
        auto proprios = std::make_shared<TnDados>();
        for (const TnColunaMem &coluna : dados->Colunas)
            proprios->Colunas.emplace_back(coluna.Tipo(), coluna.Escala());
        dados = std::move(proprios);
        dados->Registrar(this);
        indice = dados->Indice({});
        // No list has this version, so range and position are worked out anew for the new data.
        versaoFaixa = versaoPosicao = UINT64_MAX;
    }
    Desligar();
    if (AfterClose)
        AfterClose(*this);
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::Refresh()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    if (CommandText.isEmpty())
        return;
    const std::vector<TField *> chave = CamposDaChave();
    // The key of the current row is read before Desligar, since afterwards the row can no longer
    // be asked for it.
    VariantList valores;
    for (const TField *campo : chave)
        valores.push_back(campo->AsVariant());
    const int numero = RecNo();

    // The rows are read before the old ones go: after a failed refresh everything is still there.
    auto novo = std::make_unique<TnSQLPreparado>(Conexao->Preparar(CommandText));
    const bool soColunas = NuncaTemLinhas(CommandText);
    if (!soColunas)
        novo->Params(Params).Abrir();
    const bool eraFiltrado = filtrado;
    const auto inicio = faixaInicio, fim = faixaFim;
    const bool tinhaFaixa = comFaixa;
    Desligar();
    resultado = std::move(novo);
    CriarCampos();
    if (soColunas)
        resultado.reset();
    else
        CarregarPacote(PacketRecords < 0 || Conexao->InTransaction() ? -1 : std::max(PacketRecords, numero));
    Ligar();
    // Range and filter are put back before RefazerVisao, which builds the view from them. The
    // search for the old row below then sees only rows that are visible.
    faixaInicio = inicio;
    faixaFim = fim;
    comFaixa = tinhaFaixa;
    filtrado = eraFiltrado;
    RefazerVisao();
    bool achou = false;
    if (!chave.empty() && numero > 0) {
        const auto celulas = Chave(chave, valores);
        for (size_t i = 0; i < Visiveis() && !achou; ++i) {
            const uint32_t outra = LinhaEm(i);
            achou = std::ranges::equal(
                chave, celulas, [&](const TField *campo, const TnCelula &celula) { return Coluna(*campo).Comparar(outra, celula) == 0; });
            if (achou)
                IrPara(outra);
        }
    }
    // When the key is gone, the cursor keeps its place by number: row 5 is position 4, and a
    // number of 0 also gives position 0. Reposicionar limits it to the last row.
    if (!achou)
        Reposicionar(size_t(std::max(numero, 1) - 1));
    Sincronizar();
    if (AfterRefresh)
        AfterRefresh(*this);
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::DadosMudaram);
}
