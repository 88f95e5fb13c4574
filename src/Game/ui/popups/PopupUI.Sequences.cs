using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// How a popup comes and goes. An override of a sequence runs the one of the base inside it, with steps of its own
/// before or after.
/// </summary>
public partial class PopupUI
{
    /// <summary>The longest time between the two clicks of a double click.</summary>
    const float SecondClickSeconds = 0.5f;

    /// <summary>How long the hands must rest before a press can be meant for a popup that has come by itself.</summary>
    protected const float FightPauseSeconds = 1;

    const float NodSeconds = 0.15f,
        NodScale = 0.035f;

    /// <summary>Counts openings and closings, so that an older sequence notices that a newer one has begun.</summary>
    int _showing;

    public virtual IEnumerator OpenSequence()
    {
        InitializeIfNeeded();
        if (IsOpen)
            yield break;
        int showing = ++_showing;
        Stage = PopupStage.Opening;
        WasCalled = !ComesByItself && Game.Own<RestingHands>().HaveCalled;
        KillTweens();
        Object.IsOn = true;
        ShowBackdrop();
        double unlocked = Clock.RealTime + (lockInteractionOnOpen ? openInteractionLockDuration : 0);
        canvasGroup.letsThrough = !TakesTaps;
        canvasGroup.isLocked = true;
        canvasGroup.alpha = 1;
        if (closeButton is not null)
        {
            closeButton.ClearClicked();
            closeButton.Clicked += PressClose;
        }
        SetDimVisible(true, animate: dimTargetAlpha > 0);
        yield return PlayOpenAnimation();
        double stillSince = Clock.RealTime;
        yield return Co_StayLocked(showing, unlocked, stillSince);
        if (showing != _showing)
            yield break;
        Stage = PopupStage.Open;
        // Another popup may have opened over this one meanwhile.
        canvasGroup.isLocked = UIManager.Instance.CurrentOpenPopup != this;
        // The click came while the popup was still locked, and counts now.
        if (!WasCalled && Game.Own<PointingHand>().HasClicked(stillSince) && Game.Screens.IsPressed)
            Game.Screens.Down(InputEvent.Mouse, Game.Of<Input>().MousePlace);
    }

    /// <summary>
    /// Keeps the popup locked as long as presses may still belong to the fight, or to whatever the player did before.
    /// It nods at each of them. Ends early when the popup closes meanwhile.
    /// </summary>
    /// <param name="stillSince">When the popup had stopped moving.</param>
    IEnumerator Co_StayLocked(int showing, double unlocked, double stillSince)
    {
        RestingHands hands = Game.Own<RestingHands>();
        PointingHand pointing = Game.Own<PointingHand>();
        double answered = stillSince;
        while (showing == _showing && !IsFree())
        {
            canvasGroup.isLocked = true;
            if (hands.PressedAt > answered)
            {
                answered = hands.PressedAt;
                Nod();
            }
            yield return null;
        }

        bool IsFree() =>
            Clock.IsRealOver(unlocked)
            && (
                WasCalled
                || GuardsItself
                || hands.HaveRested(stillSince, ComesByItself ? FightPauseSeconds : 0)
                || pointing.HasClicked(stillSince)
            );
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
        int showing = ++_showing;
        (Vector2 Place, double At)? touch = Game.Own<PointingHand>().Touch;
        Stage = PopupStage.Closing;
        canvasGroup.isLocked = true;
        KillTweens();
        SetDimVisible(false, animate: dimTargetAlpha > 0);
        yield return PlayCloseAnimation();
        if (showing != _showing)
            yield break;
        closeButton?.ClearClicked();
        Stage = PopupStage.Closed;
        canvasGroup.letsThrough = true;
        Object.IsOn = false;
        KeepSecondClick(touch);
    }

    protected virtual IEnumerator PlayCloseAnimation()
    {
        if (animType == PopupAnimType.RectScaleNormal)
            yield return Scale(0, scaleOutDuration, scaleOutEase);
        else if (animType == PopupAnimType.RectFade && _contentGroup is { } content)
            yield return Fade(content, 0, contentFadeOutDuration);
    }

    /// <summary>Shows that the popup has noticed a press, although it ignores it.</summary>
    internal void Nod()
    {
        Game.Tweens.Kill(contentRoot);
        contentRoot.Swell(NodScale, NodSeconds).InRealTime(useUnscaledTime);
    }

    /// <summary>
    /// Keeps the second click of a double click from a button behind the closed popup. If another popup lies there,
    /// only its buttons that spend something are kept from it: players may want to close several popups quickly.
    /// </summary>
    /// <param name="first">The press that has closed the popup; null when there was no press yet.</param>
    void KeepSecondClick((Vector2 Place, double At)? first)
    {
        if (
            first is { } touch
            && !Clock.IsRealOver(touch.At + SecondClickSeconds)
            && Game.Screens.Under(touch.Place)?.GetInParents<Button>() is { } behind
            && (UIManager.Instance.CurrentOpenPopup is null || behind.Object.Get<Spends>() is not null)
        )
            behind.DeafUntil = Math.Max(behind.DeafUntil, touch.At + SecondClickSeconds);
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
