using Engine;

/// <summary>Says that the connection is lost. Its only button begins again at the title.</summary>
public sealed class InternetDisconnectPopupUI : PopupUI
{
    public required Button confirmButton;

    string _reason = "";

    public void ShowDisconnect(string reason)
    {
        _reason = reason;
        Open();
    }

    protected override void Created()
    {
        base.Created();
        confirmButton.Authored += OnConfirmRestart;
    }

    void OnConfirmRestart()
    {
        confirmButton.isPressable = false;
        ConnectionNotices.RestartToTitle(_reason);
    }
}
