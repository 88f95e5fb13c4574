using Engine;

/// <summary>Says that the connection is lost. Its only button begins again at the title.</summary>
public sealed class InternetDisconnectPopupUI : PopupUI
{
    public required Button confirmButton;

    bool _wired,
        _restarting;
    string _reason = "";

    public void ShowDisconnect(string reason)
    {
        _reason = reason;
        InitializeIfNeeded();
        Open();
    }

    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        if (_wired)
            return;
        _wired = true;
        confirmButton.Authored += OnConfirmRestart;
    }

    void OnConfirmRestart()
    {
        if (_restarting)
            return;
        _restarting = true;
        confirmButton.isPressable = false;
        ConnectionNotices.RestartToTitle(_reason);
    }
}
