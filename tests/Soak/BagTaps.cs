using System.Numerics;
using Engine;
using OutGame.Auth;

/// <summary>
/// Somebody taps, holds, filters and scrolls at random in the equipment screen, over a line that fails and is late. The
/// hero's stats must always be those of what is shown as worn, and no cell may show what belongs to another.
/// </summary>
sealed class BagTaps(int taps)
{
    const int Pieces = 60;

    readonly Random _chance = new(taps);
    readonly List<string> _wrong = [];
    GameDriver _driver;
    Player _hero;
    EquipmentManager _equipment;
    EquipUI _screen;
    int _protectedPieces;

    [Trial(
        "--bag-taps",
        "taps, holds, filters, scrolls and closes the equipment screen that often over a bad line, and compares "
            + "what is seen with what is worn"
    )]
    public static int Run(int taps = 100) => new BagTaps(taps).Try();

    int Try()
    {
        var server = new OwnServer();
        using GameDriver driver = _driver = GameDriver.Start("ground", server: server);
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _equipment = _driver.Find<EquipmentManager>();
        _equipment.Initialize();
        _driver.StepUntil(() => _equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 20);
        _driver.Ask(_ => server.MarkDeveloper(AuthRuntimeContext.Uid));
        EquipmentItem[] all =
        [
            .. _driver.Find<DataManager>().ItemDB.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>(),
        ];
        _driver.Ask(_ =>
            _equipment.AddEquipmentBatchAsync(
                Enumerable.Range(0, Pieces).Select(number => all[number * 7 % all.Length])
            )
        );
        _screen = Popups.Get<EquipUI>();
        int worn = 0;
        int opened = 0;
        _equipment.OnEquipmentChanged += () => worn++;
        for (int tap = 0; tap < taps && _wrong.Count == 0; tap++)
        {
            if (_chance.Next(40) == 0)
                (_driver.Server.IsCut, _driver.Server.IsRefusing, _driver.Server.DelaySeconds) = (
                    _chance.Next(4) == 0,
                    _chance.Next(6) == 0,
                    _chance.Next(3) == 0 ? _chance.NextDouble() * 3 : 0
                );
            if (!_screen.IsOpen)
            {
                _driver.Find<PopupCanvasManager>().OpenEquipment();
                opened++;
                _driver.Run(0.3f);
            }
            Do(_chance.Next(100));
            Look($"tap {tap}");
        }
        BadLine.Calm(_driver.Server);
        // Until the server has heard of everything.
        _driver.Ask(_ => EquipmentMutationRecovery.RecoverAsync(ItemMutationJournal.Capture()));
        _driver.Run(5);
        Look("the end");
        Trials.Tell(
            new
            {
                taps,
                opened,
                changes = worn,
                protectedPieces = _protectedPieces,
                pieces = _equipment.Inventory.Count + _equipment.EquippedItems.Count,
                errors = _driver.Log.Errors.Count,
                wrong = _wrong,
            }
        );
        foreach (string error in _driver.Log.Errors.Take(3))
            Console.WriteLine(error);
        int errors = _driver.Log.Errors.Count;
        _driver.Log.Errors.Clear();
        return _wrong.Count == 0 && errors == 0 && _equipment.Inventory.Count + _equipment.EquippedItems.Count == Pieces
            ? 0
            : 1;
    }

    void Do(int what)
    {
        // Anything that can be pressed, wherever it lies.
        Vector2 place = new(_chance.Next((int)CanvasFit.Width), _chance.Next((int)CanvasFit.Height));
        if (what < 30)
            _driver.Tap(place, 0.02f);
        else if (what < 50)
            Press(_screen.equipButton);
        else if (what < 60)
            Press(_screen.unequipButton);
        else if (what < 64)
        {
            if (_screen.protectButton.CanBePressed)
                _protectedPieces++;
            Press(_screen.protectButton);
        }
        else if (what < 68)
            _driver.Tap(place, 0.6f);
        else if (what < 76)
            _driver.Drag(new Vector2(540, 300), new Vector2(540, _chance.Next(1900)), 0.05f);
        else if (what < 80)
            Press(_screen.filters.typeFilter.types[_chance.Next(4)]);
        else if (what < 84)
            Press(_screen.filters.inventoryFilter.rarityButtons[_chance.Next(6)]);
        else if (what < 86)
            Press(_screen.filters.inventoryFilter.applyButton);
        else if (what < 88)
            _driver.Press(Key.Escape, 0.02f);
        else
            _driver.Run((float)_chance.NextDouble() * 0.3f);
    }

    void Press(Button button)
    {
        if (button.CanBePressed)
            _driver.Tap(_driver.PlaceOf(button), 0.02f);
    }

    void Look(string when)
    {
        if (_screen.IsActive)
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
                if (slot.Equipment != _equipment.EquippedItems.GetValueOrDefault(type))
                    _wrong.Add($"{when}: {type} shows {slot.Equipment?.Data.Name}");
            var cells = new List<EquipmentSlotUI>();
            _screen.slotContainer.Object.GetAllInChildren(cells);
            foreach (EquipmentSlotUI cell in cells)
                if (
                    cell.Equipment is { } piece
                    && (
                        !_equipment.Inventory.Contains(piece)
                        || cell.iconImage.picture != piece.Data.itemIcon
                        || cell.protectObject.IsOn != piece.IsProtected
                        || cell.highlightObject.IsOn
                            != (_screen.selectionPanel.IsActive && _screen.selectionPanel.chosen.Equipment == piece)
                    )
                )
                    _wrong.Add(
                        $"{when}: a cell shows {piece.Data.Name} {piece.InstanceID}, protected "
                            + $"{cell.protectObject.IsOn}, chosen {cell.highlightObject.IsOn}"
                    );
            if (
                cells
                    .Select(static cell => cell.Equipment)
                    .OfType<EquipmentInstance>()
                    .GroupBy(static piece => piece.InstanceID)
                    .Any(static alike => alike.Count() > 1)
            )
                _wrong.Add($"{when}: a piece is seen twice");
        }
        // As a hero who has just put these on.
        StatType[] stats =
        [
            StatType.Hp,
            StatType.Attack,
            StatType.CriticalRate,
            StatType.CriticalDamage,
            StatType.DefenceRate,
            StatType.AllDamage,
        ];
        float[] has = [.. stats.Select(_hero.AttributeSystem.GetCalculateStat)];
        _equipment.ApplyPermanentUpgradesTo(_hero.AttributeSystem);
        float[] should = [.. stats.Select(_hero.AttributeSystem.GetCalculateStat)];
        if (!has.SequenceEqual(should))
            _wrong.Add($"{when}: the hero has {string.Join(' ', has)} and should have {string.Join(' ', should)}");
    }
}
