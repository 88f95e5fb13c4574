using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A boss who splits into slimes when he dies. The fight ends when the last enemy in the room is dead, and his death
/// effect is shown there.
/// </summary>
public sealed class EnemyKingSlime : EnemyBoss
{
    const float SplitSeconds = 0.2f;

    /// <summary>The number of slimes into which he splits.</summary>
    public required int pieces;

    protected override void HandleDeath()
    {
        List<Grid> cells = Game.Of<IChance>().PickSome(GridQuery.GetMatrixGrids(ThisGrid, 2), pieces);
        // Reserved before he is dead, or the room would count as cleared.
        var slimes = new Summoning(this, cells.Count, nameof(EnemyKingSlime));
        Vector2 place = ThisGrid is { } cell ? PlaceOf(cell) : Object.Position;
        base.HandleDeath();
        slimes.Run(Co_Split(slimes, cells));
        if (GameManager.Instance.CurrentRoom is { IsActive: true } room)
            room.Run(Co_EndWithLast(room, place, bossKillPrefab));
    }

    /// <summary>Only plays his death animation. The slow-motion end follows after the last slime.</summary>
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

    /// <summary>The room runs this, since he is gone by then.</summary>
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
            events.OnEnemyDied -= Follow;
        }
        yield return SlowEnd.Co_Play(burst, place);

        void Follow(Enemy fallen)
        {
            if (room.SpawnedEnemies.Contains(fallen))
                place = fallen.PlaceOfDeath;
        }
    }
}
