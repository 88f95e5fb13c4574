/// <summary>One number for how strong a hero is. Game and server must count alike.</summary>
public readonly record struct CombatPower
{
    public float Attack { get; init; }
    public float Hp { get; init; }
    public float Shield { get; init; }

    /// <summary>Times the plain damage.</summary>
    public float CriticalDamage { get; init; }

    /// <summary>From 0 to 1.</summary>
    public float CriticalChance { get; init; }

    /// <summary>0.1 for a tenth more than usual, as in the next three.</summary>
    public float AttackSpeed { get; init; }
    public float MoveSpeed { get; init; }
    public float ChargeSpeed { get; init; }
    public float Damage { get; init; }

    /// <summary>0.1 for a tenth of his health.</summary>
    public float MoreShield { get; init; }

    public float Total => OfBlows + OfHealth;

    /// <summary>What he can deal out.</summary>
    public float OfBlows =>
        (1 + 0.7f * AttackSpeed + 0.3f * MoveSpeed)
        * Attack
        * (1 + 0.5f * ChargeSpeed)
        * (1 + (CriticalDamage - 1) * CriticalChance)
        * (1 + Damage);

    /// <summary>What he can take.</summary>
    public float OfHealth => Hp > 0 ? Hp * (Shield / Hp + MoreShield + 1) : 0;
}
