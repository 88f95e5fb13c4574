/*
 * Plays the equipment screen with random input and compares it after every step with the
 * EquipmentManager. Provide signs in and gives the pieces, and has to run first because it sets
 * the hero and the manager that all checks read. The loop in Try then disturbs the line now and
 * then, reopens the screen when it was closed, calls PressAnything and lets Look check slots,
 * cells and stats. It stops at the first finding. At the end the line is calmed, open changes are
 * settled with the server, and the pieces are counted.
 */
using System.Numerics;
using Engine;
using OutGame.Auth;

/// <summary>
/// A player taps, holds, filters and scrolls at random in the equipment screen, over a bad line. The hero's stats must
/// always be those of the pieces that are shown as worn, and no cell may show another piece than it stands for.
/// </summary>
sealed class BagTaps(int taps, int seed)
{
    /// <summary>
    /// Putting on, taking off and protecting may move or mark pieces but not make or lose any, so
    /// inventory and worn pieces must add up to this number at the end.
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

    readonly Random _chance = new(seed);
    readonly Findings _wrong = new();
    GameDriver _driver;
    Player _hero;
    EquipmentManager _equipment;
    EquipUI _screen;
    /// <summary>
    /// Counts the taps on the protect button while it could be pressed, not the protections that
    /// the server granted.
    /// </summary>
    int _protections;

    [Trial(
        "--bag-taps",
        "taps, holds, filters, scrolls and closes the equipment screen that often over a bad line, and "
            + "compares what is shown with what is worn"
    )]
    public static int Run(int taps = 100, int seed = 1) => new BagTaps(taps, seed).Try();

    int Try()
    {
        var server = new OwnServer();
        using GameDriver driver = _driver = GameDriver.Start("ground", server: server);
        Provide(server);
        _screen = Popups.Get<EquipUI>();
        int changes = 0,
            opened = 0;
        // Only reported, to show whether the random taps have really changed the equipment.
        _equipment.OnEquipmentChanged += () => changes++;
        for (int tap = 0; tap < taps && _wrong.Count == 0; tap++)
        {
            // About one tap in 40, so the line changes two or three times in the default 100 taps
            // and stays as it is in between.
            if (_chance.Next(40) == 0)
                DisturbLine();
            if (!_screen.IsOpen)
            {
                _driver.Find<PopupCanvasManager>().OpenEquipment();
                opened++;
                _driver.Run(0.3f);
            }
            PressAnything();
            Look($"tap {tap}");
        }
        // The recovery below needs a line that answers; on a cut one it could not settle the open
        // changes.
        BadLine.Calm(_driver.Server);
        // Returns once the server has heard of everything.
        _driver.Ask(_ => EquipmentMutationRecovery.RecoverAsync(ItemMutationJournal.Capture()));
        _driver.Run(5);
        Look("the end");
        _wrong.TakeErrors(_driver, "the game");
        int pieces = _equipment.Inventory.Count + _equipment.EquippedItems.Count;
        _wrong.Expect(pieces == Pieces, $"{Pieces} pieces became {pieces}");
        return _wrong.Tell(
            new
            {
                taps,
                opened,
                changes,
                protections = _protections,
            }
        );
    }

    /// <summary>Gives the player all kinds of equipment.</summary>
    void Provide(OwnServer server)
    {
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _equipment = _driver.Find<EquipmentManager>();
        _equipment.Initialize();
        // The first sync has to be over before pieces are added, so that the two don't overlap.
        _driver.StepUntil(() => _equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 20);
        _driver.Ask(_ => server.MarkDeveloper(AuthRuntimeContext.Uid));
        EquipmentItem[] all =
        [
            .. _driver.Find<DataManager>().ItemDB.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>(),
        ];
        // Steps of seven mix the kinds: with 10 kinds the pieces begin with numbers 0, 7, 4, 1 and
        // 8, and the remainder starts over when the list is used up.
        _driver.Ask(_ =>
            _equipment.AddEquipmentBatchAsync(
                Enumerable.Range(0, Pieces).Select(number => all[number * 7 % all.Length])
            )
        );
    }

    /// <summary>
    /// Draws all three troubles anew, so a call can also mend the line: none of them is chosen in
    /// 3/4 * 5/6 * 2/3 of the calls, about 42 in 100.
    /// </summary>
    void DisturbLine()
    {
        _driver.Server.IsCut = _chance.Next(4) == 0;
        _driver.Server.IsRefusing = _chance.Next(6) == 0;
        _driver.Server.DelaySeconds = _chance.Next(3) == 0 ? _chance.NextDouble() * 3 : 0;
    }

    void PressAnything()
    {
        // The cases below are upper bounds, so each share is the difference to the bound before:
        // 50 to 59 takes a piece off, 10 in 100. The last 12 in 100 press nothing and let up to
        // 0.3 seconds pass, in which late answers can arrive.
        int what = _chance.Next(100);
        // Some taps land anywhere on the screen.
        Vector2 place = new(_chance.Next((int)CanvasFit.Width), _chance.Next((int)CanvasFit.Height));
        switch (what)
        {
            case < 30:
                _driver.Tap(place, 0.02f);
                break;
            case < 50:
                Press(_screen.equipButton);
                break;
            case < 60:
                Press(_screen.unequipButton);
                break;
            case < 64:
                // Asked before the press, since Press passes silently over a button that can't be
                // pressed.
                if (_screen.protectButton.CanBePressed)
                    _protections++;
                Press(_screen.protectButton);
                break;
            case < 68:
                // The same place as a tap, but held for 0.6 seconds in place of 0.02.
                _driver.Tap(place, 0.6f);
                break;
            case < 76:
                // The finger starts at a fixed point and ends at any height from 0 to 1899, so the
                // list is pulled by a different length each time.
                _driver.Drag(new Vector2(540, 300), new Vector2(540, _chance.Next(1900)), 0.05f);
                break;
            case < 80:
                PressAny(_screen.filters.typeFilter.types);
                break;
            case < 84:
                PressAny(_screen.filters.inventoryFilter.rarityButtons);
                break;
            case < 86:
                Press(_screen.filters.inventoryFilter.applyButton);
                break;
            case < 88:
                _driver.Press(Key.Escape, 0.02f);
                break;
            default:
                _driver.Run((float)_chance.NextDouble() * 0.3f);
                break;
        }
    }

    void PressAny(Button[] buttons) => Press(buttons[_chance.Next(buttons.Length)]);

    /// <summary>
    /// Taps the place where the button is instead of calling its action, so the press takes the
    /// same way as a finger's. A button that can't be pressed is skipped, and the turn passes
    /// without input.
    /// </summary>
    void Press(Button button)
    {
        if (button.CanBePressed)
            _driver.Tap(_driver.PlaceOf(button), 0.02f);
    }

    /// <summary>
    /// Slots and cells are compared only while the screen is active; the stats are compared even
    /// when it is closed.
    /// </summary>
    void Look(string when)
    {
        if (_screen.IsActive)
        {
            LookAtSlots(when);
            LookAtCells(when);
        }
        // Putting the same pieces on again must give the same stats.
        string has = Stats();
        // This changes the hero: he goes on with the stats worked out anew. Has must therefore be
        // read before it, and a difference shows up only in the first look after it arose.
        _equipment.ApplyPermanentUpgradesTo(_hero.AttributeSystem);
        _wrong.Expect(has == Stats(), $"{when}: the hero has {has} and should have {Stats()}");
    }

    /// <summary>
    /// A type with nothing worn gives null, so its slot must be empty too.
    /// </summary>
    void LookAtSlots(string when)
    {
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
        // Cells without a piece stand for nothing and would break the checks below, which read the
        // piece.
        cells.RemoveAll(static cell => cell.Equipment is null);
        foreach (EquipmentSlotUI cell in cells)
        {
            EquipmentInstance piece = cell.Equipment;
            // While the selection panel is closed no piece is chosen, so no cell may be
            // highlighted then.
            bool isChosen = _screen.selectionPanel.IsActive && _screen.selectionPanel.chosen.Equipment == piece;
            // Looking the piece up in the inventory finds cells that still show one that has left
            // it; the other three compare what is drawn with the piece itself.
            _wrong.Expect(
                _equipment.Inventory.Contains(piece)
                    && cell.iconImage.picture == piece.Data.itemIcon
                    && cell.protectObject.IsOn == piece.IsProtected
                    && cell.highlightObject.IsOn == isChosen,
                $"{when}: a cell shows {piece.Data.Name} {piece.InstanceID}, protected {cell.protectObject.IsOn}, "
                    + $"chosen {cell.highlightObject.IsOn}"
            );
        }
        // Cells with the pieces 5, 5 and 8 give two distinct numbers for three cells, which is a
        // finding.
        _wrong.Expect(
            cells.DistinctBy(static cell => cell.Equipment.InstanceID).Count() == cells.Count,
            $"{when}: a piece is seen twice"
        );
    }

    /// <summary>
    /// Joins the values in the fixed order of _stats, so two texts are equal only when all values
    /// print alike.
    /// </summary>
    string Stats() => string.Join(' ', _stats.Select(_hero.AttributeSystem.GetCalculateStat));
}
