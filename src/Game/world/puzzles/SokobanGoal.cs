using Engine;

/// <summary>Wants a box to stand on it, and is lit while one does.</summary>
public sealed class SokobanGoal : GridCover
{
    public Picture? inactiveSprite,
        activeSprite;

    Sprite? _sprite;
    Grid? _left;
    int _life;

    /// <summary>A box stands on it.</summary>
    public new bool IsActive { get; private set; }

    public event Action<SokobanGoal>? ActiveChanged;

    /// <summary>Looks again at what stands there.</summary>
    public static void RefreshAt(Grid? grid)
    {
        foreach (GridCover cover in grid?.GridCovers ?? [])
            if (cover is SokobanGoal { IsAlive: true } goal)
                goal.RefreshOccupancy();
    }

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        RefreshOccupancy();
        return true;
    }

    public void RefreshOccupancy()
    {
        bool isOccupied = ThisGrid is { GridEntity: SokobanBox box } && box.ThisGrid == ThisGrid;
        _sprite ??= thisRenderer ?? Object.GetInChildren<Sprite>(alsoInactive: true);
        if (_sprite is not null && (isOccupied ? activeSprite : inactiveSprite) is { } picture)
            _sprite.picture = picture;
        if (isOccupied == IsActive)
            return;
        IsActive = isOccupied;
        ActiveChanged?.Invoke(this);
    }

    public override void OnCharacterEnter(Character character) => RefreshOccupancy();

    public override void OnCharacterLeave(Character character) => RefreshOccupancy();

    /// <summary>
    /// Its room is switched off while nobody is in it, and on again. One from the pool comes to a new place.
    /// </summary>
    protected override void Enabled()
    {
        if (_left is { } cell && _life == Life && ThisGrid is null && SetGrid(cell))
            RefreshOccupancy();
    }

    protected override void Disabled()
    {
        _left = ThisGrid;
        _life = Life;
        GridClear();
        RefreshOccupancy();
    }
}
