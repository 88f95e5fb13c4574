/*
 * Each choice of a tab and each change of levels, pieces or grindstones leads to Refresh, which
 * redraws the tabs, the chosen slot, the button and the bonus rows from what the managers hold at
 * that moment. A press goes through Raise to ShowAndSend, which applies the new level locally and
 * then asks the server, while Raise waits for the answer and reports it. The field _pending links
 * the button's lock, the late sign and that answer. Enabled and Disabled add and remove the same
 * handlers, so they must be changed in pairs.
 */
using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Analytics;

/// <summary>
/// Fills the screen that raises equipment slots, and raises the chosen one. The new level is shown at once. If the
/// server refuses or doesn't answer, <see cref="EquipmentSlots"/> takes it back.
/// </summary>
public sealed class SlotEnforceUIController : Component
{
    const int Highest = EquipmentSlotUpgradeCostConfig.MaxLevel;
    /// <summary>
    /// An answer within 0.2 seconds brings up no waiting sign. The other value is the pause between
    /// two raises while the button is held.
    /// </summary>
    const float SlowSeconds = 0.2f,
        HeldStepSeconds = 0.12f;

    public required SlotEnforceUI popup;

    EquipmentType _selectedType;

    /// <summary>
    /// The raise for whose answer the button waits. A closed screen forgets it, so a late answer must not end the wait
    /// for a newer one.
    /// </summary>
    PendingRaise? _pending;

    /// <summary>
    /// Locks the button while it waits. If it were not pressable, keys would leave it as one that can't be paid.
    /// </summary>
    Group _lock = null!; // Made when it is created.

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static List<EquipmentSlotSetBonusRow> Bonuses => Equipment.slotSetBonusConfig.rows;
    static int Owned => UserCurrencyManager.Instance.Grindstone;

    public void Open()
    {
        if (popup.IsOpen)
            return;
        // Each opening starts at the earring, while a call on an open screen keeps the chosen tab.
        _selectedType = EquipmentType.Earring;
        popup.Open();
    }

    public void SelectSlot(EquipmentType type)
    {
        // Compares with the old choice, so it must come before the assignment. Choosing the same
        // tab again is silent but still redraws.
        if (type != _selectedType)
            Sfx.Play(SfxId.UI_EquipmentSlotCategory);
        _selectedType = type;
        Refresh();
    }

    protected override void Created()
    {
        for (int i = 0; i < popup.tabs.Length; i++)
        {
            // The handler needs a copy of its own: the loop shares one i, which would be past the
            // last tab by the time of a tap.
            var type = (EquipmentType)i;
            popup.tabs[i].button.Authored += () => SelectSlot(type);
        }
        _lock = popup.enforceButton.Object.Add(new Group());
        popup.enforceButton.Authored += () => Raise().Watch("raising a slot");
        popup.enforceButton.Held += () => Run(Co_RaiseWhileHeld());
        // The lowest level is read inside the callback, so each call sees the current one.
        popup.setBonusRows.Show(Bonuses, (SetBonusRow row, EquipmentSlotSetBonusRow bonus) =>
            row.Show(bonus, Equipment.GetMinEquipmentSlotLevel())
        );
    }

    protected override void Enabled()
    {
        Equipment.OnEquipmentSlotLevelsChanged += Refresh;
        Equipment.OnEquipmentChanged += Refresh;
        // The handlers are already in place, so a change that this read brings is shown. The
        // Refresh below doesn't wait for it and draws the levels known so far.
        Equipment.EnsureEquipmentSlotLevelsAsync().Watch("reading the slots");
        UserCurrencyManager.Instance.OnGrindstoneChanged += OnGrindstoneChanged;
        Refresh();
        if (NextBonus() is { } next)
            popup.setBonusRows.GoTo(Bonuses.IndexOf(next));
    }

    protected override void Disabled()
    {
        Equipment.OnEquipmentSlotLevelsChanged -= Refresh;
        Equipment.OnEquipmentChanged -= Refresh;
        UserCurrencyManager.Instance.OnGrindstoneChanged -= OnGrindstoneChanged;
        _pending = null;
    }

    protected override void Update()
    {
        // A raise begun at 10.0 counts as late from about 10.2 on; the sign then takes the place
        // of the price.
        bool isLate = _pending is { } raise && Clock.IsRealOver(raise.BegunAt + SlowSeconds);
        popup.enforceWaiting.Object.IsOn = isLate;
        popup.enforceCostText.Object.IsOn = !isLate;
    }

    /// <summary>
    /// Takes the first match in config order, so it is the nearest bonus only while the rows are
    /// sorted by level. With a lowest level of 5 and rows for 5, 10 and 20 it is the one for 10;
    /// null when all are reached.
    /// </summary>
    static EquipmentSlotSetBonusRow? NextBonus() =>
        Bonuses.Find(static row => row.minLevelAllSlots > Equipment.GetMinEquipmentSlotLevel());

    void OnGrindstoneChanged(int count) => Refresh();

    void Refresh()
    {
        for (int i = 0; i < popup.tabs.Length; i++)
        {
            var type = (EquipmentType)i;
            EquipmentSlotUI tab = popup.tabs[i];
            // Tab, sprite and enum value share one index, so their orders must agree.
            tab.SetStaticIcon(tab.equipCategorySprites[i]);
            tab.SetSlotEnforceChrome(Equipment.GetEquipmentSlotLevel(type), Equipment.CanRaiseSlot(type));
            tab.SetHighlight(type == _selectedType);
            tab.iconImage.tint = type == _selectedType ? Color.White : popup.enforceOtherColor;
        }
        ShowSlot();
        ShowButton();
        popup.ownedCountText.Show("UI_CurrentlyOwn_Name", Owned);
        popup.setBonusRows.Refresh();
    }

    void ShowSlot()
    {
        // At the highest level both are equal, so before and after show the same.
        int level = Equipment.GetEquipmentSlotLevel(_selectedType),
            next = Math.Min(level + 1, Highest);
        EquipmentInstance? worn = Equipment.EquippedItems.GetValueOrDefault(_selectedType);
        popup.enforceSlotIcon.place = _selectedType;
        popup.enforceSlotIcon.Setup(worn, null);
        // The key contains the enum's name, as in UI_Slot_Earring_Name, so renaming a value breaks
        // the lookup.
        popup.enforceNameText.Show($"UI_Slot_{_selectedType}_Name");
        popup.enforceLevelBeforeText.Value = $"+{level}";
        popup.enforceLevelAfterText.Value = $"+{next}";
        popup.slotLine.Show(static () => Game.Of<Texts>().Get("slots.worn_here"), (Part(level), Part(next)));
        // Only constant base stats count. With two of them and three lines, the third shows none,
        // and so do all lines when nothing is worn.
        for (int i = 0; i < popup.statLines.Length; i++)
            if (worn?.Data.baseStats.Where(IsPlain).ElementAtOrDefault(i) is { } line)
                popup.statLines[i].Show(NameOf(line), NowAndNext(worn, line));
            else
                popup.statLines[i].ShowNone();

        string Part(int at) =>
            string.Create(Texts.Writing, $"+{Equipment.GetSlotAmplifyPercentDisplay(at):0.#}{Texts.Percent}");

        static bool IsPlain(EquipmentStat line) => line.modifierType == ModifierType.Const;

        static Func<string> NameOf(EquipmentStat line) => () => EquipmentNames.OfStat(line.statType, line.modifierType);

        (string, string) NowAndNext(EquipmentInstance piece, EquipmentStat line) =>
            EquipmentSlotStatPreviewUtil.FormatRaise(
                EquipmentManager.ComputeFinalConstEquipmentStatLine(piece, line),
                level,
                next,
                Equipment.SlotStatBonusPerLevel,
                line.statType,
                line.modifierType
            );
    }

    void ShowButton()
    {
        int level = Equipment.GetEquipmentSlotLevel(_selectedType);
        // Below the highest level, a no from CanRaiseSlot is taken as too few grindstones, and the
        // price's colour and the hint follow from that.
        bool canRaise = Equipment.CanRaiseSlot(_selectedType),
            isHighest = level >= Highest,
            lacksStones = !canRaise && !isHighest;
        popup.enforceButton.isPressable = canRaise;
        // The lock follows _pending only when this runs, so clearing the field needs a Refresh
        // afterwards.
        _lock.isLocked = _pending is not null;
        if (isHighest)
            popup.enforceCostText.Value = "-";
        else
            popup.enforceCostText.Show("slots.raise", EquipmentSlots.PriceAfter(level).Amount);
        popup.enforceCostText.color = lacksStones ? popup.enforceCostInsufficientColor : null;
        popup.moreText.Object.IsOn = lacksStones;
        AttributeSystem? hero = isHighest ? null : GameManager.Instance.ActivePlayer?.AttributeSystem;
        popup.powerText.Object.IsOn = hero is not null;
        if (hero is not null)
            popup.powerText.Value = CombatPowerDisplayFormat.FormatChange(Equipment.GainOfLevel(hero, _selectedType));
    }

    /// <summary>One level after the other, each once the server has granted the one before.</summary>
    IEnumerator Co_RaiseWhileHeld()
    {
        // Asked again before each raise, so letting go or running out of grindstones ends the
        // series.
        while (popup.enforceButton is { IsHeldDown: true, CanBePressed: true })
        {
            Task<bool> raise = Raise();
            raise.Watch("raising a slot");
            yield return Wait.Ended(raise);
            // Success is tested first, since reading Result of a failed task would throw.
            if (raise is not { IsCompletedSuccessfully: true, Result: true })
                yield break;
            yield return Wait.RealSeconds(HeldStepSeconds);
        }
    }

    /// <summary>False when the slot has kept its level.</summary>
    async Task<bool> Raise()
    {
        RtOp? op = RetentionTelemetry.BeginAction(RtAction.EquipUpgrade, $"{_selectedType}".ToLowerInvariant());
        var raise = new PendingRaise(Clock.RealTime);
        // Set before the level is applied, so that a Refresh caused by the new level already locks
        // the button.
        _pending = raise;
        bool isRaised;
        try
        {
            // The slot is passed on now, so choosing another tab during the wait doesn't change
            // which one is raised.
            isRaised = await ShowAndSend(_selectedType, op);
        }
        finally
        {
            // This also runs when the request throws, or the button would stay locked. The field
            // is cleared before Refresh, which reads it.
            if (_pending == raise)
            {
                _pending = null;
                Refresh();
            }
        }
        Report(op, isRaised);
        // The server may have taken the price of a failed raise all the same.
        if (!isRaised)
            UserCurrencyManager.Instance.Currencies.Read().Watch("reading the grindstones");
        return isRaised;
    }

    /// <summary>Shows the new level before the server is asked. False when the raise has failed.</summary>
    Task<bool> ShowAndSend(EquipmentType slot, RtOp? op)
    {
        // The power must be taken before the new level counts, or it would already include the
        // raise.
        CombatPowerSnapshots.TryRoundActiveCombatPower(out int powerBefore);
        Equipment.ApplyOptimisticSlotLevel(slot, Equipment.GetEquipmentSlotLevel(slot) + 1);
        Celebrate();
        RetentionTelemetry.ReportAction(op, RtActionPhase.LocalApplied, "applied", null, RtAuthority.LocalPending);
        return Equipment.TryUpgradeEquipmentSlotServerAsync(slot, 1, powerBefore);
    }

    static void Report(RtOp? op, bool isRaised)
    {
        RetentionTelemetry.ReportAction(
            op,
            isRaised ? RtActionPhase.Confirmed : RtActionPhase.Rejected,
            isRaised ? "ok" : "fail",
            isRaised ? null : RtReason.Unknown,
            RtAuthority.ServerSnapshot
        );
        // Growth counts only once the server has agreed, not when the level is first shown.
        if (isRaised)
            RetentionTelemetry.OnGrowthChanged();
    }

    /// <summary>
    /// Runs at the press and not at the answer, so a raise that is refused later has had its sound
    /// and sparks too.
    /// </summary>
    void Celebrate()
    {
        Sfx.Play(SfxId.UI_EquipmentSlotEnforce);
        popup.enforceSlotFx.Fly();
        popup.wheel.Push();
        popup.enforceSlotIcon.Land(0);
    }

    /// <summary>
    /// A plain class, so comparing goes by identity: two raises begun at the same moment still
    /// differ.
    /// </summary>
    sealed class PendingRaise(double begunAt)
    {
        public double BegunAt => begunAt;
    }
}
