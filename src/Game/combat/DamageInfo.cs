using System.Numerics;
using Engine;

/// <summary>One hit. It is a value: whoever is told of it has a copy and can't change the hit.</summary>
public struct DamageInfo
{
    public int DamageAmount { get; set; }
    public SceneObject? Attacker { get; set; }
    public GridEntity? Target { get; set; }
    public bool IsCritical { get; set; }
    public Vector3 HitPoint { get; set; }

    /// <summary>From the attacker to the target, of length 1.</summary>
    public Vector3 IncomingDirection { get; set; }

    /// <summary>The hit came from somewhere, unlike poison and fire that go on hurting.</summary>
    public readonly bool IsBlow =>
        IncomingDirection != default && AttackData is not { applyDebuffDotDamageMultiplier: true };

    public bool DestroyWall { get; set; }

    /// <summary>Zero when no area was hit.</summary>
    public Vector3 AttackCenterPosition { get; set; }

    /// <summary>For those who are told of the hit: its damage counts it already.</summary>
    public bool IsAreaCenterHit { get; set; }

    // What the hit really took is known only after it.
    public int DamageToShield { get; set; }
    public int DamageToHealth { get; set; }
    public readonly int Taken => DamageToShield + DamageToHealth;

    /// <summary>What would have been taken from a target with endless health.</summary>
    public int IntendedDamageToHealth { get; set; }

    public bool IsPlayerNormalAttack { get; set; }
    public bool IsPlayerSkillAttack { get; set; }
    public bool IsFromTrap { get; set; }
    public AttackData? AttackData { get; set; }

    /// <summary>Below 1 for what belongs to no wave of an attack.</summary>
    public int HitWaveSerial { get; set; }
}
