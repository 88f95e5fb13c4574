using Engine;

/// <summary>One of the five lamps before the stage. It burns once its breakthrough is reached.</summary>
public sealed class HeroLamp : Component
{
    const float JumpSeconds = 0.3f,
        JumpScale = 1.35f;

    public required Image lamp;
    public required Box glow;
    public required Picture lit,
        next,
        dark;

    /// <summary>Pressed to read what the lamp gives.</summary>
    public required Button button;

    public void Show(bool isLit, bool isNext)
    {
        lamp.picture =
            isLit ? lit
            : isNext ? next
            : dark;
        glow.Object.IsOn = isLit;
    }

    /// <summary>Lets the flame jump up.</summary>
    public void Light()
    {
        Show(isLit: true, isNext: false);
        Object.LocalScale = new(JumpScale);
        Object.ScaleTo(1, JumpSeconds).With(Ease.OutBack).InRealTime();
    }
}
