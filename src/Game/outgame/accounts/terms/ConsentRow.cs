using Engine;

namespace OutGame.Boot;

/// <summary>One thing that the player agrees to, with a page where he can read it.</summary>
public sealed class ConsentRow : Component
{
    public required Button checkboxButton, linkButton;
    public required Box checkedMark;

    public event Action? Changed;

    public bool IsChecked
    {
        get => checkedMark.Object.IsOn;
        set
        {
            checkedMark.Object.IsOn = value;
            Changed?.Invoke();
        }
    }

    protected override void Created() => checkboxButton.Clicked += () => IsChecked = !IsChecked;
}
