/*
 * Plays a random but seeded series of actions and checks the screen and the hero after each one.
 * Try starts the game, lets Provide set up hero and equipment, and then alternates Do, which acts,
 * with Look, which compares. Findings gather in _wrong, and the first one ends the series.
 * Afterwards the line is calmed, open changes are recovered, and a last look and a count of the
 * pieces follow; any finding makes the exit code 1.
 */
using System.Numerics;
using Engine;
using OutGame.Auth;

/// <summary>
/// Somebody taps, holds, filters and scrolls at random in the equipment screen, over a line that fails and is late. The
/// hero's stats must always be those of what is shown as worn, and no cell may show what belongs to another.
/// </summary>
sealed class BagTaps(int taps, int seed)
{
    /// <summary>
    /// Provide asks for this many, and Try expects the same number at the end, in the bag and worn
    /// together.
    /// </summary>
    const int Pieces = 60;

    static readonly IReadOnlyList<StatType> _stats =
    [
        StatType.Hp,
        StatType.Attack,
        StatType.CriticalRate,
        StatType.CriticalDamage,
        StatType.DefenceRate,
        StatType.AllDamage,
    ];

    /// <summary>
    /// The one source for both actions and faults of the line, so a seed repeats the same draws as
    /// long as the game answers alike.
    /// </summary>
    readonly Random _chance = new(seed);
    readonly Findings _wrong = new();
    GameDriver _driver;
    Player _hero;
    EquipmentManager _equipment;
    EquipUI _screen;
    int _protections;

    [Trial(
        "--bag-taps",
        "taps, holds, filters, scrolls and closes the equipment screen that often over a bad line, and compares "
            + "what is seen with what is worn"
    )]
    public static int Run(int taps = 100, int seed = 1) => new BagTaps(taps, seed).Try();

    int Try()
    {
        var server = new OwnServer();
        using GameDriver driver = _driver = GameDriver.Start("ground", server: server);
        // Must come before the first action, as it sets the hero and the equipment that Look
        // reads.
        Provide(server);
        _screen = Popups.Get<EquipUI>();
        int changes = 0,
            opened = 0;
        // Listens only from here on, so the pieces handed out by Provide are not counted as
        // changes.
        _equipment.OnEquipmentChanged += () => changes++;
        for (int tap = 0; tap < taps && _wrong.Count == 0; tap++)
        {
            // About one tap in forty draws the line's state anew, and that state then holds until
            // the next draw. A cut or refusing line therefore usually spans many taps.
            if (_chance.Next(40) == 0)
            {
                _driver.Server.IsCut = _chance.Next(4) == 0;
                _driver.Server.IsRefusing = _chance.Next(6) == 0;
                _driver.Server.DelaySeconds = _chance.Next(3) == 0 ? _chance.NextDouble() * 3 : 0;
            }
            // Escape or a stray tap may have closed the screen. It gets a moment to open before
            // the next action.
            if (!_screen.IsOpen)
            {
                _driver.Find<PopupCanvasManager>().OpenEquipment();
                opened++;
                _driver.Run(0.3f);
            }
            Do(_chance.Next(100));
            Look($"tap {tap}");
        }
        // The line is mended first, because a cut one would keep the recovery below from reaching
        // the server.
        BadLine.Calm(_driver.Server);
        // Ends once the server has heard of everything.
        _driver.Ask(_ => EquipmentMutationRecovery.RecoverAsync(ItemMutationJournal.Capture()));
        _driver.Run(5);
        Look("the end");
        _wrong.TakeErrors(_driver, "the game");
        // Worn pieces leave the bag, so both are added: 57 in the bag and 3 worn are still 60. A
        // piece that is lost or doubled on the bad line shows up here.
        int pieces = _equipment.Inventory.Count + _equipment.EquippedItems.Count;
        _wrong.Expect(pieces == Pieces, $"{Pieces} pieces became {pieces}");
        Trials.Tell(
            new
            {
                taps,
                opened,
                changes,
                protections = _protections,
                wrong = _wrong.Count,
            }
        );
        return _wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>Gives him all kinds of equipment to wear.</summary>
    void Provide(OwnServer server)
    {
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _equipment = _driver.Find<EquipmentManager>();
        _equipment.Initialize();
        // The first sync has to be over before pieces are added, or the wait runs out after 20
        // seconds.
        _driver.StepUntil(() => _equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 20);
        _driver.Ask(_ => server.MarkDeveloper(AuthRuntimeContext.Uid));
        EquipmentItem[] all =
        [
            .. _driver.Find<DataManager>().ItemDB.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>(),
        ];
        // Steps through the kinds in sevens and wraps round, so kinds come more than once. With 10
        // kinds the picks are 0, 7, 4, 1, 8 and so on; all kinds are met as long as their number
        // is no multiple of 7 and at most 60.
        _driver.Ask(_ =>
            _equipment.AddEquipmentBatchAsync(
                Enumerable.Range(0, Pieces).Select(number => all[number * 7 % all.Length])
            )
        );
    }

    /// <summary>
    /// Takes 0 to 99 and reads it as a share of a hundred: 30 taps anywhere, 20 to wear, 10 to take
    /// off, 4 to protect, 4 long holds, 8 drags, 10 for filters, 2 for Escape and 12 short waits. A
    /// new action must take its share from another, as the limits are cumulative.
    /// </summary>
    void Do(int what)
    {
        // A tap may hit anything, wherever it lies.
        Vector2 place = new(_chance.Next((int)CanvasFit.Width), _chance.Next((int)CanvasFit.Height));
        if (what < 30)
            _driver.Tap(place, 0.02f);
        else if (what < 50)
            Press(_screen.equipButton);
        else if (what < 60)
            Press(_screen.unequipButton);
        else if (what < 64)
        {
            // Asks the same question as Press does, so only taps that really go out are counted.
            if (_screen.protectButton.CanBePressed)
                _protections++;
            Press(_screen.protectButton);
        }
        else if (what < 68)
            _driver.Tap(place, 0.6f);
        else if (what < 76)
            _driver.Drag(new Vector2(540, 300), new Vector2(540, _chance.Next(1900)), 0.05f);
        else if (what < 80)
            PressAny(_screen.filters.typeFilter.types);
        else if (what < 84)
            PressAny(_screen.filters.inventoryFilter.rarityButtons);
        else if (what < 86)
            Press(_screen.filters.inventoryFilter.applyButton);
        else if (what < 88)
            _driver.Press(Key.Escape, 0.02f);
        else
            _driver.Run((float)_chance.NextDouble() * 0.3f);
    }

    void PressAny(Button[] buttons) => Press(buttons[_chance.Next(buttons.Length)]);

    void Press(Button button)
    {
        // For a button that can't be pressed nothing happens, and no game time passes either.
        if (button.CanBePressed)
            _driver.Tap(_driver.PlaceOf(button), 0.02f);
    }

    void Look(string when)
    {
        // A closed screen shows nothing to compare, but the hero's stats are checked all the same.
        if (_screen.IsActive)
        {
            LookAtSlots(when);
            LookAtCells(when);
        }
        // The stats of a hero who has just put on the same pieces.
        string has = Stats();
        // The stats are read before this call, because it works them out again on the same hero.
        // If they differ afterwards, he was carrying outdated ones; the call has then replaced
        // them, and only the finding remains.
        _equipment.ApplyPermanentUpgradesTo(_hero.AttributeSystem);
        _wrong.Expect(has == Stats(), $"{when}: the hero has {has} and should have {Stats()}");
    }

    void LookAtSlots(string when)
    {
        // For a type that isn't worn the lookup gives null, so its slot must be empty too.
        foreach (
            (EquipmentType type, EquipmentSlotUI slot) in (ReadOnlySpan<(EquipmentType, EquipmentSlotUI)>)
                [
                    (EquipmentType.Earring, _screen.earringSlot),
                    (EquipmentType.Necklace, _screen.necklaceSlot),
                    (EquipmentType.Ring, _screen.ringSlot),
                    (EquipmentType.Bracelet, _screen.braceletSlot),
                ]
        )
            _wrong.Expect(
                slot.Equipment == _equipment.EquippedItems.GetValueOrDefault(type),
                $"{when}: {type} shows {slot.Equipment?.Data.Name}"
            );
    }

    void LookAtCells(string when)
    {
        var cells = new List<EquipmentSlotUI>();
        _screen.slotContainer.Object.GetAllInChildren(cells);
        // Cells without a piece are left out, since the checks below read the piece of each one.
        cells.RemoveAll(static cell => cell.Equipment is null);
        foreach (EquipmentSlotUI cell in cells)
        {
            EquipmentInstance piece = cell.Equipment;
            // While the selection panel is closed this is false for every cell, so none may be
            // highlighted then.
            bool isChosen = _screen.selectionPanel.IsActive && _screen.selectionPanel.chosen.Equipment == piece;
            _wrong.Expect(
                _equipment.Inventory.Contains(piece)
                    && cell.iconImage.picture == piece.Data.itemIcon
                    && cell.protectObject.IsOn == piece.IsProtected
                    && cell.highlightObject.IsOn == isChosen,
                $"{when}: a cell shows {piece.Data.Name} {piece.InstanceID}, protected {cell.protectObject.IsOn}, "
                    + $"chosen {cell.highlightObject.IsOn}"
            );
        }
        // Compares by id, so two pieces of the same kind are fine, but five cells with four ids
        // are not.
        _wrong.Expect(
            cells.DistinctBy(static cell => cell.Equipment.InstanceID).Count() == cells.Count,
            $"{when}: a piece is seen twice"
        );
    }

    /// <summary>
    /// Joined in the fixed order of _stats, so two readings can be compared as text.
    /// </summary>
    string Stats() => string.Join(' ', _stats.Select(_hero.AttributeSystem.GetCalculateStat));
}
