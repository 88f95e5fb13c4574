using System.Collections;
using Engine;

/// <summary>
/// Covers and uncovers the screen, one movement at a time. A newer one takes the place of the running one, whose caller
/// then hears nothing; flows that must go on use <see cref="Co_BeCovered"/> instead of a callback.
/// </summary>
public partial class TransitionCanvasManager
{
    /// <summary>From where on a cover counts as closed, as still catching taps, and as seen.</summary>
    const float Opaque = 0.999f,
        Gone = 0.001f,
        Seen = 0.01f;

    static readonly Color _night = Color.Parse("#2a1838"),
        _light = Color.Parse("#ffffff");

    /// <summary>The first one of a type counts.</summary>
    public List<TransitionEffect> transitionEffects = [];
    public float transitionDuration = 1;

    /// <summary>The movement that runs now.</summary>
    Movement? _movement;
    Routine? _movementRoutine;

    /// <summary>Real time; null while the screen is open.</summary>
    double? _coveredSince;

    /// <summary>From the first moment of a cover to the last one of an uncover.</summary>
    public bool IsCovered => _coveredSince is not null;

    /// <summary>While somebody sleeps, nobody runs through the dark.</summary>
    public bool IsDarkEmpty
    {
        get => GetTransitionEffect(TransitionType.Fade)?.image is { IsEmpty: true };
        set => GetTransitionEffect(TransitionType.Fade)?.image.IsEmpty = value;
    }

    bool IsFullyCovered => IsCovered && _movement is null;
    bool IsUncovering => _movement is { Covers: false };

    /// <param name="flip">
    /// Changes nothing: what closes in one way opens in the other. The same goes for all flips.
    /// </param>
    /// <param name="duration">In seconds; the usual one when it isn't positive.</param>
    public void Cover(TransitionType type, bool flip = false, Action? onCovered = null, float duration = -1)
    {
        if (FindEffect(ref type, "cover") is not { image: var image } effect)
        {
            Log.Warning($"[TransitionCanvasManager] Missing cover effect. type={type}. Completing without animation.");
            Tell(onCovered);
            return;
        }
        // A cover that is on its way goes on from where it is.
        float from =
            effect.IsFade ? Recolour(image, type)
            : effect.IsShown && !IsUncovering ? image.Offset
            : effect.hiddenValue;
        RunTransition(new(effect, from, covers: true), duration, onCovered);
    }

    public void Uncover(TransitionType type, bool flip = false, Action? onUncovered = null, float duration = -1)
    {
        if (FindEffect(ref type, "uncover") is not { image: var image } effect)
        {
            ForceClearTransitionCover($"missing_uncover_effect:{type}");
            Tell(onUncovered);
            return;
        }
        if (IsUncovering)
            StopTransition();
        // An open screen would close in a flash, only to open again.
        if (!IsCovered && !transitionEffects.Exists(one => one.IsShown))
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
        RunTransition(new(effect, from, covers: false), duration, onUncovered);
    }

    /// <summary>Takes away whichever cover there is.</summary>
    public void UncoverGameEntry(
        TransitionType preferredType,
        bool flip = false,
        Action? onUncovered = null,
        float duration = -1
    )
    {
        TransitionType type =
            IsTransitionEffectVisible(preferredType) ? preferredType
            : IsTransitionEffectVisible(TransitionType.Fade) ? TransitionType.Fade
            : IsTransitionEffectVisible(TransitionType.Circle) ? TransitionType.Circle
            : IsTransitionEffectVisible(TransitionType.Scroll) ? TransitionType.Scroll
            : preferredType;
        Uncover(type, flip, onUncovered, duration);
    }

    public void ForceClearGameEntryCover(string? reason, Action? onUncovered = null)
    {
        ForceClearTransitionCover("game_entry:" + (reason ?? "unknown"));
        Tell(onUncovered);
    }

    /// <summary>Gives a screen that is covered already another look.</summary>
    public void SwapCover(TransitionType newType)
    {
        if (!IsCovered || GetTransitionEffect(newType) is not { image: var image } effect)
            return;
        // An uncover that ran on would count the screen as open under the new look.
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
            image.tint = _night;
            image.Catches = true;
        }
        SetCoveredState(true);
    }

    /// <summary>Makes the screen dark, but leaves it counted as open or covered.</summary>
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

    /// <summary>White light may come by the cover of the night.</summary>
    internal TransitionEffect? GetTransitionEffect(TransitionType type) =>
        FindExactly(type) ?? (type == TransitionType.WhiteFade ? FindExactly(TransitionType.Fade) : null);

    TransitionEffect? FindExactly(TransitionType type) => transitionEffects.Find(effect => effect.type == type);

    void PrepareCovers()
    {
        foreach (TransitionEffect effect in transitionEffects)
        {
            CoverImage image = effect.image;
            if (effect.IsFade)
                image.tint = image.tint.WithAlpha(0);
            else
                image.Offset = effect.hiddenValue;
            image.Object.IsOn = false;
        }
    }

    void RunTransition(Movement movement, float duration, Action? onComplete)
    {
        StopTransition();
        CoverImage image = movement.Image;
        if (movement.Covers)
        {
            SetCoveredState(true);
            // A cover that stands stays until then, or what it hides would be seen.
            image.Object.IsOn = true;
            image.Catches = true;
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
        CoverImage image = movement.Image;
        movement.Show(0);
        for (double start = Clock.RealTime; !Clock.IsRealOver(start + seconds); )
        {
            yield return null;
            movement.Show((float)(Clock.RealTime - start) / seconds);
        }
        movement.Show(1);
        // What is rebuilt behind a cover would be seen if the last picture still had a gap.
        yield return movement.Covers ? Wait.Shown : null;
        yield return Wait.EndOfStep;
        SetCoveredState(movement.Effect.IsFade ? image.tint.A >= Opaque : movement.Covers);
        if (movement.Effect.IsFade)
            image.Catches = image.tint.A > Gone;
        if (!movement.Covers)
            image.Object.IsOn = false;
        // Unless it was given another look on its way.
        else if (image.Object.IsOn)
            ShowOnly(movement.Effect);
        (_movement, _movementRoutine) = (null, null);
        Tell(onComplete);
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
        {
            image.tint = image.tint.WithAlpha(0);
            image.Catches = false;
        }
        else
            image.Offset = effect.hiddenValue;
        image.Object.IsOn = false;
    }

    void ShowOnly(TransitionEffect shown)
    {
        foreach (TransitionEffect effect in transitionEffects)
            if (effect != shown)
                Hide(effect);
        shown.image.Object.IsOn = true;
        shown.image.Catches = true;
    }

    /// <summary>
    /// Finds the cover for a type. A missing circle becomes a fade, which the caller learns by the type.
    /// </summary>
    TransitionEffect? FindEffect(ref TransitionType type, string movement)
    {
        if (
            type == TransitionType.Circle
            && FindExactly(TransitionType.Circle) is null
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

    bool IsTransitionEffectVisible(TransitionType type) => FindExactly(type) is { IsShown: true, image.tint.A: > Seen };

    /// <summary>Colours a fade dark or white, and gives back its opacity, which stays as it is.</summary>
    static float Recolour(CoverImage image, TransitionType type)
    {
        image.tint = ColourOf(type).WithAlpha(image.tint.A);
        return image.tint.A;
    }

    static Color ColourOf(TransitionType type) => type == TransitionType.WhiteFade ? _light : _night;

    /// <summary>One way of a cover, over the screen or away from it.</summary>
    sealed class Movement(TransitionEffect effect, float from, bool covers)
    {
        readonly float _to =
            effect.IsFade ? (covers ? 1 : 0)
            : covers ? effect.shownValue
            : effect.hiddenValue;

        public TransitionEffect Effect => effect;
        public CoverImage Image => effect.image;
        public bool Covers => covers;

        /// <param name="part">Of the way.</param>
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
