using Engine;

/// <summary>A pad for a box. It is lit while a box stands on it.</summary>
public sealed class SokobanGoal : GridCover
{
    public required Sprite sprite;
    public required Picture inactiveSprite,
        activeSprite;

    /// <summary>Lies on the box that stands there.</summary>
    public required SceneObject mark;

    // Where the pad was when its room was switched off, and in which life.
    Grid? _left;
    int _life;

    /// <summary>A box stands on the pad.</summary>
    public new bool IsActive { get; private set; }

    public event Action<SokobanGoal>? ActiveChanged;

    /// <summary>Lets all pads on the cell check again whether a box stands there.</summary>
    public static void RefreshAt(Grid? grid)
    {
        foreach (GridCover cover in grid?.GridCovers ?? [])
            if (cover is SokobanGoal goal)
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
        sprite.picture = isOccupied ? activeSprite : inactiveSprite;
        mark.IsOn = isOccupied;
        if (isOccupied == IsActive)
            return;
        IsActive = isOccupied;
        ActiveChanged?.Invoke(this);
    }

    public override void OnCharacterEnter(Character character) => RefreshOccupancy();

    public override void OnCharacterLeave(Character character) => RefreshOccupancy();

    /// <summary>
    /// A room is switched off while nobody is in it. When it is on again, the pad takes its old cell back. A pad that
    /// comes from the pool gets a new cell instead.
    /// </summary>
    protected override void Enabled()
    {
        if (_left is { } cell && _life == Life && SetGrid(cell))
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
