namespace Engine;

/// <summary>How a tween moves: In is slow first, Out is slow last.</summary>
public enum Ease
{
    Linear,

    /// <summary>Slow at both ends, and cheap: for what moves by itself, step by step.</summary>
    Soft,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InBack,
    OutBack,
    InOutBack,
}

public static class EaseExtensions
{
    const float Overshoot = 1.70158f;

    /// <summary>The way covered after a part of the time, both from 0 to 1. Back curves go a little beyond.</summary>
    public static float At(this Ease ease, float part) =>
        ease switch
        {
            Ease.Linear => part,
            Ease.Soft => part * part * (3 - 2 * part),
            Ease.InSine => 1 - MathF.Cos(part * MathF.PI / 2),
            Ease.OutSine => MathF.Sin(part * MathF.PI / 2),
            Ease.InOutSine => (1 - MathF.Cos(part * MathF.PI)) / 2,
            Ease.InQuad => part * part,
            Ease.InCubic => part * part * part,
            Ease.InQuart => part * part * part * part,
            Ease.InBack => part * part * ((Overshoot + 1) * part - Overshoot),
            Ease.OutQuad => 1 - Ease.InQuad.At(1 - part),
            Ease.OutCubic => 1 - Ease.InCubic.At(1 - part),
            Ease.OutQuart => 1 - Ease.InQuart.At(1 - part),
            Ease.OutBack => 1 - Ease.InBack.At(1 - part),
            Ease.InOutQuad => Both(Ease.InQuad, part),
            Ease.InOutCubic => Both(Ease.InCubic, part),
            Ease.InOutQuart => Both(Ease.InQuart, part),
            Ease.InOutBack => Both(Ease.InBack, part),
            _ => throw new ArgumentOutOfRangeException(nameof(ease), ease, null),
        };

    static float Both(Ease half, float part) => part < 0.5f ? half.At(part * 2) / 2 : 1 - half.At(2 - part * 2) / 2;
}
