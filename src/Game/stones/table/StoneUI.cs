using Audio.SFX;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The table with the player's stones: three sockets, the selected stone, and a tray with all others. The rules are in
/// <see cref="StoneManager"/>. Its events redraw the table, which may happen in the middle of a press.
/// </summary>
public sealed class StoneUI : PopupUI
{
    /// <summary>The tray has at least a hundred cells, so this counts only above that.</summary>
    public int minSlotCount = 12;
    public required Rows slotContainer;
    public required Text titleText,
        unlockHintText;

    /// <summary>From left to right.</summary>
    public required StoneInventorySlotUI[] equipSlots;

    /// <summary>The text on the lid of each closed socket: the stage that opens it.</summary>
    public required Text[] opensWith;

    public required StoneInHand inHand;

    /// <summary>Seen in place of the stone while none is chosen.</summary>
    public required SceneObject hint;
    public required Text hintText;
    public required Button equipButton,
        unequipButton,
        decomposeButton,
        refineButton,
        protectButton,
        decomposeAllButton;
    public required Image protectButtonImage;
    public required Picture protectStarOn,
        protectStarOff;

    public required StoneUpgradeResultUI upgradeResult;
    public required FlyingPiece coming,
        going;

    /// <summary>The splinters that fly when a stone breaks.</summary>
    public required ToolSparks shards;

    readonly ChosenStone _chosen = new();
    bool _isRefreshing;

    // All three are made when the screen is created.
    StoneTray _tray = null!;
    StoneMotion _motion = null!;
    StoneBreaker _breaker = null!;

    static StoneManager Stones => StoneManager.Instance;

    /// <summary>Not the way out: one press too many after a stone was broken must not leave the table.</summary>
    public override Touchable? FirstForKeys =>
        _tray.Best is { } best && _tray.CellOf(best) is { button: { IsInReach: true } first } ? first : null;

    /// <summary>What the buttons beside the chosen stone are about. They are hidden while there is none.</summary>
    StoneInstance Chosen => _chosen.Stone!;

    public static string GetStatDisplayName(StoneSubOption option) => StoneWords.NameOf(option);

    public static string GetStatDisplayName(StatType statType, ModifierType modifierType) =>
        StoneWords.NameOf(statType, modifierType);

    public static bool RequiresDisassembleConfirmation(ItemRarity rarity) => rarity >= ItemRarity.Unique;

    public void Show()
    {
        if (IsOpen)
            return;
        InitializeIfNeeded();
        Forget();
        slotContainer.GoTo(0);
        Open();
    }

    public void OpenUpgradeResultUI(StoneInstance stone) => upgradeResult.Show(stone);

    public void CloseUpgradeResultUI() => upgradeResult.Hide();

    /// <summary>The result of a promotion lies over the table, so it closes first.</summary>
    public override void GoBack()
    {
        if (upgradeResult.Object.IsOn)
            upgradeResult.Hide();
        else
            base.GoBack();
    }

    protected override void Created()
    {
        base.Created();
        _tray = new(slotContainer, _chosen, Select);
        _motion = new(this, _tray);
        // The table may be gone by the time the server answers.
        _breaker = new(
            shards,
            stone =>
            {
                if (IsAlive)
                    Select(stone);
            },
            () =>
            {
                if (IsAlive)
                    ShowButtons();
            }
        );
        equipButton.Authored += Set;
        unequipButton.Authored += TakeOut;
        protectButton.Authored += Protect;
        decomposeButton.Authored += () => _breaker.Ask(Chosen);
        decomposeAllButton.Authored += _breaker.AskForMany;
        refineButton.Authored += () => Popups.Get<StoneRerollPopupUI>().OpenPopup(Chosen);
    }

    protected override void Enabled()
    {
        base.Enabled();
        // Also raised whenever a socket has changed.
        Stones.OnInventoryChanged += Refresh;
        Refresh();
        // The best stone is selected at first. If it is new, it stays marked until the player taps it.
        if (_chosen.Stone is null && _tray.Best is { } best)
            Select(best);
    }

    /// <summary>Or he would look in vain for a stone that he has just found.</summary>
    protected override void Shown()
    {
        const float Seconds = 4;
        if (DurableOutboundQueue.IsWaitingForRoom(AuthRuntimeContext.Uid))
            SystemMessages.Refuse("stone.waits", Seconds);
    }

    protected override void Disabled()
    {
        Stones.OnInventoryChanged -= Refresh;
        _tray.ForgetNew();
        upgradeResult.Hide();
        coming.Object.IsOn = going.Object.IsOn = false;
        base.Disabled();
    }

    void Refresh()
    {
        // The first reading of the inventory loads the stones, and that is told as a change.
        if (_isRefreshing)
            return;
        _isRefreshing = true;
        try
        {
            _tray.Sort(minSlotCount);
            titleText.Show(
                "stone.bag",
                Stones.Inventory.Count + Stones.EquippedSlots.Count(static stone => stone is not null),
                Game.Of<Content>().Get<StoneBag>(StoneBag.ResourceName).room
            );
            if (!_chosen.FindAgain())
                Forget();
            ShowDetail();
            _tray.Refresh();
            ShowSockets();
        }
        finally
        {
            _isRefreshing = false;
        }
    }

    void ShowSockets()
    {
        for (int slot = 0; slot < equipSlots.Length; slot++)
        {
            bool isOpen = Stones.IsEquipSlotUnlocked(slot);
            StoneInstance? stone = Stones.GetEquipped(slot);
            equipSlots[slot].SetupEquipSlot(slot, stone, isOpen, ChooseSocket);
            equipSlots[slot].SetHighlight(_chosen.Is(stone));
            opensWith[slot].Object.IsOn = !isOpen;
            if (StoneSlots.OpenedBy(slot) is { } way)
                opensWith[slot].Show("stone.opens_in", way.Chapter, way.Stage + 1);
        }
    }

    void ChooseSocket(int slot)
    {
        Select(Stones.GetEquipped(slot));
        if (Stones.GetEquipSlotUnlockLocKey(slot) is not { } key)
            return;
        unlockHintText.WriteBy(() => Game.Of<Texts>().Get(key));
        unlockHintText.Object.IsOn = true;
    }

    void Select(StoneInstance? stone)
    {
        _chosen.Stone = stone;
        unlockHintText.Object.IsOn = false;
        _tray.ShowMarks();
        ShowSockets();
        ShowDetail();
    }

    void Forget()
    {
        _chosen.Stone = null;
        unlockHintText.Object.IsOn = false;
    }

    void ShowDetail()
    {
        inHand.Object.IsOn = _chosen.Stone is not null;
        hint.IsOn = _chosen.Stone is null;
        hintText.Show(
            Stones.Inventory.Count == 0 && Stones.EquippedSlots.All(static stone => stone is null)
                ? "stone.none"
                : "stone.hint"
        );
        if (_chosen.Stone is { } stone)
            inHand.Show(stone, _chosen.IsInSocket ? null : ChosenStone.FindTarget());
        ShowButtons();
    }

    void ShowButtons()
    {
        (equipButton.Object.IsOn, unequipButton.Object.IsOn) = (!_chosen.IsInSocket, _chosen.IsInSocket);
        equipButton.isPressable = unequipButton.isPressable = !_breaker.IsBusy;
        refineButton.isPressable = protectButton.isPressable = decomposeAllButton.isPressable = !_breaker.IsBusy;
        decomposeButton.isPressable =
            !_breaker.IsBusy && !_chosen.IsInSocket && _chosen.Stone is { IsProtected: false };
        protectButtonImage.picture = _chosen.Stone is { IsProtected: true } ? protectStarOn : protectStarOff;
    }

    void Set()
    {
        StoneInstance stone = Chosen;
        int slot = ChosenStone.FindTarget();
        StoneInstance? before = Stones.GetEquipped(slot);
        if (!Stones.Equip(stone, slot))
            return;
        Sfx.Play(SfxId.UI_Equipment_Equip);
        _motion.PutIn(stone, equipSlots[slot]);
        if (before is not null)
            _motion.TakeOut(before, equipSlots[slot]);
    }

    void TakeOut()
    {
        StoneInstance stone = Chosen;
        int slot = Stones.GetEquipSlotIndex(stone);
        if (Stones.Unequip(slot))
            _motion.TakeOut(stone, equipSlots[slot]);
    }

    void Protect()
    {
        if (Stones.ToggleProtected(Chosen))
            Sfx.Play(SfxId.UI_Toggle);
    }
}
