using System.Collections.Immutable;
using System.Numerics;
using Engine;

/// <summary>
/// One cell: its tile, the covers that lie on it, the one entity that stands on it, and the one that has reserved it
/// for its next step. Entities that were destroyed or went back to the pool count as gone. The world has more than half
/// a million cells, so a cell holds little, and makes its list of covers only when it gets the first.
/// </summary>
public sealed class Grid(int x, int y)
{
    static readonly IReadOnlyList<GridCover> _noCovers = [];

    /// <summary>The ways to its four neighbours, in the order in which they are tried.</summary>
    public static ImmutableArray<Vector2Int> Sides { get; } = [new(0, 1), new(0, -1), new(-1, 0), new(1, 0)];

    public readonly Vector2Int pos = new(x, y);

    GridTile? _tile;
    List<GridCover>? _covers;
    Ref<GridEntity> _entity,
        _reservedBy;

    /// <summary>
    /// The number that the cell got when a search last reached it. The numbers go on from search to search: one below
    /// the first of a search is older than that search, so nothing has to be cleared.
    /// </summary>
    internal long searchPlace;

    public Grid()
        : this(0, 0) { }

    public int x => pos.x;
    public int y => pos.y;

    /// <summary>The middle of the cell in the world.</summary>
    public Vector3 vector3Pos => new(pos.x, pos.y, 0);

    /// <summary>What the cell covers of the world.</summary>
    public Area Area => new(new(x - 0.5f, y - 0.5f), Vector2.One);

    /// <summary>The ground. Without it the cell is a hole.</summary>
    public GridTile? GridTile
    {
        get => _tile is { IsAlive: true } ? _tile : null;
        set => _tile = value;
    }

    /// <summary>In the order in which they came.</summary>
    public IReadOnlyList<GridCover> GridCovers => _covers ?? _noCovers;

    public GridEntity? GridEntity
    {
        get => _entity.Now;
        set => _entity = value;
    }

    public bool HasCovers => HasCover<GridCover>();

    /// <summary>A way out lies here.</summary>
    public bool IsDoorway => HasCover<Portal>();

    public bool HasTrap => HasCover<Trap>();

    /// <summary>A step here now would hurt the hero or carry him off.</summary>
    public bool IsTrapped
    {
        get
        {
            if (_covers is null)
                return false;
            foreach (GridCover cover in _covers)
                if (
                    cover is Trap { IsAlive: true, IsHarmless: false } trap
                    && !(GameManager.Instance.ActivePlayer is { } hero && trap.Spares(hero))
                )
                    return true;
            return false;
        }
    }

    /// <summary>Who is about to step or appear here.</summary>
    public GridEntity? ReservedBy
    {
        get => _reservedBy.Now;
        private set => _reservedBy = value;
    }

    /// <summary>Neither enemies nor things may appear here.</summary>
    public bool ImpossibleSpawn { get; set; }

    /// <summary>Whether the tile and the covers allow it, even if somebody stands here.</summary>
    public bool IsWalkable => GridTile is { IsWalkable: true } && FirstBlockingCover(MovementType.Ground) is null;

    /// <summary>Can be walked on, and nobody stands here or is about to.</summary>
    public bool IsFree => IsWalkable && GridEntity is null && ReservedBy is null;

    public bool HasMainObject() => GridEntity is not null;

    /// <summary>Frees the cell without telling the entity.</summary>
    public void ClearMainEntity() => GridEntity = null;

    /// <summary>False while somebody else holds the cell.</summary>
    public bool Reserve(GridEntity entity)
    {
        if (ReservedBy is { } holder && holder != entity)
            return false;
        ReservedBy = entity;
        return true;
    }

    public void ReleaseReservation(GridEntity entity)
    {
        if (ReservedBy == entity)
            ReservedBy = null;
    }

    internal bool AddGridCover(GridCover cover)
    {
        if (_covers?.Contains(cover) == true)
            return false;
        (_covers ??= []).Add(cover);
        return true;
    }

    public void RemoveGridCover(GridCover? cover)
    {
        if (cover is not null)
            _covers?.Remove(cover);
    }

    /// <summary>
    /// What a step into the cell would meet. A reserved cell counts as blocked even for the one who has reserved it,
    /// since this doesn't know who asks.
    /// </summary>
    public TileCheckInfo CheckTileState(MovementType moveType)
    {
        GridEntity? entity = GridEntity;
        if (entity is Character)
            return new(TileCheckResult.BlockedByCharacter, entity);
        if (entity is GridFeature feature)
            switch (feature.FeatureBreakType)
            {
                case BreakType.SoftBreakable:
                    return new(TileCheckResult.PassableWithSoftBreakable, feature);
                case BreakType.AttackBreakable:
                    return new(TileCheckResult.BlockedByAttackBreakable, feature);
                case BreakType.UnBreakable:
                    return new(TileCheckResult.BlockedByUnbreakable, feature);
                case BreakType.Interact:
                    return new(TileCheckResult.BlockedByInteract, feature);
            }
        if (ReservedBy is { } holder)
            return new(TileCheckResult.BlockedByReserved, holder);
        if (GridTile is not { ThisTerrainType: not TerrainType.Hole })
            return new(TileCheckResult.EmptyHole);
        if (IsPassableWithoutObjects(moveType))
            return new(TileCheckResult.Passable);
        foreach (GridCover cover in GridCovers)
            if (cover is IInteractable && Blocks(cover, moveType))
                return new(TileCheckResult.BlockedByInteract, cover);
        return new(TileCheckResult.BlockedByImpassable);
    }

    public bool IsPassable(MovementType moveType, Character? actorToIgnore = null) =>
        IsPassableWithoutObjects(moveType)
        && (GridEntity is not { } entity || entity == actorToIgnore || !entity.BlocksMovement(moveType))
        && (ReservedBy is not { } holder || holder == actorToIgnore);

    /// <summary>
    /// Like <see cref="IsPassable"/>, but false as well where something stands that can be walked through.
    /// </summary>
    public bool IsOccupiable(Character character) =>
        (GridEntity is not { } entity || entity == character) && IsPassable(character.MoveSystem.MoveType, character);

    public override string ToString() => pos.ToString();

    /// <summary>How many steps the other cell is away if nothing is in the way.</summary>
    internal int StepsTo(Grid other) => Math.Abs(x - other.x) + Math.Abs(y - other.y);

    /// <summary>Searches ask this of each cell, so it allocates nothing.</summary>
    bool HasCover<T>()
        where T : GridCover
    {
        if (_covers is null)
            return false;
        foreach (GridCover cover in _covers)
            if (cover is T { IsAlive: true })
                return true;
        return false;
    }

    bool IsPassableWithoutObjects(MovementType moveType)
    {
        if (GridTile is not { } tile)
            return false;
        if (MovementTypePassRules.UsesGroundWalkableTiles(moveType) && !tile.IsWalkable)
            return false;
        if (moveType == MovementType.Flying && !tile.IsFlyable)
            return false;
        if (moveType is MovementType.FlyingOnly or MovementType.SlideFlyingOnly && (!tile.IsFlyable || tile.IsWalkable))
            return false;
        return FirstBlockingCover(moveType) is null;
    }

    GridCover? FirstBlockingCover(MovementType moveType)
    {
        if (_covers is null)
            return null;
        foreach (GridCover cover in _covers)
            if (Blocks(cover, moveType))
                return cover;
        return null;
    }

    static bool Blocks(GridCover cover, MovementType moveType) => cover.IsAlive && cover.BlocksMovement(moveType);
}
