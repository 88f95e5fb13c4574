using Engine;

/// <summary>Whatever can be hit.</summary>
public interface IDamageable : ILiving
{
    bool IsHittable { get; }
    bool IsImmortal { get; }

    /// <summary>Hit points for characters.</summary>
    float CurrentDurability { get; }
    float MaxDurability { get; }

    SceneObject Object { get; }
    Faction Faction { get; }
    DamageTaken TakeDamage(DamageInfo info);
}

/// <summary>What one hit took: nothing when it was refused or blocked.</summary>
public readonly record struct DamageTaken(int Durability, int Shield = 0);

public enum Faction
{
    Player = 0,
    Enemy = 1,

    /// <summary>Can be hit by both sides.</summary>
    Neutral = 2,
}
