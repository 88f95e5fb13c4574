/*
 * Releases souls around an enemy that has just been struck down, if a roll succeeds. MaybeRelease
 * picks the sides on which they appear and shares them out among the nearest foes, then Release
 * sends each one through the summoner. The sides are kept in one array that is shuffled in place,
 * so every release works on its own copy.
 */
using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class SoulPrisonBuff : BlessBuff
{
    /// <summary>In cells.</summary>
    public required int range;
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSoulPrisonEffect(player, instance, this);
}

/// <summary>An enemy's death may release souls, which hunt others nearby.</summary>
public sealed class ActiveSoulPrisonEffect(Player player, BlessInstance instance, SoulPrisonBuff buff)
    : BlessingEffect(player, instance)
{
    readonly Summoner _summoner = new(player, instance);
    /// <summary>
    /// The four neighbouring places, one cell away. Their number is also the upper limit of souls
    /// for one death.
    /// </summary>
    readonly Vector3[] _sides = [Vector3.UnitY, -Vector3.UnitY, -Vector3.UnitX, Vector3.UnitX];
    float _triggerChance;
    int _spawnCount;

    protected override void Begin()
    {
        OnHit(MaybeRelease);
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats()
    {
        _triggerChance = ValueOf(BlessTag.Chance);
        _spawnCount = CountOf(BlessTag.Scale);
    }

    void MaybeRelease(IDamageable? target, DamageInfo hit)
    {
        // Listens to hits rather than deaths, so durability of zero or less is what marks the
        // killing blow. The roll comes last and is made only for such hits.
        if (target is not { Faction: Faction.Enemy, CurrentDurability: <= 0 } || !RollsUpTo(_triggerChance))
            return;
        Vector3 middle = new(target.Object.Position, 0);
        Sfx.PlayAt(SfxId.Blessing_SoulPrison_Spawn, target.Object.Position);
        // Shuffling decides which sides are left out, so it is needed only if there are fewer
        // souls than sides. A _spawnCount of 6 still gives four souls, since Take stops at the end
        // of the array.
        if (_spawnCount < _sides.Length)
            Game.Of<IChance>().Shuffle(_sides);
        // Copied first: if a soul kills somebody, this method is called again meanwhile and shuffles the sides.
        Vector3[] sides = [.. _sides.Take(_spawnCount)];
        Enemy[] near = FoesAround(middle);
        // The remainder deals the souls out in turn, nearest foe first: with four souls and three
        // foes the indices are 0, 1, 2, 0. An empty array must be caught before, as a remainder by
        // zero throws.
        for (int i = 0; i < sides.Length; i++)
            Release(middle + sides[i], near.Length == 0 ? null : near[i % near.Length]);
    }

    void Release(Vector3 from, Enemy? quarry) =>
        _summoner.Bring(
            (strength, _) =>
            {
                // Without a quarry the soul gets its own starting point as its aim, and no target
                // object. Otherwise the position is read only now, so a duplicate aims at where
                // the quarry is by then.
                _summoner.Send(
                    buff.attackData,
                    strength,
                    from,
                    quarry is null ? from : new(quarry.Object.Position, 0),
                    quarry?.Object,
                    PowerPercentFor(buff.attackData),
                    origin: Hero
                );
                FlashIcon();
            },
            quarry
        );

    /// <summary>
    /// The nearest first, in a straight line: a <see cref="Crowd"/> is sorted by steps from cell to cell.
    /// </summary>
    Enemy[] FoesAround(Vector3 middle)
    {
        // The crowd is disposed when the method returns, so the foes are copied into a list of
        // their own.
        using var all = new Crowd(GridRepository.Instance.CellAt(middle), Hero, buff.range, onlyFighting: true);
        List<Enemy> found = [];
        for (int i = 0; i < all.Count; i++)
            if (all[i] is Enemy enemy && CombatTargets.IsFoe(enemy))
                found.Add(enemy);
        return [.. found.OrderBy(enemy => Vector3.DistanceSquared(new(enemy.Object.Position, 0), middle))];
    }
}
