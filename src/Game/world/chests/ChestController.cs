using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Opens a chest for a key: things fly out, and some chests also hold a blessing, which the hero places on his board.
/// The save notes each stage, so a chest that was interrupted goes on from there, asks for no second key and gives
/// nothing twice: the reward is pending (the key is paid), the chest is consumed (its things are out), and a blessing
/// is committed to it until it lies on the board.
/// </summary>
public sealed class ChestController : Component, IRoomEntrySyncListener
{
    public LootTableID lootTableID;

    /// <summary>From its opening until things fly out.</summary>
    public float dropDelaySeconds = 0.3f;

    /// <summary>From the light of a blessing until things fly out, and until it can be laid.</summary>
    public float blessDropDelaySeconds = 0.35f,
        blessPopupDelaySeconds = 0.8f;

    public float normalChestBlessChance,
        goldChestBlessChance = 1,
        specialChestBlessChance;
    public List<TierWeightEntry> normalChestTierWeights =
    [
        new() { tier = BlessUnlockTier.Tier1, weight = 50 },
        new() { tier = BlessUnlockTier.Tier2, weight = 50 },
    ];
    public List<TierWeightEntry> goldChestTierWeights =
    [
        new() { tier = BlessUnlockTier.Tier2, weight = 50 },
        new() { tier = BlessUnlockTier.Tier3, weight = 50 },
    ];
    public List<TierWeightEntry> specialChestTierWeights = [];

    /// <summary>Plays the chest's own sounds. Left out, the one on the chest itself does.</summary>
    public CharacterAudio? soundPlayer;

    /// <summary>The lid is up: the chest is empty, or it is being emptied.</summary>
    bool _isOpened;

    /// <summary>What came out of the chest has been laid around it since the room was last switched on.</summary>
    bool _hasThrown;

    /// <summary>Null unless the chest is being emptied.</summary>
    Opening? _opening;

    Chest View => Object.Need<Chest>();
    CharacterAudio Voice => soundPlayer ?? Object.Need<CharacterAudio>();
    RoomController? Room => View.OwnRoom;

    ChestType Type =>
        View.Type != ChestType.Normal
            ? View.Type
            : lootTableID switch
            {
                LootTableID.Chest_Golden_Rare => ChestType.Gold,
                LootTableID.Chest_Special => ChestType.Special,
                _ => ChestType.Normal,
            };

    /// <summary>Null when the room has no chest that the hero has found and can open.</summary>
    public static ChestController? FindUnopened(RoomController room)
    {
        var chests = new List<ChestController>();
        room.Object.GetAllInChildren(chests);
        return chests.Find(chest =>
            !chest._isOpened
            && (
                chest.Type == ChestType.Special
                || ItemManager.Instance.Keys > 0
                || chest.IsPaid(chest.CreateDrops().Key)
            )
            && FreeCells.CanHeroGetTo(chest.View.ThisGrid)
        );
    }

    /// <summary>Whether something is still to come out of a chest that the hero has opened there.</summary>
    public static bool IsOneGiving(RoomController room)
    {
        var chests = new List<ChestController>();
        room.Object.GetAllInChildren(chests);
        return chests.Exists(chest => chest._opening is not null);
    }

    public void Interact(Player player)
    {
        if (
            _isOpened
            || player is not { IsDie: false, IsForcedDeathInProgress: false }
            || GameManager.Instance.onGameStop
            || GameManager.Instance.onTransition
        )
            return;
        ChestDrops drops = CreateDrops();
        if (!IsPaid(drops.Key) && !TryPay(drops.Key))
            return;
        var blessing = new ChestBlessing(Room, drops.Key);
        bool hasThings = Room?.IsObjectConsumed(drops.Key) != true;
        _isOpened = true;
        View.PlayOpenAnimation();
        if (!hasThings && !blessing.IsOwed)
            return;
        if (!Voice.PlayDeathSound())
            Sfx.PlayAt(SfxId.Object_Chest_Open, Object.Position);
        _opening = new(player, hasThings ? drops : null, blessing);
        Run(Co_Empty(_opening));
    }

    public void ResetOpenStateForPlacement()
    {
        Interrupt();
        _isOpened = false;
    }

    /// <summary>A chest that has given everything stands open when its room is built again.</summary>
    public void SyncVisualFromRoomSave()
    {
        string key = CreateDrops().Key;
        if (Room?.IsObjectConsumed(key) == true && !new ChestBlessing(Room, key).IsOwed)
            _isOpened = true;
        View.Show(_isOpened, isLocked: !_isOpened && Type != ChestType.Special && !IsPaid(key));
    }

    /// <summary>What lay around the chest when the game was closed lies there again.</summary>
    public void HandleRoomEntered(RoomController roomController, Room room)
    {
        if (_opening is not null)
            return;
        SyncVisualFromRoomSave();
        ChestDrops drops = CreateDrops();
        if (_hasThrown || !roomController.IsObjectConsumed(drops.Key))
            return;
        _hasThrown = true;
        drops.Throw(GameManager.Instance.ActivePlayer);
    }

    protected override void Update()
    {
        if (_opening is { MayGoOn: false })
            Interrupt();
    }

    protected override void Disabled()
    {
        Interrupt();
        _hasThrown = false;
    }

    ChestDrops CreateDrops() => new(View, Room, lootTableID);

    /// <summary>The chest has had its key, and may still owe something for it.</summary>
    bool IsPaid(string key) =>
        Room is { } room
        && (
            room.IsObjectConsumed(key)
            || room.Records.IsObjectRewardPending(key)
            || new ChestBlessing(room, key).IsKnown
        );

    bool TryPay(string key)
    {
        if (Type != ChestType.Special && !ItemManager.Instance.UseKey(1))
        {
            Voice.PlayHitSound();
            InGameMessageManager.Instance.ShowLocalizedMessage("UI_No_Key", Object, InGameMessageManager.Warning);
            return false;
        }
        Room?.Records.MarkObjectRewardPending(key, persistImmediately: false);
        DailyQuestManager.Instance.ReportProgress(DailyQuestType.OpenChest, 1);
        KarmaManager.Instance.NotifyChestOpened();
        return true;
    }

    /// <summary>First the things fly out, then the hero gets the blessing.</summary>
    IEnumerator Co_Empty(Opening opening)
    {
        yield return Wait.Seconds(dropDelaySeconds);
        // Chosen before the things fly out, since a light announces it.
        Bless? chosen = ChooseBlessing(opening.Blessing);
        if (chosen is not null)
        {
            ObjectPoolManager.Instance.Get<Effect>(
                (int)PlayerEffectType.BlessingAppear,
                Object.Position,
                category: EffectCategory.Player
            );
            Sfx.PlayAt(SfxId.Blessing_Acquire, Object.Position);
            yield return Wait.Seconds(blessDropDelaySeconds);
        }
        if (opening.Drops is { } drops)
        {
            _hasThrown = true;
            drops.Throw(opening.Hero);
            Room?.MarkObjectConsumed(drops.Key, persistImmediately: false);
        }
        if (chosen is null)
        {
            _opening = null;
            yield break;
        }
        yield return Wait.Seconds(Math.Max(0, blessPopupDelaySeconds - blessDropDelaySeconds));
        Give(opening, chosen);
    }

    Bless? ChooseBlessing(ChestBlessing blessing)
    {
        (float chance, List<TierWeightEntry> tiers) = Type switch
        {
            ChestType.Gold => (goldChestBlessChance, goldChestTierWeights),
            ChestType.Special => (specialChestBlessChance, specialChestTierWeights),
            _ => (normalChestBlessChance, normalChestTierWeights),
        };
        return blessing.Choose(Type, chance, tiers);
    }

    /// <summary>Opens the board. If the hero doesn't place the blessing there, the chest shuts and keeps it.</summary>
    void Give(Opening opening, Bless chosen) =>
        opening.TakeBack = PopupCanvasManager.Instance.blessBingoPopupController.Give(
            opening.Hero,
            opening.Blessing.Create(chosen),
            laid: opening.Blessing.Settle,
            ended: isLaid =>
            {
                opening.TakeBack = null;
                if (isLaid)
                    _opening = null;
                else
                    Interrupt();
            }
        );

    /// <summary>
    /// Shuts a chest that was being emptied. The save knows what it still owes, and the next touch goes on from there.
    /// </summary>
    void Interrupt()
    {
        if (_opening is not { } opening)
            return;
        StopRoutines();
        opening.TakeBack?.Invoke();
        _opening = null;
        _isOpened = false;
        View.Show(isOpen: false, isLocked: false);
    }

    /// <summary>What the chest gives after one touch, and to whom.</summary>
    /// <param name="drops">Null when the things came out at an earlier touch.</param>
    sealed class Opening(Player hero, ChestDrops? drops, ChestBlessing blessing)
    {
        readonly RoomController? _room = GameManager.Instance.CurrentRoom;
        readonly GameManager.GameState _state = GameManager.Instance.CurrentState;

        public Player Hero => hero;
        public ChestDrops? Drops => drops;
        public ChestBlessing Blessing => blessing;

        /// <summary>Takes the blessing off the board again. Set while the board has it.</summary>
        public Action? TakeBack { get; set; }

        /// <summary>The hero is still here and able to receive something.</summary>
        public bool MayGoOn =>
            hero is { IsActive: true, IsDie: false, IsForcedDeathInProgress: false }
            && !GameManager.Instance.onGameStop
            && !GameManager.Instance.onTransition
            && GameManager.Instance.CurrentState == _state
            && GameManager.Instance.CurrentRoom == _room;
    }
}
