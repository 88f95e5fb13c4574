using Engine;

/// <summary>A hole that becomes a bridge when its room is cleared.</summary>
public sealed class SecretFloorTile : GridTile, IRoomEntrySyncListener
{
    /// <summary>Shown while there is a floor; the first picture of the tile, unless the file names another.</summary>
    public Sprite? revealRenderer;
    public Picture? defaultRevealSprite;
    public List<SecretFloorStageSpriteEntry> revealSpritesByStage = [];

    RoomController? _ownerRoom;
    bool _isRevealed;

    public override bool IsWalkable => _isRevealed;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid)) return false;
        revealRenderer ??= Object.GetInChildren<Sprite>(alsoInactive: true);
        StopListening();
        _ownerRoom = Object.GetInParents<RoomController>(alsoInactive: true);
        StageType stage = _ownerRoom?.GetEffectiveStageType() ?? StageType.None;
        if (revealRenderer is not null && (revealSpritesByStage.Find(entry => entry.stageType == stage)?.sprite ?? defaultRevealSprite) is { } floor) revealRenderer.picture = floor;
        // At the border it is the way in, until the boss breaks it.
        bool isBridge = _ownerRoom?.roomData?.roomType == RoomType.BorderBlockade && SaveLoadDataManager.Instance?.CurrentGameMode == GameModeType.BorderBlockade;
        if (!isBridge && _ownerRoom is not null) _ownerRoom.onRoomCleared += Reveal;
        if (isBridge || _ownerRoom?.IsCleared == true) Reveal();
        else Hide();
        return true;
    }

    /// <summary>A room that nobody had to clear never tells that it is.</summary>
    public void HandleRoomEntered(RoomController roomController, Room room)
    {
        if (roomController.IsCleared) Reveal();
    }

    public void Reveal() => Show(true);
    public void Hide() => Show(false);

    protected override void Destroyed() => StopListening();

    void StopListening()
    {
        if (_ownerRoom is not null) _ownerRoom.onRoomCleared -= Reveal;
    }

    void Show(bool isFloor)
    {
        _isRevealed = isFloor;
        ThisTerrainType = isFloor ? TerrainType.Normal : TerrainType.Hole;
        if (revealRenderer is not null) revealRenderer.IsOn = isFloor;
    }
}

/// <summary>What its floor looks like in a stage.</summary>
public sealed class SecretFloorStageSpriteEntry
{
    public required StageType stageType;
    public Picture? sprite;
}
