using System.Collections;
using Engine;

/// <summary>
/// The skulls that the Hollow summons from six graves around him. They guard him until the last one is dead.
/// </summary>
sealed class DarkSkulls(EnemyCalamityHollow boss)
{
    const float MostSecondsToRise = 5;
    static readonly IReadOnlyList<Vector2Int> DarkSkullOffsets =
        [new(-3, -3), new(-3, 0), new(-3, 3), new(3, -3), new(3, 0), new(3, 3)],
        AdjacentOffsets = [new(-1, 0), new(1, 0), new(0, -1), new(0, 1)];

    readonly Guards _risen = new(boss);

    public bool AreLeft => _risen.Count > 0;

    /// <summary>Null if one of the graves is blocked, such as by a wall.</summary>
    /// <param name="own">The cell on which he stands.</param>
    public static Grid[]? FindGraves(Grid? own)
    {
        if (own is null)
            return null;
        Grid[] graves =
        [
            .. DarkSkullOffsets
                .Select(offset => GridRepository.Instance.GetGridAt(own.pos + offset))
                .OfType<Grid>()
                .Where(static cell => cell is { IsWalkable: true, ImpossibleSpawn: false }),
        ];
        return graves.Length == DarkSkullOffsets.Count ? graves : null;
    }

    /// <summary>Called in each step. Removes those who have died.</summary>
    public void Watch() => _risen.Watch();

    public void Clear() => _risen.Clear();

    /// <summary>Lets a skull rise from each of these graves. Ends when no more will come.</summary>
    public IEnumerator Co_Rise(Grid[] graves)
    {
        using var coming = new Summoning(boss, graves.Length, $"{nameof(EnemyCalamityHollow)}.Skill4");
        Routine[] rising = [.. graves.Select(grave => boss.Run(Co_RiseFrom(grave, coming)))];
        try
        {
            foreach (Routine one in rising)
                yield return one;
        }
        finally
        {
            foreach (Routine one in rising)
                one.Stop();
        }
    }

    /// <summary>
    /// Waits for a free cell at the grave or next to it. If there is none for too long, this skull doesn't come, or he
    /// would be guarded forever.
    /// </summary>
    IEnumerator Co_RiseFrom(Grid grave, Summoning coming)
    {
        for (double latest = boss.Clock.Time + MostSecondsToRise; !boss.Clock.IsOver(latest); )
        {
            if (FindFree(grave) is { } cell)
            {
                cell.Reserve(boss);
                try
                {
                    Pool.Get(boss.darkSkullSummonEffectPrefab, Character.PlaceOf(cell));
                    yield return Wait.Seconds(boss.darkSkullSpawnDelaySeconds);
                }
                finally
                {
                    cell.ReleaseReservation(boss);
                }
                int before = _risen.Count;
                if (CanRise(cell))
                    coming.PlaceAll(EnemyType.DarkSkull, [cell], welcome: Greet);
                if (_risen.Count > before)
                    yield break;
            }
            yield return null;
        }
    }

    void Greet(Enemy skull)
    {
        if (!AreLeft)
            boss.SoundOfSkulls("fire");
        _risen.Add(skull);
    }

    static Grid? FindFree(Grid grave)
    {
        if (CanRise(grave))
            return grave;
        foreach (Vector2Int offset in AdjacentOffsets)
            if (GridRepository.Instance.GetGridAt(grave.pos + offset) is { } beside && CanRise(beside))
                return beside;
        return null;
    }

    static bool CanRise(Grid cell) => cell is { IsFree: true, ImpossibleSpawn: false };
}
