using System.Collections;
using Engine;

/// <summary>
/// Gives blows their weight: attacker and target hold their pose for a moment when a blow of this character lands, and
/// when one hits it or is blocked by it. Only what is seen stops: the fight goes on.
/// </summary>
public sealed class HitStop : Component
{
    /// <summary>
    /// The least time between two such moments, in real seconds. In a crowd the character would hardly be seen to move
    /// otherwise.
    /// </summary>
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
        Ref<Figure> held = other;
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
            if (held.Now is { } still)
                still.HeldPose = null;
        }
    }
}
