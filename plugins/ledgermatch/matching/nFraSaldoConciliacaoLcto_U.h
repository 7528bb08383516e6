/*
 * Lays out a panel with account and period on top, captions below them, and the contra account
 * with its amounts on the last row. It computes nothing; its labels and edits are public so that
 * the owner can set their texts.
 */
#pragma once
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>

namespace nFraSaldoConciliacaoLcto_U {

/// An account's four balances in a period, for reading only. The form that places it fills it in.
class TnFraSaldoConciliacaoLcto : public QWidget {
public:
    explicit TnFraSaldoConciliacaoLcto(QWidget *pai = nullptr) : QWidget(pai)
    {
        auto *grade = new QGridLayout(this);
        grade->setColumnStretch(0, 1);
        grade->addWidget(nLabelContaCtb, 0, 0, 1, 3);
        grade->addWidget(nLabelPeriodo, 0, 3, 1, 2, Qt::AlignRight);
        grade->addWidget(nLabelContaCtbContra, 2, 0);
        const std::pair<const char *, QLineEdit *> saldos[] = {
            {"Saldo Anterior", nEditSaldoAnt}, {"Débitos", nEditDebitos}, {"Créditos", nEditCreditos}, {"Saldo Atual", nEditSaldoAtual}};
        for (int coluna = 0; const auto &[legenda, valor] : saldos) {
            valor->setReadOnly(true);
            valor->setFocusPolicy(Qt::NoFocus);
            valor->setAlignment(Qt::AlignRight);
            valor->setFixedWidth(110);
            // The column goes up before the caption is placed, so caption and amount share columns
            // 1 to 4 and column 0 stays free for the contra account.
            grade->addWidget(new QLabel(legenda), 1, ++coluna, Qt::AlignRight);
            grade->addWidget(valor, 2, coluna);
        }
    }

    QLabel *const nLabelContaCtb = new QLabel, *const nLabelPeriodo = new QLabel, *const nLabelContaCtbContra = new QLabel;
    QLineEdit *const nEditSaldoAnt = new QLineEdit, *const nEditDebitos = new QLineEdit, *const nEditCreditos = new QLineEdit,
                     *const nEditSaldoAtual = new QLineEdit;
};

}
