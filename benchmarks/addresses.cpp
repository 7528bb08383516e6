// A street is looked for among 100,000 addresses, whose names stand in other tables; prints each step and its milliseconds.
// Links: platform_forms
// Opens: realtydict realtyaddress
#include "medir.h"
#include "nBancoNovo.h"
#include "nDBGrid.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFrmConsulta.h"
#include <QApplication>
#include <QLineEdit>

namespace {

constexpr int Enderecos = 100'000, Logradouros = 20'000;

// Fills the tables in one transaction, the referenced ones before ENDERECO. Every value follows
// from the row number, so each run gives the same rows and Procurar can expect an exact count.
void CriarEnderecos()
{
    // Prepares the statement once and runs it for rows 1 to linhas; valores turns a row number
    // into that row's parameters.
    const auto incluir = [](const char *sql, int linhas, const auto &valores) {
        TnSQLPreparado insercao = nDMConexao.Preparar(QString(sql));
        for (int i = 1; i <= linhas; ++i)
            insercao.Params(valores(i)).Executar();
    };
    nDMConexao.StartTransaction();
    incluir("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) values ('SC', :A, :B, :C)", 50,
            [](int i) { return VariantList{i, i, QString("Cidade %1").arg(i)}; });
    incluir("insert into BAIRRO values (:A, :B)", 3000, [](int i) { return VariantList{i, QString("Bairro %1").arg(i)}; });
    incluir("update or insert into TIPOLOGRADORO values (:A, :B)", 10, [](int i) { return VariantList{i, QString("Tipo %1").arg(i)}; });
    // Streets with a number divisible by 7 are called Antônio, 2,857 of the 20,000; the others are
    // Servidão.
    incluir("insert into LOGRADORO values (:A, :B)", Logradouros,
            [](int i) { return VariantList{i, QString("%1 São João %2").arg(i % 7 ? "Servidão" : "Antônio").arg(i)}; });
    incluir("insert into ENDERECO values (:A, :B, :C, :D, :E, :F, null, null)", Enderecos, [](int i) {
        // 7919 shares no factor with 20,000, so the 100,000 addresses reach each street exactly
        // five times, in scattered order: address 1 gets street 7920, address 2 street 15839.
        return VariantList{i,
                           i % 50 + 1,
                           i % 3000 + 1,
                           i % 10 + 1,
                           int(i * 7919LL % Logradouros) + 1,
                           QString("89.%1-000").arg(i % 1000, 3, 10, QChar(u'0'))};
    });
    nDMConexao.Commit();
}

void Procurar()
{
    const auto consulta = CriarDMNovo<TnDMClientDataSet>("TnMobDCENDERECO");
    std::unique_ptr<TnFrmVisual> form;
    // Delivers the posted events and then repaints at once, so that the drawing falls within the
    // step being timed instead of waiting for the event loop.
    const auto pintar = [&] {
        QCoreApplication::sendPostedEvents();
        form->repaint();
        form->findChild<TnDBGrid *>()->viewport()->repaint();
    };
    Medir("open 100000 addresses, first ones shown", [&] {
        form = CriarFrm(*consulta);
        form->resize(1366, 700);
        form->show();
        form->Iniciar();
        pintar();
    });
    // Rows arrive through the event loop, so it is kept turning until the grid's model holds all
    // 100,000.
    Medir("the rest of the rows", [&] {
        while (form->findChild<TnDBGrid *>()->model()->rowCount() < Enderecos)
            QCoreApplication::processEvents();
    });
    const auto &buscas = static_cast<TnFrmConsulta &>(*form).Buscas();
    const auto rua = std::ranges::find_if(buscas, [](const TnFraBusca *busca) { return busca->Campo.FieldName == "NOMELOGRADORO"; });
    // Written without capital or accent, while the table has Antônio; the count at the end holds
    // only if the search disregards both.
    const QString nome = "antonio";
    const auto digitar = [&](qsizetype letras) {
        (*rua)->Edit->setText(nome.left(letras));
        pintar();
    };
    Medir("the first letter of a street", [&] { digitar(1); });
    Medir("six more letters", [&] {
        for (qsizetype i = 2; i <= nome.size(); ++i)
            digitar(i);
    });
    // Without this the count might cover only the rows fetched so far.
    consulta->nClientDataSet.FetchAll();
    // 2,857 streets called Antônio with five addresses each make 14,285.
    if (const int achados = consulta->nClientDataSet.RecordCount(); achados != 14285)
        throw Exception(QString("Resultado errado: %1 achados").arg(achados));
}

}

int main(int quantos, char **argumentos)
{
    QApplication programa(quantos, argumentos);
    Estilo::Aplicar(programa);
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        for (const char *pacote : {"realtydict", "realtyaddress"})
            AbrirPacote(QString(pacote));
        CriarEnderecos();
        Procurar();
    });
}
