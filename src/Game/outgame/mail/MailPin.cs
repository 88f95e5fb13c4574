/// <summary>The red dot on the way to the mailbox: some letter is still closed.</summary>
public sealed class MailPin
{
    public event Action? Changed;

    public bool IsShown { get; private set; }

    public void Show(bool isShown)
    {
        if (IsShown == isShown) return;
        IsShown = isShown;
        Changed?.Invoke();
    }
}
