using Audio.SFX;
using Engine;

/// <summary>
/// Lets the player drag blessings of the season onto the board of nine that all heroes of a raid share. Each move swaps
/// the contents of two places, so that no blessing can be lost or doubled.
/// </summary>
public sealed class BlessingRaidPopupController : Component
{
    const int PoolDim = 4,
        RaidDim = BorderBlockadeRaidLoadout.RaidBoardSize,
        RaidSlots = BorderBlockadeRaidLoadout.RaidSlotCount;

    public required PopupUI rearrangePopupUI;
    public required BingoBoardView bingoBoardView_4X4,
        bingoBoardView_3X3;
    public required Button confirmButton,
        cancelButton;
    public required Text countText;

    /// <summary>The places of the raid's board, followed by those from which the blessings are taken.</summary>
    readonly BlessInstance?[] _slots = new BlessInstance?[RaidSlots + BorderBlockadeRaidLoadout.PoolSlotCount];

    Action? _onConfirmed,
        _onCancelled;

    /// <summary>The blessing that is being dragged, and the place from which it was taken.</summary>
    (BlessInstance Bless, int From)? _carried;
    bool _opened,
        _fixedCanvasInputLocked;

    static DraggableIcon? Hand => DraggableIcon.InstanceOrNone;

    /// <summary>Opens the popup with an empty board. At its end, exactly one of the two actions is called.</summary>
    public void Open(BorderBlockadeSeasonConfig config, Action onConfirmed, Action onCancelled)
    {
        _onConfirmed = onConfirmed;
        _onCancelled = onCancelled;
        _opened = true;
        if (FixedCanvasManager.InstanceOrNone is { } hud)
        {
            hud.SetInputActive(false);
            _fixedCanvasInputLocked = true;
        }
        List<BorderBlockadeBlessEntry> entries = config.ResolveBlessEntries();
        Array.Clear(_slots);
        for (int i = 0; i < Math.Min(entries.Count, BorderBlockadeRaidLoadout.PoolSlotCount); i++)
            _slots[RaidSlots + i] = BorderBlockadeRaidLoadout.CreateTaggedInstance(entries[i]);
        SetUp(bingoBoardView_3X3, 0);
        SetUp(bingoBoardView_4X4, RaidSlots);
        Refresh();
        rearrangePopupUI.ConfigureDimClickToClose(false);
        rearrangePopupUI.Open();
    }

    public void Cancel()
    {
        if (_opened)
            CloseInternal(confirmed: false);
    }

    /// <summary>Asks whether to stay, to fight without blessings, or to go home.</summary>
    public void AskToLeave()
    {
        if (_opened)
            Popups
                .Get<RaidLeavePopup>()
                .Ask(BorderBlockadeService.Instance.PendingRun is not { practice: true }, Cancel, GiveUp);
    }

    public void CloseInternal(bool confirmed)
    {
        Drop(null);
        _opened = false;
        Action? onConfirmed = _onConfirmed;
        Action? onCancelled = _onCancelled;
        _onConfirmed = null;
        _onCancelled = null;
        rearrangePopupUI.Close();
        (confirmed ? onConfirmed : onCancelled)?.Invoke();
    }

    protected override void Created()
    {
        confirmButton.Clicked += OnConfirmClick;
        cancelButton.Clicked += AskToLeave;
    }

    protected override void Enabled() => ShowBanners(false);

    protected override void Disabled()
    {
        ShowBanners(true);
        Drop(null);
        if (_fixedCanvasInputLocked && FixedCanvasManager.InstanceOrNone is { } hud)
            hud.SetInputActive(true);
        _fixedCanvasInputLocked = false;
    }

    void GiveUp()
    {
        Cancel();
        GameManager.Instance.GiveUpFromSettingsToKarmaShop();
    }

    void OnConfirmClick()
    {
        List<BorderBlockadeRaidBlessPlacement> placements = [];
        for (int i = 0; i < RaidSlots; i++)
            if (_slots[i] is { } bless)
                placements.Add(
                    new()
                    {
                        slotIndex = i,
                        blessItemId = bless.BaseData.itemID,
                        fixedTag = TagOf(bless),
                    }
                );
        BorderBlockadeService.Instance.SetPendingRaidBlessPlacements(placements);
        CloseInternal(confirmed: true);
    }

    /// <summary>Hides the banners, which would cover this popup and speak of a fight that hasn't begun yet.</summary>
    static void ShowBanners(bool isShown)
    {
        if (PopupCanvasManager.InstanceOrNone is { } popups)
            popups.banners.Object.Need<Group>().alpha = isShown ? 1 : 0;
    }

    static BlessTag TagOf(BlessInstance bless)
    {
        if (bless.ActiveTags.Contains(BlessTag.Oblivion))
            return BlessTag.Oblivion;
        foreach (BlessTag tag in bless.ActiveTags)
            if (tag != BlessTag.Joker)
                return tag;
        return BlessTag.Power;
    }

    void SetUp(BingoBoardView view, int first)
    {
        for (int i = 0; i < view.slots.Length; i++)
            view.slots[i].Setup(first + i, SlotMode.Draggable, null, OnBeginDrag, OnEndDrag);
        view.SetSlotsInteractable(true);
    }

    void OnBeginDrag(int index, BlessInstance bless)
    {
        if (_carried is not null || Hand is not { } hand)
            return;
        _carried = (bless, index);
        hand.Show(bless, index, [.. bingoBoardView_3X3.slots, .. bingoBoardView_4X4.slots]);
        Refresh();
    }

    void OnEndDrag()
    {
        if (Hand is { IsShown: true, IsHeld: false } hand)
            Drop(hand.Over);
    }

    /// <param name="onto">Where to lay the dragged blessing; null to put it back where it was.</param>
    void Drop(BingoSlotUI? onto)
    {
        if (_carried is not var (bless, from))
            return;
        int to = onto?.GetIndex() ?? from;
        _carried = null;
        _slots[from] = _slots[to];
        _slots[to] = bless;
        if (onto is null || to != from)
            Sfx.Play(onto is null ? SfxId.UI_Cancel : SfxId.UI_BingoSlotPlace);
        Hand?.LetGo(to == from ? DropResult.Home : DropResult.Laid, Refresh);
    }

    void Refresh()
    {
        BlessInstance?[,] board = Show(bingoBoardView_3X3, RaidDim, 0);
        Show(bingoBoardView_4X4, PoolDim, RaidSlots);
        // Complete lines shine as in the fight, but only on the raid's own board.
        bingoBoardView_4X4.ShowLines(new BlessInstance?[PoolDim, PoolDim]);
        bingoBoardView_3X3.ShowLines(board);
        bingoBoardView_3X3.RefreshPendingNewBingoPulse(board, []);
        int laid = _slots.Take(RaidSlots).Count(static bless => bless is not null);
        countText.Show("raid.lay_count", laid);
        confirmButton.isPressable = laid > 0;
    }

    /// <summary>Shows a board. The place from which a blessing is being dragged is shown empty.</summary>
    BlessInstance?[,] Show(BingoBoardView view, int side, int first)
    {
        var state = new BlessInstance?[side, side];
        for (int i = 0; i < side * side; i++)
            state[i % side, i / side] = first + i == _carried?.From ? null : _slots[first + i];
        view.UpdateBoardFromSnapshot(state, side, new bool[side * side], null, null);
        return state;
    }
}
