using System.Numerics;

namespace Engine;

/// <summary>A picture with parts that plays the clips of its build. To the game it is one sprite.</summary>
public sealed class Figure : Sprite, IAnimated
{
    /// <summary>How long a figure takes from the pose of one clip to that of the next, so that no part jumps.</summary>
    const float BlendSeconds = 0.08f;

    /// <summary>Moments that are closer together than this count as one, since sums of steps are rounded.</summary>
    const float Same = 1e-4f;

    /// <summary>The clip that plays from the start; empty leaves the figure as it was drawn.</summary>
    public string clip = "idle";
    public float speed = 1;

    /// <summary>How far it hangs above the ground, in cells: its shadow stays below.</summary>
    public float lift;

    /// <summary>How solid its hat is: a large one hides whoever stands behind it.</summary>
    public float hatAlpha = 1;

    FigurePose _pose;
    long _begunInStep;

    // Nothing of the clip has passed yet, so an event at its very first moment is still to be raised.
    bool _isAtStart;

    public Figure() => lit = 0;

    /// <summary>A word of the clip whose moment was passed: "hit", "step", "free".</summary>
    public event Action<ClipEvent>? Raised;

    /// <summary>Can be copied to another figure of the same build, for an afterimage.</summary>
    public FigurePose Pose
    {
        get => _pose;
        set => _pose = value;
    }

    /// <summary>
    /// Shown instead of <see cref="Pose"/>, whose clip plays on unseen and raises its events on time.
    /// </summary>
    public FigurePose? HeldPose { get; set; }

    /// <summary>A multiple of the drawn size of its shadow; null leaves that to the clip.</summary>
    public Vector2? ShadowSize { get; set; }

    /// <summary>False at the end of clips in which it vanishes.</summary>
    public bool IsSeen => (HeldPose ?? _pose).Of(FigureBuild.Root).Alpha > 0;

    /// <summary>The clip has come to its end. Those that loop never do.</summary>
    public bool IsOver => _pose.Clip is not { } now || (!now.Loops && _pose.Time >= now.Length);

    /// <summary>An animator moves this figure on, so the figure doesn't do that itself.</summary>
    internal bool IsDriven { get; set; }

    /// <summary>What starts in a step moves from the next one on.</summary>
    internal bool HasJustBegun => _begunInStep == Clock.Step;

    /// <summary>
    /// Starts a clip from a part of its length, also if it runs already. False when the build has none of this name.
    /// </summary>
    public bool Play(string name, float from = 0)
    {
        if (picture?.Figure?.Build is not { } build || !build.Clips.TryGetValue(name, out Clip? next))
            return false;
        (_begunInStep, _isAtStart) = (Clock.Step, true);
        // A clip that was replaced before it was ever seen is no pose to start from: the one before it is.
        (Clip? before, float beforeTime) = _pose.Arrived > 0 ? (_pose.Clip, _pose.Time) : (_pose.From, _pose.FromTime);
        _pose = _pose with
        {
            Clip = next,
            Time = next.Inside(from * next.Length),
            From = before,
            FromTime = beforeTime,
            Arrived = 0,
        };
        return true;
    }

    public override void Draw(SpriteList into, in View view)
    {
        if (picture?.Figure is { } drawing)
            drawing.Draw(
                into,
                HeldPose ?? _pose,
                Look(view) with
                {
                    // Not in its own units, or the shadow of a large figure would lie too low.
                    ToGround = Vector2.TransformNormal(new(0, -lift), Object.Parent!.ToWorld * view.Matrix),
                    ShadowSize = ShadowSize,
                    Hat = hatAlpha,
                }
            );
        else
            base.Draw(into, view);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Game.Animators.Add(this);
        // An animator above it is switched on before it, and may have begun a clip.
        if (_pose.Clip is null)
            Play(clip);
    }

    protected override void Disabled()
    {
        Game.Animators.Remove(this);
        // A figure that comes back from the pool begins anew.
        (_pose, HeldPose, ShadowSize) = (default, null, null);
        base.Disabled();
    }

    void IAnimated.Step()
    {
        if (!IsDriven && !HasJustBegun)
            Advance(Object.Delta);
    }

    internal void Advance(float seconds)
    {
        seconds *= speed;
        if (_pose.Clip is not { } now || seconds <= 0)
            return;
        float before = _pose.Time,
            after = before + seconds;
        _pose.Arrived = Math.Min(1, _pose.Arrived + seconds / BlendSeconds);
        if (IsOver)
            return;
        _pose.Time = !now.Loops && after > now.Length - Same ? now.Length : now.Inside(after);
        bool isAtStart = _isAtStart;
        _isAtStart = false;
        bool goesOn = RaisePassed(now, isAtStart ? before : before + Same, Math.Min(after, now.Length) + Same);
        // A loop goes on from its start within the same step.
        if (goesOn && now.Loops && after >= now.Length)
            RaisePassed(now, 0, _pose.Time + Same);
    }

    /// <summary>False when a listener has started a clip (perhaps this one again) or has ended this figure.</summary>
    bool RaisePassed(Clip now, float from, float to)
    {
        foreach (ClipEvent passed in now.Events)
        {
            if (passed.At < from || passed.At >= to)
                continue;
            // A blow that fails must not swallow the word that lets its owner go on.
            Raised.Tell(passed, "animation", this);
            if (_isAtStart || _pose.Clip != now)
                return false;
        }
        return true;
    }
}
