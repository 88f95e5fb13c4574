using Engine;
using OutGame.Auth;
using static EquipmentService;

/// <summary>
/// The account's equipment, worn or not. The server owns it, but putting on and taking off is shown at once. The pieces
/// lie in <see cref="EquipmentBag"/> and the levels of the slots in <see cref="EquipmentSlots"/>. Whatever the player
/// changes goes through <see cref="EquipmentChanges"/>, and from there to the server by <see cref="EquipmentService"/>.
/// </summary>
public sealed partial class EquipmentManager : Singleton<EquipmentManager>, IForgetsAccount
{
    public const int MaxEquipmentSlotLevel = EquipmentSlotUpgradeCostConfig.MaxLevel;

    /// <summary>How much each level of a slot adds to the stats of the piece in it, as a fraction.</summary>
    public float slotStatBonusPerLevel;
    public EquipmentSlotSetBonusConfig slotSetBonusConfig = new();

    readonly EquipmentBag _bag;
    readonly EquipmentSlots _slots;
    readonly EquipmentChanges _changes;
    readonly WornStats _stats;
    readonly WornEffects _effects;

    /// <summary>Describes the pieces whose effects the hero has now, to see whether others are worn.</summary>
    string _wornSince = "";
    bool _isInitialized;

    public EquipmentManager()
    {
        _bag = new(RefreshIfOthersAreWorn);
        _slots = new(SlotsChanged);
        _stats = new(this);
        _effects = new(this);
        _changes = new(_bag, _slots);
    }

    /// <summary>Raised before <see cref="OnEquipmentChanged"/> where both are raised.</summary>
    public event Action? OnInventoryChanged
    {
        add => _bag.InventoryChanged += value;
        remove => _bag.InventoryChanged -= value;
    }
    public event Action? OnEquipmentChanged
    {
        add => _bag.WornChanged += value;
        remove => _bag.WornChanged -= value;
    }
    public event Action? OnEquipmentSlotLevelsChanged;

    /// <summary>Ends when the server has answered, or can't be reached.</summary>
    public Task? InitialEquipmentSyncTask { get; private set; }

    /// <summary>Called when somebody is signed in. Only the first call counts.</summary>
    public void Initialize()
    {
        if (_isInitialized)
            return;
        _isInitialized = true;
        // Reads the pieces from the save, so that the hero wears them before the server has answered.
        _ = Inventory;
        InitialEquipmentSyncTask = _changes.Sync();
        InitialEquipmentSyncTask.Watch("reading the equipment");
    }

    // The pieces.

    /// <summary>The pieces that nobody wears.</summary>
    public IReadOnlyList<EquipmentInstance> Inventory => _bag.Unworn;
    public IReadOnlyDictionary<EquipmentType, EquipmentInstance> EquippedItems => _bag.Worn;

    public EquipmentInstance? FindOwnedEquipment(string? instanceId) => _bag.Find(instanceId);

    public void LoadFromRuntime() => _bag.Load();

    public void Equip(EquipmentInstance? piece) => _changes.Wear(piece);

    public void Unequip(EquipmentType slot) => _changes.TakeOff(slot);

    // Asking the server.

    /// <param name="baseInstanceId">The piece that gets better. It may be protected.</param>
    public Task<bool> MergeEquipmentAsync(
        List<string>? instanceIdsToRemove,
        int newItemId,
        ItemRarity currentRarity,
        string baseInstanceId
    ) => _changes.Merge(instanceIdsToRemove, newItemId, currentRarity, baseInstanceId);

    public Task<bool> MergeEquipmentBatchAsync(List<MergeEquipmentBatchEntryDto>? merges) => _changes.Merge(merges);

    public bool IsProtectionChangePending => !_bag.Unconfirmed.IsEmpty;

    public Task<bool> SetProtectedAsync(EquipmentInstance? piece, bool isProtected) =>
        _changes.Protect(piece, isProtected);

    // Taking over the server's answers.

    /// <summary>
    /// Reads all pieces from the server. New ones are marked in the camp. The line is good then, so the server also
    /// hears of all changes that have no answer yet. False without an answer.
    /// </summary>
    internal async Task<bool> Read()
    {
        bool isTold = await Take(ReadNewest(), failure: null, areNew: true);
        if (isTold)
            _changes.SendWorn();
        return isTold;
    }

    /// <param name="markNewInventoryPin">New pieces are marked in the camp.</param>
    /// <returns>The ids of the new pieces, if they are marked or collected.</returns>
    public List<string> ApplyServerList(
        List<EquipmentEntryDto>? equipment,
        bool markNewInventoryPin = false,
        bool collectNewInstanceIds = false
    )
    {
        List<string> added = _bag.Replace(
            equipment,
            markNewInventoryPin ? SaveLoadDataManager.Instance.MarkPendingEquipmentInventoryPins : null
        );
        return markNewInventoryPin || collectNewInstanceIds ? added : [];
    }

    /// <returns>The ids of the new pieces.</returns>
    public List<string> MergeServerCreatedEquipment(List<EquipmentEntryDto>? made) => _bag.Add(made);

    /// <inheritdoc cref="EquipmentSlots.Take"/>
    internal void TakeSlotLevels(EquipmentSlotLevelsFb told) => _slots.Take(told);

    public void ApplyRecoveredEquipmentState(ItemMutationJournal.Scope scope, List<EquipmentEntryDto>? equipment)
    {
        if (equipment is not null && scope.IsCurrent)
            _bag.Replace(equipment, SaveLoadDataManager.Instance.MarkPendingEquipmentMergePins);
    }

    // The slots.

    public int GetEquipmentSlotLevel(EquipmentType slot) => _slots[slot];

    public int GetMinEquipmentSlotLevel() => _slots.Lowest;

    /// <summary>Whether the slot can be raised with the grindstones that the player has.</summary>
    public bool CanRaiseSlot(EquipmentType slot) => _slots.CanRaise(slot);

    public float SlotStatBonusPerLevel => slotStatBonusPerLevel;

    public float GetSlotStatMultiplierForLevel(int level) =>
        1 + slotStatBonusPerLevel * Math.Clamp(level, 0, MaxEquipmentSlotLevel);

    public float GetSlotAmplifyPercentDisplay(int level) =>
        slotStatBonusPerLevel * Math.Clamp(level, 0, MaxEquipmentSlotLevel) * 100;

    public Task EnsureEquipmentSlotLevelsAsync() => _slots.Ensure();

    /// <summary>Shows a raise that the server hasn't confirmed yet, or takes it back.</summary>
    public void ApplyOptimisticSlotLevel(EquipmentType slot, int level) => _slots.Show(slot, level);

    /// <param name="combatPowerBefore">Given for a raise that is shown already.</param>
    public Task<bool> TryUpgradeEquipmentSlotServerAsync(
        EquipmentType slot,
        int delta,
        int? combatPowerBefore = null
    ) => _changes.Raise(slot, delta, combatPowerBefore);

    // What the equipment gives.

    public void ApplyPermanentUpgradesTo(AttributeSystem stats) => _stats.GiveTo(stats);

    /// <inheritdoc cref="WornStats.GainOf"/>
    public int GainOf(AttributeSystem stats, EquipmentInstance piece) => _stats.GainOf(stats, piece);

    /// <inheritdoc cref="WornStats.GainOfLevel"/>
    public int GainOfLevel(AttributeSystem stats, EquipmentType slot) => _stats.GainOfLevel(stats, slot);

    public void AccumulateEquippedConstStatsInto(Dictionary<StatType, float> totals) =>
        _stats.AddTo(totals, ModifierType.Const);

    public void AccumulateEquippedPercentStatsInto(Dictionary<StatType, float> totals) =>
        _stats.AddTo(totals, ModifierType.Percent);

    public static float ComputeFinalConstEquipmentStatLine(EquipmentInstance piece, EquipmentStat line) =>
        piece.FinalValue(line.value);

    public static bool IsStableCombatPowerSource(object? source) => WornStats.IsSource(source);

    public float GetEquippedMaxHpShieldPercentSum() =>
        _stats.Sum(static option =>
            option.specialEffectType == EquipmentSpecialEffectType.MaxHpShieldPercent ? option.value : 0
        );

    public float GetEquippedCombatPowerAllDamageEquivalentSum() =>
        _stats.Sum(static option => option.combatPowerAllDamageEquivalent);

    /// <summary>Whether blows with the worn pieces may burn, freeze, poison or shock a foe.</summary>
    internal bool CausesConditions => _stats.Sum(static option => option.conditionData is null ? 0 : 1) > 0;

    /// <summary>Gives the hero in play the stats and effects of his equipment anew.</summary>
    public void RefreshActivePlayerEquipmentEffects()
    {
        _wornSince = WhatIsWorn();
        _effects.Refresh(GameManager.Instance.ActivePlayer);
    }

    /// <summary>The part of the hero's shield that is granted anew at each load.</summary>
    /// <param name="hero">Left out, the one in play.</param>
    public int GetEquipmentShieldContributionForSave(Player? hero = null) =>
        _effects.Of(hero)?.EquipmentShieldContribution ?? 0;

    /// <inheritdoc cref="GetEquipmentShieldContributionForSave"/>
    public int GetComputedEquipmentShieldTarget(Player? hero = null) =>
        _effects.Of(hero)?.ComputeEquipmentShieldTarget() ?? 0;

    public void SetEquipmentShieldContributionForSync(Player hero, int amount) =>
        _effects.Of(hero)?.SetEquipmentShieldContribution(amount);

    void IForgetsAccount.ForgetAccount()
    {
        EquipmentService.ClearAccountScopedCache();
        _slots.Forget();
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        slotStatBonusPerLevel = Game.Of<Content>()
            .Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName)
            .morePerLevel;
        EventManager.Instance.OnPlayerSpawned += HeroCame;
        Game.Application.Resumed += Return;
        Game.Application.FocusGained += Return;
    }

    protected override void Destroyed()
    {
        EventManager.Instance.OnPlayerSpawned -= HeroCame;
        Game.Application.Resumed -= Return;
        Game.Application.FocusGained -= Return;
        _effects.Drop();
        base.Destroyed();
    }

    /// <summary>The hero is gone with the scene.</summary>
    protected override void SceneLeft() => _effects.Drop();

    void HeroCame(Player hero) => RefreshActivePlayerEquipmentEffects();

    /// <summary>Called when the player returns to the game. Tries again what has failed before.</summary>
    void Return()
    {
        if (!_isInitialized)
            return;
        EnsureEquipmentSlotLevelsAsync().Watch("reading the slots");
        _changes.SendWorn();
    }

    void SlotsChanged()
    {
        RefreshActivePlayerEquipmentEffects();
        OnEquipmentSlotLevelsChanged.Tell("equipment");
    }

    /// <summary>
    /// Called after every change of the pieces. The server's answer, a merge or another account may have changed the
    /// worn ones.
    /// </summary>
    void RefreshIfOthersAreWorn()
    {
        if (WhatIsWorn() != _wornSince)
            RefreshActivePlayerEquipmentEffects();
    }

    string WhatIsWorn() =>
        string.Join(
            ' ',
            EquippedItems.Values.Select(static piece =>
                $"{piece.InstanceID}:{piece.Data.itemID}:{piece.CurrentRarity}:{piece.EnhancementLevel}"
            )
        );
}
