using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The player's stones, and all that can be done with them. The server owns them, but changes are shown at once. The
/// stones themselves are in <see cref="OwnedStones"/>, and each kind of request to the server has a class of its own,
/// such as <see cref="StoneBreaking"/>.
/// </summary>
public sealed partial class StoneManager : Singleton<StoneManager>, IForgetsAccount
{
    public const int StoneItemIdCommon = StonePromotion.FirstItemId,
        StoneItemIdMythic = StoneItemIdCommon + (int)ItemRarity.Mythic,
        EquipSlotCount = StoneSettings.WornStones,
        EquipSlot1UnlockStageIndex = 0,
        EquipSlot2UnlockStageIndex = 0;

    public required StoneSettings settings;

    readonly OwnedStones _stones;
    readonly StoneStats _stats;
    readonly StoneLine _line;
    readonly StoneSettingChanges _changes;
    readonly StoneBreaking _breaking;
    readonly StoneRerolls _rerolls;
    readonly StonePromotions _promotions;
    bool _isInitialized;

    public StoneManager()
    {
        _stones = new(RefreshPlayerBaseStats);
        _stats = new(_stones);
        _line = new(_stones);
        _changes = new(_stones);
        _breaking = new(_stones, _line);
        _rerolls = new(_stones, _line);
        _promotions = new(_stones, _line);
    }

    /// <summary>
    /// Where both events are raised, this one comes first. Only when a stone is taken out of its socket for good, it
    /// comes last.
    /// </summary>
    public event Action? OnInventoryChanged
    {
        add => _stones.InventoryChanged += value;
        remove => _stones.InventoryChanged -= value;
    }
    public event Action? OnEquipmentChanged
    {
        add => _stones.EquipmentChanged += value;
        remove => _stones.EquipmentChanged -= value;
    }

    public StoneSettings Settings => settings;

    /// <summary>Called when somebody is signed in. Only the first call counts.</summary>
    public void Initialize()
    {
        if (_isInitialized)
            return;
        _isInitialized = true;
        _stones.LoadOnce();
        EventManager.Instance.OnPlayerSpawned += HeroCame;
        RefreshPlayerBaseStats();
        SyncFromServerAsync(markNewInventoryPin: false).Watch("reading the stones");
    }

    // The stones.

    /// <summary>The stones that aren't set.</summary>
    public IReadOnlyList<StoneInstance> Inventory => _stones.Loose;
    public IReadOnlyList<StoneInstance?> EquippedSlots => _stones.Worn;

    public StoneInstance? GetEquipped(int slotIndex) => IsValidEquipSlot(slotIndex) ? _stones.Worn[slotIndex] : null;

    public int GetEquipSlotIndex(StoneInstance? instance) => _stones.SlotOf(instance);

    public bool TryGetByInstanceId(string instanceId, [NotNullWhen(true)] out StoneInstance? instance)
    {
        instance = _stones.Find(instanceId);
        return instance is not null;
    }

    public int CountOwnedByItemId(int itemId) =>
        Inventory.Concat(EquippedSlots).Count(stone => stone?.Data.itemID == itemId);

    public static StoneItem? ResolveStoneItem(int itemId) =>
        DataManager.Instance.ItemDB.GetItemByID(itemId) as StoneItem;

    public static bool IsValidEquipSlot(int slotIndex) => slotIndex is >= 0 and < EquipSlotCount;

    public bool IsEquipSlotUnlocked(int slotIndex) =>
        GetEquipped(slotIndex) is not null || StoneSlots.IsOpen(slotIndex);

    /// <summary>Null for a slot that is open.</summary>
    public string? GetEquipSlotUnlockLocKey(int slotIndex) =>
        IsEquipSlotUnlocked(slotIndex) ? null : StoneSlots.TextOf(slotIndex);

    // Found stones.

    public StoneInstance? GrantByItemId(int itemId, bool rollSubOptions)
    {
        if (ResolveStoneItem(itemId) is { } item)
            return Grant(item, rollSubOptions);
        Log.Warning($"[StoneManager] GrantByItemId failed: itemId={itemId} is not StoneItem.");
        return null;
    }

    /// <summary>
    /// Asks the server to add the stone. It is in the bag once the server has done so, which may be after a restart or
    /// when there is room again. The returned one only shows what was found.
    /// </summary>
    public StoneInstance? Grant(StoneItem item, bool rollSubOptions)
    {
        if (AuthRuntimeContext.Uid.Length == 0)
        {
            Log.Warning(
                $"[StoneManager] Grant rejected before enqueue: authenticated uid is empty. itemId={item.itemID}"
            );
            return null;
        }
        List<StoneSubOption> options = [];
        if (rollSubOptions && Settings.SubOptionPool is { } pool)
            options = pool.RollSubOptions(item.maxSubOptionCount, item.displayRarity, Settings, Game.Of<IChance>());
        else if (rollSubOptions)
            Log.Warning("[StoneManager] RollInitialSubOptions: StoneSettings/SubOptionPool missing.");
        var payload = new DurableOutboundQueue.StoneAddPayload
        {
            itemId = item.itemID,
            rarity = (int)item.displayRarity,
            subOptions = options.ConvertAll(StoneEntries.ToServer),
        };
        return DurableOutboundQueue.Leave(QueueItemType.StoneAdd, "stone:add:" + PurseCalls.NewKey, payload)
            ? new(
                item,
                item.displayRarity,
                instanceId: null,
                options,
                isProtected: false,
                rerollCount: 0,
                optionLocks: null
            )
            : null;
    }

    // What the stones give.

    /// <summary>How much of an effect that is no stat the set stones give together: 0.1 for a tenth.</summary>
    /// <param name="effect">A key of <see cref="StoneSubOptionPool"/>.</param>
    public float SumOf(string effect)
    {
        float sum = 0;
        foreach (StoneInstance? stone in _stones.Worn)
            sum += stone?.SumOf(effect) ?? 0;
        return sum;
    }

    /// <summary>From 0 to 1.</summary>
    public float GetEquippedInvincibilityOnHitChance() =>
        Math.Clamp(SumOf(StoneSubOptionPool.InvincibilityOnHitChanceOptionKey), 0, 1);

    public float GetEquippedKarmaGainBonusFraction() => SumOf(StoneSubOptionPool.KarmaGainPercentOptionKey);

    /// <summary>From 0 to 1.</summary>
    public float GetEquippedExtraGoldOnGainChance() =>
        Math.Clamp(SumOf(StoneSubOptionPool.ExtraGoldOnGainChanceOptionKey), 0, 1);

    public static bool ShouldGrantExtraGoldOnGain(float chance, float randomValue) =>
        Math.Clamp(randomValue, 0, 1) < Math.Clamp(chance, 0, 1);

    public void RefreshPlayerBaseStats() => _stats.GiveTo(GameManager.Instance.ActivePlayer?.AttributeSystem);

    void IForgetsAccount.ForgetAccount() => ForgetUnconfirmed();

    protected override void Destroyed()
    {
        EventManager.Instance.OnPlayerSpawned -= HeroCame;
        base.Destroyed();
    }

    void HeroCame(Player hero) => RefreshPlayerBaseStats();
}
