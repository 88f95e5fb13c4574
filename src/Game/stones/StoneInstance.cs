using Engine;

/// <summary>One stone that the account owns, with the options that it has rolled.</summary>
public sealed partial class StoneInstance
{
    public const int OptionLockSlotCount = StoneSettings.LockedOptions;

    readonly List<StoneSubOption> _options = [];
    readonly bool[] _locks = new bool[OptionLockSlotCount];

    /// <summary>The stats that one option raises. The list is kept to save memory.</summary>
    readonly List<StatType> _raised = [];

    public StoneInstance(StoneItem data)
        : this(data, data.displayRarity) { }

    public StoneInstance(StoneItem data, ItemRarity rarity)
        : this(data, rarity, instanceId: null, subOptions: null, isProtected: false, rerollCount: 0, optionLocks: null)
    { }

    /// <param name="instanceId">Left out, it gets a new one.</param>
    public StoneInstance(
        StoneItem data,
        ItemRarity rarity,
        string? instanceId,
        IList<StoneSubOption>? subOptions,
        bool isProtected,
        int rerollCount,
        IList<bool>? optionLocks
    )
    {
        Data = data;
        CurrentRarity = rarity;
        InstanceID = string.IsNullOrEmpty(instanceId) ? Guid.NewGuid().ToString() : instanceId;
        IsProtected = isProtected;
        SetRerollCount(rerollCount);
        _options.AddRange(subOptions ?? []);
        SetOptionLocks(optionLocks);
    }

    public StoneItem Data { get; private set; }
    public ItemRarity CurrentRarity { get; private set; }
    public string InstanceID { get; }

    /// <summary>The stone can't be broken up.</summary>
    public bool IsProtected { get; private set; }

    /// <summary>The rolls that were paid since the stone's last promotion.</summary>
    public int RerollCount { get; private set; }
    public IReadOnlyList<StoneSubOption> SubOptions => _options;
    public int MaxSubOptionCount => Data.maxSubOptionCount;

    public void SetProtected(bool isProtected) => IsProtected = isProtected;

    public void SetRerollCount(int count) => RerollCount = Math.Max(0, count);

    // Locked options stay when all others are rolled.

    public bool GetOptionLock(int slotIndex) => slotIndex is >= 0 and < OptionLockSlotCount && _locks[slotIndex];

    public void SetOptionLocks(IList<bool>? locks)
    {
        for (int slot = 0; slot < OptionLockSlotCount; slot++)
            _locks[slot] = slot < locks?.Count && locks[slot];
        UnlockEmptySlots();
    }

    public bool[] CopyOptionLocks() => [.. _locks];

    public void ClearOptionLocks() => Array.Clear(_locks);

    // Options.

    /// <summary>Options beyond <see cref="MaxSubOptionCount"/> are left out.</summary>
    public void ReplaceSubOptions(IList<StoneSubOption> next) => Replace(next.Take(MaxSubOptionCount));

    public bool ReplaceSubOptionAt(int slotIndex, StoneSubOption next)
    {
        if (slotIndex < 0 || slotIndex >= _options.Count)
            return false;
        _options[slotIndex] = next;
        return true;
    }

    public void ApplyPromoteLocal(StoneItem nextData, ItemRarity nextRarity, StoneSubOption newOption)
    {
        Data = nextData;
        CurrentRarity = nextRarity;
        RerollCount = 0;
        _options.Add(newOption);
        ClearOptionLocks();
    }

    /// <summary>Takes a promotion back, all but the opened locks.</summary>
    public void RestorePromoteSnapshot(
        StoneItem data,
        ItemRarity rarity,
        IList<StoneSubOption> options,
        int rerollCount
    )
    {
        (Data, CurrentRarity) = (data, rarity);
        SetRerollCount(rerollCount);
        Replace(options);
    }

    // What the stone gives.

    /// <summary>Fills both lists: each modifier belongs to the stat at the same place.</summary>
    public void CollectSubOptionStatModifiers(
        List<StatType> statTypesBuffer,
        List<StatModifier> modifiersBuffer,
        object? source
    )
    {
        statTypesBuffer.Clear();
        modifiersBuffer.Clear();
        StoneSubOptionPool? pool = StoneManager.Instance.Settings.SubOptionPool;
        foreach (StoneSubOption option in _options)
        {
            if (StoneSubOptionPool.EffectOf(option.optionKey) is not null)
                continue;
            _raised.Clear();
            if (pool?.TryGetEntry(option.optionKey, out StoneSubOptionPool.Entry? entry) == true)
                StoneSubOptionPool.CollectAppliedStatTypes(entry, _raised);
            else
                _raised.Add(option.statType);
            float value = ValueOf(option);
            foreach (StatType stat in _raised)
            {
                statTypesBuffer.Add(stat);
                modifiersBuffer.Add(new(value, ModifierOf(stat, option), source ?? this, StatModifierLayer.Meta));
            }
        }
    }

    /// <summary>How much of an effect that is no stat its options give together.</summary>
    public float SumOf(string effect)
    {
        float sum = 0;
        foreach (StoneSubOption option in _options)
            if (StoneSubOptionPool.NormalizeOptionKey(option.optionKey) == effect)
                sum += Math.Max(0, option.value);
        return sum;
    }

    // Storing.

    /// <param name="slot">-1 for a stone that isn't set.</param>
    public StoneSaveData ToSave(int slot) =>
        new()
        {
            itemId = Data.itemID,
            instanceId = InstanceID,
            rarity = (int)CurrentRarity,
            isEquipped = slot >= 0,
            equipSlotIndex = slot,
            isProtected = IsProtected,
            rerollCount = RerollCount,
            optionLocks = CopyOptionLocks(),
            subOptions = _options.ConvertAll(StoneSubOptionSave.FromRuntime),
        };

    /// <summary>Null for a stone that this version doesn't know.</summary>
    public static StoneInstance? FromSave(StoneSaveData kept)
    {
        if (StoneManager.ResolveStoneItem(kept.itemId) is not { } item)
        {
            Log.Warning($"[StoneManager] Skip unknown stone itemId={kept.itemId}");
            return null;
        }
        ItemRarity rarity = Enum.IsDefined((ItemRarity)kept.rarity) ? (ItemRarity)kept.rarity : item.displayRarity;
        return new(
            item,
            rarity,
            kept.instanceId,
            [.. kept.subOptions.Select(static option => option.ToRuntime())],
            kept.isProtected,
            kept.rerollCount,
            kept.optionLocks
        );
    }

    /// <summary>Defence is rolled in points, and the hero's stat is a fraction.</summary>
    static float ValueOf(StoneSubOption option) =>
        option is { statType: StatType.DefenceRate, modifierType: ModifierType.Const }
            ? MathF.Abs(option.value) / 100
            : option.value;

    /// <summary>Bonuses to these two stats are always added up, also those that are rolled as percentages.</summary>
    static ModifierType ModifierOf(StatType raised, StoneSubOption option) =>
        raised is StatType.SkillDamage or StatType.NormalAttackDamage ? ModifierType.Const : option.modifierType;

    void Replace(IEnumerable<StoneSubOption> next)
    {
        StoneSubOption[] taken = [.. next];
        _options.Clear();
        _options.AddRange(taken);
        UnlockEmptySlots();
    }

    void UnlockEmptySlots()
    {
        for (int slot = _options.Count; slot < OptionLockSlotCount; slot++)
            _locks[slot] = false;
    }
}
