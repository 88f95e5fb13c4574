using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Lets the player place each blessing that a hero gets, or refuse it; the blessing counts only after that. Blessings
/// take turns: while one is being placed, the others wait. A confirmed placement is first shown for a moment (curses
/// break, lines light up), and then takes effect in <see cref="Finish"/>, even if the screen is closed before that.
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
    Queue<PlacementOpening> _waiting = new();

    /// <summary>How many blessings were handed in so far, and the number of the one that was shown last.</summary>
    int _openings,
        _newest;
    PlacementTurn? _now;
    Routine? _confirming;

    /// <summary>The placement has taken effect. Raised before <see cref="Closed"/>.</summary>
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

    /// <summary>The screen was switched off, after its last blessing or by somebody else.</summary>
    public new event Action Disabled
    {
        add => _disabled.Add(value, _openings + 1);
        remove => _disabled.Remove(value);
    }

    /// <summary>The slots that are suggested for the new blessing.</summary>
    public IEnumerable<BingoSlotUI> Offered =>
        _now?.Placement.Offered(Board.Curses.IsSlotCursed).Select(slot => view.CurrentBoard.slots[slot]) ?? [];

    /// <summary>The slot over which the key cursor holds the new blessing from the start.</summary>
    public BingoSlotUI? OfferedAtOnce => SlotAt(_now?.Placement.OfferedAtOnce(Board.Curses.IsSlotCursed));

    /// <summary>Nothing can be moved while a confirmed placement or the camp's curse reveal is being shown.</summary>
    bool IsBusy => _now?.Outcome is not null || reveal.Overlay is not null;

    /// <summary>The current turn, if it can be confirmed at this moment.</summary>
    PlacementTurn? Ready =>
        !IsBusy && _now is { Placement.CanConfirm: true } turn && Clock.IsRealOver(turn.ConfirmFrom) ? turn : null;

    PlacementLook Look => field ??= new(view, reveal);
    PlacementHints Hints => field ??= new(this);
    PlacementHand Hand => field ??= new(view, reveal, Look, Refresh);

    static BingoManager Board => BingoManager.Instance;

    /// <summary>Subscribe to the events before this call to hear what becomes of the blessing.</summary>
    public void Open(Player player, BlessInstance acquiredBlessInstance)
    {
        acquiredBlessInstance.HiddenUntilPlacement = KarmaNegativeRuntimeState.IsActive(
            player,
            KarmaNegativeFlag.HideUnplacedBlessings
        );
        _waiting.Enqueue(new(++_openings, player, acquiredBlessInstance));
        ShowNext();
    }

    /// <summary>Ends the current turn. The blessing isn't placed, unless the player has already confirmed it.</summary>
    public void Close()
    {
        if (_now?.Outcome is not null)
            Finish();
        else if (_now is { Opening: var ended })
        {
            Hand.PutBack();
            Leave();
            if (_waiting.Count == 0)
                UIManager.Instance.CloseSpecificPopup(view);
            _closed.Tell(ended.Number);
            ShowNext();
        }
    }

    /// <summary>Takes back a blessing that was handed in. Others that wait stay.</summary>
    public void Withdraw(BlessInstance blessing)
    {
        if (_now?.Opening.Blessing == blessing)
            Close();
        else
            _waiting = new(_waiting.Where(next => next.Blessing != blessing));
    }

    /// <summary>Tells a player who wants to go on that the blessing still waits.</summary>
    public void SayWhatIsMissing()
    {
        if (!IsBusy && _now is { Placement.IsWaiting: true })
            Hints.SayWhatIsMissing();
    }

    /// <summary>Called by the view: this component has an event named Disabled, and so no hook of that name.</summary>
    public void WasSwitchedOff()
    {
        // When the whole game closes, anything that isn't saved yet is lost anyway.
        if (Game.Application.IsQuitting)
            return;
        Hand.PutBack();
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
        view.ShowKeys(_now is { Placement.CanConfirm: true });
        Hints.Update(
            isIdle: !IsBusy && _now is { Placement: { IsWaiting: true, InHand: null } },
            isReady: _now is { ConfirmFrom: var start } && Clock.IsRealOver(start)
        );
    }

    /// <summary>The board outlives this screen, whose scene can be unloaded while it is open.</summary>
    protected override void Destroyed() => StopListening();

    void ShowNext()
    {
        bool isClosing = !view.IsOpen && view.Object.IsActive;
        if (
            _now is not null
            || isClosing
            || Game.Application.IsQuitting
            || !_waiting.TryDequeue(out PlacementOpening? next)
        )
            return;
        _newest = next.Number;
        bool isTaught = SaveLoadDataManager.Instance.CurrentStage == StageType.Tutorial;
        if (!isTaught)
            TutorialManager.Instance.ClearTutorialBlessBingoMandatorySlot();
        EventManager.Instance.OnBoardUpdated += BoardUpdated;
        Begin(next);
        ShowHint(next.Blessing, isTaught);
        UIManager.Instance.OpenPopup(view);
        view.CurrentBoard.PrepareEffects();
        reveal.Begin(view.CurrentBoard, Refresh);
    }

    /// <summary>There is room for one.</summary>
    void ShowHint(BlessInstance blessing, bool isTaught)
    {
        bool isLaidAnew = blessing.FromCampBoardSizeTransfer,
            hasEye = !isLaidAnew && !blessing.HiddenUntilPlacement && blessing.ActiveTags.Contains(BlessTag.Oblivion),
            hasCurses =
                !isLaidAnew && !hasEye && BlessingAltarController.IsCamp && Board.GetCursedSlots().Contains(true),
            hasRoom = !isTaught && !isLaidAnew && !hasEye && !hasCurses;
        view.anew.Object.IsOn = isLaidAnew;
        view.anew.Show("board.anew", Board.BoardDimension);
        view.eye.Object.IsOn = hasEye;
        view.curses.Object.IsOn = hasCurses;
        view.others.Object.IsOn = hasRoom && Board.HasBlessings;
        view.signs.Object.IsOn = hasRoom && !Board.HasBlessings;
    }

    void Begin(PlacementOpening opening)
    {
        _now = new(opening, Board) { ConfirmFrom = Clock.RealTime + ConfirmButtonOpenDelaySeconds };
        Hints.Begin();
        view.InitializeIfNeeded();
        Hand.Begin(_now.Placement);
        Refresh();
    }

    /// <summary>
    /// The board has another size or other blessings than when this turn began, so the turn starts again: the new
    /// blessing waits to be placed.
    /// </summary>
    void BeginAnew(PlacementOpening opening)
    {
        _confirming?.Stop();
        reveal.Cancel();
        view.BreatheOut();
        Hand.Drop();
        Begin(opening);
    }

    void Refresh()
    {
        // The button follows at once: the next click may come in the same step.
        ShowWhetherReady();
        Look.Show(_now!.Placement); // Nothing is moved or revealed between two turns.
    }

    void ShowWhetherReady() => view.ConfirmButton.isPressable = Ready is not null;

    void BoardUpdated(BlessInstance?[,] now)
    {
        PlacementTurn turn = _now!; // Only heard during a turn.
        if (!now.HoldsSame(turn.Before.Blessings))
            BeginAnew(turn.Opening);
        else if (turn.Outcome is null)
            Look.ShowCurses();
    }

    void OnConfirmPlacement()
    {
        if (Ready is not { Placement: var placement } turn)
            return;
        BlessInstance? left = placement.NeedlesslyRemoved(Board.Curses.IsSlotCursed);
        // A hand that has carried it onto the curse means that. One press of a key too many does so, too.
        BlessInstance? fed = PlacementHints.AreForKeys ? placement.NeedlesslyFed(Board.Curses.IsSlotCursed) : null;
        if ((left ?? fed) is { } lost && lost != turn.WarnedOf)
        {
            // Starts the delay again, so that a hasty double click doesn't confirm the loss.
            (turn.WarnedOf, turn.ConfirmFrom) = (lost, Clock.RealTime + ConfirmButtonOpenDelaySeconds);
            ShowWhetherReady();
            Hints.SayWhatIsLost(lost, isFed: left is null);
            return;
        }
        Hand.Lock();
        turn.Outcome = new(placement, Board.Curses.IsSlotCursed);
        _confirming = Run(Co_Confirm(turn.Before, turn.Outcome));
    }

    IEnumerator Co_Confirm(BoardBefore before, PlacementOutcome outcome)
    {
        yield return before.Co_ShowChange(view, outcome, curseEffectDuration);
        Finish();
    }

    /// <summary>
    /// Lets a confirmed placement take effect, and ends its turn. Does nothing before it is confirmed.
    /// </summary>
    void Finish()
    {
        if (_now is not { Outcome: { } outcome, Opening: var opening } turn)
            return;
        turn.Outcome = null;
        StopListening();
        try
        {
            var gains = new LineGains(outcome.Board, opening.Player);
            outcome.Commit(opening.Player);
            gains.Tell();
            Sfx.Play(SfxId.UI_BingoConfirm);
            if (outcome.Revealed is { } revealed)
                PopupCanvasManager.Instance.blessingInfoVisController.Remind(revealed);
            _confirmed.Tell(opening.Number);
        }
        finally
        {
            Close();
        }
    }

    void Leave()
    {
        // Left running, it would finish the next turn too early.
        _confirming?.Stop();
        _now = null;
        Hand.End();
        StopListening();
        TutorialManager.Instance.ClearTutorialBlessBingoMandatorySlot();
        reveal.Cancel();
        view.BreatheOut();
    }

    void StopListening() => EventManager.Instance.OnBoardUpdated -= BoardUpdated;

    BingoSlotUI? SlotAt(int? place) => place is { } slot ? view.CurrentBoard.slots[slot] : null;

    IEnumerator Co_ShowNext()
    {
        yield return null;
        ShowNext();
    }
}
