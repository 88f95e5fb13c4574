using System.Collections;
using Engine;

/// <summary>
/// Covers and uncovers the screen, one movement at a time. A newer movement replaces the running one, whose callback is
/// then never called. So code that has to go on in any case waits for <see cref="Co_BeCovered"/> instead.
/// </summary>
public partial class TransitionCanvasManager
{
    /// <summary>The opacity from which on a fade hides everything, and above which a cover counts as visible.</summary>
    const float Opaque = 0.999f,
        Seen = 0.01f;

    /// <summary>If there are several of a type, the first one is used.</summary>
    public List<TransitionEffect> transitionEffects = [];
    public float transitionDuration = 1;

    /// <summary>The colour that its file gives the dark fade. A white one may borrow and recolour its image.</summary>
    Color _night;

    /// <summary>The movement that runs now.</summary>
    Movement? _movement;
    Routine? _movementRoutine;

    /// <summary>
    /// When the cover began to close, or was last renewed, in real time. Null while the screen is open.
    /// </summary>
    double? _coveredSince;

    /// <summary>True from the moment when a cover begins to close until it has opened completely.</summary>
    public bool IsCovered => _coveredSince is not null;

    /// <summary>Leaves out the running hero and the sparks on the dark cover, as when the hero sleeps.</summary>
    public bool IsDarkEmpty
    {
        get => GetTransitionEffect(TransitionType.Fade)?.image is { IsEmpty: true };
        set => GetTransitionEffect(TransitionType.Fade)?.image.IsEmpty = value;
    }

    internal bool IsFullyCovered => IsCovered && _movement is null;
    bool IsUncovering => _movement is { Covers: false };

    /// <param name="flip">
    /// Changes nothing: what closes in one way opens in the other. The same goes for all flips.
    /// </param>
    /// <param name="duration">In seconds; the usual one when it isn't positive.</param>
    public void Cover(TransitionType type, bool flip = false, Action? onCovered = null, float duration = -1)
    {
        if (FindEffect(type, "cover") is not { image: var image } effect)
        {
            Log.Warning($"[TransitionCanvasManager] Missing cover effect. type={type}. Completing without animation.");
            CallBack(onCovered);
            return;
        }
        // A cover that is already closing goes on from where it is.
        float from =
            effect.IsFade ? Recolour(image, type)
            : effect.IsShown && !IsUncovering ? image.Offset
            : effect.hiddenValue;
        RunTransition(new(effect, from, covers: true), duration, onCovered);
    }

    public void Uncover(TransitionType type, bool flip = false, Action? onUncovered = null, float duration = -1)
    {
        if (FindEffect(type, "uncover") is not { image: var image } effect)
        {
            ForceClearTransitionCover($"missing_uncover_effect:{type}");
            CallBack(onUncovered);
            return;
        }
        if (IsUncovering)
            StopTransition();
        // On an open screen the cover would appear for a moment, only to open again.
        if (!IsCovered && !transitionEffects.Exists(one => one.IsShown))
        {
            CallBack(onUncovered);
            return;
        }
        // A fade that takes the place of another cover begins completely dark, as that one was.
        float from =
            !effect.IsFade ? effect.shownValue
            : effect.IsShown ? image.tint.A
            : 1;
        if (effect.IsFade)
            Recolour(image, type);
        RunTransition(new(effect, from, covers: false), duration, onUncovered);
    }

    /// <summary>Opens the cover that is seen, whichever it is.</summary>
    public void UncoverGameEntry(
        TransitionType preferredType,
        bool flip = false,
        Action? onUncovered = null,
        float duration = -1
    )
    {
        TransitionType[] sought = [preferredType, TransitionType.Fade, TransitionType.Circle, TransitionType.Scroll];
        Uncover(sought.FirstOrDefault(IsTransitionEffectVisible, preferredType), flip, onUncovered, duration);
    }

    public void ForceClearGameEntryCover(string? reason, Action? onUncovered = null)
    {
        ForceClearTransitionCover("game_entry:" + (reason ?? "unknown"));
        CallBack(onUncovered);
    }

    /// <summary>Replaces the cover of a screen that is already covered by another one.</summary>
    public void SwapCover(TransitionType newType)
    {
        if (!IsCovered || GetTransitionEffect(newType) is not { image: var image } effect)
            return;
        // If it went on opening, the screen would count as open under the new cover.
        if (IsUncovering)
            HaltTransition();
        ShowOnly(effect);
        if (effect.IsFade)
            image.tint = ColourOf(newType);
        else
            image.Offset = effect.shownValue;
    }

    /// <summary>Makes the screen dark at once, and stops any running movement.</summary>
    public void EnsureFadeCover()
    {
        Activate();
        HaltTransition();
        if (GetTransitionEffect(TransitionType.Fade)?.image is { } image)
        {
            image.Object.IsOn = true;
            image.tint = _night;
        }
        SetCoveredState(true);
    }

    /// <summary>Makes the screen dark, but doesn't change whether it counts as covered.</summary>
    public void EnforceFadeCoverSilent()
    {
        Activate();
        if (GetTransitionEffect(TransitionType.Fade)?.image is { } image)
        {
            image.Object.IsOn = true;
            if (image.tint.A < Opaque)
                image.tint = _night;
        }
    }

    /// <summary>Without a white fade of its own, the dark one is used and coloured white.</summary>
    internal TransitionEffect? GetTransitionEffect(TransitionType type) =>
        FindExactly(type) ?? (type == TransitionType.WhiteFade ? FindExactly(TransitionType.Fade) : null);

    TransitionEffect? FindExactly(TransitionType type) => transitionEffects.Find(effect => effect.type == type);

    void PrepareCovers()
    {
        foreach (TransitionEffect effect in transitionEffects)
        {
            if (effect.type == TransitionType.Fade)
                _night = effect.image.tint;
            Hide(effect);
        }
    }

    void RunTransition(Movement movement, float duration, Action? onComplete)
    {
        StopTransition();
        CoverImage image = movement.Image;
        if (movement.Covers)
        {
            SetCoveredState(true);
            // An older cover stays until this one is closed, or what they hide would be seen.
            image.Object.IsOn = true;
        }
        else
            ShowOnly(movement.Effect);
        // What closes in one way opens in the other.
        image.Flip = !movement.Covers;
        Activate();
        _movement = movement;
        _movementRoutine = Run(Co_Transition(movement, duration > 0 ? duration : transitionDuration, onComplete));
    }

    IEnumerator Co_Transition(Movement movement, float seconds, Action? onComplete)
    {
        movement.Show(0);
        for (double start = Clock.RealTime; !Clock.IsRealOver(start + seconds); )
        {
            yield return null;
            movement.Show((float)(Clock.RealTime - start) / seconds);
        }
        movement.Show(1);
        // The completely closed cover has to be on the screen before anything behind it is rebuilt.
        yield return movement.Covers ? Wait.Shown : null;
        yield return Wait.EndOfStep;
        SetCoveredState(movement.Covers);
        if (!movement.Covers)
            Hide(movement.Effect);
        // Unless another cover has replaced it meanwhile.
        else if (movement.Image.Object.IsOn)
            ShowOnly(movement.Effect);
        (_movement, _movementRoutine) = (null, null);
        CallBack(onComplete);
    }

    void ForceClearTransitionCover(string reason)
    {
        HaltTransition();
        foreach (TransitionEffect effect in transitionEffects)
            Hide(effect);
        SetCoveredState(false);
        Log.Warning($"[TransitionCanvasManager] Force clear transition cover. reason={reason}");
    }

    /// <summary>Stops the running movement. A closing cover stays as it is; an opening one is opened at once.</summary>
    void StopTransition()
    {
        Movement? stopped = _movement;
        HaltTransition();
        if (stopped is not { Covers: false })
            return;
        Hide(stopped.Effect);
        SetCoveredState(false);
    }

    void HaltTransition()
    {
        _movementRoutine?.Stop();
        (_movement, _movementRoutine) = (null, null);
    }

    void SetCoveredState(bool covered) => _coveredSince = covered ? Clock.RealTime : null;

    static void Hide(TransitionEffect effect)
    {
        CoverImage image = effect.image;
        if (effect.IsFade)
            image.tint = image.tint.WithAlpha(0);
        image.Object.IsOn = false;
    }

    void ShowOnly(TransitionEffect shown)
    {
        foreach (TransitionEffect effect in transitionEffects)
            if (effect != shown)
                Hide(effect);
        shown.image.Object.IsOn = true;
    }

    /// <summary>Finds the cover of a type. Without a circle, the fade takes its place.</summary>
    TransitionEffect? FindEffect(TransitionType type, string movement)
    {
        TransitionEffect? effect = GetTransitionEffect(type);
        if (effect is not null || type != TransitionType.Circle)
            return effect;
        TransitionEffect? fade = GetTransitionEffect(TransitionType.Fade);
        if (fade is not null)
            Log.Warning(
                $"[TransitionCanvasManager] Circle {movement} effect missing. Falling back to Fade {movement}."
            );
        return fade;
    }

    bool IsTransitionEffectVisible(TransitionType type) => FindExactly(type) is { IsShown: true, image.tint.A: > Seen };

    /// <summary>Colours a fade dark or white. Returns its opacity, which doesn't change.</summary>
    float Recolour(CoverImage image, TransitionType type)
    {
        image.tint = ColourOf(type).WithAlpha(image.tint.A);
        return image.tint.A;
    }

    Color ColourOf(TransitionType type) => type == TransitionType.WhiteFade ? Color.White : _night;

    /// <summary>One closing or opening of a cover.</summary>
    sealed class Movement(TransitionEffect effect, float from, bool covers)
    {
        readonly float _to =
            effect.IsFade ? (covers ? 1 : 0)
            : covers ? effect.shownValue
            : effect.hiddenValue;

        public TransitionEffect Effect => effect;
        public CoverImage Image => effect.image;
        public bool Covers => covers;

        /// <param name="part">How much of the movement is done, from 0 to 1.</param>
        public void Show(float part)
        {
            float value = part < 1 ? float.Lerp(from, _to, part) : _to;
            if (effect.IsFade)
                Image.tint = Image.tint.WithAlpha(value);
            else
                Image.Offset = value;
        }
    }
}
