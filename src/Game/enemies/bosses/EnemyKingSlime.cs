using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Falls apart into slimes, and the fight ends only with the last of the room: there his end is seen.
/// </summary>
public sealed class EnemyKingSlime : EnemyBoss
{
    const float SplitSeconds = 0.2f;

    /// <summary>How many slimes he falls apart into.</summary>
    public required int pieces;

    protected override void HandleDeath()
    {
        List<Grid> cells = Game.Of<IChance>().PickSome(GridQuery.GetMatrixGrids(ThisGrid, 2), pieces);
        // Before he is dead, or the room would be clear.
        var slimes = new Summoning(this, cells.Count, nameof(EnemyKingSlime));
        Vector2 place = ThisGrid is { } cell ? PlaceOf(cell) : Object.Position;
        base.HandleDeath();
        slimes.Run(Co_Split(slimes, cells));
        if (GameManager.Instance.CurrentRoom is { IsActive: true } room)
            room.Run(Co_EndWithLast(room, place, bossKillPrefab));
    }

    /// <summary>His end is seen later.</summary>
    protected override IEnumerator DieCoroutine()
    {
        yield return WaitUntilDieAnimationFinished();
        FinishDeathSequenceFromPoolOrCorpse();
    }

    IEnumerator Co_Split(Summoning slimes, List<Grid> cells)
    {
        yield return Wait.Seconds(SplitSeconds);
        TryPlaySkillSound();
        slimes.PlaceAll(EnemyType.Slime, cells);
    }

    /// <summary>Run by the room, since he has gone by then.</summary>
    static IEnumerator Co_EndWithLast(RoomController room, Vector2 place, Template? burst)
    {
        EventManager events = EventManager.Instance;
        events.OnEnemyDied += Follow;
        try
        {
            while (room.HasLivingEnemies)
                yield return null;
        }
        finally
        {
            if (events.IsAlive)
                events.OnEnemyDied -= Follow;
        }
        yield return SlowEnd.Co_Play(burst, place);

        void Follow(Enemy fallen)
        {
            if (room.SpawnedEnemies.Contains(fallen))
                place = fallen.DieGrid is { } cell ? PlaceOf(cell) : fallen.Object.Position;
        }
    }
}
