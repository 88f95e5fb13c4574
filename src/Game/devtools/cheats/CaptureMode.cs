using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Hides the game's screens so that a picture can be taken, while play goes on. To bring them back, three fingers rest
/// on the screen for a second, or Escape is held as long.
/// </summary>
public sealed class CaptureMode : Component
{
    const float HoldSeconds = 1,
        LongestWaitSeconds = 3,
        LeastTolerancePixels = 40,
        TolerancePartOfScreen = 0.025f;
    const int Fingers = 3,
        MostPopups = 16;

    /// <summary>Where each finger is now.</summary>
    readonly Dictionary<int, Vector2> _touches = [];

    /// <summary>Where the three fingers came to rest; empty while no three of them rest.</summary>
    readonly Dictionary<int, Vector2> _starts = [];
    InputAction _escape = null!; // Made in Created.
    Routine? _hiding;
    double _holdEnd,
        _escapeEnd;
    bool _isRestoring;

    public bool IsCaptureUiHidden { get; private set; }

    /// <summary>Closes all popups first. If one of them stays open, nothing is hidden.</summary>
    public void RequestCaptureUiHide()
    {
        if (!IsCaptureUiHidden && _hiding is not { HasEnded: false })
            _hiding = Run(Co_Hide());
    }

    public void RestoreCaptureUi()
    {
        IsCaptureUiHidden = _isRestoring = false;
        _starts.Clear();
        Show(true);
    }

    protected override void Created() => _escape = Game.Of<Input>().Add(this, "screens back", Key.Escape);

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Touch;
        input.PointerMoved += Move;
        input.PointerUp += Lift;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Touch;
        input.PointerMoved -= Move;
        input.PointerUp -= Lift;
        _touches.Clear();
        if (IsCaptureUiHidden)
            RestoreCaptureUi();
    }

    /// <summary>Hides the screens in each step, since another scene brings new ones.</summary>
    protected override void LateUpdate()
    {
        if (!IsCaptureUiHidden)
            return;
        if (_escape.WasPressed)
            _escapeEnd = Clock.RealTime + HoldSeconds;
        bool byFingers = _starts.Count == Fingers && Clock.IsRealOver(_holdEnd),
            byKey = _escape.IsHeld && Clock.IsRealOver(_escapeEnd);
        _isRestoring |= byFingers || byKey;
        // Waits until no finger is left, or lifting it would press a button that has come back.
        if (_isRestoring && _touches.Count == 0)
            RestoreCaptureUi();
        else
            Show(false);
    }

    void Touch(int finger, Vector2 place)
    {
        if (finger == InputEvent.Mouse)
            return;
        _touches[finger] = place;
        BeginHold();
    }

    void Lift(int finger, Vector2 place)
    {
        if (_touches.Remove(finger))
            BeginHold();
    }

    void Move(int finger, Vector2 place)
    {
        if (!_touches.ContainsKey(finger))
            return;
        _touches[finger] = place;
        CanvasFit fit = Game.Of<ISurface>().Fit;
        Vector2 window = fit.Window.Size * fit.PixelsPerUnit;
        float tolerance =
            Math.Max(LeastTolerancePixels, TolerancePartOfScreen * Math.Min(window.X, window.Y)) / fit.PixelsPerUnit;
        if (_starts.TryGetValue(finger, out Vector2 start) && Vector2.Distance(start, place) > tolerance)
            BeginHold();
    }

    void BeginHold()
    {
        _starts.Clear();
        if (!IsCaptureUiHidden || _touches.Count != Fingers)
            return;
        foreach ((int finger, Vector2 place) in _touches)
            _starts[finger] = place;
        _holdEnd = Clock.RealTime + HoldSeconds;
        GameManager.Instance.ActivePlayer?.thisController.FlushInputsAndActions();
    }

    IEnumerator Co_Hide()
    {
        int closed = 0;
        UIManager stack = UIManager.Instance;
        while (closed < MostPopups)
        {
            yield return Wait.While(() => stack.IsTransitioning, LongestWaitSeconds);
            if (stack.IsTransitioning)
            {
                Log.Warning("[CheatManager] the screens stay, since a popup never ends its movement");
                yield break;
            }
            if (stack.CurrentOpenPopup is not { } top)
                break;
            closed++;
            top.Close();
            yield return Wait.While(() => stack.IsTransitioning || stack.CurrentOpenPopup == top, LongestWaitSeconds);
            if (stack.CurrentOpenPopup == top)
                break;
        }
        if (stack.IsTransitioning || stack.CurrentOpenPopup is not null)
        {
            Log.Warning(
                $"[CheatManager] the screens stay, since {stack.CurrentOpenPopup?.Object.Name ?? "a popup"} won't close"
            );
            yield break;
        }
        CheatManager.Instance.SetActivePanel(CheatPanelKind.None);
        stack.RefreshPopupPause();
        IsCaptureUiHidden = true;
        // An Escape that is held already was meant to close a popup.
        _escapeEnd = double.PositiveInfinity;
        Show(false);
    }

    static void Show(bool isShown)
    {
        if (FixedCanvasManager.InstanceOrNone?.Object.Get<Canvas>() is { } hud)
            hud.isHidden = !isShown;
        if (PopupCanvasManager.InstanceOrNone?.Object.Get<Canvas>() is { } popups)
            popups.isHidden = !isShown;
        DevTopicUnlockController.Instance.Switch.Badge.isHidden = !isShown;
    }
}
