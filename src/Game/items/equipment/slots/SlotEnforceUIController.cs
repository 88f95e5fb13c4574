using Audio.SFX;
using Engine;
using OutGame.Analytics;

/// <summary>
/// Raises the chosen slot. The new level is shown at once. If the server refuses or doesn't answer, it is taken back
/// and read again.
/// </summary>
public sealed class SlotEnforceUIController : Component
{
    const int Highest = EquipmentSlotUpgradeCostConfig.MaxLevel;
    const float SlowSeconds = 0.2f;

    public required SlotEnforceUI popup;

    EquipmentType _selectedType;

    /// <summary>The number of this visit. An answer to an earlier visit doesn't free the button.</summary>
    int _visit;
    bool _enforceRequestInFlight;
    double _askedAt;

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static List<EquipmentSlotSetBonusRow> Bonuses => Equipment.slotSetBonusConfig.rows;
    static int Owned => UserCurrencyManager.Instance.Grindstone;

    public void Open()
    {
        if (popup.IsOpen)
            return;
        popup.InitializeIfNeeded();
        _selectedType = EquipmentType.Earring;
        popup.Open();
    }

    public void SelectSlot(EquipmentType type)
    {
        if (type != _selectedType)
            Sfx.Play(SfxId.UI_EquipmentSlotCategory);
        _selectedType = type;
        Refresh();
    }

    protected override void Created()
    {
        for (int i = 0; i < popup.tabs.Length; i++)
        {
            var type = (EquipmentType)i;
            popup.tabs[i].button.Authored += () => SelectSlot(type);
        }
        popup.enforceButton.Authored += () => Raise().Watch("raising a slot");
        popup.setBonusRows.Show(Bonuses, (SetBonusRow row, EquipmentSlotSetBonusRow bonus) =>
            row.Show(bonus, Equipment.GetMinEquipmentSlotLevel())
        );
    }

    protected override void Enabled()
    {
        Equipment.OnEquipmentSlotLevelsChanged += Refresh;
        Equipment.OnEquipmentChanged += Refresh;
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
        _visit++;
        _enforceRequestInFlight = false;
    }

    protected override void Update()
    {
        bool turns = _enforceRequestInFlight && Clock.IsRealOver(_askedAt + SlowSeconds);
        popup.enforceWaiting.Object.IsOn = turns;
        popup.enforceCostText.Object.IsOn = !turns;
    }

    static EquipmentSlotSetBonusRow? NextBonus() =>
        Bonuses.Find(static row => row.minLevelAllSlots > Equipment.GetMinEquipmentSlotLevel());

    void OnGrindstoneChanged(int count) => Refresh();

    void Refresh()
    {
        for (int i = 0; i < popup.tabs.Length; i++)
        {
            var type = (EquipmentType)i;
            EquipmentSlotUI tab = popup.tabs[i];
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
        int level = Equipment.GetEquipmentSlotLevel(_selectedType),
            next = Math.Min(level + 1, Highest);
        EquipmentInstance? worn = Equipment.EquippedItems.GetValueOrDefault(_selectedType);
        popup.enforceSlotIcon.place = _selectedType;
        popup.enforceSlotIcon.Setup(worn, null);
        popup.enforceNameText.Show($"UI_Slot_{_selectedType}_Name");
        popup.enforceLevelBeforeText.Value = $"+{level}";
        popup.enforceLevelAfterText.Value = $"+{next}";
        popup.slotLine.Show(static () => Game.Of<Texts>().Get("slots.worn_here"), (Part(level), Part(next)));
        List<EquipmentStat> lines = worn?.Data.baseStats.FindAll(static line => line.modifierType == ModifierType.Const)
            ?? [];
        for (int i = 0; i < popup.statLines.Length; i++)
            if (worn is not null && i < lines.Count)
                popup.statLines[i].Show(NameOf(lines[i]), NowAndNext(worn, lines[i]));
            else
                popup.statLines[i].ShowNone();

        string Part(int at) => string.Create(Texts.Writing, $"+{Equipment.GetSlotAmplifyPercentDisplay(at):0.#}%");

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
        int level = Equipment.GetEquipmentSlotLevel(_selectedType),
            price = Game.Of<Content>()
                .Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName)
                .GetCostForStep(level);
        bool isHighest = level >= Highest,
            isEnough = Owned >= price;
        popup.enforceButton.isPressable = !isHighest && isEnough && !_enforceRequestInFlight;
        if (isHighest)
            popup.enforceCostText.Value = "-";
        else
            popup.enforceCostText.Show("slots.raise", price);
        popup.enforceCostText.color = isHighest || isEnough ? null : popup.enforceCostInsufficientColor;
        popup.moreText.Object.IsOn = !isHighest && !isEnough;
    }

    async Task Raise()
    {
        RtOp? op = RetentionTelemetry.BeginAction(RtAction.EquipUpgrade, $"{_selectedType}".ToLowerInvariant());
        EquipmentType slot = _selectedType;
        int level = Equipment.GetEquipmentSlotLevel(slot),
            visit = _visit;
        _enforceRequestInFlight = true;
        CombatPowerSnapshots.TryRoundActiveCombatPower(out int power);
        Equipment.ApplyOptimisticSlotLevel(slot, level + 1);
        Celebrate();
        RetentionTelemetry.ReportAction(op, RtActionPhase.LocalApplied, "applied", null, RtAuthority.LocalPending);
        _askedAt = Clock.RealTime;
        bool isRaised;
        try
        {
            isRaised = await Equipment.TryUpgradeEquipmentSlotServerAsync(slot, 1, power);
        }
        finally
        {
            if (visit == _visit)
            {
                _enforceRequestInFlight = false;
                Refresh();
            }
        }
        RetentionTelemetry.ReportAction(
            op,
            isRaised ? RtActionPhase.Confirmed : RtActionPhase.Rejected,
            isRaised ? "ok" : "fail",
            isRaised ? null : RtReason.Unknown,
            RtAuthority.ServerSnapshot
        );
        if (isRaised)
            RetentionTelemetry.OnGrowthChanged();
        else
        {
            // The server may have taken the price all the same.
            UserCurrencyManager.Instance.SyncBalancesAsync(silent: true).Watch("reading the grindstones");
        }
    }

    void Celebrate()
    {
        Sfx.Play(SfxId.UI_EquipmentSlotEnforce);
        popup.enforceSlotFx.Fly();
        popup.wheel.Push();
        popup.enforceSlotIcon.Land(0);
    }
}
