using System.Numerics;

/// <summary>One area that an attack opens: where, which way, and what is seen of it.</summary>
public readonly record struct HitArea(AttackData Data, Vector3 Place, Vector3 Direction, int HitWaveSerial)
{
    /// <summary>Degrees against the clock, as the angle of what is seen.</summary>
    public float Angle { get; init; }
    public float VisualAngle { get; init; }

    /// <summary>Where the effects appear, if not in its middle.</summary>
    public Vector3? VisualPlace { get; init; }
    public bool IsSeen { get; init; }

    public IReadOnlyList<AttackModifier>? OneTimeModifiers { get; init; }
    public IDamageable? Excluded { get; init; }

    /// <summary>One of the areas that follow the first one by themselves.</summary>
    public bool IsRepeat { get; init; }
}
