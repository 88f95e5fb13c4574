/*
 * Gives the hero's hits a chance to make an enemy drop a coin, tried once per enemy. MaybeSteal
 * handles each hit and records the enemy in a set, which is cleared of vanished enemies on
 * entering a room.
 */
using Engine;

public sealed class ThiefGlovesBuff : BlessBuff
{
    public required Item coin;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveThiefGlovesEffect(player, instance, coin);
}

/// <summary>The first hit on each enemy may make it drop a coin.</summary>
public sealed class ActiveThiefGlovesEffect(Player player, BlessInstance instance, Item coin)
    : BlessingEffect(player, instance)
{
    readonly HashSet<Ref<Enemy>> _attackedEnemies = [];
    float _currentChance;

    protected override void Begin()
    {
        OnHit(MaybeSteal);
        OnRoomEnter(() => _attackedEnemies.RemoveWhere(static enemy => enemy.Now is null));
    }

    protected override void RecalculateStats() => _currentChance = ValueOf(BlessTag.Chance);

    void MaybeSteal(IDamageable? target, DamageInfo hit)
    {
        // The order matters: Add comes before the roll, so an enemy is used up even if the roll
        // fails. Rolling first would give each later hit another chance.
        if (
            target is not { IsHittable: true }
            || EnemyOf(target) is not { } enemy
            || !_attackedEnemies.Add(enemy)
            || !Rolls(_currentChance)
        )
            return;
        if (GameManager.Instance.CurrentRoom is { IsAlive: true } room)
            ItemEntity.Drop(coin, room, new(enemy.Object.Position, 0), "");
        FlashIcon();
    }
}
