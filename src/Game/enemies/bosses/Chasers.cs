/*
 * Calls chasers into the room at intervals and remembers them, so that they can be killed
 * together. Step counts the time and picks a free cell, then Call plays the effect there and
 * starts a routine that waits, checks again and places the enemy. A chaser joins _all only once it
 * is placed, and KillAll goes by that list.
 */
using System.Collections;
using Engine;

/// <summary>The chasers that Dorazodav summons. All of them die when she hides or dies.</summary>
sealed class Chasers(EnemyDorazodav boss)
{
    readonly List<Ref<Enemy>> _all = [];
    float _sinceCalled;

    public static bool CanAppearOn(Grid cell) => !cell.ImpossibleSpawn && Summoning.IsFree(cell);

    public void Reset()
    {
        _all.Clear();
        _sinceCalled = 0;
    }

    /// <summary>Called in each step while she summons them. At each interval one appears in the room.</summary>
    public void Step()
    {
        float interval = boss.chaserSummonInterval;
        if (interval <= 0)
            return;
        // Time beyond an interval is kept: at an interval of 2, a count of 4.5 calls twice and
        // leaves 0.5.
        for (_sinceCalled += boss.Clock.Delta; _sinceCalled >= interval; _sinceCalled -= interval)
        {
            List<Grid> free =
            [
                .. (GameManager.Instance.CurrentRoom?.GetWalkableGridTiles() ?? [])
                    .Select(tile => tile.ThisGrid)
                    .OfType<Grid>()
                    .Where(CanAppearOn),
            ];
            // The interval is used up all the same, so this chaser is skipped, not postponed.
            if (free.Count == 0)
                continue;
            boss.Sound("fairy.attackWarning");
            Call(Game.Of<IChance>().Pick(free));
        }
    }

    public void Call(Grid cell)
    {
        boss.Sound("fairy.summon");
        Pool.Get(boss.chaserSummonEffectPrefab, Character.PlaceOf(cell));
        var coming = new Summoning(boss, 1, nameof(EnemyDorazodav));
        coming.Run(Co_Come(coming, cell));
    }

    public void KillAll()
    {
        foreach (Ref<Enemy> one in _all)
            if (one.Now is { IsActive: true, IsDie: false } chaser)
                chaser.HealthSystem.SetCurrentHealth(0, 0);
        _all.Clear();
    }

    IEnumerator Co_Come(Summoning coming, Grid cell)
    {
        Ref<Enemy> caller = boss;
        if (boss.chaserSpawnDelaySeconds > 0)
            yield return Wait.Seconds(boss.chaserSpawnDelaySeconds);
        // Checked again, since during the delay she may have died or something may have taken the
        // cell.
        if (caller.Now is not { IsActive: true, IsDie: false } || !CanAppearOn(cell))
            yield break;
        boss.Sound("fairy.attack");
        coming.PlaceAll(boss.chaserEnemyType, [cell], welcome: chaser => _all.Add(chaser));
    }
}
