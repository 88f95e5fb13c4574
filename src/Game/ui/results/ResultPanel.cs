using System.Collections;
using Engine;

/// <summary>
/// The screen that ends a run: victory, defeat, the score of a raid or of the moon festival. It appears while a cover
/// hides the game. Its button comes a moment later, so that nobody taps the result away unread. Each kind of result has
/// a file of its own.
/// </summary>
public sealed partial class ResultPanel : Component
{
    const float ButtonPopFrom = 0.7f,
        ButtonPopSeconds = 0.25f;

    public required Button defeatConfirmButton,
        victoryConfirmButton,
        borderBlockadeConfirmButton,
        moonEventConfirmButton;
    public Group? canvasGroup;
    public float fadeDuration = 0.1f,
        inputBlockDuration = 1.2f;

    Action? _onConfirmHandler,
        _whenHidden;
    Button? _activeConfirmButton;
    Routine? _fade,
        _inputDelay;

    Group Group => canvasGroup ??= Object.Need<Group>();

    public void SetOnConfirm(Action? handler) => _onConfirmHandler = handler;

    /// <summary>Fades the result out. It can't be confirmed any more.</summary>
    public void Hide(Action? onComplete = null)
    {
        StopMoonEventCount();
        _inputDelay?.Stop();
        if (_activeConfirmButton is { } button)
            button.Object.IsOn = false;
        _onConfirmHandler = null;
        Group.isLocked = true;
        _whenHidden += onComplete;
        if (!Object.IsActive)
        {
            Vanish();
            return;
        }
        _fade?.Stop();
        _fade = Run(Co_Fade(Group.alpha, 0, Vanish));
    }

    protected override void Created()
    {
        foreach (
            Button confirm in (Button[])
                [defeatConfirmButton, victoryConfirmButton, borderBlockadeConfirmButton, moonEventConfirmButton]
        )
            confirm.Clicked += Confirm;
        Vanish();
    }

    protected override void Disabled() => ResetMoonEvent();

    void Vanish()
    {
        Group.alpha = 0;
        Group.isLocked = true;
        Group.letsThrough = true;
        ShowOnly(null);
        TellHidden();
    }

    /// <summary>
    /// Calls those who wait until the result is hidden. A newer result in its place counts as well, since the way home
    /// may wait for this.
    /// </summary>
    void TellHidden()
    {
        Action? told = _whenHidden;
        _whenHidden = null;
        told?.Invoke();
    }

    void ShowOnly(Box? view)
    {
        foreach (Box? one in (Box?[])[resultDefeatGO, resultVictoryGO, borderBlockadeResultGO, moonEventResultGO])
            if (one is not null)
                one.Object.IsOn = one == view;
    }

    /// <summary>Shows an incomplete result rather than none: without its button the player couldn't go home.</summary>
    static void TryToFill(Action view)
    {
        try
        {
            view();
        }
        catch (Exception problem)
        {
            Log.Warning($"[ResultPanel] The result is not complete: {problem}");
        }
    }

    /// <summary>Fades in the view that was filled, and then its button.</summary>
    void Come(Button confirm, float blockSeconds)
    {
        _activeConfirmButton = confirm;
        _fade?.Stop();
        _fade = Run(Co_Fade(0, 1, null));
        _inputDelay?.Stop();
        _inputDelay = Run(Co_DelayInput(confirm, blockSeconds));
        TellHidden();
    }

    void Confirm()
    {
        if (_activeConfirmButton is { } button)
            Offer(button, isOffered: false);
        Action? told = _onConfirmHandler;
        _onConfirmHandler = null;
        TransitionCanvasManager canvas = TransitionCanvasManager.Instance;
        if (told is not null)
            told();
        else if (canvas.resultPanel == this)
            canvas.JustHideResultUI();
        else
            Hide();
    }

    /// <summary>Confirms in the next step, since the caller hasn't finished showing the result yet.</summary>
    IEnumerator Co_Confirm()
    {
        yield return null;
        Confirm();
    }

    IEnumerator Co_Fade(float from, float to, Action? onComplete)
    {
        Group.letsThrough = false;
        yield return Group.Co_Fade(from, to, fadeDuration);
        onComplete?.Invoke();
    }

    IEnumerator Co_DelayInput(Button confirm, float seconds)
    {
        Group.isLocked = true;
        Offer(confirm, isOffered: false);
        yield return Wait.RealSeconds(seconds);
        Group.isLocked = false;
        Offer(confirm, isOffered: true);
        confirm.Object.LocalScale = new(ButtonPopFrom);
        confirm.Object.ScaleTo(1, ButtonPopSeconds).With(Ease.OutBack).InRealTime();
    }

    static void Offer(Button button, bool isOffered)
    {
        button.isPressable = isOffered;
        button.Object.IsOn = isOffered;
    }
}
