using Engine;

namespace OutGame.Boot;

/// <summary>
/// Says why the game doesn't start. It may have a button to go on, and one back to the last question.
/// </summary>
public sealed class BootStatusPanel : Component
{
    public const string BootStringTable = "OxStringTable";

    public required Text titleText,
        messageText,
        primaryButtonLabel;
    public required Button primaryButton;
    public required Button back;

    Action? _onPrimary,
        _onBack;

    /// <param name="onPrimary">What the button does. Null hides it.</param>
    public void Show(BootText title, BootText message, BootText button, Action? onPrimary)
    {
        _onPrimary = onPrimary;
        titleText.Object.IsOn = !string.IsNullOrWhiteSpace(title.Text);
        titleText.Value = $"{title}";
        messageText.Value = $"{message}";
        primaryButtonLabel.Value = $"{button}";
        primaryButton.Object.IsOn = onPrimary is not null;
        back.Object.IsOn = false;
        Object.IsOn = true;
    }

    /// <summary>Must follow <see cref="Show"/>, which hides the way back.</summary>
    public void OfferBack(Action onBack)
    {
        _onBack = onBack;
        back.Object.IsOn = true;
    }

    public void Hide()
    {
        _onPrimary = null;
        _onBack = null;
        Object.IsOn = false;
    }

    protected override void Created()
    {
        // The buttons may be pressed before the panel has been given anything to show.
        primaryButton.Clicked += () => _onPrimary?.Invoke();
        back.Clicked += () => _onBack?.Invoke();
    }
}
