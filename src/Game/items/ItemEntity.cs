using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>An item that lies in a room. It can be taken once it has landed, by whoever touches it first.</summary>
public sealed class ItemEntity : GridCover
{
    const float LandingSeconds = 0.5f, DropHeight = 1.5f, ThrowHeight = 1.2f, ShortestThrow = 0.1f, FloatHeight = 0.2f, FloatSeconds = 3;

    /// <summary>The picture of the item, and what must be touched to take it.</summary>
    public required Sprite sprite;
    public required CircleShape reach;

    /// <summary>It lay there when the room was built. Once taken, the room's save remembers it.</summary>
    public bool isPartOfRoom;

    Vector2 _rest;
    string _lootObjectKey = "";
    int _row;
    bool _isCollectable;

    /// <summary>None while it waits in the pool.</summary>
    public Item? thisItemData { get; private set; }

    /// <summary>The room that it dropped in.</summary>
    public RoomController? ParentRoom { get; private set; }

    /// <summary>Its number in the run, which no other item gets.</summary>
    public long PickupSpawnSeq { get; private set; }

    /// <summary>Null for an item that has no look in the world.</summary>
    public static ItemEntity? Drop(Item item, RoomController? room, Vector3 position, string lootObjectKey)
    {
        if (item.PoolPrefab is not { } template || Pool.Get(template, new(position.X, position.Y)).Get<ItemEntity>() is not { } dropped) return null;
        dropped.SetItemData(item, room, position, lootObjectKey);
        return dropped;
    }

    protected override void Created()
    {
        base.Created();
        sortOder = SortingOrder.Feature;
        _rest = sprite.Object.LocalPosition;
        reach.ContactBegan += Touch;
    }

    protected override void Disabled()
    {
        GridClear();
        ParentRoom?.UnregisterSpawnedItem(this);
        (thisItemData, ParentRoom, _isCollectable, isPartOfRoom) = (null, null, false, false);
    }

    /// <param name="lootObjectKey">Names what it came from, the same after a run is continued.</param>
    /// <param name="spawnOrigin">Where it is thrown from; left out, it jumps up on its place.</param>
    public void SetItemData(Item item, RoomController? spawnerRoom, Vector3 position, string lootObjectKey, Vector3? spawnOrigin = null)
    {
        StopRoutines();
        PickupSpawnSeq = SaveLoadDataManager.Instance?.AllocatePickupSpawnSeqForActiveRun() ?? 0;
        (thisItemData, ParentRoom, _lootObjectKey) = (item, spawnerRoom, lootObjectKey);
        sprite.picture = item.itemIcon;
        Object.Position = new(position.X, position.Y);
        GridClear();
        Vector2Int cell = RoomRngKeyUtility.ToGridPos(position);
        _row = cell.y;
        Initialize(GridRepository.Instance?.GetGridAt(cell));
        UpdateSortingOrder();
        spawnerRoom?.RegisterSpawnedItem(this);
        Run(Co_Land(spawnOrigin is { } origin ? new Vector2(origin.X, origin.Y) - Object.Position : default));
    }

    public void BeCollected(Character collector)
    {
        if (thisItemData is not { } item) return;
        _isCollectable = false;
        if (isPartOfRoom) ParentRoom?.MarkObjectConsumed(_lootObjectKey, persistImmediately: false);
        Sfx.PlayAt(item.pickupSound, Object.Position);
        if (collector is Player) item.OnPickup(collector, 1, PickupSpawnSeq, _lootObjectKey);
        else item.OnGenericPickup(collector);
        Pool.Return(Object);
    }

    /// <summary>Also where there is no cell.</summary>
    public override void UpdateSortingOrder() => sprite.order = sortOder.InRow(_row);

    // Standing on its cell neither takes nor blocks it.
    public override void OnCharacterEnter(Character character) { }
    public override void OnCharacterLeave(Character character) { }

    IEnumerator Co_Land(Vector2 way)
    {
        SceneObject icon = sprite.Object;
        bool isThrown = way.Length() > ShortestThrow;
        (_isCollectable, reach.IsOn) = (false, false);
        Game.Tweens.Kill(icon);
        icon.LocalAngle = 0;
        icon.LocalPosition = isThrown ? way : _rest;
        icon.TurnTo(-720, LandingSeconds);
        yield return icon.JumpTo(_rest, isThrown ? ThrowHeight : DropHeight, LandingSeconds).With(isThrown ? Ease.OutQuad : Ease.Linear);
        (icon.LocalPosition, icon.LocalAngle) = (_rest, 0);
        if (thisItemData is { } item) Sfx.PlayAt(item.dropSound, Object.Position);
        (_isCollectable, reach.IsOn) = (true, true);
        icon.MoveTo(_rest + new Vector2(0, FloatHeight), FloatSeconds / 2).With(Ease.InOutSine).Repeat(0, yoyo: true);
    }

    void Touch(Shape other)
    {
        if (!_isCollectable || thisItemData is not { } item || other.Object.GetInParents<Character>() is not { } character) return;
        if (character is Player || item.pickupTarget == PickupTargetType.AllCharacters) BeCollected(character);
    }
}
