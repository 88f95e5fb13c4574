using Engine;

/// <summary>Hangs, and swings a little in the draught.</summary>
public sealed class Sways : Component
{
    public float degrees = 2,
        seconds = 4;

    protected override void Update() =>
        Object.LocalAngle = degrees * MathF.Sin((float)(Clock.RealTime / seconds % 1) * MathF.Tau);
}
