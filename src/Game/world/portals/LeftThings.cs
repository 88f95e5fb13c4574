using Engine;

/// <summary>
/// Keeps the hero from leaving something behind for good by mistake. When he first walks against the gate, a message
/// names what is left, and the gate holds him back until he has had time to read it: fast presses that only continue
/// his walking or fighting don't count.
/// </summary>
sealed class LeftThings
{
    const float LookEverySeconds = 0.1f,
        OpenedSeconds = 4;

    /// <summary>The most important thing that is left; null when there is none.</summary>
    Left? _left;
    bool _isHeroNear,
        _isForGood;

    /// <summary>The hero's arrow leads to what is left.</summary>
    bool _isPointing;

    /// <summary>What the player was told, and by which message; null before that.</summary>
    (ShownSince Words, int Message)? _told;
    double _nextLook;

    /// <summary>The way on after the last wall that fell; null before that.</summary>
    ShownSince? _opened;

    static Clock Clock => Game.Current.Clock;
    static SystemMessageUI Toast => PopupCanvasManager.Instance.systemMessageUI;

    public bool HoldHeroBack => _isHeroNear && (IsUnread || _isForGood && HasJustOpened);

    /// <summary>Something is left, and the player hasn't had time to read so.</summary>
    bool IsUnread => _left is not null && _told is not { Words.WasRead: true };

    /// <summary>A wall fell just now, and the player is still pressing as he did to break it.</summary>
    bool HasJustOpened => _opened is { WasLookedAt: false } way && !way.HasLasted(OpenedSeconds);

    /// <summary>A wall has fallen. It may have been just in front of the gate.</summary>
    public void WallFell() => _opened = new();

    /// <summary>Finds out what is left. A player whose hero walks away and comes back is told again.</summary>
    /// <param name="isForGood">
    /// Whether the player may not know that there is no way back. One who does is only told of an altar: it wakes when
    /// the fight is over, and he may stand at the gate by then.
    /// </param>
    public void Look(RoomController room, Grid gate, bool isForGood)
    {
        _isForGood = isForGood;
        _isHeroNear =
            GameManager.Instance.ActivePlayer?.ThisGrid is { } hero
            && GridRepository.Instance.GetManhattanDistance(hero, gate) <= 1;
        if (!_isHeroNear)
            _told = null;
        // Looking goes through the whole room, so it waits until somebody needs the answer.
        if (!(_isHeroNear || _isPointing) || !Clock.IsRealOver(_nextLook))
            return;
        _nextLook = Clock.RealTime + LookEverySeconds;
        _left = isForGood ? Find(room) : FindAltar(room);
        if (_isPointing)
            Point();
        // As long as the hero stands here, the player may still be reading, or looking for the thing.
        if (
            _left is not null
            && _told is { Message: var told }
            && Toast.IsShowingGeneration(told)
            && UIManager.Instance.CurrentOpenPopup is null
        )
            Toast.StayFor(2 * LookEverySeconds);
    }

    /// <summary>
    /// Names what is left, and does so again if the hero still pushes when the message is gone. Otherwise the gate
    /// would seem shut.
    /// </summary>
    public void Tell()
    {
        if (_left is not { } left || _told is { Message: var last } && Toast.IsShowingGeneration(last))
            return;
        Texts texts = Game.Of<Texts>();
        PopupCanvasManager.Instance.ShowSystemMessage(
            texts.Format(left.Words, left.Item is { } item ? texts.Of(item.localizedName) : null),
            SystemMessages.UsualSeconds
        );
        _told = (new(), Toast.ShowGeneration);
        Point();
    }

    /// <summary>Hides the question once the hero goes through. It would lie over the picture of his way.</summary>
    public void HeroGoes()
    {
        if (_told is { Message: var told } && Toast.IsShowingGeneration(told))
            Toast.HideImmediate();
    }

    /// <summary>Lets the hero's arrow point to the thing, then to the next one, until nothing is left.</summary>
    void Point()
    {
        _isPointing = _left is not null;
        GameManager.Instance.ActivePlayer?.exitDirectionGuide.ShowBlessing(_left?.Thing);
    }

    static Left? Find(RoomController room) => FindAltar(room) ?? FindChest(room) ?? FindLying(room) ?? FindHidden(room);

    static Left? FindAltar(RoomController room) =>
        BlessingAltarController.FindUnused(room) is { } altar ? new(altar.Object, "UI_Altar_Left") : null;

    static Left? FindChest(RoomController room) =>
        ChestController.FindUnopened(room) is { } chest ? new(chest.Object, "UI_Chest_Left") : null;

    /// <summary>
    /// An item on the floor that the hero could use. Money flies to him by itself, star dust only helps in a fight, and
    /// a thrown sword comes back by itself.
    /// </summary>
    static Left? FindLying(RoomController room)
    {
        foreach (ItemEntity lying in room.SpawnedTrackedItems)
            if (
                lying is { thisItemData: { } item, ThisGrid: { IsWalkable: true } cell }
                && !CurrencyPickupMagnetGate.ShouldAutoMagnet(item)
                && item is not (StarDustItem or EgoSwordItem)
                && !ConsumableItem.IsWasted(item)
                && FreeCells.CanHeroGetTo(cell)
            )
                return new(lying.Object, "UI_Goods_Left", item);
        return null;
    }

    /// <summary>Gold in a pocket that the hero has found, or a wall that he has begun to break.</summary>
    static Left? FindHidden(RoomController room)
    {
        var things = new List<GridFeature>();
        room.Object.GetAllInChildren(things);
        foreach (GridFeature thing in things)
            switch (thing)
            {
                case Pot { dropTableID: LootTableID.Destructible_Pot_Gold } when FreeCells.CanHeroGetTo(thing.ThisGrid):
                    return new(thing.Object, "UI_Jar_Left");
                case Wall when thing.CurrentDurability < thing.MaxDurability && Wall.IsPaidFor:
                    return new(thing.Object, "UI_Wall_Left");
            }
        return null;
    }

    /// <param name="Words">The key of the message.</param>
    /// <param name="Item">The item that the message names.</param>
    readonly record struct Left(SceneObject Thing, string Words, Item? Item = null);
}
