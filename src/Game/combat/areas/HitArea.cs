using System.Numerics;

/// <summary>One area that an attack opens: where it is, which way its hits push, and what is seen of it.</summary>
public readonly record struct HitArea(AttackData Data, Vector3 Place, Vector3 Direction, int HitWaveSerial)
{
    /// <summary>In degrees, counterclockwise, like <see cref="VisualAngle"/>.</summary>
    public float Angle { get; init; }
    public float VisualAngle { get; init; }

    /// <summary>Where the effects appear, if not in the middle of the area.</summary>
    public Vector3? VisualPlace { get; init; }
    public bool IsSeen { get; init; }

    public IReadOnlyList<AttackModifier>? OneTimeModifiers { get; init; }
    public IDamageable? Excluded { get; init; }

    /// <summary>An automatic repetition of an earlier area. It causes no further ones.</summary>
    public bool IsRepeat { get; init; }
}
