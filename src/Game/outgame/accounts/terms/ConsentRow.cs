using Engine;

namespace OutGame.Boot;

/// <summary>One thing that the player may agree to.</summary>
public sealed class ConsentRow : Component
{
    public required Button checkboxButton;

    /// <summary>Opens the page with the terms, if there is one.</summary>
    public Button? linkButton;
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

    /// <summary>Moves the checkbox, to show that it has to be ticked.</summary>
    public void Nod()
    {
        const float NodSeconds = 0.35f,
            SwellBy = 0.15f;
        Game.Tweens.Kill(checkboxButton);
        checkboxButton.Swell(SwellBy, NodSeconds).InRealTime();
    }

    protected override void Created() => checkboxButton.Clicked += () => IsChecked = !IsChecked;
}
