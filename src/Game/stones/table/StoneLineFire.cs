using Engine;

/// <summary>Lets a new line appear in a burst of fire. A rare one keeps its glow.</summary>
public sealed class StoneLineFire : Component
{
    const float Seconds = 0.35f;

    public required Group group;
    public required Image flash;
    public required SceneObject glow;

    /// <summary>Hides the line until <see cref="Burn"/> is called.</summary>
    public void Hide()
    {
        Rest();
        group.alpha = 0;
    }

    public void Burn(bool isRare)
    {
        Rest();
        glow.IsOn = isRare;
        Game.Tweens.Run(this, Seconds, part =>
            (group.burnt, flash.tint) = (1 - part, flash.tint.WithAlpha(isRare ? 1 - part : 0))
        );
    }

    public void Rest()
    {
        Game.Tweens.Kill(this);
        group.alpha = 1;
        group.burnt = 0;
        flash.tint = flash.tint.WithAlpha(0);
        glow.IsOn = false;
    }

    protected override void Disabled() => Rest();
}
