/*
 * Keeps a scene of item cells in step with EquipmentManager. Started binds the keys and buttons
 * and runs Co_Fill, which prepares the account, initializes the manager, waits for its first sync
 * and only then subscribes Show to its two change events. Keys and taps ask the manager for
 * changes and leave the cells alone; Show redraws slots, bag, power and options from the manager's
 * state. The stats are read anew in LateUpdate instead.
 */
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Tries out equipment on a foe that stands still. A tap puts a piece on or takes it off, or protects it while that is
/// switched on. N puts on the next line of each slot. B opens the bag, V fills it with hundreds and M empties it; R
/// brings three rings. After T the server refuses everything. The pieces come from the server, which gives them only to
/// developers.
/// </summary>
public sealed class EquipmentGallery : SparringRoom
{
    const int RunCost = 10,
        Stones = 20;

    static readonly IReadOnlyList<int> _lines = [1, 4, 5, 6, 7];

    public required ItemTryout earring,
        necklace,
        ring,
        bracelet;
    public required Rows bag;
    public required Toggle protects;
    public required Button mergeAll,
        raiseAll;
    public required Text power,
        options,
        stats;

    /// <summary>
    /// Cells that already have Tap as a handler. Show runs again and again over the same cells, and
    /// a second handler would make one tap put a piece on and take it off again.
    /// </summary>
    readonly HashSet<ItemTryout> _heard = [];
    int _next;

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static ServerLine Line => Game.Of<ServerConnection>().Line;

    protected override void Started()
    {
        base.Started();
        On("next line", Key.N, WearNext);
        On("open the bag", Key.B, static () => PopupCanvasManager.Instance.OpenEquipment());
        On("fill the bag", Key.V, () => Run(Co_FillBag()));
        On("empty the bag", Key.M, static () => Equipment.ResetAllEquipmentFromServerAsync().Watch("emptying the bag"));
        On("three rings", Key.R, static () =>
            Equipment
                .AddEquipmentBatchAsync(Enumerable.Repeat(Find(ItemRarity.Common, EquipmentType.Ring, line: 1), 3))
                .Watch("giving rings")
        );
        On("the server refuses, or no more", Key.T, static () => Line.IsRefusing = !Line.IsRefusing);
        mergeAll.Clicked += () =>
        {
            EquipmentMergeManager merges = EquipmentMergeManager.Instance;
            merges.Run(merges.BatchSynthesizeRoutine(onComplete: null));
        };
        raiseAll.Clicked += () => RaiseAll().Watch("raising slots");
        Run(Co_Fill());
    }

    protected override void Destroyed()
    {
        // The manager is reached through a static instance and would go on calling Show on a
        // destroyed scene. If the scene ends before Co_Fill has subscribed, removing the handlers
        // does nothing.
        Equipment.OnEquipmentChanged -= Show;
        Equipment.OnEquipmentSlotLevelsChanged -= Show;
    }

    protected override void LateUpdate()
    {
        AttributeSystem now = Hero.AttributeSystem;
        // Rates are fractions shown as percentages, so 0.25 reads 25. AllDamage is a factor around
        // 1, so 1 is taken off first: 1.25 also reads 25.
        stats.Value = Game.Of<Texts>()
            .Format(
                "equipment-gallery.stats",
                now.GetCalculateStat(StatType.Attack),
                now.GetCalculateStat(StatType.DefenceRate) * 100,
                now.GetCalculateStat(StatType.CriticalDamage) * 100,
                (now.GetCalculateStat(StatType.AllDamage) - 1) * 100
            );
    }

    IEnumerator Co_Fill()
    {
        yield return TryoutAccount.Co_Prepare();
        Equipment.Initialize();
        // The task may be null, and then there is nothing to wait for.
        if (Equipment.InitialEquipmentSyncTask is { } sync)
            yield return sync;
        Equipment.OnEquipmentChanged += Show;
        Equipment.OnEquipmentSlotLevelsChanged += Show;
        // Counted only after the sync, since before it a filled account could look empty and be
        // given the first pieces again.
        if (Equipment.Inventory.Count + Equipment.EquippedItems.Count == 0)
            yield return Equipment.AddEquipmentBatchAsync(First());
        // Needed because changes made before the subscription above did not reach Show.
        Show();
    }

    /// <summary>One piece of each line for each slot, and some to merge.</summary>
    static IEnumerable<EquipmentItem?> First()
    {
        foreach (int line in _lines)
        foreach (EquipmentType slot in Enum.GetValues<EquipmentType>())
            yield return Find(ItemRarity.Unique, slot, line);
        for (int i = 0; i < 9; i++)
            yield return Find(ItemRarity.Common, EquipmentType.Ring, line: 1);
        yield return Find(ItemRarity.Common, EquipmentType.Necklace, line: 1);
    }

    /// <summary>Brings pieces of all kinds and steps, some of them several times.</summary>
    static IEnumerator Co_FillBag()
    {
        const int Pieces = 270,
            AtOnce = 45;
        EquipmentItem[] all =
        [
            .. DataManager.Instance.ItemDB.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>(),
        ];
        // Six batches of 45, each finished before the next begins. Steps of seven mix the kinds:
        // with 100 items the indexes run 0, 7, up to 98, then 5. Unless the number of items is a
        // multiple of seven, all of them come up before one repeats.
        for (int i = 0; i < Pieces; i += AtOnce)
            yield return Equipment.AddEquipmentBatchAsync(
                Enumerable.Range(i, AtOnce).Select(number => all[number * 7 % all.Length])
            );
    }

    /// <summary>
    /// Yields null when the database has no equipment under the built id; callers pass that null on
    /// to the batch.
    /// </summary>
    static EquipmentItem? Find(ItemRarity rarity, EquipmentType slot, int line) =>
        DataManager.Instance.ItemDB.GetItemByID(new EquipmentKind(rarity, slot, Tier: 0, line).ItemId) as EquipmentItem;

    void WearNext()
    {
        int line = _lines[++_next % _lines.Count];
        // Copied to an array first, because equipping can change the inventory, and a list must
        // not change while it is enumerated.
        foreach (
            EquipmentInstance piece in Equipment
                .Inventory.Where(piece =>
                    EquipmentKind.Of(piece.Data.itemID).Line == line && piece.CurrentRarity >= ItemRarity.Unique
                )
                .ToArray()
        )
            Equipment.Equip(piece);
    }

    /// <summary>The server accepts only grindstones that were found in a run, so this begins one.</summary>
    async Task RaiseAll()
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        // A fresh id for each call, so that every click begins a run of its own.
        string run = Guid.NewGuid().ToString("N");
        purse.Runs.TryPay(RunCost, (int)PlayerType.Warrior, run, isSpecialMode: false);
        purse.Currencies.TryChangeAtOnce(ItemIDType.Grindstone, Stones, "equipment_gallery", key: null);
        // The count is read again for each slot. Once no grindstones are left the server is not
        // asked any more, and the first refusal ends the whole round.
        foreach (EquipmentType slot in Enum.GetValues<EquipmentType>())
            if (
                SaveLoadDataManager.Instance.Server.grindstone > 0
                && !await Equipment.TryUpgradeEquipmentSlotServerAsync(slot, 1)
            )
                return;
    }

    void Show()
    {
        foreach (
            (EquipmentType slot, ItemTryout cell) in (ReadOnlySpan<(EquipmentType, ItemTryout)>)
                [
                    (EquipmentType.Earring, earring),
                    (EquipmentType.Necklace, necklace),
                    (EquipmentType.Ring, ring),
                    (EquipmentType.Bracelet, bracelet),
                ]
        )
        {
            Hear(cell);
            // An empty slot passes null for the piece but still shows its level, such as " +3".
            cell.Show(Equipment.EquippedItems.GetValueOrDefault(slot), $" +{Equipment.GetEquipmentSlotLevel(slot)}");
        }
        // The callback hears each cell as it is filled, so a cell that appears later gets its
        // handler too.
        bag.Show(Equipment.Inventory, (ItemTryout cell, EquipmentInstance piece) =>
        {
            Hear(cell);
            cell.Show(piece);
        });
        power.Value = $"{Hero.AttributeSystem.GetStableCombatPower():N0}";
        // Lists one option per row, from worn pieces only, and of those only the options that
        // unlock at Unique.
        options.Value = string.Join(
            '\n',
            Equipment
                .EquippedItems.Values.SelectMany(static piece => piece.GetUnlockedSubOptions())
                .Where(static option => option.unlockRarity == ItemRarity.Unique)
                .Select(static option =>
                    UiLocalizationHelper.OxLocFormatOrFallback(
                        option.localizationKey,
                        option.fallbackText,
                        [.. option.localizationArgs]
                    )
                )
        );
    }

    void Hear(ItemTryout cell)
    {
        if (_heard.Add(cell))
            cell.Tapped += Tap;
    }

    void Tap(object? shown)
    {
        // An empty cell hands over null, which ends here.
        if (shown is not EquipmentInstance piece)
            return;
        // Protecting comes first, so while it is switched on a tap never changes what is worn.
        // Otherwise the tapped piece is compared with the one worn in its slot: the same piece
        // comes off, a different one goes on.
        if (protects.isSet)
            Equipment.SetProtectedAsync(piece, !piece.IsProtected).Watch("protecting equipment");
        else if (Equipment.EquippedItems.GetValueOrDefault(piece.Data.equipmentType) == piece)
            Equipment.Unequip(piece.Data.equipmentType);
        else
            Equipment.Equip(piece);
    }
}
