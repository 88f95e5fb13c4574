/*
 * Shows a hero's illustration in the given look by switching its own object on, and hides it again
 * when the close button is pressed.
 */
using Engine;

/// <summary>A hero as large as the window allows.</summary>
public sealed class CharacterIllustPopup : Component
{
    public required Image characterIllustImage;
    public required Button closeButton;

    public void Show(PlayerData hero, int skin)
    {
        characterIllustImage.picture = hero.GetIllustration(skin);
        Object.IsOn = true;
        EarlyPresses.KeepFrom(closeButton);
    }

    public void Close() => Object.IsOn = false;

    protected override void Created() => closeButton.Clicked += Close;
}
