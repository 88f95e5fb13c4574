using Engine;

/// <summary>Swings its object a little to and fro, like a sign that hangs in the wind.</summary>
public sealed class Sways : Component
{
    public float degrees = 2,
        seconds = 4;

    protected override void Update() =>
        Object.LocalAngle = degrees * MathF.Sin((float)(Clock.RealTime / seconds % 1) * MathF.Tau);
}
