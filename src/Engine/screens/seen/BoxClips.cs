using System.Numerics;

namespace Engine;

/// <summary>
/// Moves what lies on a screen by clips, as a figure moves its parts: each part is the first box of its name below. It
/// is moved from the place that the layout gives it, with y upwards.
/// </summary>
public sealed class BoxClips : Component, IAnimated
{
    /// <summary>The name of a file in `content/art/clips`.</summary>
    public required string build;

    FigureBuild? _build;
    Moved[] _parts = [];
    Clip? _clip;
    float _time;

    // How many events of the clip were raised.
    int _told;
    long _begunInStep;

    /// <summary>The clip that plays, or has ended; empty before the first.</summary>
    public string Playing => _clip?.Name ?? "";

    /// <summary>Seconds of it that have passed.</summary>
    public float Time => _time;

    /// <summary>A word of the clip whose moment was passed.</summary>
    public event Action<ClipEvent>? Raised;

    /// <summary>Shows the clip at once, from this second on. Events before that aren't raised.</summary>
    public void Play(string name, float fromSeconds = 0)
    {
        if (!Build.Clips.TryGetValue(name, out Clip? next))
        {
            Log.Warning($"[animation] {build} has no clip \"{name}\"");
            return;
        }
        _clip = next;
        _time = next.Inside(fromSeconds);
        _told = 0;
        _begunInStep = Clock.Step;
        while (_told < next.Events.Length && next.Events[_told].At < _time)
            _told++;
        Show();
    }

    /// <summary>Shows the clip as it ends, without raising any events.</summary>
    public void PlayEnd(string name)
    {
        Clip clip = Build.Clips[name];
        Play(name, clip.Length);
        _told = clip.Events.Length;
    }

    protected override void Enabled() => Game.Animators.Add(this);

    protected override void Disabled() => Game.Animators.Remove(this);

    FigureBuild Build
    {
        get
        {
            if (_build is not null)
                return _build;
            _build = Game.Of<PictureBook>().Builds.GetValueOrDefault(build)
                ?? throw new InvalidOperationException($"{Object}: there are no clips \"{build}\".");
            _parts =
            [
                .. _build
                    .MovedParts.Where(static part => part.Value != FigureBuild.Root)
                    .Select(part => new Moved(
                        Object.FindBelow(part.Key)
                            ?? throw new InvalidOperationException(
                                $"{Object} has no \"{part.Key}\", which the clips \"{build}\" move."
                            ),
                        part.Value
                    )),
            ];
            return _build;
        }
    }

    void IAnimated.Step()
    {
        if (_clip is not { } clip || _begunInStep == Clock.Step)
            return;
        if (!clip.Loops && _time >= clip.Length && _told == clip.Events.Length)
            return;
        float now = _time + Object.Delta;
        if (clip.Loops && now >= clip.Length)
        {
            Say(clip, clip.Length);
            if (_clip != clip)
                return;
            (now, _told) = (clip.Inside(now), 0);
        }
        _time = clip.Inside(now);
        Show();
        Say(clip, _time);
    }

    /// <summary>Raises the events up to this second that are still to come.</summary>
    void Say(Clip clip, float until)
    {
        // A listener may start another clip, or switch all of it off.
        while (_clip == clip && IsActive && _told < clip.Events.Length && clip.Events[_told].At <= until)
            Raised.Tell(clip.Events[_told++], "animation", this);
    }

    void Show()
    {
        foreach (Moved part in _parts)
            part.Show(_clip!.PoseOf(part.Number, _time)); // Both callers have a clip.
    }

    /// <summary>
    /// One box that clips move. Only what a clip changes is touched, so that other code can move the rest.
    /// </summary>
    sealed class Moved(SceneObject thing, int number)
    {
        readonly Vector2 _scale = thing.LocalScale;
        readonly float _angle = thing.LocalAngle;
        readonly Box _box = thing.Need<Box>();
        readonly WhenWide? _wide = thing.Get<WhenWide>();
        PartPose _before = PartPose.Rest;

        public int Number => number;

        public void Show(in PartPose pose)
        {
            if ((pose.X, pose.Y) != (_before.X, _before.Y))
                _box.Shift = new Vector2(pose.X, pose.Y) * (_wide?.Way ?? Vector2.One);
            if ((pose.Wide, pose.High) != (_before.Wide, _before.High))
                thing.LocalScale = _scale * new Vector2(pose.Wide, pose.High);
            if (pose.Turn != _before.Turn)
                thing.LocalAngle = _angle - pose.Turn;
            if (pose.Alpha != _before.Alpha)
                (thing.Get<Group>() ?? thing.Add(new Group())).alpha = pose.Alpha;
            _before = pose;
        }
    }
}
