using System.Collections;
using Engine;

/// <summary>Whenever a charge ends without the skill, the warrior blocks all hits for a moment.</summary>
public sealed partial class PlayerWarrior
{
    public const float DefaultParringTimeSeconds = 0.15f;
    public static readonly Color ParryLightingColor = new(1, 198 / 255f, 0);

    /// <summary>Seen on each parry.</summary>
    public required Template defendeEffect;
    public required AttackData breakthrough5ParryAttack;

    /// <summary>In seconds; 0 for <see cref="DefaultParringTimeSeconds"/>.</summary>
    public float parringTime;

    /// <summary>A fraction that the last breakthrough adds to it.</summary>
    public float breakthrough5LongerParry;

    Routine? _parry;

    public bool IsParrying { get; private set; }

    protected override Color Rim => IsParrying ? ParryLightingColor : base.Rim;

    float ParrySeconds => parringTime > 0 ? parringTime : DefaultParringTimeSeconds;

    public override void CancelCasting()
    {
        base.CancelCasting();
        Parry();
    }

    /// <summary>He parries also if he was too busy to begin the charge.</summary>
    public override void FizzleOut()
    {
        base.FizzleOut();
        Parry();
    }

    public bool HandleParryBeforeDamageTaken(DamageInfo info)
    {
        if (!IsParrying)
            return false;
        Pool.Get(defendeEffect, Object.Position);
        if (BreakthroughLevel >= 5)
            AttackSystem.GenerateAttack(breakthrough5ParryAttack, this);
        HealthSystem.NotifyBlocked(info);
        return true;
    }

    protected override bool IsOwnBlow(AttackData? attack) =>
        base.IsOwnBlow(attack) || attack == breakthrough5ParryAttack;

    protected override void Destroyed()
    {
        HealthSystem.OnBeforeDamageTaken -= HandleParryBeforeDamageTaken;
        base.Destroyed();
    }

    void ListenForParries()
    {
        HealthSystem.OnBeforeDamageTaken -= HandleParryBeforeDamageTaken;
        HealthSystem.OnBeforeDamageTaken += HandleParryBeforeDamageTaken;
    }

    void Parry()
    {
        if (!IsActive || IsDie || BreakthroughLevel < 1)
            return;
        // Only one parry at a time, or the end of the last one would end this one early.
        _parry?.Stop();
        _parry = Run(Co_Parry());
    }

    IEnumerator Co_Parry()
    {
        IsParrying = true;
        try
        {
            yield return Wait.Seconds(ParrySeconds * (BreakthroughLevel >= 5 ? 1 + breakthrough5LongerParry : 1));
        }
        finally
        {
            IsParrying = false;
        }
    }
}
