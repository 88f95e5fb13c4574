using System.Collections;
using Engine;

/// <summary>
/// The screen that tells how something ended. It appears while a cover hides the game; <see cref="ResultFlow"/> sees to
/// that. Its button comes a moment later, so that nobody taps the result away unread.
/// </summary>
public sealed partial class ResultPanel : Component
{
    const float ButtonPopFrom = 0.7f,
        ButtonPopSeconds = 0.25f;

    public required RunResultView victory,
        defeat;
    public required RaidResultView raid;
    public required SongResultView song;
    public float fadeDuration = 0.1f,
        inputBlockDuration = 1.2f;

    /// <summary>The one that is seen.</summary>
    ResultView? _view;
    Action? _onConfirm,
        _whenHidden;
    Routine? _fade,
        _inputDelay;

    public Group canvasGroup => field ??= Object.Need<Group>();

    /// <param name="onConfirm">Called once, when the player has read it.</param>
    public void Show(ShownResult result, Action onConfirm)
    {
        Object.IsOn = true;
        _onConfirm = onConfirm;
        ResultView view = result.ViewIn(this);
        ChangeTo(view);
        try
        {
            view.Show(result);
        }
        catch (Exception problem)
        {
            // An incomplete result is better than none: without its button the player couldn't go home.
            Log.Warning($"[ResultPanel] The result is not complete: {problem}");
        }
        _fade?.Stop();
        _fade = Run(Co_Fade(0, 1, null));
        _inputDelay?.Stop();
        _inputDelay = Run(Co_DelayInput(view.confirm, Math.Max(inputBlockDuration, view.EntranceSeconds)));
        TellHidden();
    }

    /// <summary>Fades the result out. It can't be confirmed any more.</summary>
    public void Hide(Action? onComplete = null)
    {
        _inputDelay?.Stop();
        if (_view is { confirm: var confirm })
            Offer(confirm, isOffered: false);
        _onConfirm = null;
        canvasGroup.isLocked = true;
        _whenHidden += onComplete;
        if (!Object.IsActive)
        {
            Vanish();
            return;
        }
        _fade?.Stop();
        _fade = Run(Co_Fade(canvasGroup.alpha, 0, Vanish));
    }

    protected override void Created() => Vanish();

    void Vanish()
    {
        canvasGroup.alpha = 0;
        canvasGroup.isLocked = true;
        canvasGroup.letsThrough = true;
        ChangeTo(null);
        TellHidden();
    }

    void ChangeTo(ResultView? view)
    {
        if (_view is { } old)
        {
            old.confirm.Clicked -= Confirm;
            old.Object.IsOn = false;
        }
        _view = view;
        if (view is null)
            return;
        view.confirm.Clicked += Confirm;
        view.Object.IsOn = true;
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

    void Confirm()
    {
        if (_view is { confirm: var confirm })
            Offer(confirm, isOffered: false);
        Action? told = _onConfirm;
        _onConfirm = null;
        told?.Invoke();
    }

    IEnumerator Co_Fade(float from, float to, Action? onComplete)
    {
        canvasGroup.letsThrough = false;
        yield return canvasGroup.Co_Fade(from, to, fadeDuration);
        onComplete?.Invoke();
    }

    IEnumerator Co_DelayInput(Button confirm, float seconds)
    {
        canvasGroup.isLocked = true;
        Offer(confirm, isOffered: false);
        yield return Wait.RealSeconds(seconds);
        canvasGroup.isLocked = false;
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
