#pragma once
#include <QWidget>

/// What is seen while a program starts: its name, what belongs to it, and what is being done.
class TnFrmSplashMirvane : public QWidget {
public:
    TnFrmSplashMirvane();

    virtual QString GetAppName() const;
    /// Further lines below the name.
    virtual QStringList GetListaSplashItens() const { return {}; }
    void MostrarTexto(const QString &texto);

protected:
    void paintEvent(QPaintEvent *evento) override;

private:
    QString andamento;
};

/// The splash of the program that runs SQL commands.
class TnFrmSQLSplash : public TnFrmSplashMirvane {
public:
    TnFrmSQLSplash();
    QString GetAppName() const override;
    QStringList GetListaSplashItens() const override;
};
