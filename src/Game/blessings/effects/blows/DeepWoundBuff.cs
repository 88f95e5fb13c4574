using System.Collections;
using Engine;

public sealed class DeepWoundBuff : BlessBuff
{
    /// <summary>The extra damage, as a fraction of the damage of the hit.</summary>
    public required float addedPart;

    /// <summary>Seen and heard where the wound opens.</summary>
    public required Template wound;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDeepWoundEffect(player, instance, this);
}

/// <summary>An enemy with little life left takes extra damage a moment after each normal hit.</summary>
public sealed class ActiveDeepWoundEffect(Player player, BlessInstance instance, DeepWoundBuff buff)
    : BlessingEffect(player, instance)
{
    const float SecondsToWound = 0.1f;

    float _healthThreshold;

    protected override void Begin() => OnNormalHit(MaybeOpen);

    protected override void RecalculateStats() => _healthThreshold = ValueOf(BlessTag.Scale);

    void MaybeOpen(IDamageable? target, DamageInfo hit)
    {
        if (
            target is not { IsHittable: true }
            || EnemyOf(target) is not { HealthSystem: var health } enemy
            || health.HealthRatio > _healthThreshold
        )
            return;
        int more = (int)MathF.Round(hit.DamageAmount * buff.addedPart);
        if (more < 1)
            return;
        Run(Co_Hurt(enemy, hit, more));
        FlashIcon();
    }

    IEnumerator Co_Hurt(Ref<Enemy> meant, DamageInfo hit, int more)
    {
        yield return Wait.Seconds(SecondsToWound);
        if (meant.Now is { IsDie: false } enemy)
            HurtMore(enemy, hit, more, buff.wound);
    }
}
