using Engine;

/// <summary>
/// A crystal that can't be broken. While there are enemies in its room, shadows come out of it. It disappears together
/// with the room.
/// </summary>
public sealed class Zeolite : GridFeature, IInteractable
{
    /// <summary>Seconds before the first shadow, and between two of them.</summary>
    public float eventInterval = 10;

    /// <summary>How far away shadows appear at most, in cells: 1 is only its own cell, 2 those around it.</summary>
    public int reach = 2;
    public required Template shadow,
        calling;

    float _timer;

    public override bool ReleaseToPoolOnRoomTeardown => true;

    /// <summary>The hero only bumps into it: his step ends on the cell where he already stands.</summary>
    public void Interact(Player player)
    {
        if (player.ThisGrid is { } own)
            player.PerformMoveAction(own);
    }

    public void Despawn()
    {
        if (!IsActive)
            return;
        GridClear();
        GameManager.Instance.CurrentRoom?.UnregisterGridFeature(this);
        Pool.Return(Object);
    }

    protected override void Disabled()
    {
        _timer = 0;
        base.Disabled();
    }

    protected override void Update()
    {
        GameManager game = GameManager.Instance;
        if (game.CurrentRoom is not { } room || game.InGamePlayPauseCheck() || room.GetAliveEnemyCount() <= 0)
            return;
        _timer += Clock.Delta;
        if (_timer < eventInterval)
            return;
        _timer = 0;
        Call();
    }

    void Call()
    {
        List<Grid> free = GridQuery.GetMatrixGrids(ThisGrid, reach, static cell =>
            cell.IsWalkable && !cell.HasMainObject()
        );
        if (free.Count == 0)
            return;
        Grid at = Game.Of<IChance>().Pick(free);
        Pool.Get(calling, Character.PlaceOf(at));
        // The room can be cleared while shadows are alive.
        using var summoning = new Summoning(this, nameof(Zeolite));
        if (summoning.Place(shadow, at) is Enemy enemy)
            enemy.aiMachine.OnDisableAiTime(Summoning.DazedSeconds);
    }
}
