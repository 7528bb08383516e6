#include "nFrmSelecao.h"
#include "nDMSelecao.h"
#include "nEstilo.h"
#include <QDialog>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>
#include <QToolBar>
#include <QVBoxLayout>

TnFrmSelecao::TnFrmSelecao(TnDM &modulo) : TnFrmVisual(modulo)
{
    Barra()->hide();
    auto *linhas = new QFormLayout;
    linhas->setHorizontalSpacing(Estilo::Margem);
    TnClientDataSet &dados = static_cast<TnDMSelecao &>(modulo).Dados();
    for (int i = 0; i < dados.FieldCount(); ++i) {
        auto *linha = new QLineEdit(dados.Fields(i).Text(false));
        linhas->addRow(dados.Fields(i).Caption(), linha);
        campos.push_back({&dados.Fields(i), linha});
    }
    Corpo()->addLayout(linhas);
    auto *botoes = new QHBoxLayout;
    botoes->addStretch();
    auto *ok = new QPushButton(QStringLiteral("Ok")), *cancelar = new QPushButton(QStringLiteral("Cancelar"));
    ok->setDefault(true);
    botoes->addWidget(ok);
    botoes->addWidget(cancelar);
    Corpo()->addLayout(botoes);
    connect(ok, &QPushButton::clicked, this, [this] { Executar([this] { Confirmar(); }); });
    connect(cancelar, &QPushButton::clicked, this, [this] { static_cast<QDialog *>(window())->reject(); });
}

void TnFrmSelecao::Iniciar()
{
    campos.front().second->setFocus();
}

void TnFrmSelecao::Confirmar()
{
    for (const auto &[campo, linha] : campos)
        campo->SetText(linha->text());
    static_cast<TnDMSelecao &>(Modulo()).Confirmar();
    AoFechar();
}
