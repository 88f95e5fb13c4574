using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// The stack of popups. Only the top one takes taps, and the game is paused while one of them wants that. Several
/// popups can open and close at the same time; each finishes on its own.
/// </summary>
/// <remarks>
/// Whoever wants a popup closed calls its <see cref="PopupUI.Close"/>, which may refuse, as while something is being
/// paid. The methods here don't ask the popup. It is told by its hook Dismissed in any case.
/// </remarks>
public sealed class UIManager : Singleton<UIManager>
{
    readonly List<PopupUI> _stack = [];
    InputAction _back = null!; // Made when it is created.

    /// <summary>The popup that was opened or closed last.</summary>
    PopupUI? _newest;

    /// <summary>Called when the last popup is gone.</summary>
    public Action? OnLastPopupClosed;

    /// <summary>The top popup that is open or opening. One that is closing doesn't count any more.</summary>
    public PopupUI? CurrentOpenPopup
    {
        get
        {
            for (int i = _stack.Count - 1; i >= 0; i--)
                if (_stack[i] is { Stage: PopupStage.Arriving } or { IsOpen: true, IsActive: true })
                    return _stack[i];
            return null;
        }
    }

    /// <summary>True until the popup that was opened or closed last has finished doing so.</summary>
    public bool IsTransitioning =>
        _newest is { IsAlive: true, Stage: PopupStage.Arriving or PopupStage.Opening or PopupStage.Closing };

    FightPause Fight => field ??= new(this);

    /// <summary>True while the message about a lost connection hides whatever popups come or go behind it.</summary>
    public bool IsCoveredByLostConnection => Game.Scenes.Find<NetworkDisconnectOverlayUI>() is { IsOpen: true };

    /// <summary>Opens a popup in front of all others. What is left of its closing ends at once.</summary>
    public void OpenPopup(PopupUI popup)
    {
        if (popup is not { IsAlive: true, IsOpen: false, Stage: not PopupStage.Arriving })
            return;
        if (_stack.Contains(popup))
            Drop(popup);
        // The name of a place lies in front of all popups, so it goes. Some tests run without these covers.
        if (TransitionCanvasManager.TryGetInstance(out TransitionCanvasManager? covers))
            covers.HideLocationTextGroupImmediate();
        Move(popup, Co_Open(popup));
    }

    public void CloseCurrentPopup()
    {
        if (CurrentOpenPopup is { } top)
            CloseSpecificPopup(top);
    }

    /// <summary>Closes a popup: the top one with its animation, any other one at once.</summary>
    public void CloseSpecificPopup(PopupUI popup)
    {
        if (!_stack.Contains(popup) || popup is { Stage: PopupStage.Closing, IsActive: true })
            return;
        if (popup.IsOpen && popup == CurrentOpenPopup)
        {
            Sfx.Play(SfxId.UI_PopupSmallClose);
            BeginClosing(popup);
            return;
        }
        DropPopup(popup);
    }

    /// <summary>Closes a popup at once, without its animation.</summary>
    public void DropPopup(PopupUI popup)
    {
        Drop(popup);
        Settle();
        if (_stack.Count == 0)
            OnLastPopupClosed.Tell("popup");
    }

    /// <summary>Closes one after the other with their animations, the oldest first.</summary>
    public void CloseAllPopups()
    {
        if (_stack.Count > 0)
            Run(Co_CloseAll([.. _stack]));
    }

    /// <summary>
    /// Closes all popups at once, without their animations. Calls <see cref="OnLastPopupClosed"/> even if there was
    /// none.
    /// </summary>
    public void ForceCloseAll()
    {
        foreach (PopupUI popup in _stack.ToArray())
            Drop(popup);
        Settle();
        OnLastPopupClosed.Tell("popup");
    }

    /// <summary>Pauses the game or lets it go on, as the open popups want it.</summary>
    public void RefreshPopupPause()
    {
        if (CheatManager.Instance.TryPutOffPause())
            return;
        GameManager game = GameManager.Instance;
        bool wasPaused = game.onPopupOpen,
            isPaused = _stack.Exists(static popup =>
                popup is { Object.IsActive: true, Behavior: PopupBehavior.Modal, PausesTime: true }
            );
        game.SetPopupPause(isPaused);
        if (isPaused)
            Fight.Begin();
        else if (wasPaused)
            Fight.End();
        // Forgets what the player had pressed before a popup came or went.
        game.ActivePlayer?.thisController.OnGameplayPausedExternally();
    }

    /// <summary>
    /// To be called when another popup has become the top one. Unlocks it, and pauses the game or lets it go on.
    /// </summary>
    internal void Settle()
    {
        _stack.RemoveAll(popup => !popup.IsAlive);
        LockAllButFront();
        RefreshPopupPause();
    }

    /// <summary>
    /// Only the popup in front of all others hears the player. While that one closes nobody does, or his second press
    /// would reach the one behind.
    /// </summary>
    internal void LockAllButFront()
    {
        PopupUI? front = _stack.FindLast(static popup => popup.IsActive || popup.Stage == PopupStage.Arriving);
        foreach (PopupUI popup in _stack)
            popup.canvasGroup.isLocked = popup != front || popup.Stage != PopupStage.Open || popup.IsBusy;
    }

    protected override void Created()
    {
        base.Created();
        // Made now, so that they notice presses before the first popup.
        _ = Game.Own<RestingHands>();
        _ = Game.Own<EarlyPresses>();
        _ = Game.Own<PointingHand>();
        if (!IsAlive)
            return;
        Input input = Game.Of<Input>();
        _back = input.Add(this, "back", Key.Escape, Key.ControllerEast, Key.ControllerBack, Key.ControllerStart);
    }

    protected override void Enabled() => Game.Application.Resumed += Fight.End;

    protected override void Disabled() => Game.Application.Resumed -= Fight.End;

    /// <summary>The popups were destroyed together with their scene.</summary>
    protected override void SceneLeft() => Settle();

    protected override void Update()
    {
        if (!_back.WasPressed || KeyCursor.Instance.PutBack())
            return;
        if (
            CurrentOpenPopup is not { canvasGroup.isLocked: false } top
            || IsCoveredByLostConnection
            || IsBehindCover(top)
            || IsHidden(top)
        )
            return;
        TutorialManager lessons = TutorialManager.Instance;
        if (lessons.Leads(top))
            lessons.Words.GoBack(top);
        else
            top.GoBack();
    }

    /// <summary>Whether a cover hides the popup. Popups over the result of a run lie in front of it.</summary>
    static bool IsBehindCover(PopupUI popup) =>
        TransitionCanvasManager.Instance.IsCovered
        && popup.Object.GetInParents<Canvas>()?.order < TransitionCanvasManager.Instance.Object.Need<Canvas>().order;

    /// <summary>
    /// Whether all screens are hidden. Escape then brings them back, and must not answer an unseen popup.
    /// </summary>
    static bool IsHidden(PopupUI popup) => popup.Object.GetInParents<Canvas>() is { isHidden: true };

    IEnumerator Co_Open(PopupUI popup)
    {
        try
        {
            popup.InitializeIfNeeded();
            PopupOrder.PlaceInFront(popup, CurrentOpenPopup?.Object);
            _stack.Add(popup);
            popup.Arrive(this);
            try
            {
                popup.InvokeOnOpenAfterUIManagerAccepted();
            }
            catch (Exception problem)
            {
                Log.Error($"[popup] {popup} could not be filled", problem);
            }
            if (popup.Stage == PopupStage.Arriving)
                popup.Object.IsOn = true;
            // It may have closed itself on the way: see PopupUI.Close.
            if (popup.Stage != PopupStage.Arriving)
                yield break;
            RefreshPopupPause();
            yield return Routine.Guarded(popup.OpenSequence(), problem =>
            {
                Log.Error($"[popup] {popup} failed while opening", problem);
                if (popup.Stage != PopupStage.Open)
                    Drop(popup);
            });
        }
        finally
        {
            Settle();
        }
    }

    Routine BeginClosing(PopupUI popup)
    {
        Routine closing = Move(popup, Co_Close(popup));
        popup.TellDismissed();
        return closing;
    }

    IEnumerator Co_Close(PopupUI popup)
    {
        try
        {
            yield return Routine.Guarded(popup.CloseSequence(), problem =>
            {
                Log.Error($"[popup] {popup} failed while closing", problem);
                if (popup.Stage == PopupStage.Closing)
                    popup.ForceBootOff();
            });
        }
        finally
        {
            // Whoever hears of the end may have opened the popup again. It stays then.
            bool removed = popup.Stage == PopupStage.Closed && _stack.Remove(popup);
            Settle();
            if (removed && _stack.Count == 0)
                OnLastPopupClosed.Tell("popup");
        }
    }

    IEnumerator Co_CloseAll(PopupUI[] popups)
    {
        foreach (PopupUI popup in popups)
            popup.IsBusy = true;
        foreach (PopupUI popup in popups)
            if (popup.IsOpen)
                yield return BeginClosing(popup);
    }

    /// <summary>Runs an opening or a closing. The one before ends first, with all that it still had to clear.</summary>
    Routine Move(PopupUI popup, IEnumerator steps)
    {
        _newest = popup;
        popup.Movement?.Stop();
        popup.Movement = null;
        Routine begun = Run(steps);
        // The popup may have closed or opened again on the way, and that counts.
        if (popup.Movement is null)
            popup.Movement = begun;
        else
            begun.Stop();
        return begun;
    }

    void Drop(PopupUI popup)
    {
        _stack.Remove(popup);
        if (popup.IsAlive)
            popup.ForceBootOff();
        // Now, or what the end of the closing clears would be gone from the next opening.
        popup.Movement?.Stop();
        popup.TellDismissed();
    }
}
