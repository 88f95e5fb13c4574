using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Takes a key and pays for it: things fly out, and some chests hold a blessing. The save knows how far that was, so a
/// chest that was interrupted goes on from there. It never asks for a second key and gives nothing twice.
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

    bool _isOpened,
        _hasThrown;

    /// <summary>While the chest is being emptied.</summary>
    Payment? _payment;
    Action? _takeBack;

    Chest View => Object.Need<Chest>();
    CharacterAudio Voice => soundPlayer ?? Object.Need<CharacterAudio>();
    RoomController? Room => View.OwnRoom;
    ChestDrops Drops => new(View, Room, lootTableID);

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
            && (chest.Type == ChestType.Special || ItemManager.Instance.Keys > 0 || chest.IsPaid(chest.Drops.Key))
            && !room.IsClosedSecretZone(chest.View.ThisGrid)
        );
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
        ChestDrops drops = Drops;
        if (!IsPaid(drops.Key) && !TryPay(drops.Key))
            return;
        var blessing = new ChestBlessing(Room, drops.Key);
        bool isEmptied = Room?.IsObjectConsumed(drops.Key) == true;
        _isOpened = true;
        View.PlayOpenAnimation();
        if (isEmptied && !blessing.IsOwed)
            return;
        if (!Voice.PlayDeathSound())
            Sfx.PlayAt(SfxId.Object_Chest_Open, Object.Position);
        _payment = new(player, GameManager.Instance.CurrentRoom, GameManager.Instance.CurrentState);
        Run(Co_Pay(player, drops, blessing, isEmptied));
    }

    public void ResetOpenStateForPlacement()
    {
        Cancel();
        _isOpened = false;
    }

    /// <summary>A chest that has given all stands open when its room is built again.</summary>
    public void SyncVisualFromRoomSave()
    {
        string key = Drops.Key;
        if (Room?.IsObjectConsumed(key) == true && !new ChestBlessing(Room, key).IsOwed)
            _isOpened = true;
        View.Show(_isOpened);
    }

    /// <summary>What lay around the chest when the game was closed lies there again.</summary>
    public void HandleRoomEntered(RoomController roomController, Room room)
    {
        if (_payment is not null)
            return;
        SyncVisualFromRoomSave();
        if (_hasThrown || !roomController.IsObjectConsumed(Drops.Key))
            return;
        _hasThrown = true;
        Drops.Throw(GameManager.Instance.ActivePlayer);
    }

    protected override void Update()
    {
        if (_payment is { MayGoOn: false })
            Cancel();
    }

    protected override void Disabled()
    {
        Cancel();
        _hasThrown = false;
    }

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

    IEnumerator Co_Pay(Player hero, ChestDrops drops, ChestBlessing blessing, bool isEmptied)
    {
        yield return Wait.Seconds(dropDelaySeconds);
        (float chance, List<TierWeightEntry> tiers) = Type switch
        {
            ChestType.Gold => (goldChestBlessChance, goldChestTierWeights),
            ChestType.Special => (specialChestBlessChance, specialChestTierWeights),
            _ => (normalChestBlessChance, normalChestTierWeights),
        };
        Bless? chosen = blessing.Choose(Type, chance, tiers);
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
        if (!isEmptied)
        {
            _hasThrown = true;
            drops.Throw(hero);
            Room?.MarkObjectConsumed(drops.Key, persistImmediately: false);
        }
        if (chosen is null)
        {
            _payment = null;
            yield break;
        }
        yield return Wait.Seconds(Math.Max(0, blessPopupDelaySeconds - blessDropDelaySeconds));
        Give(hero, chosen, blessing);
    }

    void Give(Player hero, Bless chosen, ChestBlessing blessing) =>
        _takeBack = PopupCanvasManager.Instance.blessBingoPopupController.Give(
            hero,
            blessing.Create(chosen),
            laid: blessing.Settle,
            ended: isLaid =>
            {
                _takeBack = null;
                if (isLaid)
                    _payment = null;
                // The chest can be opened again, and holds the same.
                else
                    Cancel();
            }
        );

    /// <summary>What the chest owes is in the save, and the next touch goes on from there.</summary>
    void Cancel()
    {
        StopRoutines();
        _takeBack?.Invoke();
        _takeBack = null;
        if (_payment is null)
            return;
        _payment = null;
        _isOpened = false;
        View.Show(isOpen: false);
    }

    sealed record Payment(Player Hero, RoomController? Room, GameManager.GameState State)
    {
        /// <summary>The hero can still be paid, here and now.</summary>
        public bool MayGoOn =>
            Hero is { IsActive: true, IsDie: false, IsForcedDeathInProgress: false }
            && !GameManager.Instance.onGameStop
            && !GameManager.Instance.onTransition
            && GameManager.Instance.CurrentState == State
            && GameManager.Instance.CurrentRoom == Room;
    }
}
