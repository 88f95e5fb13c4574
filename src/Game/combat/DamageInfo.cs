using System.Numerics;
using Engine;

/// <summary>One hit. It is a struct, so everybody who hears of a hit gets a copy and can't change it.</summary>
public struct DamageInfo
{
    /// <summary>The amount of a hit that shall kill, whatever health is left. It measures no strength.</summary>
    public const int Deadly = 999_999;

    public int DamageAmount { get; set; }
    public SceneObject? Attacker { get; set; }
    public GridEntity? Target { get; set; }
    public bool IsCritical { get; set; }
    public Vector3 HitPoint { get; set; }

    /// <summary>From the attacker to the target, of length 1.</summary>
    public Vector3 IncomingDirection { get; set; }

    /// <summary>The hit came from some direction, unlike the lasting damage of poison or fire.</summary>
    public readonly bool IsBlow =>
        IncomingDirection != default && AttackData is not { applyDebuffDotDamageMultiplier: true };

    /// <summary>The hit leaves one health.</summary>
    public bool SparesLife { get; set; }
    public bool DestroyWall { get; set; }

    /// <summary>Zero when no area was hit.</summary>
    public Vector3 AttackCenterPosition { get; set; }

    /// <summary>Only tells listeners about it: the damage already includes the bonus.</summary>
    public bool IsAreaCenterHit { get; set; }

    // Filled in after the hit, when it is known what the target has lost.
    public int DamageToShield { get; set; }
    public int DamageToHealth { get; set; }
    public readonly int Taken => DamageToShield + DamageToHealth;

    /// <summary>What would have been taken from a target with endless health.</summary>
    public int IntendedDamageToHealth { get; set; }

    public bool IsPlayerNormalAttack { get; set; }
    public bool IsPlayerSkillAttack { get; set; }
    public bool IsFromTrap { get; set; }
    public AttackData? AttackData { get; set; }

    /// <summary>Numbers the use of the attack to which this hit belongs; below 1 if there is none.</summary>
    public int HitWaveSerial { get; set; }
}
