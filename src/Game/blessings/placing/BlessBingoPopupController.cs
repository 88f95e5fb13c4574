using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Each blessing that a hero gets passes through here before it counts. One is laid at a time; the next one waits for
/// it.
/// </summary>
public sealed class BlessBingoPopupController : Component
{
    const float ConfirmButtonOpenDelaySeconds = 0.5f;

    public required BlessBingoPopup view;
    public required CurseReveal reveal;
    public float curseEffectDuration = 0.8f;

    readonly OpeningListeners _confirmed = new(),
        _closed = new(),
        _disabled = new();
    Queue<Opening> _waiting = new();
    int _openings,
        _newest;
    Opening? _now;
    BlessingPlacement? _placement;
    PlacementOutcome? _outcome;
    Routine? _confirming;
    BoardBefore _before = null!; // Set with each blessing that is shown.

    /// <summary>The blessing of which the player was told that it would be left behind.</summary>
    BlessInstance? _warnedOf;
    BingoSlotUI[] _slots = [];
    double _confirmFrom;
    bool _canConfirm;

    /// <summary>The placement has become true. It is told before <see cref="Closed"/>.</summary>
    public event Action Confirmed
    {
        add => _confirmed.Add(value, _openings + 1);
        remove => _confirmed.Remove(value);
    }
    public event Action Closed
    {
        add => _closed.Add(value, _openings + 1);
        remove => _closed.Remove(value);
    }

    /// <summary>The screen was switched off, at its own end or by somebody else.</summary>
    public new event Action Disabled
    {
        add => _disabled.Add(value, _openings + 1);
        remove => _disabled.Remove(value);
    }

    /// <summary>The slot in which the new one should lie.</summary>
    public BingoSlotUI? Offered => SlotAt(_placement?.Offered(Board.Curses.IsSlotCursed));

    /// <summary>The slot over which keys hold the new blessing from the start.</summary>
    public BingoSlotUI? OfferedAtOnce => SlotAt(_placement?.OfferedAtOnce(Board.Curses.IsSlotCursed));

    bool IsBusy => _outcome is not null || reveal.Overlay is not null;
    bool IsReady => _canConfirm && !IsBusy && Clock.IsRealOver(_confirmFrom);

    PlacementLook Look => field ??= new(view, reveal);
    PlacementHints Hints => field ??= new(this);

    static BingoManager Board => BingoManager.Instance;
    static DraggableIcon Carrier => DraggableIcon.Instance;

    /// <summary>A scene that goes may take it away in the middle of a drag.</summary>
    static DraggableIcon? HandThatIsLeft => DraggableIcon.InstanceOrNone;

    /// <summary>Whoever wants to know what becomes of the blessing subscribes first.</summary>
    public void Open(Player player, BlessInstance acquiredBlessInstance)
    {
        acquiredBlessInstance.HiddenUntilPlacement = KarmaNegativeRuntimeState.IsActive(
            player,
            KarmaNegativeFlag.HideUnplacedBlessings
        );
        _waiting.Enqueue(new(++_openings, player, acquiredBlessInstance));
        ShowNext();
    }

    /// <summary>Nothing is laid, unless the player has confirmed it already.</summary>
    public void Close()
    {
        if (_outcome is not null)
            Finish();
        else if (_now is { } ended)
        {
            PutBack();
            Leave();
            if (_waiting.Count == 0)
                UIManager.Instance.CloseSpecificPopup(view);
            _closed.Tell(ended.Number);
            ShowNext();
        }
    }

    /// <summary>The giver takes that blessing back. Others that wait stay.</summary>
    public void Withdraw(BlessInstance blessing)
    {
        if (_now?.Blessing == blessing)
            Close();
        else
            _waiting = new(_waiting.Where(next => next.Blessing != blessing));
    }

    /// <summary>Called by the view: this component has an event named Disabled, and so no hook of that name.</summary>
    public void WasSwitchedOff()
    {
        // The whole game goes, and what isn't saved by now won't be.
        if (Game.Application.IsQuitting)
            return;
        PutBack();
        if (_outcome is not null)
            Finish();
        // Perhaps only something around the popup was switched off for a moment.
        if (view.IsOpen)
            return;
        if (_now is not null)
            Leave();
        _disabled.Tell(_newest);
        if (_waiting.Count > 0 && PopupCanvasManager.InstanceOrNone is { IsActive: true } hub)
            hub.Run(Co_ShowNext());
    }

    protected override void Created()
    {
        view.ConfirmButton.Clicked += OnConfirmPlacement;
        view.ConfirmButton.Object.Need<LockedPress>().Pressed += SayWhatIsMissing;
    }

    protected override void Update()
    {
        ShowWhetherReady();
        view.ShowKeys(_canConfirm);
        Hints.Update(
            isIdle: !IsBusy && _placement is { IsWaiting: true, InHand: null },
            isReady: Clock.IsRealOver(_confirmFrom)
        );
    }

    /// <summary>The board lives on when the scene goes with the screen still open.</summary>
    protected override void Destroyed() => StopListening();

    void ShowNext()
    {
        bool isClosing = !view.IsOpen && view.Object.IsActive;
        if (_now is not null || isClosing || Game.Application.IsQuitting || !_waiting.TryDequeue(out Opening? next))
            return;
        (_now, _newest) = (next, next.Number);
        if (SaveLoadDataManager.Instance.CurrentStage != StageType.Tutorial)
            TutorialManager.Instance.ClearTutorialBlessBingoMandatorySlot();
        EventManager.Instance.OnBoardUpdated += BoardUpdated;
        Begin(next.Blessing);
        bool hasEye =
            next.Blessing is { HiddenUntilPlacement: false } known && known.ActiveTags.Contains(BlessTag.Oblivion);
        view.eye.Object.IsOn = hasEye;
        view.curses.Object.IsOn = BlessingAltarController.IsCamp && !hasEye && Board.GetCursedSlots().Contains(true);
        UIManager.Instance.OpenPopup(view);
        view.CurrentBoard.PrepareEffects();
        reveal.TryBegin(view.CurrentBoard, Refresh);
    }

    void Begin(BlessInstance blessing)
    {
        _before = new(Board);
        _placement = new(blessing, _before.Blessings, Board.IsSlotLocked, TutorialManager.Instance.Blessings.Slot);
        _confirmFrom = Clock.RealTime + ConfirmButtonOpenDelaySeconds;
        _warnedOf = null;
        Hints.Begin();
        SetUpSlots();
        Refresh();
    }

    /// <summary>
    /// Another board has taken the place of the one that is shown, or other blessings lie on it: the new blessing waits
    /// again to be laid.
    /// </summary>
    void BeginAnew(BlessInstance blessing)
    {
        _confirming?.Stop();
        reveal.Cancel();
        view.BreatheOut();
        (_outcome, _placement) = (null, null);
        if (HandThatIsLeft is { IsShown: true } hand)
        {
            hand.Moved -= ShowPromise;
            hand.LetGo(DropResult.Home, Refresh);
        }
        Begin(blessing);
    }

    void SetUpSlots()
    {
        view.InitializeIfNeeded();
        BingoBoardView shown = BingoBoardView.ShowOne(view.BoardView_3X3, view.BoardView_4X4);
        shown.SetupSlots(SlotMode.Draggable, OnBeginDrag, OnEndDrag, OnTap);
        view.SourceBlessSlot.Setup(BlessingPlacement.Source, SlotMode.Draggable, null, OnBeginDrag, OnEndDrag);
        view.RemoveSlot.Setup(BlessingPlacement.Remove, SlotMode.Draggable, OnTap, OnBeginDrag, OnEndDrag);
        _slots = [.. shown.slots, view.SourceBlessSlot, view.RemoveSlot];
        SetInteractable(true);
    }

    void OnBeginDrag(int fromIndex, BlessInstance bless)
    {
        if (IsBusy || _placement is not { } placement || placement.At(fromIndex) != bless || !placement.Lift(fromIndex))
            return;
        Carrier.Moved += ShowPromise;
        Carrier.Show(bless, fromIndex, _slots);
        Refresh();
    }

    /// <summary>A tap on an empty slot brings the new blessing there, also from another slot.</summary>
    void OnTap(int slot, bool isTaken)
    {
        if (isTaken || _placement is not { InHand: null } placement)
            return;
        int elsewhere = placement.IsRefused ? BlessingPlacement.Remove : BlessingPlacement.Source;
        OnBeginDrag(placement.SlotOfNew ?? elsewhere, placement.New);
        LetGo(slot);
    }

    void OnEndDrag()
    {
        if (HandThatIsLeft is { IsShown: true, IsHeld: false } hand)
            LetGo(hand.Over?.GetIndex());
    }

    void LetGo(int? onto)
    {
        if (_placement is not { InHand: not null } placement)
            return;
        DraggableIcon? hand = HandThatIsLeft;
        hand?.Moved -= ShowPromise;
        DropResult result = placement.LetGo(onto);
        Sfx.Play(result == DropResult.Refused ? SfxId.UI_Error : SfxId.UI_BingoSlotPlace);
        hand?.LetGo(result, Refresh);
    }

    /// <summary>Ends a drag from outside: the blessing goes back to where it was.</summary>
    void PutBack()
    {
        if (_placement?.InHand is not null)
            LetGo(onto: null);
    }

    void Refresh()
    {
        if (_placement is not { } placement)
            return;
        _canConfirm = placement.CanConfirm;
        // The button follows at once: the next click may come in the same step.
        ShowWhetherReady();
        Look.Show(placement, alsoCurses: _outcome is null);
    }

    void ShowWhetherReady() => view.ConfirmButton.isPressable = IsReady;

    void ShowPromise()
    {
        if (_placement is { InHand: { } inHand } placement)
            Look.ShowPromise(placement, inHand);
    }

    void BoardUpdated(BlessInstance?[,] now)
    {
        if (_now is { } opening && !now.HoldsSame(_before.Blessings))
            BeginAnew(opening.Blessing);
        else if (_outcome is null)
            Look.ShowCurses();
    }

    void SayWhatIsMissing()
    {
        if (!IsBusy && _placement is { IsWaiting: true })
            Hints.SayWhatIsMissing();
    }

    void OnConfirmPlacement()
    {
        if (!IsReady)
            return;
        BlessingPlacement placement = _placement!; // Nothing else can be ready.
        if (placement.NeedlesslyRemoved(Board.Curses.IsSlotCursed) is { } left && left != _warnedOf)
        {
            // A second press of the same haste doesn't mean it.
            (_warnedOf, _confirmFrom) = (left, Clock.RealTime + ConfirmButtonOpenDelaySeconds);
            ShowWhetherReady();
            Hints.SayWhatStays();
            return;
        }
        SetInteractable(false);
        _outcome = new(placement, Board.Curses.IsSlotCursed);
        _confirming = Run(Co_Confirm(_before, _outcome));
    }

    IEnumerator Co_Confirm(BoardBefore before, PlacementOutcome outcome)
    {
        yield return before.Co_ShowChange(view, outcome, curseEffectDuration);
        Finish();
    }

    /// <summary>What was confirmed counts, also when somebody closes the screen before the light has faded.</summary>
    void Finish()
    {
        if (_outcome is not { } outcome)
            return;
        Opening now = _now!; // Whatever is confirmed is also open.
        _outcome = null;
        StopListening();
        try
        {
            var gains = new LineGains(outcome.Board, now.Player);
            outcome.Commit(now.Player);
            gains.Tell();
            Sfx.Play(SfxId.UI_BingoConfirm);
            if (outcome.Revealed is { } revealed)
                PopupCanvasManager.Instance.blessingInfoVisController.Remind(revealed);
            _confirmed.Tell(now.Number);
        }
        finally
        {
            Close();
        }
    }

    void Leave()
    {
        // A placement that was cut short would end the next one with its own light.
        _confirming?.Stop();
        _now = null;
        _placement = null;
        _canConfirm = false;
        StopListening();
        TutorialManager.Instance.ClearTutorialBlessBingoMandatorySlot();
        reveal.Cancel();
        view.BreatheOut();
    }

    void StopListening() => EventManager.Instance.OnBoardUpdated -= BoardUpdated;

    BingoSlotUI? SlotAt(int? place) => place is { } slot ? view.CurrentBoard.slots[slot] : null;

    void SetInteractable(bool interactable)
    {
        foreach (BingoSlotUI slot in _slots)
            slot.SetInteractable(interactable);
    }

    IEnumerator Co_ShowNext()
    {
        yield return null;
        ShowNext();
    }

    sealed record Opening(int Number, Player Player, BlessInstance Blessing);
}
