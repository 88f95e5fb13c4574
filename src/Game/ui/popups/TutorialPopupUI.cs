using Engine;

/// <summary>One message and a button to go on.</summary>
public sealed class TutorialPopupUI : PopupUI
{
    public required Text messageText;
    public required Button nextButton;

    string _currentMessage = "";
    Action? _onCloseCallback;

    public void Open(string message, Action? onClose)
    {
        (_currentMessage, _onCloseCallback) = (message, onClose);
        Open();
    }

    protected override void Created()
    {
        base.Created();
        nextButton.Authored += Close;
    }

    protected override void OnOpen() => messageText.Value = _currentMessage;

    protected override void Dismissed()
    {
        Action? told = _onCloseCallback;
        _onCloseCallback = null;
        told?.Invoke();
    }
}
