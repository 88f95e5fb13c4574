using System.Collections;
using Engine;

/// <summary>
/// How a popup comes and goes. An override of a sequence runs the one of the base inside it, with steps of its own
/// before or after.
/// </summary>
public partial class PopupUI
{
    /// <summary>The popup was opened, and <see cref="Dismissed"/> wasn't called for that yet.</summary>
    bool _isDismissalDue;

    /// <summary>The stack has taken the popup up, and fills it next.</summary>
    internal void Arrive(UIManager stack)
    {
        UIManager = stack;
        IsBusy = false;
        Stage = PopupStage.Arriving;
        CameAt = Clock.RealTime;
        OfferedToKeys = null;
        _isDismissalDue = true;
    }

    /// <summary>
    /// To be called on every way out, once all is ready for the popup to be opened again: whoever hears of it may do
    /// that at once.
    /// </summary>
    internal void TellDismissed()
    {
        if (!_isDismissalDue)
            return;
        _isDismissalDue = false;
        ((Action)Dismissed).Tell("popup", this);
    }

    public virtual IEnumerator OpenSequence()
    {
        InitializeIfNeeded();
        if (IsOpen)
            yield break;
        Stage = PopupStage.Opening;
        _wasCalled = Hearing == PopupHearing.Usual && Game.Own<RestingHands>().HaveCalled;
        KillTweens();
        Object.IsOn = true;
        ShowBackdrop();
        double openedAt = Clock.RealTime;
        canvasGroup.letsThrough = !TakesTaps;
        canvasGroup.alpha = 1;
        SetDimVisible(true, animate: dimTargetAlpha > 0);
        Shown();
        // It may have closed itself there.
        if (Stage != PopupStage.Opening)
            yield break;
        yield return PlayOpenAnimation();
        yield return Co_Unlock(openedAt);
    }

    protected virtual IEnumerator PlayOpenAnimation()
    {
        switch (animType)
        {
            case PopupAnimType.RectScaleNormal:
                SetContent(0, 1);
                yield return Scale(1, scaleInDuration, scaleInEase);
                break;
            case PopupAnimType.RectFade:
                contentRoot.Object.LocalScale = new(1);
                if (_contentGroup is { } content)
                    yield return Fade(content, 1, contentFadeInDuration);
                break;
            default:
                SetContent(1, 1);
                break;
        }
    }

    public virtual IEnumerator CloseSequence()
    {
        InitializeIfNeeded();
        var touch = Game.Own<PointingHand>().Touch;
        Stage = PopupStage.Closing;
        KillTweens();
        SetDimVisible(false, animate: dimTargetAlpha > 0);
        ShowBackdrop();
        yield return PlayCloseAnimation();
        Stage = PopupStage.Closed;
        canvasGroup.letsThrough = true;
        PutAway();
        KeepSecondClick(touch);
    }

    /// <summary>Puts the popup away at once. Only the stack calls it, which also forgets the popup.</summary>
    public void ForceBootOff()
    {
        InitializeIfNeeded();
        Stage = PopupStage.Closed;
        canvasGroup.isLocked = true;
        canvasGroup.letsThrough = true;
        Rest();
        PutAway();
    }

    protected void GoHome()
    {
        if (Home is { IsAlive: true } home && Object.Parent != home)
            Object.SetParent(home);
    }

    protected virtual IEnumerator PlayCloseAnimation()
    {
        if (animType == PopupAnimType.RectScaleNormal)
            yield return Scale(0, scaleOutDuration, scaleOutEase);
        else if (animType == PopupAnimType.RectFade && _contentGroup is { } content)
            yield return Fade(content, 0, contentFadeOutDuration);
    }

    void PutAway()
    {
        Object.IsOn = false;
        // Whoever hears of that may open the popup again.
        if (Stage == PopupStage.Closed)
            GoHome();
    }

    Tween Scale(float to, float seconds, Ease ease) =>
        contentRoot.Object.ScaleTo(to, seconds).With(ease).InRealTime(useUnscaledTime);

    Tween Fade(Group content, float to, float seconds) =>
        Game
            .Tweens.ValueTo(content, () => content.alpha, alpha => content.alpha = alpha, to, seconds)
            .InRealTime(useUnscaledTime);

    void KillTweens()
    {
        if (_contentGroup is not null)
            Game.Tweens.Kill(_contentGroup);
        Game.Tweens.Kill(contentRoot);
        Game.Tweens.Kill(contentRoot.Object);
    }
}
