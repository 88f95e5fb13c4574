using System.Collections;
using Engine;

public sealed class DemonSpearBuff : BlessBuff
{
    /// <summary>The extra damage, as a fraction of any damage that the enemy takes.</summary>
    public required float addedPart;

    /// <summary>The spear that sticks in a marked enemy, and what is shown whenever it hurts.</summary>
    public required Template mark,
        pain;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDemonSpearEffect(player, instance, this);
}

/// <summary>
/// A normal hit may leave a spear in its target. As long as it sticks there, the enemy takes extra damage from
/// everything.
/// </summary>
public sealed class ActiveDemonSpearEffect(Player player, BlessInstance instance, DemonSpearBuff buff)
    : BlessingEffect(player, instance)
{
    const float SecondsToHurt = 0.1f;

    readonly Dictionary<Ref<Enemy>, Routine> _spears = [];
    float _duration,
        _chance;
    Enemy? _hurting;

    protected override void Begin() => OnNormalHit(MaybeMark);

    protected override void RecalculateStats()
    {
        _duration = ValueOf(BlessTag.Time);
        _chance = ValueOf(BlessTag.Chance);
    }

    void MaybeMark(IDamageable? target, DamageInfo hit)
    {
        if (EnemyOf(target) is not { HealthSystem: var health } enemy || !RollsUpTo(_chance))
            return;
        // A second spear takes the place of the first.
        if (_spears.TryGetValue(enemy, out Routine? before))
            before.Stop();
        if (Run(Co_Stand(enemy, health)) is { } spear)
            _spears[enemy] = spear;
        FlashIcon();
    }

    IEnumerator Co_Stand(Enemy enemy, HealthSystem health)
    {
        Ref<Enemy> meant = enemy;
        Ref<SceneObject> mark = Mark(enemy, Pool.Get(buff.mark, enemy.Object.Position));
        double end = Hero.Clock.Time + BlessingTimeHelper.GetScaledDuration(_duration);
        health.OnDamaged += Answer;
        try
        {
            while (!Hero.Clock.IsOver(end) && meant.Now is { IsDie: false })
                yield return null;
        }
        finally
        {
            health.OnDamaged -= Answer;
            Pool.Return(mark.Now);
            _spears.Remove(meant);
        }

        void Answer(DamageInfo hit)
        {
            int more = (int)MathF.Round(hit.DamageAmount * buff.addedPart);
            if (more > 0 && _hurting != enemy && meant.Now is not null)
                Run(Co_Hurt(meant, hit, more));
        }
    }

    IEnumerator Co_Hurt(Ref<Enemy> meant, DamageInfo hit, int more)
    {
        yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(SecondsToHurt));
        if (meant.Now is not { IsDie: false } enemy || !_spears.ContainsKey(meant))
            yield break;
        // The extra damage must not cause extra damage itself.
        _hurting = enemy;
        try
        {
            HurtMore(enemy, hit, more, buff.pain);
        }
        finally
        {
            _hurting = null;
        }
    }
}
