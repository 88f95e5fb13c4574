/*
 * Subscribes to enemy deaths and, at each one, puts a thumb effect and plays a sound at the dead
 * enemy's position; it sets no stats, so there is nothing to recalculate.
 */
using Audio.SFX;

public sealed class ThumbsUpBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveThumbsUpEffect(player, instance);
}

/// <summary>Purely for fun: a thumb goes up where an enemy dies.</summary>
public sealed class ActiveThumbsUpEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    protected override void Begin() => OnEnemyDied(Praise);

    protected override void RecalculateStats() { }

    static void Praise(Enemy enemy)
    {
        Put(BlessEffectType.ThumbsUp, enemy.Object.Position);
        Sfx.PlayAt(SfxId.Blessing_ThumbsUp, enemy.Object.Position);
    }
}
