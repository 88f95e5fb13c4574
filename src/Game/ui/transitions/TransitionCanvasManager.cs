using System.Collections;
using System.Globalization;
using Engine;

/// <summary>
/// Covers and uncovers the screen. Whoever leads the hero to another place uses <see cref="Passage.Lead"/>, and whoever
/// does anything else that nobody shall see uses <see cref="Co_Behind"/>. What stands in this file lies below them: one
/// movement at a time, and a newer one replaces the running one, whose callback is then never called. The canvas lies
/// in front of everything and outlives all scenes.
/// </summary>
public partial class TransitionCanvasManager : Singleton<TransitionCanvasManager>
{
    internal const int FrontOrder = 32767;

    /// <summary>From the hindmost to the one in front. If there are several of a type, the first one is used.</summary>
    public List<TransitionEffect> transitionEffects = [];
    public float transitionDuration = 1;

    /// <summary>The movement that runs now.</summary>
    CoverMovement? _movement;
    Routine? _movementRoutine;

    /// <summary>True from the moment when a cover begins to close until it has opened completely.</summary>
    public bool IsCovered
    {
        get;
        private set
        {
            field = value;
            // Whoever has moved the cover since then also opens it.
            _postponed = null;
            Watch.BeginAnew();
        }
    }

    /// <summary>Leaves out the running hero and the sparks on the dark cover, as when the hero sleeps.</summary>
    public bool IsDarkEmpty
    {
        get => GetTransitionEffect(TransitionType.Fade)?.image is { IsEmpty: true };
        set => GetTransitionEffect(TransitionType.Fade)?.image.IsEmpty = value;
    }

    /// <summary>For the logs of those who wait for a cover.</summary>
    public string CoverDebugState =>
        $"covered={IsCovered}, running={_movement?.Effect.type}, fade={DescribeEffect(TransitionType.Fade)}, "
        + $"circle={DescribeEffect(TransitionType.Circle)}, scroll={DescribeEffect(TransitionType.Scroll)}, "
        + $"openingPlaying={IsFirstRunOpeningPlaying}, openingPending={IsFirstRunOpeningPending}";

    internal bool IsFullyCovered => IsCovered && _movement is null;
    bool IsUncovering => _movement is { Covers: false };

    /// <param name="flip">
    /// Changes nothing: what closes in one way opens in the other. The same goes for all flips.
    /// </param>
    /// <param name="duration">In seconds; the usual one when it isn't positive.</param>
    public void Cover(TransitionType type, bool flip = false, Action? onCovered = null, float duration = -1)
    {
        if (FindEffect(type, "cover") is not { } effect)
        {
            Log.Warning($"[TransitionCanvasManager] Missing cover effect. type={type}. Completing without animation.");
            CallBack(onCovered);
            return;
        }
        effect.ColourAs(type);
        // A closing cover goes on from where it is. An opening shape can't, since it leaves on the other side.
        float from = IsUncovering && !effect.IsFade ? effect.OpenValue : effect.Value;
        RunTransition(new(effect, from, covers: true), duration, onCovered);
    }

    /// <summary>
    /// Opens the screen for certain, also if others still need it covered: a scene that has begun, or a way home, must
    /// never wait for something that has been left behind. Whoever else is done lets go of his <see cref="CoverHold"/>.
    /// </summary>
    public void Uncover(TransitionType type, bool flip = false, Action? onUncovered = null, float duration = -1)
    {
        if (FindEffect(type, "uncover") is not { } effect)
        {
            ForceClearTransitionCover($"missing_uncover_effect:{type}");
            CallBack(onUncovered);
            return;
        }
        if (_movement is { Covers: false, Effect: var opening })
        {
            // Whichever cover is wanted now, the one that is seen goes on from where it is.
            HaltTransition();
            RunTransition(new(opening, opening.Value, covers: false), duration, onUncovered);
            return;
        }
        // On an open screen the cover would appear for a moment, only to open again.
        if (!IsCovered && !transitionEffects.Exists(one => one.IsShown))
        {
            CallBack(onUncovered);
            return;
        }
        // A fade that takes the place of another cover begins completely dark, as that one was.
        float from = effect is { IsFade: true, IsShown: true } ? effect.Value : effect.ClosedValue;
        effect.ColourAs(type);
        RunTransition(new(effect, from, covers: false), duration, onUncovered);
    }

    /// <summary>Like <see cref="Uncover"/>, for the cover that is seen, whichever it is.</summary>
    public void UncoverGameEntry(
        TransitionType preferredType,
        bool flip = false,
        Action? onUncovered = null,
        float duration = -1
    ) => Uncover(SeenOr(preferredType), flip, onUncovered, duration);

    public void ForceClearGameEntryCover(string? reason, Action? onUncovered = null)
    {
        ForceClearTransitionCover("game_entry:" + (reason ?? "unknown"));
        CallBack(onUncovered);
    }

    /// <summary>Replaces the cover of a screen that is already covered by another one.</summary>
    public void SwapCover(TransitionType newType)
    {
        if (!IsCovered || GetTransitionEffect(newType) is not { } effect)
            return;
        // If it went on opening, the screen would count as open under the new cover.
        if (IsUncovering)
            HaltTransition();
        ShowOnly(effect);
        effect.ColourAs(newType);
        effect.Value = effect.ClosedValue;
    }

    /// <summary>Makes the screen dark at once, and stops any running movement.</summary>
    public void EnsureFadeCover()
    {
        Activate();
        HaltTransition();
        Darken();
        IsCovered = true;
    }

    /// <summary>Without a white fade of its own, the dark one is used and coloured white.</summary>
    internal TransitionEffect? GetTransitionEffect(TransitionType type) =>
        FindExactly(type) ?? (type == TransitionType.WhiteFade ? FindExactly(TransitionType.Fade) : null);

    TransitionEffect? FindExactly(TransitionType type) => transitionEffects.Find(effect => effect.type == type);

    /// <summary>This type if it is seen, and else the cover in front of all others that are.</summary>
    internal TransitionType SeenOr(TransitionType type) =>
        FindExactly(type) is { IsSeen: true }
            ? type
            : transitionEffects.FindLast(static effect => effect.IsSeen)?.type ?? type;

    internal void Activate() => Object.IsOn = true;

    /// <summary>Calls an action that has waited for a cover. If it fails, the cover must still open.</summary>
    internal static void CallBack(Action? waiting)
    {
        try
        {
            waiting?.Invoke();
        }
        catch (Exception problem)
        {
            Log.Error("[TransitionCanvasManager] whoever waited for a cover failed", problem);
        }
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        foreach (TransitionEffect effect in transitionEffects)
            effect.Prepare();
    }

    protected override void Disabled() => StopTransition();

    void Darken()
    {
        if (FindExactly(TransitionType.Fade) is not { } fade)
            return;
        fade.image.Object.IsOn = true;
        fade.ColourAs(TransitionType.Fade);
        fade.Value = fade.ClosedValue;
    }

    void RunTransition(CoverMovement movement, float duration, Action? onComplete)
    {
        StopTransition();
        CoverImage image = movement.Effect.image;
        if (movement.Covers)
        {
            IsCovered = true;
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

    IEnumerator Co_Transition(CoverMovement movement, float seconds, Action? onComplete)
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
        IsCovered = movement.Covers;
        if (!movement.Covers)
            movement.Effect.Hide();
        // Unless another cover has replaced it meanwhile.
        else if (movement.Effect.image.Object.IsOn)
            ShowOnly(movement.Effect);
        (_movement, _movementRoutine) = (null, null);
        CallBack(onComplete);
    }

    void ForceClearTransitionCover(string reason)
    {
        HaltTransition();
        foreach (TransitionEffect effect in transitionEffects)
            effect.Hide();
        IsCovered = false;
        Log.Warning($"[TransitionCanvasManager] Force clear transition cover. reason={reason}");
    }

    /// <summary>Stops the running movement. A closing cover stays as it is; an opening one is opened at once.</summary>
    void StopTransition()
    {
        CoverMovement? stopped = _movement;
        HaltTransition();
        if (stopped is not { Covers: false })
            return;
        stopped.Effect.Hide();
        IsCovered = false;
    }

    void HaltTransition()
    {
        _movementRoutine?.Stop();
        (_movement, _movementRoutine) = (null, null);
    }

    void ShowOnly(TransitionEffect shown)
    {
        foreach (TransitionEffect effect in transitionEffects)
            if (effect != shown)
                effect.Hide();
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

    string DescribeEffect(TransitionType type) =>
        FindExactly(type)?.image is not { } image
            ? "missing"
            : $"active={image.Object.IsActive}/a={image.tint.A.ToString("F2", CultureInfo.InvariantCulture)}";
}
