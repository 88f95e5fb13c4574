/*
 * Holds the caller's callback from opening until dismissal, then runs it once, whichever way the
 * popup goes.
 */
using Engine;

/// <summary>One message and a button to go on.</summary>
public sealed class TutorialPopupUI : PopupUI
{
    public required Text messageText;
    public required Button nextButton;

    Action? _onClose;

    public void Open(string message, Action? onClose) =>
        OpenWith(() => (messageText.Value, _onClose) = (message, onClose));

    protected override void Created()
    {
        base.Created();
        nextButton.Authored += Close;
    }

    protected override void Dismissed()
    {
        Action? told = _onClose;
        // Cleared before the call, because the callback may reopen this popup and store a new one.
        _onClose = null;
        told?.Invoke();
    }
}
