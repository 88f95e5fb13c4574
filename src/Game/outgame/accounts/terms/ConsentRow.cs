using Engine;

namespace OutGame.Boot;

/// <summary>One thing that the player may agree to.</summary>
public sealed class ConsentRow : Component
{
    public required Button checkboxButton;

    /// <summary>To the page where he can read it, if there is one.</summary>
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

    /// <summary>Here is something to tick.</summary>
    public void Nod()
    {
        const float NodSeconds = 0.35f,
            SwellBy = 0.15f;
        Game.Tweens.Kill(checkboxButton);
        Game.Tweens.Run(checkboxButton, NodSeconds, part =>
                checkboxButton.Object.LocalScale = new(1 + SwellBy * MathF.Sin(MathF.PI * part))
            )
            .With(Ease.Linear)
            .InRealTime();
    }

    protected override void Created() => checkboxButton.Clicked += () => IsChecked = !IsChecked;
}
