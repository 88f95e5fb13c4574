/// <summary>
/// Base class for effects that may answer a critical hit with an attack of their own. Hits of that attack aren't
/// answered.
/// </summary>
public abstract class CriticalAnswer(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float CooldownSeconds = 0.3f;

    double _nextTime;

    protected float Chance { get; set; }

    protected override void Begin() => OnCriticalHit(MaybeAnswer);

    protected abstract bool IsOwn(AttackData? attack);

    protected abstract void Answer(Enemy enemy, IDamageable struck, DamageInfo hit);

    void MaybeAnswer(IDamageable? target, DamageInfo hit)
    {
        if (
            IsOwn(hit.AttackData)
            || target is not { IsHittable: true }
            || EnemyOf(target) is not { } enemy
            || !Hero.Clock.IsOver(_nextTime)
            || !Rolls(Chance)
        )
            return;
        _nextTime = Hero.Clock.Time + CooldownSeconds;
        Answer(enemy, target, hit);
        FlashIcon();
    }
}
