using System.Numerics;
using Engine;

/// <summary>Keeps turning a thing. Around x and y it flips like a spinning coin.</summary>
public sealed class Rotator : Component
{
    /// <summary>In degrees per second, around each axis.</summary>
    public Vector3 rotationSpeed;

    Vector2 _scale,
        _turned;

    bool IsFlipping => rotationSpeed.X != 0 || rotationSpeed.Y != 0;

    protected override void Enabled() => (_scale, _turned) = (Object.LocalScale, default);

    protected override void Disabled()
    {
        if (IsFlipping)
            Object.LocalScale = _scale;
    }

    protected override void Update()
    {
        Object.LocalAngle += rotationSpeed.Z * Clock.Delta;
        if (!IsFlipping)
            return;
        _turned += new Vector2(rotationSpeed.X, rotationSpeed.Y) * (Clock.Delta * MathF.PI / 180);
        Object.LocalScale = _scale * new Vector2(MathF.Cos(_turned.Y), MathF.Cos(_turned.X));
    }
}
