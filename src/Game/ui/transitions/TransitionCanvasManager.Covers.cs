using System.Collections;
using Engine;

/// <summary>
/// Covers and uncovers the screen, one movement at a time. A newer one takes the place of the running one, whose caller
/// then hears nothing; flows that must go on use <see cref="Co_BeCovered"/> instead of a callback.
/// </summary>
public partial class TransitionCanvasManager
{
    const float Opaque = 0.999f,
        Gone = 0.001f,
        Seen = 0.01f;

    static readonly Color Night = Color.Parse("#2a1838"),
        Light = Color.Parse("#ffffff");

    /// <summary>The first one of a type counts.</summary>
    public List<TransitionEffect> transitionEffects = [];
    public float transitionDuration = 1;

    Routine? _currentTransitionRoutine;
    int _transitionRunId;
    TransitionType _currentTransitionType;
    bool _currentTransitionTargetCovered,
        _transitionRunning,
        _isCovered;
    double _coveredSinceUnscaled = -1;

    /// <summary>From the first moment of a cover to the last one of an uncover.</summary>
    public bool IsCovered => _isCovered;

    bool IsFullyCovered => _isCovered && !_transitionRunning;
    bool IsUncovering => _transitionRunning && !_currentTransitionTargetCovered;

    /// <param name="flip">Only for callers that tell it: a scroll always comes unflipped.</param>
    /// <param name="duration">In seconds; the usual one when it isn't positive.</param>
    public void Cover(TransitionType type, bool flip = false, Action? onCovered = null, float duration = -1)
    {
        if (FindEffect(ref type, "cover") is not { image: { } image } effect)
        {
            Log.Warning($"[TransitionCanvasManager] Missing cover effect. type={type}. Completing without animation.");
            Tell(onCovered);
            return;
        }
        // One that is on its way goes on from where it is.
        float from =
            effect.IsFade ? Recolour(image, type)
            : effect.IsShown && !IsUncovering ? image.Offset
            : effect.hiddenValue;
        RunTransition(
            effect,
            type,
            from,
            effect.IsFade ? 1 : effect.shownValue,
            flip: false,
            onCovered,
            duration,
            targetCovered: true
        );
    }

    public void Uncover(TransitionType type, bool flip = false, Action? onUncovered = null, float duration = -1)
    {
        if (FindEffect(ref type, "uncover") is not { image: { } image } effect)
        {
            ForceClearTransitionCover($"missing_uncover_effect:{type}");
            Tell(onUncovered);
            return;
        }
        if (IsUncovering)
            StopTransition();
        // An open screen would close in a flash, only to open again.
        if (!_isCovered && !transitionEffects.Exists(one => one.IsShown))
        {
            Tell(onUncovered);
            return;
        }
        // In place of another cover it begins as closed as that one was.
        float from =
            !effect.IsFade ? effect.shownValue
            : effect.IsShown ? image.tint.A
            : 1;
        if (effect.IsFade)
            Recolour(image, type);
        RunTransition(
            effect,
            type,
            from,
            effect.IsFade ? 0 : effect.hiddenValue,
            flip: true,
            onUncovered,
            duration,
            targetCovered: false
        );
    }

    /// <summary>Takes away whichever cover there is.</summary>
    public void UncoverGameEntry(
        TransitionType preferredType,
        bool flip = false,
        Action? onUncovered = null,
        float duration = -1
    )
    {
        TransitionType type = preferredType;
        if (!IsTransitionEffectVisible(type))
            foreach (
                TransitionType other in (ReadOnlySpan<TransitionType>)
                    [TransitionType.Fade, TransitionType.Circle, TransitionType.Scroll]
            )
                if (IsTransitionEffectVisible(other))
                {
                    type = other;
                    break;
                }
        Uncover(type, type == TransitionType.Scroll || type != TransitionType.Fade && flip, onUncovered, duration);
    }

    public void ForceClearGameEntryCover(string? reason, Action? onUncovered = null)
    {
        ForceClearTransitionCover("game_entry:" + (reason ?? "unknown"));
        Tell(onUncovered);
    }

    /// <summary>Another look for a screen that is covered already.</summary>
    public void SwapCover(TransitionType newType)
    {
        if (!_isCovered || GetTransitionEffect(newType) is not { image: { } image } effect)
            return;
        // Left to its end, it would count the screen as open under the new look.
        if (IsUncovering)
            HaltTransition();
        ShowOnly(effect);
        if (effect.IsFade)
            image.tint = ColourOf(newType);
        else
            image.Offset = effect.shownValue;
    }

    /// <summary>Dark at once, whatever moves.</summary>
    public void EnsureFadeCover()
    {
        Activate();
        HaltTransition();
        if (GetTransitionEffect(TransitionType.Fade)?.image is { } image)
        {
            image.Object.IsOn = true;
            (image.tint, image.Catches) = (Night, true);
        }
        RefreshCanvasBinding();
        SetCoveredState(true);
    }

    /// <summary>Only the look of it: the screen counts as before.</summary>
    public void EnforceFadeCoverSilent()
    {
        Activate();
        if (GetTransitionEffect(TransitionType.Fade)?.image is { } image)
        {
            image.Object.IsOn = true;
            if (image.tint.A < Opaque)
                image.tint = Night;
        }
        RefreshCanvasBinding();
    }

    void PrepareCovers()
    {
        foreach (TransitionEffect effect in transitionEffects)
            if (effect.image is { } image)
            {
                if (effect.IsFade)
                    image.tint = image.tint.WithAlpha(0);
                else
                    image.Offset = effect.hiddenValue;
                image.Object.IsOn = false;
            }
    }

    void RunTransition(
        TransitionEffect effect,
        TransitionType type,
        float from,
        float to,
        bool flip,
        Action? onComplete,
        float duration,
        bool targetCovered
    )
    {
        StopTransition();
        CoverImage image = effect.image!; // Asked for by both callers.
        if (targetCovered)
        {
            SetCoveredState(true);
            // A cover that stands stays until then, or what it hides would be seen.
            (image.Object.IsOn, image.Catches) = (true, true);
        }
        else
            ShowOnly(effect);
        image.Flip = flip;
        Activate();
        (_currentTransitionType, _currentTransitionTargetCovered, _transitionRunning) = (type, targetCovered, true);
        _currentTransitionRoutine = Run(
            Co_Transition(
                ++_transitionRunId,
                effect,
                image,
                from,
                to,
                onComplete,
                duration > 0 ? duration : transitionDuration,
                targetCovered
            )
        );
    }

    IEnumerator Co_Transition(
        int runId,
        TransitionEffect effect,
        CoverImage image,
        float from,
        float to,
        Action? onComplete,
        float seconds,
        bool targetCovered
    )
    {
        Move(from);
        for (double start = Clock.RealTime; !Clock.IsRealOver(start + seconds); )
        {
            yield return null;
            Move(float.Lerp(from, to, Math.Clamp((float)(Clock.RealTime - start) / seconds, 0, 1)));
        }
        Move(to);
        // What is rebuilt behind a cover would be seen if the last picture still had a gap.
        yield return targetCovered ? Wait.Shown : null;
        yield return Wait.EndOfStep;
        SetCoveredState(effect.IsFade ? image.tint.A >= Opaque : targetCovered);
        if (effect.IsFade)
            image.Catches = image.tint.A > Gone;
        if (!targetCovered)
            image.Object.IsOn = false;
        // Unless it was given another look on its way.
        else if (image.Object.IsOn)
            ShowOnly(effect);
        if (runId == _transitionRunId)
            (_transitionRunning, _currentTransitionRoutine) = (false, null);
        Tell(onComplete);

        void Move(float value)
        {
            if (effect.IsFade)
                image.tint = image.tint.WithAlpha(value);
            else
                image.Offset = value;
        }
    }

    void ForceClearTransitionCover(string reason)
    {
        HaltTransition();
        foreach (TransitionEffect effect in transitionEffects)
            Hide(effect);
        SetCoveredState(false);
        Log.Warning($"[TransitionCanvasManager] Force clear transition cover. reason={reason}");
    }

    /// <summary>A running cover leaves the screen as it is; an uncover is done at once.</summary>
    void StopTransition()
    {
        if (!_transitionRunning)
            return;
        bool wasUncovering = IsUncovering;
        HaltTransition();
        if (!wasUncovering)
            return;
        TransitionType type = _currentTransitionType;
        if (GetTransitionEffect(type) is { } effect)
            Hide(effect);
        SetCoveredState(false);
    }

    void HaltTransition()
    {
        _transitionRunId++;
        _currentTransitionRoutine?.Stop();
        (_transitionRunning, _currentTransitionRoutine) = (false, null);
    }

    void SetCoveredState(bool covered) =>
        (_isCovered, _coveredSinceUnscaled) = (covered, covered ? Clock.RealTime : -1);

    static void Hide(TransitionEffect effect)
    {
        if (effect.image is not { } image)
            return;
        if (effect.IsFade)
            (image.tint, image.Catches) = (image.tint.WithAlpha(0), false);
        else
            image.Offset = effect.hiddenValue;
        image.Object.IsOn = false;
    }

    void ShowOnly(TransitionEffect shown)
    {
        foreach (TransitionEffect effect in transitionEffects)
            if (effect != shown)
                Hide(effect);
        if (shown.image is { } image)
            (image.Object.IsOn, image.Catches) = (true, true);
    }

    /// <summary>As the caller will see it: a missing circle becomes a fade, and says so.</summary>
    TransitionEffect? FindEffect(ref TransitionType type, string movement)
    {
        if (
            type == TransitionType.Circle
            && !transitionEffects.Exists(effect => effect.type == TransitionType.Circle)
            && GetTransitionEffect(TransitionType.Fade) is not null
        )
        {
            Log.Warning(
                $"[TransitionCanvasManager] Circle {movement} effect missing. Falling back to Fade {movement}."
            );
            type = TransitionType.Fade;
        }
        return GetTransitionEffect(type);
    }

    TransitionEffect? GetTransitionEffect(TransitionType type) =>
        transitionEffects.Find(effect => effect.type == type)
        ?? (
            type == TransitionType.WhiteFade
                ? transitionEffects.Find(effect => effect.type == TransitionType.Fade)
                : null
        );

    bool IsTransitionEffectVisible(TransitionType type) =>
        transitionEffects.Find(effect => effect.type == type) is { IsShown: true, image.tint.A: > Seen };

    /// <summary>Night or light, as opaque as it is; that much is told.</summary>
    static float Recolour(CoverImage image, TransitionType type)
    {
        image.tint = ColourOf(type).WithAlpha(image.tint.A);
        return image.tint.A;
    }

    static Color ColourOf(TransitionType type) => type == TransitionType.WhiteFade ? Light : Night;
}
