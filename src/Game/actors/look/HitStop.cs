using System.Collections;
using Engine;

/// <summary>
/// Who strikes and who is struck hold their pose for a moment when a blow of its owner lands, and when one hurts it or
/// is blocked. That gives blows their weight. Only what is seen stops: the fight goes on.
/// </summary>
public sealed class HitStop : Component
{
    /// <summary>Real seconds from one to the next, or its owner would hardly be seen moving in a crowd.</summary>
    const float RestSeconds = 0.25f;

    /// <summary>In real seconds. Heavy ones are skills and critical hits.</summary>
    public float blowSeconds = 0.04f,
        heavyBlowSeconds = 0.08f,
        hurtSeconds = 0.07f;

    double _nextAt = double.NegativeInfinity;

    Character Owner => field ??= Object.Need<Character>();

    protected override void Enabled()
    {
        Owner.AttackSystem.onAttackHit += Strike;
        Owner.HealthSystem.OnDamaged += Suffer;
        Owner.HealthSystem.OnBlocked += Suffer;
    }

    protected override void Disabled()
    {
        Owner.AttackSystem.onAttackHit -= Strike;
        Owner.HealthSystem.OnDamaged -= Suffer;
        Owner.HealthSystem.OnBlocked -= Suffer;
    }

    void Strike(IDamageable? target, DamageInfo hit)
    {
        if (hit.IsPlayerSkillAttack || hit.IsPlayerNormalAttack)
            Hold(target?.Object, hit.IsCritical || hit.IsPlayerSkillAttack ? heavyBlowSeconds : blowSeconds);
    }

    void Suffer(DamageInfo hit)
    {
        if (hit.IsBlow)
            Hold(hit.Attacker, hurtSeconds);
    }

    void Hold(SceneObject? other, float seconds)
    {
        if (!Clock.IsRealOver(_nextAt))
            return;
        _nextAt = Clock.RealTime + RestSeconds;
        Run(Co_Hold(Owner.ChildTransform.Need<Figure>(), other?.GetInChildren<Figure>(), seconds));
    }

    static IEnumerator Co_Hold(Figure own, Figure? other, float seconds)
    {
        own.HeldPose = own.Pose;
        if (other is not null)
            other.HeldPose = other.Pose;
        try
        {
            yield return Wait.RealSeconds(seconds);
        }
        finally
        {
            own.HeldPose = null;
            if (other is not null)
                other.HeldPose = null;
        }
    }
}
