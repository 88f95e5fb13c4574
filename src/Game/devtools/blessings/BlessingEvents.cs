using Engine;

/// <summary>Events of a run that blessings react to and that an empty room lacks, each on a number key.</summary>
public sealed class BlessingEvents : Tryout
{
    public required Item potion;

    /// <summary>One key lays them on the board, and takes them off it again.</summary>
    public required Bless[] stones;

    bool _areLaid;

    SparringRoom Gallery => Object.Need<SparringRoom>();

    protected override void Started()
    {
        On("break a wall", Key.Digit1, () => EventManager.Instance.BroadcastWallBroken());
        On("find a secret", Key.Digit2, () => EventManager.Instance.BroadcastSecretRoomEntered());
        On("drink a potion", Key.Digit3, () =>
            potion.OnPickup(Gallery.Hero, floorPickupEffectMultiplier: 1, pickupSpawnSeq: 0, lootObjectKey: "")
        );
        On("lay the stones", Key.Digit4, LayStones);
        On("go into the next room", Key.Digit5, GoOn);
    }

    void LayStones()
    {
        _areLaid = !_areLaid;
        var board = new BlessInstance?[3, 3];
        if (_areLaid)
            for (int i = 0; i < stones.Length; i++)
                board.Put(i, new BlessInstance(stones[i], tagsToActivate: -1));
        EventManager.Instance.OnBoardUpdated?.Invoke(board);
    }

    void GoOn()
    {
        Room room = Gallery.Room.roomData;
        EventManager events = EventManager.Instance;
        events.OnRoomExit?.Invoke(room);
        events.OnRoomEnter?.Invoke(room);
    }
}
