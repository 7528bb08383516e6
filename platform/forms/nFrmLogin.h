#pragma once
#include "nFrmDlg.h"

class QLabel;
class QLineEdit;

/// Asks who works here. The first start of a new database asks for the administrator's password instead.
class TnFrmLogin : public TnFrmDlg {
public:
    TnFrmLogin();

private:
    void Entrar();
    void Esperar(int segundos);

    const bool primeiraSenha;
    QLineEdit *login, *senha, *confirmacao;
    QLabel *aviso;
    int recusas = 0;
};
