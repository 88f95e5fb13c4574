using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// An item in a room. It falls or is thrown there. Once it has landed, the first who touches it takes it, or a magnet
/// pulls it to somebody. Money flies to the hero by itself; everything else stays where it fell, since taking it is a
/// choice.
/// </summary>
public sealed class ItemEntity : GridCover
{
    const string Layer = "Item";
    const float LandingSeconds = 0.5f,
        DropHeight = 1.5f,
        ThrowHeight = 1.2f,
        ShortestThrow = 0.1f,
        FloatHeight = 0.2f,
        FloatSeconds = 3,
        SpinDegrees = -720;

    /// <summary>The picture of the item. <see cref="reach"/> is the circle that must be touched to take it.</summary>
    public required Sprite sprite;
    public required CircleShape reach;

    /// <summary>Seen once the item has landed.</summary>
    public required Sprite shadow;

    /// <summary>The trail of an item that flies to somebody.</summary>
    public Particles? trail;

    readonly ItemFlight _flight;
    Vector2 _rest;

    /// <summary>Null until the item has landed. It can't be taken before.</summary>
    double? _landedAt;
    bool _marksPickup,
        _hasToldWhyItStays;

    public ItemEntity() => _flight = new(this);

    /// <summary>Null while the entity waits in the pool.</summary>
    public Item? thisItemData { get; private set; }

    /// <summary>The room in which the item was dropped.</summary>
    public RoomController? ParentRoom { get; private set; }

    /// <summary>Names the thing that has dropped the item; empty for an item that a blessing has made.</summary>
    public string LootObjectKey { get; private set; } = "";

    /// <summary>
    /// The enemy that has dropped the item; null for none. If a saved room brings him back, he will drop it again.
    /// </summary>
    public string? FoeKey { get; set; }

    /// <summary>
    /// Whether the item comes back by itself when its room is built again, so that the room needn't save it.
    /// </summary>
    public bool ReturnsByItself => _marksPickup || LootObjectKey.Length == 0;

    /// <summary>The item's number, which no other item of the run has.</summary>
    public long PickupSpawnSeq { get; private set; }

    /// <inheritdoc cref="SetItemData"/>
    public static ItemEntity Drop(
        Item item,
        RoomController? room,
        Vector3 position,
        string lootObjectKey,
        Vector3? spawnOrigin = null
    )
    {
        var dropped = Pool.Get(item.PoolPrefab, new(position.X, position.Y)).Need<ItemEntity>();
        dropped.SetItemData(item, room, position, lootObjectKey, spawnOrigin);
        return dropped;
    }

    protected override void Created()
    {
        base.Created();
        sortOder = SortingOrder.Feature;
        _rest = sprite.Object.LocalPosition;
        reach.ContactBegan += Touch;
        reach.layer = Layer;
        // Many items lie on one heap, and their contacts would only cost time.
        Game.Contacts.KeepApart(Layer, Layer);
        Game.Contacts.KeepApart(Layer, AttackCollider.Layer);
    }

    protected override void Disabled()
    {
        GridClear();
        ParentRoom?.UnregisterSpawnedItem(this);
        thisItemData = null;
        ParentRoom = null;
        _landedAt = null;
        _marksPickup = false;
        _flight.End();
    }

    /// <param name="lootObjectKey">Names the thing that drops the item, the same after a run is continued.</param>
    /// <param name="spawnOrigin">
    /// The place from which the item is thrown. Left out, it jumps up on its own place.
    /// </param>
    public void SetItemData(
        Item item,
        RoomController? spawnerRoom,
        Vector3 position,
        string lootObjectKey,
        Vector3? spawnOrigin = null
    )
    {
        StopRoutines();
        _flight.End();
        GridClear();
        PickupSpawnSeq = SaveLoadDataManager.Instance.AllocatePickupSpawnSeqForActiveRun();
        thisItemData = item;
        ParentRoom = spawnerRoom;
        LootObjectKey = lootObjectKey;
        FoeKey = null;
        _marksPickup = _hasToldWhyItStays = false;
        Game.Of<IEventLoot>().CoinOf(item)?.Track(Object);
        sprite.picture = item.itemIcon;
        KarmaHiddenBlessingWorld.Configure(sprite, item is Bless);
        Object.Position = new(position.X, position.Y);
        LieDown();
        spawnerRoom?.RegisterSpawnedItem(this);
        Run(Co_Land(item, spawnOrigin is { } origin ? new Vector2(origin.X, origin.Y) - Object.Position : default));
    }

    /// <summary>
    /// For things that lay there when the room was built: the room's save remembers that they were taken.
    /// </summary>
    public void EnableConsumedMarkingOnPickup() => _marksPickup = true;

    public void BeCollected(Character collector)
    {
        // Calls the listener of the magnet that has pulled the item, who may take the item himself.
        _flight.End();
        if (thisItemData is not { } item)
            return;
        long number = PickupSpawnSeq;
        string key = LootObjectKey;
        if (_marksPickup)
            ParentRoom?.MarkObjectConsumed(key, persistImmediately: false);
        Sfx.PlayAt(item.pickupSound, Object.Position);
        // Returned before it has its effect, so that nothing that follows from that can take the item once more.
        Pool.Return(Object);
        if (collector is Player hero)
            item.OnPickup(
                hero,
                GiantRakeBlessingPickup.ResolveFloorPickupEffectMultiplier(hero, item, key),
                number,
                key
            );
        else
            item.OnGenericPickup(collector);
    }

    /// <summary>False when the item can't be pulled, or not yet.</summary>
    /// <param name="onMagnetMoveEnded">Called once, however the flight ends.</param>
    public bool MagnetizeTo(Character? collector, Action? onMagnetMoveEnded, float speedMultiplier)
    {
        if (
            collector is null
            || _flight.IsUnderWay
            || _landedAt is not { } landedAt
            || !Clock.IsOver(landedAt + ItemFlight.HangSeconds)
        )
            return false;
        reach.IsOn = false;
        Game.Tweens.Kill(sprite.Object);
        _flight.Begin(collector, Math.Max(1, speedMultiplier), onMagnetMoveEnded);
        return true;
    }

    /// <summary>Ends the flight and lays the item down where it is.</summary>
    public void CancelMagnetMoveAndSnapToGrid()
    {
        if (!_flight.IsUnderWay)
            return;
        LieDown();
        Rest();
        _flight.End();
    }

    /// <summary>Removes the item without giving it to anybody.</summary>
    public void ReturnToPoolWithoutPickup()
    {
        if (!IsActive)
            return;
        // Called last, since the listener may want another item from the pool at once.
        Action? ended = _flight.EndSilently();
        Pool.Return(Object);
        ended?.Invoke();
    }

    /// <summary>Also works where there is no cell.</summary>
    public override void UpdateSortingOrder()
    {
        sprite.order = sortOder.InRow(Cell.y);
        shadow.order = SortingOrder.UnderFeature.InRow(Cell.y);
    }

    // Stepping on the item's cell does nothing: the item is taken when its circle is touched.
    public override void OnCharacterEnter(Character character) { }

    public override void OnCharacterLeave(Character character) { }

    Vector2Int Cell => RoomRngKeyUtility.ToGridPos(new(Object.Position, 0));

    void LieDown()
    {
        if (GridRepository.Instance.GetGridAt(Cell) is { } cell)
        {
            GridClear();
            Initialize(cell);
        }
        UpdateSortingOrder();
    }

    IEnumerator Co_Land(Item item, Vector2 way)
    {
        SceneObject icon = sprite.Object;
        bool isThrown = way.Length() > ShortestThrow;
        Vector2 from = isThrown ? way : _rest;
        float height = isThrown ? ThrowHeight : DropHeight;
        _landedAt = null;
        reach.IsOn = false;
        shadow.IsOn = false;
        Game.Tweens.Kill(icon);
        yield return Game
            .Tweens.Run(icon, LandingSeconds, part =>
            {
                icon.LocalPosition =
                    Vector2.Lerp(from, _rest, Ease.OutQuad.At(part)) + new Vector2(0, 4 * height * part * (1 - part));
                icon.LocalAngle = SpinDegrees * part;
            })
            .With(Ease.Linear);
        icon.LocalPosition = _rest;
        icon.LocalAngle = 0;
        Sfx.PlayAt(item.dropSound, Object.Position);
        _landedAt = Clock.Time;
        Rest();
        if (CurrencyPickupMagnetGate.ShouldAutoMagnet(item))
            yield return _flight.Co_FlyToHero();
    }

    void Rest()
    {
        reach.IsOn = true;
        shadow.IsOn = true;
        sprite
            .Object.MoveTo(_rest + new Vector2(0, FloatHeight), FloatSeconds / 2)
            .With(Ease.InOutSine)
            .Repeat(0, yoyo: true);
    }

    void Touch(Shape other)
    {
        if (other.Object.GetInParents<Character>() is not { } character)
            return;
        if (character is Player hero && ConsumableItem.IsLeftBy(hero, thisItemData))
            Run(Co_StayUnder(hero));
        else if (character is Player || thisItemData is { pickupTarget: PickupTargetType.AllCharacters })
            BeCollected(character);
    }

    /// <summary>
    /// Food that a healthy hero walks over stays, but he eats it if he is hurt while he stands there.
    /// </summary>
    IEnumerator Co_StayUnder(Player hero)
    {
        if (!_hasToldWhyItStays)
            ConsumableItem.TellHealsNothing(hero);
        _hasToldWhyItStays = true;
        while (ConsumableItem.IsLeftBy(hero, thisItemData))
        {
            yield return null;
            if (!hero.IsActive || hero.IsDie || hero.ThisGrid != ThisGrid)
                yield break;
        }
        BeCollected(hero);
    }
}
