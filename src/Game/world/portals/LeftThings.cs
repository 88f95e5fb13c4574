using Engine;

/// <summary>
/// What a hero would leave behind for good. At his first press against the gate he is told, and after that a calm one
/// lets him go. A player who only presses on, as he has walked or struck so far, has read nothing yet.
/// </summary>
sealed class LeftThings
{
    const float LookEverySeconds = 0.1f,
        OpenedSeconds = 4;

    /// <summary>The key of the words about them; null when nothing is left.</summary>
    string? _words;
    bool _isHeroNear;

    /// <summary>When the hero was told, and by which message; null before.</summary>
    (double At, int Message)? _told;
    double _nextLook,
        _openedAt = double.NegativeInfinity;

    static Clock Clock => Game.Current.Clock;

    public bool HoldHeroBack => _isHeroNear && (IsUnread || HasJustOpened);

    bool IsUnread => _words is not null && !(_told is { At: var at } && Game.Own<RestingHands>().HaveRead(at));

    bool HasJustOpened =>
        !Clock.IsRealOver(_openedAt + OpenedSeconds) && !Game.Own<RestingHands>().HaveLookedUp(_openedAt);

    /// <summary>A wall has fallen, perhaps the one before the gate.</summary>
    public void WallFell() => _openedAt = Clock.RealTime;

    /// <summary>Looks what is left. A hero who walks away and comes back is told again.</summary>
    public void Look(RoomController room, Grid gate)
    {
        _isHeroNear =
            GameManager.Instance.ActivePlayer?.ThisGrid is { } hero
            && GridRepository.Instance.GetManhattanDistance(hero, gate) <= 1;
        if (!_isHeroNear)
            _told = null;
        if (!Clock.IsRealOver(_nextLook))
            return;
        _nextLook = Clock.RealTime + LookEverySeconds;
        _words = WordsFor(room);
    }

    /// <summary>
    /// Tells it again to whoever still presses on when the words are gone, or the gate would seem shut.
    /// </summary>
    public void Tell()
    {
        SystemMessageUI toast = PopupCanvasManager.Instance.systemMessageUI;
        if (_words is null || _told is { Message: var last } && toast.IsShowingGeneration(last))
            return;
        PopupCanvasManager.Instance.ShowSystemMessage(_words, SystemMessages.UsualSeconds);
        _told = (Clock.RealTime, toast.ShowGeneration);
    }

    static string? WordsFor(RoomController room) =>
        BlessingAltarController.FindUnused(room) is not null ? "UI_Altar_Left"
        : ChestController.FindUnopened(room) is not null ? "UI_Chest_Left"
        : IsAnythingLying(room) || IsAnythingHidden(room) ? "UI_Goods_Left"
        : null;

    /// <summary>
    /// Whether something lies there that the hero could use. Money comes by itself, star dust only helps in a fight,
    /// and a thrown sword comes back there.
    /// </summary>
    static bool IsAnythingLying(RoomController room)
    {
        foreach (ItemEntity lying in room.SpawnedTrackedItems)
            if (
                lying is { thisItemData: { } item, ThisGrid: { IsWalkable: true } cell }
                && !CurrencyPickupMagnetGate.ShouldAutoMagnet(item)
                && item is not (StarDustItem or EgoSwordItem)
                && !ConsumableItem.IsWasted(item)
                && !room.IsClosedSecretZone(cell)
            )
                return true;
        return false;
    }

    /// <summary>
    /// Whether there is gold in a pocket that the hero has found, or a wall that he has begun to break.
    /// </summary>
    static bool IsAnythingHidden(RoomController room)
    {
        var things = new List<GridFeature>();
        room.Object.GetAllInChildren(things);
        return things.Exists(thing =>
            thing switch
            {
                Pot { dropTableID: LootTableID.Destructible_Pot_Gold } => !room.IsClosedSecretZone(thing.ThisGrid),
                Wall => thing.CurrentDurability < thing.MaxDurability && ItemManager.Instance.Pickaxes > 0,
                _ => false,
            }
        );
    }
}
